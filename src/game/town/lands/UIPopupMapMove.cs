using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>
/// The player's maps side by side: the way to each, and the one on which the game starts. It is the story that opens a map; one to which no
/// mission leads is prepared for gold instead.
/// </summary>
public class UIPopupMapMove : UIPopup
{
    public enum STATE { DISABLE = -1, PREPARING, WAIT, MISSION, ENABLE }

    const string Missions = "town_story_mission2";
    /// <summary>For each map, the branch of its notice marks.</summary>
    static readonly string[] Badges = ["map_resort", "map_cliff"];

    /// <summary>One for each map, named with its id.</summary>
    public SceneObject[] mapbuttons = [];
    public List<MAPINFO> mapInfos = [];

    /// <summary>What the preparation of a map costs: gold and minutes.</summary>
    [Record]
    public class MAPINFO
    {
        public int map_index, price, time;
        /// <summary>Its card shines once.</summary>
        public bool enable_recently;
    }

    static MapState Maps => UserHelper.GetMapStates();
    static long Now => SyncTimeControl.Instance.date_time_now;

    public static STATE StateOf(int map) => UserHelper.GetRank() < TownMap.Instance!.items[map].limit_level ? STATE.WAIT
        : Maps.FindMapState(map) switch { { opened: true } => STATE.ENABLE, { time: > 0 } => STATE.PREPARING, _ => STATE.MISSION };

    /// <summary>Its preparation is over, and it opens when the player next looks at the maps.</summary>
    public static bool IsPrepared(MapState.MAPDATA map) => map is { opened: false, time: > 0 } && Now >= map.time;

    MAPINFO? InfoOf(int map) => mapInfos.Find(info => info.map_index == map);
    MAPINFO? OfferFor(int map) => TownMap.Instance!.items[map].missions.Count == 0 ? InfoOf(map) : null;

    static int MissionOf(int map) => TownMap.Instance!.items[map].missions.Find(id => User.me.mission.Find(id) != null);
    static int MapOf(SceneObject button) => int.Parse(button.Name);

    public override void Open()
    {
        Refresh();
        Begin();
    }

    void Refresh()
    {
        foreach (var prepared in Maps.map_states.FindAll(IsPrepared))
        {
            Maps.Open(prepared.id, true);
            if (InfoOf(prepared.id) is { } info) info.enable_recently = true;
        }
        foreach (var button in mapbuttons) Refresh(button.GetWidgetHelper(), MapOf(button));
    }

    void Refresh(UIWidgetHelper card, int map)
    {
        var state = StateOf(map);
        bool open = state == STATE.ENABLE, here = map == SceneTown.map_id, start = map == Maps.start_map_id;
        card.SetActive("wdg_rank", open).SetActive("wdg_here", here).SetActive("btn_move", open && !here).SetImageGray("img_lobby", !open)
            .SetActive("btn_start", open).SetActive("img_pin_on", start)
            .SetActive("wdg_level_lock", state == STATE.WAIT)
            .SetText("txt_level", Localization.Format("land.level", TownMap.Instance!.items[map].limit_level))
            .SetActive("txt_story", state is STATE.MISSION or STATE.PREPARING)
            .SetActive("btn_mission", state == STATE.MISSION && MissionOf(map) > 0 && UIFeatureButton.Exists(Missions));
        card.SetActive("img_light", open && InfoOf(map) is { enable_recently: true });
        if (open && InfoOf(map) is { } info) info.enable_recently = false;
        ShowPreparation(card, map, state);
        ShowWaiting(card, map);
        var ranks = GameDatabase.Instance.map_deco_scores[map];
        int rank = Math.Max(1, UserHelper.GetTownRank(map)), exp = UserHelper.GetTownExp(map);
        if (!open || ranks.Find(row => row.rank == rank) is not { } reached) return;
        var next = ranks.Find(row => row.rank == rank + 1);
        card.SetAtlasImage("img_icon_back", reached.back_resource).SetAtlasImage("img_icon_front", reached.front_resource)
            .SetText("txt_rank", reached.name)
            .SetText("txt_value", next == null ? Localization.Get("218 MAX") : $"{exp:N0}/{next.exp:N0}");
        card.GetObject("slider_rank")!.Get<Slider>()!.Value = next == null ? 1 : Math.Clamp((float)exp / next.exp, 0, 1);
    }

    /// <summary>A shortcut to each building of the other map where something waits.</summary>
    static void ShowWaiting(UIWidgetHelper card, int map)
    {
        var badges = BadgeBuilder.Find(Badges[map])?.childs ?? [];
        var waiting = badges.OfType<BadgeMapWork>().Where(badge => badge.GetValue() > 0).ToList();
        card.SetActive("img_waiting", waiting.Count > 0);
        card.GetObject("wdg_shortcuts")!.Get<UIRepeater>()!.Show(waiting, (shortcut, badge) =>
        {
            shortcut.Name = $"{badge.Building}";
            var building = TOWN.Maps.Find(place => place.Map == map && place.Index == badge.Building);
            shortcut.SetAtlasImage("img_icon", AssetHelper.GetResource(building?.Data.id ?? 0));
        });
    }

    void ShowPreparation(UIWidgetHelper card, int map, STATE state)
    {
        var offer = OfferFor(map);
        bool offered = state == STATE.MISSION && offer != null, running = state == STATE.PREPARING;
        long duration = (offer?.time ?? 0) * TimeSpan.TicksPerMinute;
        card.SetText("txt_story", Localization.Get(running ? "map.preparing" : offered ? "map.way" : "map.story"))
            .SetActive("img_closed", state == STATE.MISSION && !offered)
            .SetActive("btn_prepare", offered).SetText("txt_price", $"{offer?.price:N0}")
            .SetActive("wdg_duration", offered).SetText("txt_duration", StringUtility.toTime(duration))
            .SetActive("wdg_preparing", running);
        if (!running) return;
        var countdown = card.GetObject("wdg_preparing")!.GetBelow<UISpeedUp>()!;
        countdown.log = cash => Cash.Record(cash, "UIPopupQuickTime", this).Send(immediate: true);
        countdown.Show(Maps.FindMapState(map).time, duration, () => PrepareUntil(map, Now), Refresh);
    }

    static void PrepareUntil(int map, long end) => (Maps.FindMapState(map).time, Maps.isChanged) = (end, true);

    public void MapPurchase(SceneObject button)
    {
        int map = MapOf(button);
        if (StateOf(map) != STATE.MISSION || OfferFor(map) is not { } offer || !AssetHelper.CheckCurrency(KZMType.Gold, offer.price)) return;
        UIPopupMessageCurrencySystem.Set(Localization.Get("490 Map preparation"), "map",
            Localization.Get("17 Open it for this price?"), new(KZMType.Gold, offer.price), () =>
        {
            GameEvent.Publish(GOLD_USE, count: offer.price);
            PrepareUntil(map, Now + offer.time * TimeSpan.TicksPerMinute);
            Refresh();
        });
    }

    public void MoveMap(SceneObject button)
    {
        int map = MapOf(button);
        if (map == SceneTown.map_id) return;
        if (StateOf(map) != STATE.ENABLE) UIToast.Message(Localization.Get("1680 This island is not open yet."));
        else TOWN.Maps.AskToGo(map);
    }

    /// <param name="shortcut">Named with the building's instance index.</param>
    public void OnMoveToBuilding(SceneObject button, SceneObject shortcut)
    {
        int map = MapOf(button);
        long building = long.Parse(shortcut.Name);
        if (map != SceneTown.map_id) Ask("451 Notice", "1513 Go to the other island to...", () => TOWN.Maps.Go(map, building));
    }

    public void SelectStartMap(SceneObject button)
    {
        int map = MapOf(button);
        if (IsTutorial || StateOf(map) != STATE.ENABLE || map == Maps.start_map_id) return;
        Ask("1400 Notice", map == 0 ? "1396 Start the game on Sunmere?" : "1397 Start the game on Coral Hill?", () =>
        {
            Maps.start_map_id = map;
            Maps.isChanged = true;
            Refresh();
            UIToast.Message(Localization.Get(map == 0 ? "1401 You now start on Sunmere." : "1402 You now start on Coral Hill."));
        });
    }

    public void OnGoMission(SceneObject button)
    {
        Close();
        UIPopupRoot.Instance.Open(Missions, MissionOf(MapOf(button)));
    }

    static void Ask(string title, string question, Action yes) =>
        UIPopupMessageSystem.Set(Localization.Get(title), null, Localization.Get(question), UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, yes);
}

/// <summary>The mark on the HUD's map button: the player has the level for a map that is not open yet, or its preparation is over.</summary>
public class UIWidgetMapChange : Component
{
    public SceneObject mark = null!;

    MapState.MAPDATA? workingMap;

    protected override void Start() => GameEvent.Receive(LOAD_COMPLETE, RANK_UP, CHAPTER_NEXT).Select(_ => 0).Merge(GameEvent.onPageCenterOpen)
        .Subscribe(_ => UpdateMark()).AddTo(this);

    protected override void OnEnable() => UpdateMark();

    public void UpdateMark()
    {
        // There is no other map to speak of before its land can be opened.
        Get<Engine.Widget>()!.Alpha = GameDatabase.Instance.land_open is [var first, ..] && UserHelper.GetRank() < first.rank ? 0 : 1;
        mark.Active = Enumerable.Range(0, UserHelper.GetMapCount()).Any(map => UIPopupMapMove.StateOf(map) == UIPopupMapMove.STATE.MISSION);
        workingMap = UserHelper.GetMapStates().map_states.Find(map => map is { opened: false, time: > 0 });
    }

    protected override void Update()
    {
        if (workingMap != null && UIPopupMapMove.IsPrepared(workingMap))
        {
            mark.Active = true;
            workingMap = null;
        }
    }
}

/// <summary>Gives its widget the colours of the map that is shown; white on a map that it has none for.</summary>
public class UIWidgetMapStyle : Component
{
    public enum MAP { Tropical, Cliff }
    public enum TYPE { SpriteBackground, SpriteGradient, LabelColor, LabelEffectColor }

    public TYPE type;
    public List<ITEM> items = [];

    [Record]
    public class ITEM
    {
        public MAP map;
        public Color[] colors = [];
    }

    protected override void Start() => GameEvent.onLoadComplete.Subscribe(_ => OnEnable()).AddTo(this);

    protected override void OnEnable()
    {
        var colors = items.Find(item => (int)item.map == SceneTown.map_id)?.colors ?? [Color.White];
        if (type == TYPE.LabelEffectColor) Get<Label>()!.EffectColor = colors[0];
        else Get<Engine.Widget>()!.Color = colors[0];
        if (type == TYPE.SpriteGradient) Get<Sprite>()!.LowerColor = colors[^1];
    }
}
