namespace TOWN;

// What the rest of the game asks about the buildings of the town.
public partial class SceneTown
{
    const int AirportId = 50013, CruisePortId = 50023;

    static IEnumerable<BuildingBase> Buildings =>
        SceneTownGroup.Instance.building.GetComponent<ECS.Building>().Select(member => member.script).Where(building => building != null);

    public BuildingBase? FindBuilding(int id) => Buildings.FirstOrDefault(building => building.ID == id);
    public BuildingBase? FindBuilding(long index) => Buildings.FirstOrDefault(building => building.Index == index);

    public BuildingWorkAirport2? FindBuildingWorkAirport() => FindBuilding(AirportId)?.goWork as BuildingWorkAirport2;
    public BuildingWorkCruise? FindBuildingWorkCruise() => FindBuilding(CruisePortId)?.goWork as BuildingWorkCruise;
    public BuildingWorkMine? FindBuildingWorkMine() => SceneTownGroup.Instance.GetMine();

    /// <summary>The copies that stand on the grid now.</summary>
    public int GetBuildingCount(int id) => Buildings.Count(building => building.Landed && building.ID == id);

    /// <param name="install">Whether those under construction count.</param>
    public int GetBuildingCategoryCount(int category, bool install) =>
        Counted(install).Count(building => building.data is { sub_category: > 0 } data && data.category == category);

    public int GetBuildingUpgradeGroupCount(int group, bool install) =>
        Counted(install).Count(building => BuildingHelper.GetUpgradeGroup(building.data) == group);

    static IEnumerable<BuildingBase> Counted(bool install) =>
        Buildings.Where(building => install || USER.User.me.construct.Find(building.Index) == null);
}
