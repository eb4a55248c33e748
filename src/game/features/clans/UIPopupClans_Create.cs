using Engine;
using static GameSparksClans;

namespace TOWN;

/// <summary>The form by which a clan is founded, and later changed. Its mark is put together on a page of its own.</summary>
public class UIPopupClans_Create : UIPopupClans.MENU
{
    public CREATE create = new();

    public override string TitleKey => create.IS_MODIFY ? "clans.edit" : "clans.found";

    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static GameSparksClansLeague League => Services.clans_league;
    static CLAN_INFO Mine => Services.clans.clan_info;

    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    [Record]
    public class CREATE
    {
        /// <summary>The player's clan is changed; its name is not, that has a window of its own.</summary>
        [Runtime] public bool IS_MODIFY;
        /// <summary>The form, and the page on which the mark is put together.</summary>
        public SceneObject info_main = null!, icon_main = null!;
        public InputField title = null!, desc = null!;
        public UIRepeater color_tab = null!;

        /// <summary>Ids of the mark's layers, and the position of the colour row.</summary>
        [Runtime] public int icon_0, icon_1, icon_2, color;
        [Runtime] public int type, limit_level, language;

        public List<int> Icon
        {
            get => [icon_0, icon_1, icon_2, color];
            set
            {
                icon_0 = value[0];
                icon_1 = value[1];
                icon_2 = value[2];
                color = value[3];
            }
        }
    }

    /// <summary>The mark as it was when its page was opened.</summary>
    List<int> _backup = [];

    static List<int> Styles => Tables.club_mark_style.ConvertAll(row => row.id);
    static List<int> Symbols => Tables.club_mark_symbol.ConvertAll(row => row.id);
    static List<int> Patterns => Tables.club_mark_pattern.ConvertAll(row => row.id);

    protected override void Awake() => create.desc.Change.Add(ShowChanges);

    public override void Open()
    {
        create.info_main.Active = true;
        create.icon_main.Active = false;
        if (create.IS_MODIFY) Take(Mine.desc, Mine.icon, Mine.open, Mine.limit_level, Mine.language);
        else Take("", [Styles[0], Symbols[0], Patterns[0], 0], (int)OPEN_TYPE.OPEN, Settings.min_level_limit, Services.clans.GetLanguageIndex());
        create.title.Text = create.IS_MODIFY ? Mine.name : "";
        create.title.Object.Active = !create.IS_MODIFY;
        Widgets.SetActive("img_name_lock", create.IS_MODIFY).SetText("txt_locked_name", Mine.name)
            .SetActive("btn_create", !create.IS_MODIFY).SetActive("btn_edit_save", create.IS_MODIFY)
            .SetPrice("btn_create", KZMType.Gold, Settings.create_cost)
            .SetActive("img_mark_new", create.IS_MODIFY && League.news.IsNewIcon());
        Build();
        base.Open();
    }

    void Take(string desc, List<int> icon, int type, int limit_level, int language)
    {
        create.desc.Text = desc;
        create.Icon = icon;
        create.type = type;
        create.limit_level = limit_level;
        create.language = language;
    }

    public override bool Esc()
    {
        if (create.icon_main.Active) OnEditIconBack();
        else if (create.IS_MODIFY) root.StartSelectTab();
        else return true;
        return false;
    }

    void Build()
    {
        Widgets.SetText("txt_type", Services.clans.GetOpenType(create.type)).SetText("txt_limit_level", create.limit_level)
            .SetText("txt_language", Services.clans.GetLanguage(create.language)).SetClanMark("wdg_form_mark", create.Icon);
        ShowChanges();
    }

    bool IsIconChange => !create.Icon.SequenceEqual(Mine.icon);
    bool IsInfoChange => create.desc.Text != Mine.desc || create.type != Mine.open || create.limit_level != Mine.limit_level
        || create.language != Mine.language;

    /// <summary>The save buttons are in colour only while there is something to save.</summary>
    void ShowChanges() => Widgets.SetImageGray("btn_edit_save", !IsIconChange && !IsInfoChange);

    static int Step(int value, int least, int most, int by) =>
        value + by > most ? least : value + by < least ? most : value + by;

    public void OnNextType() => StepType(1);
    public void OnPrevType() => StepType(-1);
    public void OnNextLimitLevel() => StepLevel(1);
    public void OnPrevLimitLevel() => StepLevel(-1);
    public void OnNextLanguage() => StepLanguage(1);
    public void OnPrevLanguage() => StepLanguage(-1);

    void StepType(int by)
    {
        create.type = Step(create.type, 0, (int)OPEN_TYPE.REQUEST, by);
        Build();
    }

    void StepLevel(int by)
    {
        create.limit_level = Step(create.limit_level, Settings.min_level_limit, root.MAX_LEVEL, by);
        Build();
    }

    void StepLanguage(int by)
    {
        create.language = Step(create.language, 0, GameDatabaseLanguage.LANGUAGES_LOCAL_NAME.Length - 1, by);
        Build();
    }

    public void OnEditIcon()
    {
        _backup = create.Icon;
        create.info_main.Active = false;
        create.icon_main.Active = true;
        root.BackSpriteChange(false);
        bool hasNews = create.IS_MODIFY && League.news.IsNewIcon();
        Widgets.SetActive("img_style_new", hasNews).SetActive("img_mark_new", false);
        if (hasNews) League.news.ReleaseNewIcon();
        BuildMark();
    }

    void BuildMark()
    {
        Row("wdg_style", Styles, create.icon_0, "929 Shape");
        Row("wdg_symbol", Symbols, create.icon_1, "930 Symbol");
        Row("wdg_pattern", Patterns, create.icon_2, "931 Pattern");
        bool isLocked = !League.IsStyleAbleCheck(create.icon_0);
        Widgets.SetActive("img_lock", isLocked).SetClanMark("wdg_mark", create.Icon).SetImageGray("btn_icon_save", isLocked);
        create.color_tab.Show(Tables.club_mark_color.Index(), (swatch, row) => swatch
            .SetImageColor("img_pattern_color", ClanPalette(row.Item.pattern_color)).SetImageColor("img_symbol_color", ClanPalette(row.Item.symbol_color))
            .SetActive("img_chosen", row.Index == create.color).Object.Name = $"color_{row.Index}");

        void Row(string row, List<int> ids, int chosen, string key) => Widgets.SetText($"txt_{row[4..]}",
            $"{Localization.Get(key)} {ids.IndexOf(chosen) + 1}/{ids.Count}");
    }

    static Color ClanPalette(int index) => ColorPool.Instance.clan.color_list.Get(index, Color.White);

    public void OnNextIconStyle() => StepIcon(ref create.icon_0, Styles, 1);
    public void OnPrevIconStyle() => StepIcon(ref create.icon_0, Styles, -1);
    public void OnNextIconSymbol() => StepIcon(ref create.icon_1, Symbols, 1);
    public void OnPrevIconSymbol() => StepIcon(ref create.icon_1, Symbols, -1);
    public void OnNextIconPattern() => StepIcon(ref create.icon_2, Patterns, 1);
    public void OnPrevIconPattern() => StepIcon(ref create.icon_2, Patterns, -1);

    void StepIcon(ref int layer, List<int> ids, int by)
    {
        layer = ids[Step(ids.IndexOf(layer), 0, ids.Count - 1, by)];
        BuildMark();
    }

    public void OnSelectIconColor(SceneObject swatch)
    {
        create.color = StringUtility.GetIndex(swatch.Name);
        BuildMark();
    }

    public void OnSaveEditIcon()
    {
        if (!League.IsStyleAbleCheck(create.icon_0)) Say("1314 Needs a higher league.");
        else LeaveMark();
    }

    public void OnEditIconBack()
    {
        create.Icon = _backup;
        LeaveMark();
    }

    void LeaveMark()
    {
        create.icon_main.Active = false;
        create.info_main.Active = true;
        root.BackSpriteChange(!create.IS_MODIFY);
        Build();
    }

    public void OnCreateClan()
    {
        var cost = new CostData(KZMType.Gold, Settings.create_cost);
        string name = TextRules.Seen(create.title.Text);
        if (!GameSparksClans.CheckLevel()) return;
        if (name == "") Say("973 Enter a name.");
        else if (Services.clans.IsJoinClan()) Say("956 Already in a clan.");
        else if (ClanTexts.Check(name, ClanTexts.ShortestName, ClanTexts.LongestName, isMessage: true)
            && ClanTexts.Check(create.desc.Text, 0, Settings.notice_string_limit, isMessage: true) && AssetHelper.CheckCurrency(cost))
            Services.clans.ClanCreate(name, create.desc.Text, create.type, create.limit_level, create.language, create.Icon, () =>
            {
                GameEvent.Use(cost);
                Services.save.SaveNow();
                root.RefreshTab();
                root.TabLockSetting();
                root.StartSelectTab();
                Say("1013 Clan created.");
            });
    }

    public void OnSaveClanInfo()
    {
        if (!create.IS_MODIFY || !Services.clans.ClanEditable(Mine.MyGrade())) return;
        if (!ClanTexts.Check(create.desc.Text, 0, Settings.notice_string_limit, isMessage: true)) return;
        if (!IsIconChange && !IsInfoChange) root.SelectTab(UIPopupClans.InfoTab);
        else if (!League.IsStyleAbleCheck(create.icon_0)) Say("1314 Needs a higher league.");
        else if (Services.clans.promotion.CanSend) Save();
        else UIPopupMessageSystem.Set(Localization.Get("678 Notice"), null, Localization.Get("1487 The promotion ends. Save..."),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, Save);
    }

    void Save() => Services.clans.ClanUpdate(TextRules.Seen(create.desc.Text), create.type, create.limit_level, create.language, create.Icon,
        () => root.SelectTab(UIPopupClans.InfoTab));
}
