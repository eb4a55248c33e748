namespace TOWN;

// The make slots that the player has bought, and could buy. A target above 0 asks only about the buildings with that id.
public partial class SceneTown
{
    public int GetProductMakeSlotAddCount(int target) =>
        Producers<BuildingWorkProduct4>(target).Sum(one => Math.Max(0, one.Work.slot_capacity.count - one.Data.slot_start));

    public int GetFactoryMakeSlotAddCount(int target) => Producers<BuildingWorkFactory>(target)
        .Sum(one => Math.Max(0, one.Work.capacity.count - GameDatabase.FindMarketSlotCount(one.Data.id, UserHelper.GetRank())));

    /// <summary>The instance index of one that can get another slot; <see cref="long.MinValue"/> when none can.</summary>
    public long GetProductMakeSlotAddableBuildingIndex(int target) => Producers<BuildingWorkProduct4>(target)
        .Where(one => one.Work.slot_capacity.count < one.Data.slot_total)
        .Select(one => one.Work.building.Index).FirstOrDefault(long.MinValue);

    public long GetFactoryMakeSlotAddableBuildingIndex(int target) => Producers<BuildingWorkFactory>(target)
        .Where(one => one.Work.capacity.count < GameDatabase.FindMarketSlotTotalCount(one.Data.id))
        .Where(one => GameDatabase.FindMarketAddSlotCash(one.Data.id, one.Work.capacity.count) > 0)
        .Select(one => one.Work.building.Index).FirstOrDefault(long.MinValue);

    static IEnumerable<(T Work, BuildingProductData Data)> Producers<T>(int target) where T : BuildingWork
    {
        foreach (var building in Buildings.Where(building => building.Landed && (target < 1 || building.ID == target)))
            if (building.goWork as T is { } work && building.data is BuildingProductData data) yield return (work, data);
    }
}
