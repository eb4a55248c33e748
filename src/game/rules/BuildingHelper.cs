using System.Numerics;
using Engine;
using TOWN;
using USER;

/// <summary>
/// The rules that shops, storage and edit mode ask before they place, count, price or show a building. An id without a record is no error:
/// each rule has an answer for it.
/// </summary>
public static partial class BuildingHelper
{
    const int ShardOffset = 30_000, ShardRoutes = 9;

    static readonly string[] RouteNames =
    [
        "728 Alchemy shop", "729 Market place", "730 Waterfall boxes", "731 Clan shop", "732 Package", "1457 Treasure cave", "1331 Special",
        "118 Missions", "1413 Renovate", "1543 Event island", "1544 Magic pot", "1547 Daily gifts", "1545 Shards", "hud.offers",
        "1561 Star fall", "2073 Pass",
    ];
    static readonly string[] DetailNames = ["148 Order bonus", "149 Tip chance", "150 Daily gold", "47 Upgrade", "146 Size", "147 Style"];
    static readonly Dictionary<int, List<BuildingDecoData>> CACHE_STORE_BUILDING_DECO = [];

    static BuildingHelper() => World.Emptied += CACHE_STORE_BUILDING_DECO.Clear;

    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static BuildingData? Record(int id) => GameDatabaseSearch.Building(id);

    /// <summary>The kind that the thousands of an id tell. Services and decorations have two ranges each, which count as one.</summary>
    public static KZMBuilding GetCategory(int id) => (KZMBuilding)((id > 10_000_000 ? id % 100_000 : id) / 1000 & 0xff) switch
    {
        KZMBuilding.SERVICE2 => KZMBuilding.SERVICE,
        KZMBuilding.DECO2 => KZMBuilding.DECO,
        var kind => kind,
    };

    public static KZMBuilding GetCategoryForMainCategory(int main) => main switch
    {
        1 => KZMBuilding.PRODUCT,
        2 or 3 => KZMBuilding.SERVICE,
        4 or 5 => KZMBuilding.DECO,
        6 => KZMBuilding.RESERVED_1,
        7 => KZMBuilding.RESERVED_2,
        8 => KZMBuilding.OBSTACLE,
        9 => KZMBuilding.SPECIAL,
        _ => KZMBuilding.BASE,
    };

    /// <summary>Only decorations can be built without a limit.</summary>
    public static bool hasLimited(int main, int sub) => main != 4;
    public static bool hasLimited(int id) => GetCategory(id) != KZMBuilding.DECO;

    public static int GetLevel(int id) => Record(id)?.level ?? 0;
    public static int[] GetSize(int id) => Record(id) is { } record ? [record.x, record.y] : [1, 1];
    public static int GetTownExp(int id) => Record(id)?.town_exp ?? 0;
    public static int GetSubCategory(int id) => Record(id)?.sub_category ?? 0;
    public static int GetGrade(int id) => Record(id)?.grade ?? 1;
    public static bool GetBuyable(int id) => Record(id)?.view ?? false;
    public static int GetBuildingInventoryUnitCount(int id) => Record(id)?.inventory_unit_count ?? 0;
    public static bool IsSpecial(int id) => GameDatabaseSearch.BuildingSpecial(id) != 0;
    public static bool IsPreviewAvailable(int id) => false;
    public static bool IsPreviewAvailable(BuildingData data) => false;

    /// <summary>The layer of the grid that a category occupies; things on different layers can share a tile.</summary>
    public static int GetLayer(int main, int sub) => (main, sub) switch
    {
        (4 or 5, 3) => 1,
        (9, 9) => 2,
        _ => 0,
    };

    public static int GetShardToBuilding(int id) => GameDatabaseSearch.BuildingShard(id)?.building ?? 0;
    public static int GetBuildingToShard(int id) => id + ShardOffset;

    /// <summary>A flag for each route by which a building or a shard can be got. It is the table's own list.</summary>
    public static List<bool> GetSource(int id) =>
        id.Is(KZMType.Building) ? Record(id)?.sources ?? [] : id.Is(KZMType.Shard) ? GetShardSource(id) : [];
    public static List<bool> GetShardSource(int id) => GameDatabaseSearch.BuildingShard(id)?.sources ?? [];

    /// <summary>Shows the icons of the routes that lead to a building or a shard, and hides the others.</summary>
    public static void SetRoute(int id, IReadOnlyList<SceneObject?> icons) => ShowRoutes(GetSource(id), icons);
    public static void SetRoute(int id, UIWidgetHelper widgets) => ShowRoutes(GetSource(id), widgets, RouteNames.Length);
    public static void SetShardRoute(int id, IReadOnlyList<SceneObject?> icons) => ShowRoutes(GetShardSource(id), icons);
    public static void SetShardRoute(int id, UIWidgetHelper widgets) => ShowRoutes(GetShardSource(id), widgets, ShardRoutes);

    static void ShowRoutes(List<bool> routes, UIWidgetHelper widgets, int count) =>
        ShowRoutes(routes, [.. Enumerable.Range(0, Math.Max(count, routes.Count)).Select(route => widgets.GetObject("img_back_resource_" + route))]);

    static void ShowRoutes(List<bool> routes, IReadOnlyList<SceneObject?> icons)
    {
        for (int route = 0; route < icons.Count; route++)
        {
            var icon = icons[route];
            if (icon != null) icon.Active = routes.Get(route);
        }
    }

    public static string GetRouteName(int index) => RouteNames.Get(index) is { } key ? Texts.Get(key) : "";
    public static string GetDetailName(int index) => DetailNames.Get(index) is { } key ? Texts.Get(key) : "";

    /// <summary>The decorations of a page of the shop. The list is shared.</summary>
    public static List<BuildingDecoData> GetDecoBuildingListForStore(int sub_category) =>
        CACHE_STORE_BUILDING_DECO.TryGetValue(sub_category, out var known)
            ? known
            : CACHE_STORE_BUILDING_DECO[sub_category] = Tables.building_decos.FindAll(deco => deco.store_sub_category == sub_category);

    /// <summary>In the power-saving mode, stills all that moves on a model, but for objects whose name begins with a star.</summary>
    public static void LowBatteryMode(SceneObject model)
    {
        if (Option.Instance.graphic_level > 0) return;
        foreach (var part in model.GetAllBelow<Component>(inactive: true).Where(part => !part.Name.StartsWith('*')))
        {
            if (part is Particles) part.Object.Active = false;
            else if (part is Poser) part.Enabled = false;
        }
    }

    /// <summary>Where a building must go because an open mission of the opening says so.</summary>
    public static bool GetLocationByMission(int id, out Vector2 position)
    {
        var location = TownTutorial.Instance?.location.Find(one => one.building == id && User.me.mission.Find(one.mission)?.IsComplete() == false);
        position = location?.position ?? default;
        return location != null;
    }

    /// <summary>A slot of the service building with this instance index.</summary>
    public static ServiceSlotBase? FindServiceSlot(long index, int slot)
    {
        foreach (var entry in SceneTownGroup.Instance.service_order.GetComponent<TOWN.ECS.BuildingWorkServiceOrder>())
            if (entry.work != null && entry.work.building.Index == index) return entry.work.slots.Get(slot);
        return null;
    }
}
