using Engine;
using R3;

namespace TOWN;

/// <summary>
/// The window of the clan's quests: a row of tabs with a page each, and pages that open over them. Without a clan only the
/// quests themselves and the hall of fame are there.
/// </summary>
public class UIPopupClans_Quest : UIPopupBase
{
    public const string Popup = "town_club_mission";
    const int Missions = 0, Purpose = 1, League = 2;

    public UITabs tabs = null!;
    /// <summary>Counts the new scrolls, on the button of the storage.</summary>
    public SceneObject storage_widget = null!;
    /// <summary>The page of each tab.</summary>
    public UITabPage[] menus = [];
    public UIPopupClans_Quest_Storage storage = null!;
    public UIPopupClans_Quest_Log log = null!;
    public UIPopupClans_Quest_League_Info league_info = null!;
    public UIPopupClans_Quest_Box_Question box_question = null!;
    public UIPopupClans_Quest_Upgrade upgrade = null!;
    public UIPopupClans_Quest_Bottom bottom = null!;

    /// <summary>The page of the selected tab.</summary>
    [Runtime] public UITabPage? current;
    /// <summary>A page waits for the back end, and lets its timers stand.</summary>
    [Runtime] public bool IsWait;

    /// <summary>The clan whose board is shown; empty for a player alone.</summary>
    string _tag = "", _name = "";

    readonly NextLook _goal = new();

    /// <summary>Base of the pages about quests.</summary>
    public class PANEL : UITabPage
    {
        protected static GameSparksClans Clans => GameSparksContents.Instance.clans;
        protected static UIPopupClans_Quest Root => UIPopupRoot.Instance.Find(Popup)!.Get<UIPopupClans_Quest>()!;

        protected readonly NextLook others = new();

        public virtual void Build() { }

        public override void Open()
        {
            base.Open();
            others.Note();
        }
    }

    static GameSparksClans Clans => GameSparksContents.Instance.clans;
    static GameSparksClansLeague LeagueService => GameSparksContents.Instance.clans_league;

    protected override void Awake()
    {
        tabs.onSelect = Show;
        storage.close_event = () =>
        {
            Clans.box_storage.NewClear();
            StorageNewSetting();
            GameEvent.Publish(GameEvent.BEHAVIOUR.CLUB_STORAGE_NEW_ITEM, count: 1);
        };
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLUB_TASK_FAILED_NOTICE).Where(_ => current == menus[Missions])
            .Subscribe(_ => ((UIPopupClans_Quest_Mission)menus[Missions]).AllRefresh()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLUB_STORAGE_NEW_ITEM).Where(_ => Running).Subscribe(_ => NoteFinishedScroll()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLAN_JOIN, GameEvent.BEHAVIOUR.CLAN_KICK_OFF)
            .Where(_ => Object.ActiveInTree && Clans.GetClanTag() != _tag).Subscribe(_ => ChangeClan()).AddTo(this);
        // The league of a clan that has just taken the player in is heard of later.
        GameEvent.Receive(GameEvent.BEHAVIOUR.REFRESH_CLUB_LEAGUE).Subscribe(_ => TabTierSetting()).AddTo(this);
    }

    public void Open()
    {
        upgrade.Init();
        TabTierSetting();
        StorageNewSetting();
        IsWait = false;
        foreach (var page in menus) page.Close();
        current = null;
        bool joined = Clans.IsJoinClan();
        StartSetting(joined);
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_CLAN_QUEST_OPEN, count: 1);
        Begin();
        SelectTab(joined && LeagueService.reward != null ? League : joined && Clans.purpose?.reward != null ? Purpose : Missions);
    }

    /// <summary>A mate may have finished it: it also counts for the goal and in the league.</summary>
    void NoteFinishedScroll()
    {
        StorageNewSetting();
        bottom.PurposeRefresh();
        if (current is UIPopupClans_Quest_League league) league.Renew();
    }

    /// <summary>A clan has taken the player in or removed him while he looks.</summary>
    void ChangeClan()
    {
        string news = Clans.IsJoinClan() ? Localization.Format("clans.joined", Clans.clan_info.name)
            : Localization.Format("1003 {1} was removed from {0}.", _name, UserHelper.GetName());
        CloseOverPages();
        Open();
        UIToast.Message(news);
    }

    void CloseOverPages()
    {
        foreach (var page in (UITabPage[])[storage, log, league_info, box_question])
            if (page.IsOpen) page.Close();
    }

    /// <summary>The bar under the pages shows the goal as it is by now. The goal's own page sees to that itself, and the board brings along what counts for it.</summary>
    protected override void Update()
    {
        bool isBrought = current == menus[Purpose] || current == menus[Missions] && Clans.purpose is { IsNeedReload: false };
        if (!Clans.IsJoinClan() || isBrought || !_goal.TakeTurn(Clans)) return;
        Clans.RENEW_CLAN_PURPOSE(() =>
        {
            if (Running) bottom.PurposeRefresh();
        });
    }

    /// <summary>
    /// Two of the tabs are for members of a clan, and so is the bar with its goal. He may have joined or left one on its page, and come back.
    /// </summary>
    public void StartSetting(bool _isJoinClan)
    {
        (_tag, _name) = (Clans.GetClanTag(), Clans.clan_info.name);
        bottom.Build();
        foreach (int tab in (int[])[Purpose, League]) tabs.Tabs[tab].Object.Active = _isJoinClan;
        if (tabs.Current >= 0 && !tabs.Tabs[tabs.Current].Object.Active) SelectTab(Missions);
    }

    public void SelectTab(int index) => tabs.Select(index);

    void Show(int index)
    {
        if (current == menus[index] && current.IsOpen) return;
        CurrentClose();
        current = menus[index];
        CurrentSetting();
    }

    public void CurrentClose()
    {
        if (current != null) current.Close();
        current = null;
    }

    public void CurrentSetting()
    {
        if (current != null) current.Open();
    }

    public void TabTierSetting()
    {
        if (!Clans.IsJoinClan()) return;
        var tier = GameDatabase.Instance.club_challenges.Find(row => row.id == LeagueService.GetTier());
        tabs.Tabs[League].Object.GetWidgetHelper().SetAtlasImage("img_tier_icon", tier?.resource);
    }

    public void StorageNewSetting()
    {
        int count = Clans.box_storage.NewCount;
        storage_widget.Active = count > 0;
        if (count > 0) storage_widget.GetWidgetHelper().SetText("txt_value", Figures.Number(count));
    }

    /// <summary>To look around in it, and not to fill a slot.</summary>
    public void OnStorageOpen() => storage.OpenFor(UIPopupClans_Quest_Storage.AnySlot);
    public void OnStorageClose() => storage.Close();
    public void OnLogOpen() => log.Open();
    public void OnUpgradeClose() => upgrade.Close();

    /// <summary>For whoever comes from the mission on the HUD. The page selects the held task by itself.</summary>
    public void AutoTaskingSelect()
    {
        if (current is UIPopupClans_Quest_Mission missions) missions.IsAutoSelect = true;
    }

    public override void Esc()
    {
        if (league_info.IsOpen) league_info.Close();
        else if (upgrade.IsOpen) upgrade.Close();
        else if (log.IsOpen) CloseIfLeft(log);
        else if (box_question.IsOpen) box_question.OnClose();
        else if (storage.IsOpen) CloseIfLeft(storage);
        else if (current == null || current.Esc()) OnClose();
    }

    static void CloseIfLeft(UITabPage page)
    {
        if (page.Esc()) page.Close();
    }

    public void OnClose()
    {
        if (current is UIPopupClans_Quest_Purpose { IsRewardPlay: true }) return;
        SceneTown.BuildingLandUnselect();
        if (Object.Active) Close();
    }

    public void Close()
    {
        CloseOverPages();
        CurrentClose();
        End(true);
    }
}

/// <summary>The bar under the pages: the clan's goal, and the button that takes a scroll down.</summary>
public class UIPopupClans_Quest_Bottom : Component
{
    public SceneObject box_give_up_button = null!, purpose_score = null!, timer = null!;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    public void Build()
    {
        PurposeRefresh();
        BoxGiveUpActiveSetting(false);
    }

    public void BoxGiveUpActiveSetting(bool active) => box_give_up_button.Active = active && Clans.SlotRemoveAble();

    public void PurposeRefresh()
    {
        bool runs = Clans.IsJoinClan() && Clans.purpose is { IsPlay: true };
        purpose_score.Active = timer.Active = runs;
        if (!runs) return;
        purpose_score.GetWidgetHelper().SetText("txt_value", Figures.Number(Clans.purpose!.score));
        timer.GetWidgetHelper().SetCountdown("txt_value", Deadline.EpochMilliseconds(Clans.purpose.time, null));
    }

    public void OnPurposeTimeTooltip(SceneObject target) => Explain("903 Ends in", target);
    public void OnPurposeScoreTooltip(SceneObject target) => Explain("1210 Clan goal score", target);

    internal static void Explain(string key, SceneObject target) => UIWidgetToolTip.Instance.Begin()
        .AddTitleOnCenter(Localization.Get(key)).End().Show(target, new(0, 50, 0));
}

/// <summary>Asks about a scroll, which it shows: before and after a change, or the one that goes.</summary>
public class UIPopupClans_Quest_Box_Question : UIPopupClans_Quest.PANEL
{
    const int Free = -1;

    Action? @event, close_event;


    public override void Close()
    {
        @event = close_event = null;
        base.Close();
    }

    public void OnOk() => Leave(@event);
    public void OnClose() => Leave(close_event);

    // It is shut before the answer runs, which may ask the next question.
    void Leave(Action? answer)
    {
        Close();
        answer?.Invoke();
    }

    public UIPopupClans_Quest_Box_Question Ask(string title, string desc, Action ok, Action? dismissed = null)
    {
        Widgets.SetText("txt_title", title).SetText("txt_desc", desc);
        @event = ok;
        close_event = dismissed;
        Open();
        return this;
    }

    public void SetRemove(string picture) => Show(change: false, Free).SetAtlasImage("img_icon", picture);

    public void SetUpgrade(string before, string after, int cost) =>
        Show(change: true, cost).SetAtlasImage("img_icon_0", before).SetAtlasImage("img_icon_1", after);

    public void SetChange(string before, string after) => SetUpgrade(before, after, Free);

    UIWidgetHelper Show(bool change, int cost) => Widgets
        .SetActive("wdg_change", change).SetActive("wdg_remove", !change)
        .SetActive("btn_ok", cost == Free).SetActive("btn_cost", cost != Free)
        .SetPrice("btn_cost", KZMType.BlueStone, Math.Max(0, cost));
}

/// <summary>Celebrates what a scroll has become. For the first seconds it cannot be sent away.</summary>
public class UIPopupClans_Quest_Upgrade : Component
{
    const int Seconds = 3;

    public SceneObject effect = null!;

    [Runtime] public long CloseAbleTime, EffectTime;

    static long Now => SyncTimeControl.Instance.date_time_now;

    public bool IsOpen => Object.Active;

    public void Init()
    {
        CloseAbleTime = EffectTime = 0;
        Close();
    }

    public void Build(string before, string after)
    {
        effect.Active = false;
        CloseAbleTime = EffectTime = Now + Seconds * TimeSpan.TicksPerSecond;
        Object.GetWidgetHelper().SetAtlasImage("img_before", before).SetAtlasImage("img_after", after).SetTextVisible("txt_effect", false);
        Open();
    }

    public UIPopupClans_Quest_Upgrade UpgradeSetting() => Word("47 Upgrade", "194 Upgrade complete");
    public UIPopupClans_Quest_Upgrade RewardSetting() => Word("101 Completed!", "1225 Scroll completed");

    UIPopupClans_Quest_Upgrade Word(string title, string words)
    {
        Object.GetWidgetHelper().SetText("txt_title", Localization.Get(title)).SetText("txt_effect", Localization.Get(words));
        return this;
    }

    public void Open() => Object.Active = true;

    public void Close()
    {
        if (Now >= CloseAbleTime) Object.Active = false;
    }

    protected override void Update()
    {
        if (EffectTime == 0 || Now < EffectTime) return;
        EffectTime = 0;
        effect.Active = true;
        Object.GetWidgetHelper().SetTextVisible("txt_effect", true);
    }
}
