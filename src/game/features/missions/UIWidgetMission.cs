using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The missions on the HUD, of which none is shown yet, and the way to the place where a subject is done.</summary>
public class UIWidgetMission : Component
{
    /// <summary>As the map of a request: wherever the player is.</summary>
    public const int AnyMap = 999;
    const int WaterfallId = 50933;

    public static int MAIN_MISSION_ID = -1;
    /// <summary>A request that waits for the other map.</summary>
    public static MissionData.SUBJECT? change_map_shortcuts;

    static SceneTown Town => SceneTown.Instance;
    static int OtherMap => 1 - SceneTown.map_id;

    protected override void Awake()
    {
        Broker.Receive<MissionData.SUBJECT>().Subscribe(Shortcuts).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => Resume()).AddTo(this);
    }

    public static MissionData.SUBJECT WayToGoods(int id) => new() { behaviour = GOODS_OBTAIN, target = id, map = AnyMap };

    /// <summary>Whether there is a place to go to. Only then is the way offered.</summary>
    public static bool Leads(MissionData.SUBJECT s) => Town != null && SceneTown.owner && (PlaceOf(s) != null || IsOnOtherMap(s));

    /// <summary>Clears the screen and asks for the way.</summary>
    public static void Follow(MissionData.SUBJECT s)
    {
        SceneTown.BuildingLandUnselect();
        UIPopupRoot.Instance.Close();
        UIPageManager.Instance.Default();
        Broker.Publish(s);
    }

    public static void MapMove(int map_id)
    {
        if (map_id == SceneTown.map_id) return;
        SceneTownTimeOfDay.Instance.run = false;
        (SceneTown.default_page, SceneTown.first_look_building_index) = (0, 0);
        SceneLoader.Instance.LoadTown(map_id, true);
    }

    static int BuildingFor(MissionData.SUBJECT s) => s.behaviour switch
    {
        GOODS_ORDER or GOODS_OBTAIN or GOODS_COUNT => GameDatabaseSearch.Maker(s.target)?.id ?? 0,
        RANDOM_BOX_OPEN or RANDOM_BOX_OPEN_ALL => WaterfallId,
        _ => 0,
    };

    static BuildingBase? PlaceOf(MissionData.SUBJECT s) => Town.FindBuilding(BuildingFor(s));

    static bool IsOnOtherMap(MissionData.SUBJECT s) => s.use_map_move
        ? s.map == OtherMap && BuildingFor(s) != 0
        : UserHelper.GetTown(OtherMap).IsContain($"{BuildingFor(s)}") && UIPopupMapMove.StateOf(OtherMap) == UIPopupMapMove.STATE.ENABLE;

    static void Shortcuts(MissionData.SUBJECT s)
    {
        if (PlaceOf(s) is { } building) Show(building, s);
        else if (IsOnOtherMap(s))
        {
            change_map_shortcuts = s;
            MapMove(OtherMap);
        }
        else UIToast.Message(Localization.Get("673"));
    }

    static void Show(BuildingBase building, MissionData.SUBJECT s)
    {
        UIPopupFactoryBase.PointAt(building, s.target);
        Town.Focus(building);
        if (building.data is BuildingProductData) Town.BuildingSelect(building);
        else Town.FocusBuildIndex(building.Index);
    }

    static void Resume()
    {
        if (change_map_shortcuts is { } waiting && PlaceOf(waiting) is { } building) Show(building, waiting);
        change_map_shortcuts = null;
    }
}
