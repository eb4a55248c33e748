using Engine;
using static GameSparksClans;

namespace TOWN;

/// <summary>
/// Clans that the player could join, on five lists: four that the back end recommends, and what he has searched for. A list that is held
/// is shown from memory, and asked for again when its time has come: by its button, or unnoticed as its tab is opened.
/// </summary>
public class UIPopupClans_Search : UIPopupClans.MENU
{
    public const int PROMOTION_TAP_INDEX = 2, HIGH_SCORE_TAP_INDEX = 3, SEARCH_TAP_INDEX = 4;
    /// <summary>The types of search: 0 to 3 are the tabs of the same number.</summary>
    const int ByName = 4, ByTag = 5;

    public UITabs tabs = null!;
    public int default_tab_index = PROMOTION_TAP_INDEX;
    public ReuseGrid grid = null!;
    /// <summary>The tabs and the list; hidden while one of the clans is shown.</summary>
    public SceneObject main_obj = null!;
    public FIND find = new();
    public FRIEND friend = new();
    public UIPopupClans_Search_PR_Option pr_search_option = null!;

    /// <summary>When each type may be asked for again; ticks of the server's clock.</summary>
    readonly long[] _refreshTimes = new long[search_type.Length];
    /// <summary>The type that is shown, and that of the last search.</summary>
    int _listed = -1, _found = ByName;

    TypedList<SEARCH_CLAN_INFO> Rows => field ??= new(grid, Paint);
    UIWidgetHelper Widgets => Object.GetWidgetHelper();
    UIPopupClans_Info Info => (UIPopupClans_Info)root.menus[UIPopupClans.InfoMenu];

    public override string TitleKey => "clans.all";

    [Record]
    public class FIND
    {
        public SceneObject main = null!;
        public UITabs tabs = null!;
        public InputField input = null!;

        [Runtime] public string last_value = "";
    }

    /// <summary>Which of the player's friends are in a listed clan.</summary>
    [Record]
    public class FRIEND
    {
        public SceneObject main = null!;
        public ReuseGrid grid = null!;

        internal TypedList<Acquaintance> Cards => field ??= new(grid, (card, person) => UIPopupFriends.PaintPlayer(card, person));
    }

    protected override void Awake() => tabs.onSelect = SelectTab;

    public override void Open()
    {
        friend.main.Active = find.main.Active = false;
        main_obj.Active = true;
        pr_search_option.Init();
        pr_search_option.Close();
        base.Open();
        tabs.Select(UIPopupClans.IsOnlyInfoView ? SEARCH_TAP_INDEX : default_tab_index);
    }

    public override void Close()
    {
        find.main.Active = false;
        if (!main_obj.Active) ViewClanClose();
        base.Close();
    }

    public override bool Esc()
    {
        foreach (var open in (SceneObject[])[friend.main, find.main, pr_search_option.root])
        {
            if (!open.Active) continue;
            open.Active = false;
            return false;
        }
        if (main_obj.Active) return true;
        if (Info.Esc()) ViewClanClose();
        return false;
    }

    public override void UpdateProfile()
    {
        if (friend.main.Active) friend.Cards.Refresh();
        else if (!main_obj.Active) Info.UpdateProfile();
    }

    public void SelectTab(int index)
    {
        pr_search_option.button.Active = index == PROMOTION_TAP_INDEX;
        if (index == SEARCH_TAP_INDEX) ShowList(_found);
        else if (Services.clans.GetSearchClanCount(index) > 0)
        {
            ShowList(index);
            // What is held can be hours old. A choice of promoted clans is the player's own.
            if (index != PROMOTION_TAP_INDEX && IsDue(index)) Services.clans.RENEW_CLAN_RECOMMEND(index, () =>
            {
                NoteLoaded(index);
                if (_listed == index) ShowList(index, again: true);
            });
        }
        else
        {
            Rows.Await();
            Load(index);
        }
    }

    bool IsDue(int type) => SyncTimeControl.Instance.date_time_now >= _refreshTimes[type];
    void NoteLoaded(int type) => _refreshTimes[type] = SyncTimeControl.Instance.AddSecond(Settings.search_refresh_time);

    void Load(int type)
    {
        var service = Services.clans;
        if (type == PROMOTION_TAP_INDEX)
            service.LOAD_CLAN_SEARCH_LIST(type, pr_search_option.open_type.Value, pr_search_option.level.Value, pr_search_option.language.Value, Loaded, Failed);
        else if (type < ByName) service.LOAD_CLAN_RECOMMEND(type, Loaded, Failed);
        else service.LOAD_CLAN_SEARCH_LIST(find.last_value, type, Loaded, Failed);

        void Loaded()
        {
            if (service.GetSearchClanCount(type) > 0 || type >= ByName) NoteLoaded(type);
            ShowList(type);
        }

        // What is held is shown all the same; an empty list says why it is empty.
        void Failed()
        {
            ShowList(type);
            Rows.SayWhyEmpty(SocialService.Unreachable);
        }
    }

    void ShowList(int type, bool again = false)
    {
        _listed = type;
        Rows.SayWhyEmpty(WasSearched ? "clans.none_found" : "clans.not_searched");
        if (again) Rows.Update(Listed);
        else Rows.Show(Listed);
        ShowRefresh();
    }

    IEnumerable<SEARCH_CLAN_INFO> Listed => Services.clans.searches.Where(clan => clan.type == search_type[_listed]);

    bool WasSearched => _listed < ByName || find.last_value != "";

    void ShowRefresh()
    {
        bool isDue = IsDue(_listed);
        Widgets.SetActive("btn_refresh", WasSearched && isDue).SetActive("wdg_wait", WasSearched && !isDue)
            .SetCountdown("txt_wait", Deadline.ServerTicks(_refreshTimes[_listed], null), ShowRefreshButton);
    }

    void ShowRefreshButton() => Widgets.SetActive("btn_refresh", true).SetActive("wdg_wait", false);

    public void OnListRefresh()
    {
        if (IsDue(_listed)) Load(_listed);
    }

    void Paint(UIWidgetHelper row, SEARCH_CLAN_INFO clan)
    {
        var service = Services.clans;
        string post = GameDatabase.Instance.sentense.Find(sentence => sentence.id == clan.message_id)?.script ?? clan.message;
        row.SetClanMark("wdg_clan_mark", clan.icon).SetText("txt_name", clan.name).SetText("txt_desc", clan.HasMessage ? post : clan.desc)
            .SetActive("img_post", clan.HasMessage).SetText("txt_type", service.GetOpenType(clan.open))
            .SetText("txt_count", $"{clan.member_count}/{Settings.member_limit}").SetText("txt_level", clan.required_level)
            .SetText("txt_language", service.GetLanguage(clan.language)).SetActive("wdg_friends", clan.option[1])
            .SetText("txt_friends", clan.friend_ids.Count);
    }

    public void OnFindOpen()
    {
        find.tabs.Show(0);
        find.input.Text = "";
        find.main.Active = true;
        find.input.Focus();
    }

    public void OnFindClose() => find.main.Active = false;

    public void OnFind()
    {
        if (TextRules.Seen(find.input.Text) is not "" and var text) Search(text, find.tabs.Current == 0 ? ByName : ByTag);
        else Say("856 Write something first.");
    }

    /// <summary>Sent by the frame's shortcut. A name may also be a tag.</summary>
    public void Find(string tag) => Search(tag, ByName);

    void Search(string text, int type)
    {
        find.last_value = text;
        _found = type;
        find.main.Active = false;
        tabs.Show(SEARCH_TAP_INDEX);
        pr_search_option.button.Active = false;
        Load(type);
    }

    public void OnViewClan(SceneObject row) => ViewClan(Rows.ItemOf(row).tag);

    /// <summary>Shows one clan in place of the list; the player's own on its own tab.</summary>
    public void ViewClan(string tag)
    {
        var service = Services.clans;
        if (tag == service.GetClanTag()) root.SelectTab(UIPopupClans.InfoTab);
        else service.LOAD_CLAN_INFO_ID(tag, () =>
        {
            if (service.search_clan_infos.Find(entry => entry.info.tag == tag) is not { } found) Say("982 Clan not found.");
            else if (main.Active)
            {
                Info.SearchOpen(found.info, found.config, ViewClanClose);
                main_obj.Active = false;
            }
        }, INFO_LOAD.SEARCH);
    }

    public void ViewClanClose()
    {
        Info.Close();
        main_obj.Active = true;
        // The clan may be gone.
        Rows.Update(Listed);
    }

    /// <summary>The name of a mark ends in what it stands for.</summary>
    public void OnOptionTooltip(SceneObject mark)
    {
        string key = StringUtility.GetIndex(mark.Name) == 0 ? "924 Language" : "923 Level";
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get(key)).End().Show(mark, new(0, 40, 0));
    }

    public void OnOptionFriendOpen(SceneObject mark)
    {
        var ids = Rows.ItemOf(mark).friend_ids;
        friend.main.Active = true;
        friend.Cards.Show(Services.friends.me.friends.Where(one => ids.Contains(one.info.player_id)).Select(Acquaintance.Of));
    }

    public void OnOptionFriendClose() => friend.main.Active = false;
}

/// <summary>Narrows the list of the clans that recommend themselves.</summary>
public class UIPopupClans_Search_PR_Option : Component
{
    const string Any = "28 All";

    public SceneObject root = null!, button = null!;
    public UIPopupClans_Search search = null!;
    public OPTION open_type = new(), level = new(), language = new();

    bool is_inited;

    static GameSparksClans Clans => GameSparksContents.Instance.clans;

    [Record]
    public class OPTION
    {
        public Label label = null!;

        [Runtime] public int TempValue, Value, Min, Max;

        public void Next() => TempValue = TempValue < Max ? TempValue + 1 : Min;
        public void Prev() => TempValue = TempValue > Min ? TempValue - 1 : Max;
        public void Ready() => TempValue = Value;
        public void Save() => Value = TempValue;
        public void Show(string text) => label.Text = string.IsNullOrWhiteSpace(text) ? Localization.Get(Any) : text;

        internal void Begin(int min, int max, int value)
        {
            Min = min;
            Max = max;
            Value = Math.Clamp(value, min, max);
        }
    }

    public bool IsOpen => root.Active;

    public void Init()
    {
        if (!is_inited)
        {
            is_inited = true;
            open_type.Begin(-1, (int)OPEN_TYPE.REQUEST, -1);
            level.Begin(TownGlobalSetting.Instance.clan.min_level_limit, UserHelper.GetRankMax(), UserHelper.GetRank());
            language.Begin(0, GameDatabaseLanguage.LANGUAGES_LOCAL_NAME.Length - 1, Clans.GetLanguageIndex());
        }
        foreach (var option in (OPTION[])[open_type, level, language]) option.Ready();
    }

    public void Open()
    {
        Init();
        root.Active = true;
        Build();
    }

    public void Close() => root.Active = false;

    public void Build()
    {
        open_type.Show(Clans.GetOpenType(open_type.TempValue));
        level.Show($"{level.TempValue}");
        language.Show(Clans.GetLanguage(language.TempValue));
    }

    public void Save()
    {
        foreach (var option in (OPTION[])[open_type, level, language]) option.Save();
        Close();
        search.OnListRefresh();
    }

    public void OnNextOpenType() => Step(open_type, open_type.Next);
    public void OnPrevOpenType() => Step(open_type, open_type.Prev);
    public void OnNextLevel() => Step(level, level.Next);
    public void OnPrevLevel() => Step(level, level.Prev);
    public void OnNextLanguage() => Step(language, language.Next);
    public void OnPrevLanguage() => Step(language, language.Prev);

    /// <summary>Closed clans never recommend themselves.</summary>
    void Step(OPTION option, Action step)
    {
        do step();
        while (option == open_type && open_type.TempValue == (int)OPEN_TYPE.CLOSE);
        Build();
    }
}
