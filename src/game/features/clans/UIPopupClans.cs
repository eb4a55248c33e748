using System.Collections;
using Engine;
using R3;
using static GameEvent;

namespace TOWN;

/// <summary>
/// The clan's popup: a strip of tabs, each over one <see cref="MENU"/>. The pages stand in content/clans/pages. The league shows single
/// clans in it too, and then nothing else can be reached.
/// </summary>
public class UIPopupClans : UIPopupBase
{
    public const string Layout = "town_club";

    /// <summary>The tabs from left to right.</summary>
    public const int InfoTab = 0, HistoryTab = 1, SearchTab = 2, CreateTab = 3, EditTab = 4, LeaderTab = 5;
    /// <summary>The positions in <see cref="menus"/>.</summary>
    public const int CreateMenu = 0, InfoMenu = 1, HistoryMenu = 2, SearchMenu = 3, LeaderMenu = 4;

    const int LongestShortcut = 10;
    const float BlockedTabs = .35f;

    /// <summary>The league shows one clan: there is nothing to choose, and closing leads back to it.</summary>
    public static bool IsOnlyInfoView;

    public UITabs tab = null!;
    public List<MENU> menus = [];
    public Label title = null!;
    /// <summary>Leads back from a page within a page.</summary>
    public SceneObject back = null!;
    /// <summary>Takes all input while a shortcut runs, and that of the tabs.</summary>
    public SceneObject Block = null!, Tab_Block = null!;

    [Runtime] public MENU? current;
    /// <summary>The highest level that a clan may ask for.</summary>
    [Runtime] public int MAX_LEVEL = -1;
    [Runtime] public long BlockCloseTime;
    [Runtime] public GameSparksClans clans = null!;

    int _shown = UITabs.None;

    static UIPopupClans() => World.Emptied += static () => IsOnlyInfoView = false;

    /// <summary>One page. The frame sets its two fields; the first page opens before it knows the frame.</summary>
    public abstract class MENU : Component
    {
        public SceneObject main = null!;
        [Runtime] public UIPopupClans root = null!;
        [Runtime] public GameSparksClans clans = null!;

        /// <summary>The key of the frame's title while this page is shown.</summary>
        public abstract string TitleKey { get; }

        protected static GameSparksContents Services => GameSparksContents.Instance;
        protected static TownGlobalSetting.CLAN Settings => TownGlobalSetting.Instance.clan;
        protected static void Say(string key) => SocialService.Say(key);

        /// <summary>The back key: closes what is innermost, and gives true when there is nothing left to close.</summary>
        public virtual bool Esc() => true;
        public virtual void Open() => main.Active = true;
        public virtual void Close() => main.Active = false;

        /// <summary>A profile picture has arrived.</summary>
        public virtual void UpdateProfile() { }
    }

    UIPopupClans_Create Form => (UIPopupClans_Create)menus[CreateMenu];
    UIPopupClans_Info Info => (UIPopupClans_Info)menus[InfoMenu];
    bool InClan => clans.IsJoinClan();

    protected override void Start()
    {
        tab.onSelect = ChooseTab;
        Receive(BEHAVIOUR.CLAN_KICK_OFF).Where(_ => Object.ActiveInTree).Subscribe(_ =>
        {
            RefreshTab();
            TabLockSetting();
            SelectTab(HistoryTab);
        }).AddTo(this);
        // A clan may take the player in, and its members come and go, while he looks.
        Receive(BEHAVIOUR.CLAN_JOIN).Where(_ => Object.ActiveInTree && InClan && !IsOnlyInfoView && tab.Tabs[CreateTab].Object.Active).Subscribe(_ =>
        {
            RefreshTab();
            TabLockSetting();
            SelectTab(InfoTab);
        }).AddTo(this);
        Receive(BEHAVIOUR.CLAN_UPDATE).Where(_ => Object.ActiveInTree && current == Info && !Info.IsSearch).Subscribe(_ => Info.Renew()).AddTo(this);
        Receive(BEHAVIOUR.CLAN_MESSAGE_UPDATE).Where(_ => Object.ActiveInTree).Subscribe(_ =>
        {
            TabNewSetting();
            if (current is UIPopupClans_History news) news.Renew();
        }).AddTo(this);
        onProfileManagerUpdate.Where(_ => Object.ActiveInTree && current != null).Subscribe(_ => current!.UpdateProfile())
            .AddTo(this);
    }

    public void Open()
    {
        if (MAX_LEVEL < 1) MAX_LEVEL = UserHelper.GetRankMax();
        clans = GameSparksContents.Instance.clans;
        foreach (var menu in menus)
        {
            menu.clans = clans;
            menu.root = this;
        }
        RefreshTab();
        TabLockSetting();
        StartSelectTab();
        if (!IsOnlyInfoView) Publish(BEHAVIOUR.POPUP_CLAN_OPEN, count: 1);
        Tab_Block.Active = IsOnlyInfoView;
        tab.Get<Widget>()!.Alpha = IsOnlyInfoView ? BlockedTabs : 1;
        Begin();
    }

    /// <summary>Shows the tabs that a player with or without a clan has.</summary>
    public void RefreshTab()
    {
        Show(InfoTab, InClan);
        Show(EditTab, InClan);
        Show(CreateTab, !InClan);

        void Show(int index, bool shown) => tab.Tabs[index].Object.Active = shown;
    }

    public void TabNewSetting() => tab.SetMark(HistoryTab, clans.message_management.IsNew);

    public void TabLockSetting()
    {
        tab.SetLock(LeaderTab, InClan ? null : Localization.Get("clans.members_only"));
        tab.SetLock(EditTab, !InClan || clans.ClanEditable(clans.clan_info.MyGrade()) ? null : Localization.Get("1351 You may not do that."));
    }

    public void StartSelectTab() => SelectTab(!IsOnlyInfoView && InClan ? InfoTab : SearchTab);

    bool IsSelectTabAble(int index) => index switch
    {
        InfoTab or LeaderTab => InClan,
        HistoryTab or SearchTab => true,
        CreateTab => !InClan,
        EditTab => InClan && !Info.IsSearch && clans.ClanEditable(clans.clan_info.MyGrade()),
        _ => false,
    };

    static int MenuOf(int index) => index switch
    {
        InfoTab => InfoMenu,
        HistoryTab => HistoryMenu,
        SearchTab => SearchMenu,
        LeaderTab => LeaderMenu,
        _ => CreateMenu,
    };

    /// <summary>The player has tapped a tab, which then looks chosen already.</summary>
    void ChooseTab(int index)
    {
        int shown = _shown;
        if (index == shown) return;
        if (!IsOnlyInfoView) SelectTab(index);
        if (_shown == shown) tab.Show(shown);
    }

    public void SelectTab(int index)
    {
        if (!IsSelectTabAble(index)) return;
        _shown = index;
        tab.Show(index);
        if (current != null) current.Close();
        if (index == HistoryTab) clans.CalcCacheHistoryClanInfos();
        if (index == SearchTab) clans.CalcCacheSearchClanInfos();
        if (index is CreateTab or EditTab) Form.create.IS_MODIFY = index == EditTab;
        BackSpriteChange(index != EditTab);
        current = menus[MenuOf(index)];
        current.Open();
        title.Text = Localization.Get(IsOnlyInfoView ? Info.TitleKey : current.TitleKey);
        TabNewSetting();
    }

    public void SelectTab(SceneObject button) => SelectTab(StringUtility.GetIndex(button.Name));

    /// <param name="_isX">Nothing lies behind the page: only the cross leads away from it.</param>
    public void BackSpriteChange(bool _isX) => back.Active = !_isX;

    public override void Esc()
    {
        if (IsOnlyInfoView || current == null || current.Esc()) OnClose();
    }

    public void OnBack() => Esc();

    /// <summary>The cross, and another popup that opens in this one's place.</summary>
    public void OnClose()
    {
        if (IsOnlyInfoView) ReturnToLeague();
        else if (SceneTown.objectSelected.Value == null) Close();
        else SceneTown.BuildingLandUnselect();
    }

    public void Close()
    {
        IsOnlyInfoView = false;
        if (current != null) current.Close();
        End(true);
    }

    void ReturnToLeague()
    {
        IsOnlyInfoView = false;
        Object.Active = false;
        if (UIPopupRoot.Instance.Find("town_club_mission") is not { } quests) return;
        // The board stands on the main map alone.
        if (SceneTown.Instance.FindBuildingWorkClanQuest() is { } board)
        {
            SceneTown.objectSelected.Value = board.building;
            var townUI = World.FindAny<SceneTownUI>()!;
            townUI.SetCurrent(quests);
            townUI.SetObject(board.building);
        }
        quests.Active = true;
        quests.Send("StartSetting", InClan);
    }

    /// <summary>Finds a clan by its tag and shows it, as if the player had searched for it.</summary>
    public void ShortcutsViewInfo(string _tag)
    {
        StopRoutines();
        StartRoutine(ViewClan(_tag));
    }

    IEnumerator ViewClan(string clan)
    {
        if (current == null || !current.main.Active) yield break;
        Block.Active = true;
        BlockCloseTime = SyncTimeControl.Instance.AddSecond(LongestShortcut);
        // The page may be asking for its list.
        while (!clans.IsWait()) yield return null;
        current.Object.Send("Find", clan);
        while (!clans.IsWait()) yield return null;
        current.Object.Send("ViewClan", clan);
        while (!clans.IsWait()) yield return null;
        Block.Active = false;
    }

    protected override void Update()
    {
        if (Block.Active && SyncTimeControl.Instance.date_time_now >= BlockCloseTime) Block.Active = false;
    }
}
