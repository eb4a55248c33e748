using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The page of the player whose town is shown. A visitor sees fewer tabs, and can change nothing.</summary>
public partial class UIPopupMyPage : UIPopup
{
    public const string Layout = "town_my_page";
    /// <summary>From this level on a player has the guest book and the rankings.</summary>
    public const int SocialLevel = 7;

    public const int RecordsTab = 1, FeesTab = 2, GuestBookTab = 3, RankingTab = 4;

    /// <summary>Its pages hear "Open" and "Close".</summary>
    public UITabs tab = null!;
    public SceneObject info = null!;
    /// <summary>The window over the page, and the choice of pictures in it.</summary>
    public SceneObject profile_window = null!;
    public UIPopupMypageProfile profile = null!;

    BuildingWorkResort? resort;
    SceneObject? current_menu;

    static GameSparksContents Services => GameSparksContents.Instance;
    static bool Own => SceneTown.owner;

    UIWidgetHelper Header => info.GetWidgetHelper();

    protected override void Awake()
    {
        tab.onSelect = SelectTab;
        profile.onRefreshProfile.Subscribe(_ => RefreshProfile()).AddTo(this);
        profile.onNewProfileRelease.Subscribe(_ => ShowNotice()).AddTo(this);
        GameEvent.onProfileManagerUpdate.Select(_ => 0).Merge(GameEvent.Receive(CLAN_UPDATE, CLAN_JOIN, CLAN_KICK_OFF).Select(_ => 0))
            .Where(_ => Object.ActiveInTree).Subscribe(_ => RefreshProfile()).AddTo(this);
    }

    public void SetResort(BuildingWorkResort lobby) => resort = lobby;

    public override void Open() => OpenAt(null);

    /// <summary>Without a tab, at the one that has news.</summary>
    public void OpenAt(int? wanted)
    {
        if (resort == null) resort = SceneTown.Instance.FindBuildingWorkResort();
        // Whatever has closed the page left them open.
        profile_window.Active = nickname.main.Active = false;
        foreach (var (index, button) in tab.Tabs.Index()) button.Object.Active = Own || index >= GuestBookTab;
        string? tooEarly = UserHelper.GetRank() < SocialLevel ? Localization.Format("220 Opens at level {0}.", SocialLevel) : null;
        tab.SetLock(GuestBookTab, Own ? tooEarly : null);        // that of another town takes lines from anybody
        tab.SetLock(RankingTab, tooEarly);
        tab.SetMark(RankingTab, Own && resort != null && resort.IsNoticeRanking);
        BuildHeader();
        SelectTab(wanted ?? FirstTab());
        Begin();
    }

    static int FirstTab()
    {
        if (!Own) return GuestBookTab;
        if (BadgeBuilder.Check("achievement")) return RecordsTab;
        return Services.guest_book.HasNews() ? GuestBookTab : FeesTab;
    }

    public void SelectTab(int index)
    {
        if (index == RankingTab) SeeRankings();
        CloseMenu();
        tab.Show(index);
        current_menu = tab.pages[index];
        current_menu.Send("Open");
    }

    void SeeRankings()
    {
        tab.SetMark(RankingTab, false);
        if (resort == null) return;
        resort.IsNoticeRanking = false;
        resort.Save(false);
        resort.CheckBadges();
    }

    void CloseMenu()
    {
        var menu = current_menu;
        current_menu = null;
        if (menu != null) menu.Send("Close");
    }

    public override void Close()
    {
        CloseMenu();
        SceneTown.BuildingLandUnselect();
        base.Close();
    }

    public override void Esc()
    {
        if (nickname.main.Active) nickname.main.Active = false;
        else if (profile_window.Active) OnSelectProfileClose();
        else if (current_menu == null || current_menu.Get<UIMyPageMenu>()!.ESC()) Close();
    }

    void BuildHeader()
    {
        Header.SetText("txt_friend_count", Services.friends.me.GetOnlineFriendCount())
            .SetText("txt_user_id", Services.auth.private_tag.ToLowerInvariant())
            .SetActive("btn_report", !Own && !TownRichFriend.Exists(User.current.info.player_id));
        // How many friends another player has is not known.
        foreach (string mine in (string[])["btn_rename", "img_edit_photo", "btn_user_id", "wdg_friends"])
            Header.SetActive(mine, Own);
        ShowFollowers();
        if (Own)
        {
            Services.follow.LOAD_FOLLOW_COUNT(() =>
            {
                if (Object.ActiveInTree) ShowFollowers();
            });
            ShowOwnVotes();
        }
        RefreshProfile();
        ShowNotice();
    }

    void ShowFollowers() =>
        Header.SetText("txt_follow_count", Figures.Number(Own ? Services.follow.follower_count : GameSparksVisit.follow_count));

    /// <summary>What is known at once, and then what has come since.</summary>
    void ShowOwnVotes()
    {
        Show();
        Services.like.LOAD_Like(@lock: false, () =>
        {
            if (!Object.ActiveInTree || !Own) return;
            Show();
            tab.pages[RankingTab].Get<UIPopupMypageRanking>()!.ShowOwnVotes();
        });

        void Show() => Header.SetVotes(Services.like.GetLike(), Services.like.GetLikeCount());
    }

    /// <summary>Another player may take another name, or join a clan, while the visitor reads.</summary>
    public void RefreshProfile()
    {
        var player = User.current.info;
        Header.SetText("txt_name", OtherPlayer.NameOf(player.Name)).SetText("txt_level", player.Rank)
            .SetTownRank("wdg_town_rank", UserHelper.GetTownRank(User.current), SceneTown.map_id);
        ShowClan();
        if (UserHelper.GetPhoto(User.current) is { } photo) Header.SetTexture("tex_user", photo);
        if (Own) return;
        ShowFollowers();
        Header.SetVotes(GameSparksVisit.GetLike(), GameSparksVisit.GetLikeCount());
    }

    void ShowNotice() => Header.SetActive("img_notice", resort != null && resort.CheckBadgeNewProfile());

    void ShowClan()
    {
        var mine = Services.clans.clan_info;
        var theirs = GameSparksVisit.data.clan;
        bool joined = Own ? Services.clans.IsJoinClan() : theirs != null;
        Header.SetActive("btn_no_clan", Own && !joined).SetActive("wdg_clan", joined)
            .SetText("txt_clan", Own ? mine.name : theirs?.name)
            .SetActive("txt_tag", Own).SetText("txt_tag", Services.clans.GetClanTag().ToLowerInvariant())
            .SetClanMark("wdg_clan_mark", Own ? mine.icon : theirs?.icons);
    }

    public void OnSelectProfile()
    {
        if (!Own) return;
        profile_window.Active = true;
        profile.Open();
    }

    public void OnSelectProfileClose() => profile_window.Active = false;

    public void OnCopyUserId() => Copy(Services.auth.private_tag, "289 Copied.");

    public void OnCopyClanId()
    {
        if (Own && Services.clans.IsJoinClan()) Copy(Services.clans.GetClanTag(), "968 Clan tag copied.");
    }

    public static void Copy(string text, string doneKey)
    {
        Window.Clipboard = text;
        UIToast.Message(Localization.Get(doneKey));
    }

    public void OnOpenClanPopup()
    {
        Close();
        if (!Maps.Open(BuildingIds.ClanHouse)) UIToast.Message(Localization.Format("mypage.clans_at", TownGlobalSetting.Instance.clan.min_level_limit));
    }

    public void OnToolTip(SceneObject button)
    {
        string? title = button.Name switch { "FRIEND" => "52 Friends", "FOLLOWER" => "785 Followers", _ => null };
        if (title == null) return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get(title)).End().Show(button, new(0, 30, 0));
    }

    public void OnReport() => UIPopupUserReport.OpenAboutTown();
}

/// <summary>What lies behind one tab of the player's page.</summary>
public abstract class UIMyPageMenu : Component
{
    protected static GameSparksContents Services => GameSparksContents.Instance;

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();
    protected UIPopupMyPage mypage => Object.GetInParents<UIPopupMyPage>()!;

    public abstract void Open();
    public virtual void Close() { }

    /// <summary>The back key. True when there was nothing inside the page to close.</summary>
    public virtual bool ESC() => true;
}

/// <summary>What the player has done so far, in numbers.</summary>
public class UIPopupMyPageInfo : UIMyPageMenu
{
    const int AchievementsTab = 3;

    public ReuseGrid grid = null!;

    TypedList<USER.Achievement.ITEM> Rows => field ??= new(grid, (row, record) => row
        .SetText("txt_title", record.GetData()!.title).SetAtlasImage("img_icon", record.GetData()!.subjects[0].icon)
        .SetText("txt_count", $"{record.value:N0}"));

    public override void Open()
    {
        var records = User.current.achievement.data.Where(item => item.GetData()?.type == AchievementData.TYPE_MYINFO);
        Rows.Show(records.OrderBy(item => item.id));
        Widgets.SetActive("img_reward", BadgeBuilder.Check("achievement"));
    }

    public void OnAchievements()
    {
        mypage.Close();
        if (UIPopupRoot.Instance.Open("town_mission_list") is { } list) list.Send("ShortcutsTab", AchievementsTab);
    }
}
