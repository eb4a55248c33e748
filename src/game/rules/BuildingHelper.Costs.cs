using TOWN;
using USER;
using STATE = TOWN.BuildingWorkServiceBuilding.STATE;

// What the next copy of a building costs, and the upgrades of service buildings and factories.
public static partial class BuildingHelper
{
    /// <summary>The price of the next copy for a player who owns so many. A service building without a price scale has none.</summary>
    public static CostData? GetBuildCost(BuildingData data, int count, bool origin = false) => GetCategory(data.id) switch
    {
        KZMBuilding.PRODUCT when count > 0 && data is BuildingProductData { extend_costs.Count: > 0 } product =>
            product.extend_costs.GetElementOrLast(count - 1),
        KZMBuilding.SERVICE => Scaled(data, CostScale(data.First), count),
        _ => data.cost,
    };

    /// <summary>The same by id. A service building is priced by the scale of this very id, not by that of its first step.</summary>
    public static CostData? GetBuildCost(int id, int count, bool origin = false) => GetCategory(id) switch
    {
        KZMBuilding.PRODUCT => Record(id) is BuildingProductData product ? GetBuildCost(product, count) : Unaffordable(),
        KZMBuilding.SERVICE => CostScale(id) is { } scale ? Scaled(Record(id) as BuildingServiceData, scale, count) ?? Unaffordable() : null,
        _ => Record(id)?.cost,
    };

    static CostData Unaffordable() => new(KZMType.BlueStone, int.MaxValue);
    static ServiceCostData? CostScale(int id) => Tables.service_cost.Find(scale => scale.id == id);

    static CostData? Scaled(BuildingData? data, ServiceCostData? scale, int count) =>
        data != null && scale?.list.FindLast(step => step.count <= count) is { } step
            ? new(data.cost.type, (int)(step.value * data.cost.count))
            : null;

    static BuildingServiceUpgradeData? UpgradeStep(int id) => Tables.building_service_upgrades.Find(step => step.id == id);

    /// <summary>The step after the one that this building is; null at the end of its line.</summary>
    public static BuildingServiceUpgradeData? GetNextServiceBuildingUpgrade(int id, int step = 0) =>
        UpgradeStep(id) is { } now ? Tables.building_service_upgrades.Find(next => next.group == now.group && next.step == now.step + 1) : null;

    public static BuildingServiceUpgradeData? GetLasttServiceBuildingUpgrade(int id) => GetServiceBuildingUpgradeList(id).LastOrDefault();

    /// <summary>-1 for a building that is no step of a line.</summary>
    public static int GetServiceBuildingUpgradeGroup(int id) => UpgradeStep(id)?.group ?? -1;

    public static List<BuildingServiceUpgradeData> GetServiceBuildingUpgradeList(int id) =>
        UpgradeStep(id) is { } now ? [.. Tables.building_service_upgrades.Where(step => step.group == now.group).OrderBy(step => step.step)] : [];

    public static int GetServiceBuildingCloseSales(int player_rank, int upgrade_step, int quality) => quality;

    /// <summary>Whether a service building should call for attention: it has closed, or its upgrade can be begun or finished.</summary>
    public static bool GetServiceBuildingNoticeable(BuildingWorkServiceBuilding work)
    {
        if (work.state is not (STATE.OPEN or STATE.UPGRADE_COMPLETE)) return work.state != STATE.UPGRADE;
        if (work.upgrade_data is not { } pending) return false;
        if (UIWidgetQuickButtons.HasBuildingUpgradeNotice(UIWidgetQuickButtons.GetServiceBuildingSaveValue(work))) return false;
        if (work.state == STATE.UPGRADE_COMPLETE) return AssetHelper.HaveItem(pending.materials);
        return GetNextServiceBuildingUpgrade(work.building.ID) is { } next && UserHelper.GetRank() >= pending.rank && User.me.info.Coin >= next.gold;
    }

    /// <summary>Whether the player holds the materials of a factory's next upgrade and has not been told so.</summary>
    public static bool GetFactoryBuildingNoticeable(BuildingData data)
    {
        if (UIWidgetQuickButtons.HasBuildingUpgradeNotice(UIWidgetQuickButtons.GetFactoryBuildingSaveValue(data))) return false;
        var upgrade = User.me.building_upgrade.GetUpgrade(data.id);
        return upgrade?.RANK_DATA?.materials.Get(upgrade.GetIndex()) is { } step && AssetHelper.HaveItem(step.list);
    }

    public static int GetServiceRecipeSlotCount(int rank)
    {
        var rows = TownGlobalSetting.Instance.service.recipe_slot_counts;
        return (Array.FindLast(rows, row => row.rank <= rank) ?? rows.FirstOrDefault())?.count ?? 0;
    }
}
