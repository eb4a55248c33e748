using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>The player's maps side by side: the way to each, and the one on which the game starts. It is the story that opens a map.</summary>
public class UIPopupMapMove : UIPopup
{
    public enum STATE { DISABLE = -1, PREPARING, WAIT, MISSION, ENABLE }

    const string Missions = "town_story_mission2";

    /// <summary>One for each map, named with its id.</summary>
    public SceneObject[] mapbuttons = [];

    static MapState Maps => UserHelper.GetMapStates();

    public static STATE StateOf(int map) =>
        UserHelper.GetRank() < TownMap.Instance!.items[map].limit_level ? STATE.WAIT : Maps.FindMapState(map).opened ? STATE.ENABLE : STATE.MISSION;

    static int MissionOf(int map) => TownMap.Instance!.items[map].missions.Find(id => User.me.mission.Find(id) != null);
    static int MapOf(SceneObject button) => int.Parse(button.Name);

    public override void Open()
    {
        Refresh();
        Begin();
    }

    void Refresh()
    {
        foreach (var button in mapbuttons) Refresh(button.GetWidgetHelper(), MapOf(button));
    }

    static void Refresh(UIWidgetHelper card, int map)
    {
        var state = StateOf(map);
        bool open = state == STATE.ENABLE, here = map == SceneTown.map_id, start = map == Maps.start_map_id;
        card.SetActive("wdg_rank", open).SetActive("wdg_here", here).SetActive("btn_move", open && !here).SetImageGray("img_lobby", !open)
            .SetActive("btn_start", open).SetActive("img_pin_on", start)
            .SetActive("wdg_level_lock", state == STATE.WAIT)
            .SetText("txt_level", Localization.Format("land.level", TownMap.Instance!.items[map].limit_level))
            .SetActive("txt_story", state == STATE.MISSION)
            .SetActive("btn_mission", state == STATE.MISSION && MissionOf(map) > 0 && UIFeatureButton.Exists(Missions));
        var ranks = GameDatabase.Instance.map_deco_scores[map];
        int rank = Math.Max(1, UserHelper.GetTownRank(map)), exp = UserHelper.GetTownExp(map);
        if (!open || ranks.Find(row => row.rank == rank) is not { } reached) return;
        var next = ranks.Find(row => row.rank == rank + 1);
        card.SetAtlasImage("img_icon_back", reached.back_resource).SetAtlasImage("img_icon_front", reached.front_resource)
            .SetText("txt_rank", reached.name)
            .SetText("txt_value", next == null ? Localization.Get("218") : $"{exp:N0} / {next.exp:N0}");
        card.GetObject("slider_rank")!.Get<Slider>()!.Value = next == null ? 1 : Math.Clamp((float)exp / next.exp, 0, 1);
    }

    public void MoveMap(SceneObject button)
    {
        int map = MapOf(button);
        if (map == SceneTown.map_id) return;
        if (StateOf(map) != STATE.ENABLE) UIToast.Message(Localization.Get("1680"));
        else Ask("451", map == 0 ? "1394" : "1395", () => UIWidgetMission.MapMove(map));
    }

    public void SelectStartMap(SceneObject button)
    {
        int map = MapOf(button);
        if (IsTutorial || StateOf(map) != STATE.ENABLE || map == Maps.start_map_id) return;
        Ask("1400", map == 0 ? "1396" : "1397", () =>
        {
            (Maps.start_map_id, Maps.isChanged) = (map, true);
            Refresh();
            UIToast.Message(Localization.Get(map == 0 ? "1401" : "1402"));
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

/// <summary>The mark on the HUD's map button: the player has the level for a map that is not open yet.</summary>
public class UIWidgetMapChange : Component
{
    public SceneObject mark = null!;

    protected override void Start() => GameEvent.Receive(LOAD_COMPLETE, RANK_UP, CHAPTER_NEXT).Subscribe(_ => UpdateMark()).AddTo(this);
    protected override void OnEnable() => UpdateMark();

    public void UpdateMark() =>
        mark.Active = Enumerable.Range(0, UserHelper.GetMapCount()).Any(map => UIPopupMapMove.StateOf(map) == UIPopupMapMove.STATE.MISSION);
}
