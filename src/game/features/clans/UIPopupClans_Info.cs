using Engine;
using USER;
using static GameSparksClans;

namespace TOWN;

/// <summary>
/// One clan and its members: the player's own, which he may lead from here, or another that he looks at. What its masters do stands in
/// the file Managing.
/// </summary>
public partial class UIPopupClans_Info : UIPopupClans.MENU
{
    public ReuseGrid grid = null!;
    /// <summary>What the clan's masters have settled about its quests, on a card that folds out.</summary>
    public SceneObject rules = null!;
    public Color back_color_me, back_color_friend, back_color_normal;
    public UIPopupClans_Invite invite = null!;

    /// <summary>Another clan is shown, and can only be joined.</summary>
    [Runtime] public bool IsSearch;
    /// <summary>Leads back to where the other clan was chosen.</summary>
    [Runtime] public Action? CloseEventForOtherOpen;
    [Runtime] public CLAN_INFO? current;
    QUEST_CONFIG _rules = new();
    readonly NextLook _others = new();

    TypedList<MEMBER> Members => field ??= new(grid, Paint) { Order = Ordered };
    UIWidgetHelper Widgets => Object.GetWidgetHelper();
    static string Me => GameSparksHelpers.GetPlayerID();
    static GRADE MyGrade => Services.clans.clan_info.MyGrade();

    public override string TitleKey => "938 Clan";

    public override void Open()
    {
        IsSearch = false;
        Build(Services.clans.clan_info, Services.clans.config);
        base.Open();
        _others.Hurry();
    }

    /// <summary>Shows the clan as it is by now.</summary>
    public void Renew()
    {
        if (current == null) return;
        if (!IsSearch) _rules = Services.clans.config;
        ShowClan();
        Members.Update(current.members);
        root.TabLockSetting();
    }

    /// <summary>Shows another clan, over the page that has found it.</summary>
    public void SearchOpen(CLAN_INFO info, QUEST_CONFIG? config, Action onClose)
    {
        IsSearch = true;
        CloseEventForOtherOpen = onClose;
        Build(info, config ?? new());
        base.Open();
        _others.Note();
    }

    public override void Close()
    {
        current = null;
        CloseEventForOtherOpen = null;
        IsSearch = false;
        CloseWindows();
        base.Close();
    }

    public override bool Esc()
    {
        if (CloseWindow()) return false;
        if (!IsSearch) return true;
        OnViewClanClose();
        return false;
    }

    public override void UpdateProfile()
    {
        Members.Refresh();
        invite.UpdateProfile();
    }

    protected override void Update()
    {
        promotion_popup.Update();
        if (current is not { } shown || !_others.TakeTurn()) return;
        Services.clans.Refresh(shown, _rules, () =>
        {
            if (current == shown) Renew();
        }, gone: () =>
        {
            if (current != shown || !IsSearch) return;
            Say("982 Clan not found.");
            OnViewClanClose();
        });
    }

    void Build(CLAN_INFO info, QUEST_CONFIG config)
    {
        (current, _rules) = (info, config);
        rules.Active = false;
        ShowClan();
        Members.Show(info.members);
    }

    /// <summary>All but its members.</summary>
    void ShowClan()
    {
        var info = current!;
        bool leads = !IsSearch && !UIPopupClans.IsOnlyInfoView;
        var service = Services.clans;
        Widgets.SetClanMark("wdg_clan_mark", info.icon).SetText("txt_clan", info.name).SetText("txt_tag", info.tag.ToLowerInvariant())
            .SetText("txt_desc", info.desc).SetText("txt_language", service.GetLanguage(info.language))
            .SetText("txt_limit_level", info.limit_level).SetText("txt_open_type", service.GetOpenType(info.open))
            .SetActive("img_mark_new", leads && Services.clans_league.news.IsNewIcon())
            .SetActive("btn_rename", leads && service.ClanNameChangable(MyGrade)).SetActive("btn_edit", leads && service.ClanEditable(MyGrade))
            .SetActive("btn_menu", !IsSearch).SetActive("btn_leave", !IsSearch).SetActive("btn_join", IsSearch)
            .SetActive("btn_return", IsSearch).SetActive("txt_task_ends", IsSearch && !service.IsJoinClan() && service.own_task.IsRunning);
        ShowMemberCount();
        ShowRules();
        if (IsSearch) JoinButtonRefresh();
        else Widgets.SetImageGray("btn_menu", !service.ClanMenuOpenable(MyGrade));
    }

    void ShowMemberCount() => Widgets.SetText("txt_member_count", $"{current!.members.Count}/{Settings.member_limit}");

    void ShowRules() => rules.GetWidgetHelper()
        .SetText("txt_drop_grade", Localization.Get(QUEST_CONFIG.GetLocalization((int)_rules.grade_for_drop)))
        .SetText("txt_allowed_scroll", Localization.Get(QUEST_CONFIG.GetLocalization(_rules.banned_scolls)))
        .SetText("txt_lock_time", _rules.lock_time_for_last_user < 1 ? "0" + Localization.Get("18 m")
            : StringUtility.toTime(_rules.lock_time_for_last_user));

    /// <summary>The player first, then by grade, level, and who was there longest ago.</summary>
    static IEnumerable<MEMBER> Ordered(IEnumerable<MEMBER> members) => members.OrderByDescending(member => member.id == Me)
        .ThenByDescending(member => member.grade).ThenByDescending(member => member.level).ThenBy(member => member.time)
        .ThenBy(member => member.name);

    void Paint(UIWidgetHelper row, MEMBER member)
    {
        bool isMe = member.id == Me, isFriend = !isMe && Acquaintance.IsFriend(member.id);
        var tables = GameDatabase.Instance;
        var tier = tables.star_challenges.Find(league => league.id == member.tier) ?? tables.star_challenges.FirstOrDefault();
        var leads = tables.club_activity.Find(activity => activity.id == member.activity_ranker + 1);
        // The player's own last steps may not be saved yet.
        var profile = isMe ? User.me.info : member.Profile;
        row.Object.Name = member.id;
        row.SetPhoto("tex_photo", profile).SetText("txt_level", profile.rank).SetText("txt_name", profile.name)
            .SetText("txt_grade", Services.clans.GetGradeName(member.grade)).SetAtlasImage("img_grade", $"icon_grade{(int)member.grade / 10}")
            .SetText("txt_time", isMe ? "" : OtherPlayer.Ago("544 {0} ago", member.time / TimeControl.echoTickPerSecond))
            .SetActive("img_friend", isFriend).SetActive("btn_visit", !isMe).SetAtlasImage("img_tier", tier?.resource)
            .SetText("txt_help", Figures.Number(member.help_count)).SetText("txt_activity", Figures.Number(member.activity_point))
            .SetActive("img_activity", member.activity_ranker >= 0).SetAtlasImage("img_activity", leads?.resource);
        row.Object.Get<Sprite>()!.Color = isMe ? back_color_me : isFriend ? back_color_friend : back_color_normal;
        row.SetTownRank("wdg_town_rank", profile.town_rank);
    }

    /// <summary>Grey while the clan cannot be joined; a tap then says why.</summary>
    void JoinButtonRefresh()
    {
        var service = Services.clans;
        Widgets.SetImageGray("btn_join", service.IsJoinClan() || current!.open == (int)OPEN_TYPE.CLOSE || current.IsFull
            || !service.cooltime.RejoinAble(false) || !service.cooltime.JoinRequestAble(false) || UserHelper.GetRank() < current.limit_level);
        Widgets.GetObject("btn_join")!.GetWidgetHelper()
            .SetText("txt_label", Localization.Get(current!.open == (int)OPEN_TYPE.REQUEST ? "clans.ask" : "clans.join"));
    }

    public void OnClanJoin()
    {
        if (current is not { } clan) return;
        var service = Services.clans;
        if (service.IsJoinClan()) Say("956 Already in a clan.");
        else if (clan.open == (int)OPEN_TYPE.CLOSE) Say("955 You cannot join this clan.");
        else if (clan.IsFull) Say("clans.full");
        else if (UserHelper.GetRank() < clan.limit_level) Say("286 Your level or rank is too low.");
        else if (service.cooltime.RejoinAble(true) && service.cooltime.JoinRequestAble(true))
            service.ClanJoinRequest(clan.tag, clan.open, _ => JoinAnswered(clan));
    }

    void JoinAnswered(CLAN_INFO asked)
    {
        if (Services.clans.GetClanTag() == asked.tag)
        {
            Services.clans.LOAD_CLAN_INFO(initialize: false);
            root.RefreshTab();
            root.TabLockSetting();
            root.SelectTab(UIPopupClans.InfoTab);
            UIToast.Message(Localization.Format("clans.joined", asked.name));
            return;
        }
        if (current != asked) return;
        Widgets.SetText("txt_open_type", Services.clans.GetOpenType(asked.open));
        JoinButtonRefresh();
        if (asked.open == (int)OPEN_TYPE.REQUEST) Say("clans.asked");
    }

    public void OnClanRemove()
    {
        if (IsSearch) return;
        bool isLast = current!.members.Count == 1;
        if (MyGrade == GRADE.MASTER && !isLast)
        {
            Say("clans.master_stays");
            return;
        }
        string question = Localization.Format("942 Leave the clan? You can...", Settings.rejoin_cooltime);
        if (isLast) question = $"{Localization.Format("clans.last_leaves", current.name, Figures.Number(Settings.create_cost))}\n{question}";
        else question += $"\n{Localization.Get("clans.prizes_stay")}";
        if (Services.clans.own_task.IsRunning) question += $"\n{Localization.Get("clans.task_ends")}";
        UIPopupMessageSystem.Set(Localization.Get("941 Leave clan"), null, question,
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL,
            () => Services.clans.ClanRemove(() =>
            {
                if (UIPopupClans.IsOnlyInfoView) root.OnClose();
                else root.Open();
            }));
    }

    public void OnEdit() => root.SelectTab(UIPopupClans.EditTab);
    public void OnCopyTag() => UIPopupMyPage.Copy(current!.tag, "968 Clan tag copied.");
    public void OnToggleConfigInfo() => rules.Active = !rules.Active;

    public void OnViewClanClose()
    {
        if (UIPopupClans.IsOnlyInfoView) root.OnClose();
        else CloseEventForOtherOpen?.Invoke();
    }

    public void OnVisit(SceneObject row)
    {
        string id = Members.ItemOf(row).id;
        Services.visit.VISIT_TOWN(id, isVisitToClan: Services.clans.clan_info.IsContainMember(id));
    }

    public void OnHelpCountTooltip(SceneObject icon) => Explain(icon, "979 Goods given");
    public void OnActivityPointTooltip(SceneObject icon) => Explain(icon, "1429 Activity points");

    static void Explain(SceneObject icon, string key) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get(key)).End().Show(icon, new(0, 80, 0));

    public void OnViewLeagueLog() => UIPopupRoot.Instance.Open("town_club_league_log", current!.tag);
}
