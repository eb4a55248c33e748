namespace TOWN;

/// <summary>The ladders of the islands and event buildings: a row a stage, ten stages a group.</summary>
static class IslandStages
{
    /// <summary>As an index: the building changes after this row. As a group: what follows the last building.</summary>
    public const int Beyond = 999;

    static List<EventUpgradableBuildingData> Table => GameDatabase.Instance.event_upgradablebuildings;

    /// <summary>What stands on the event square, of either kind; null while that is empty or not shown.</summary>
    public static EventSquareWork? Building => SceneTown.Instance != null
        ? SceneTown.Instance.FindBuilding(EventSquare.Index)?.goWork as EventSquareWork : null;

    public static EventUpgradableBuildingData? Find(int id) => Table.Find(row => row.id == id);
    public static EventUpgradableBuildingData? FirstOf(int building) => Table.Find(row => row.event_building == building);

    public static List<EventUpgradableBuildingData> Of(int event_id) =>
        [.. Table.Where(row => row.event_id == event_id).OrderBy(row => row.id)];

    extension(EventUpgradableBuildingData row)
    {
        /// <summary>As the player counts: from 1. A change of the building, and what follows the last one, count on from the stage before.</summary>
        public int Number => row.index != Beyond && row.group != Beyond ? row.group * 10 + row.index - 9
            : Find(row.id - 1) is { } before && before.event_id == row.event_id ? before.Number + 1 : row.group * 10 - 9;
        /// <summary>A change of the building ends in its figure, and the pass adds nothing.</summary>
        public Item Prize => row.index == Beyond ? new(row.reward_building, 1) : row.reward;
        public EventUpgradableBuildingData? Following =>
            Find(row.id + 1) is { } next && next.event_id == row.event_id ? next : null;
        public bool IsReady => AssetHelper.HaveItem(row.materials);
        /// <summary>What the island takes for a bonus once all its stages are done.</summary>
        public List<Item> Bundle => [.. row.materials.Zip(
            TownGlobalSetting.Instance.upgradable_building.infinite_counts, (need, count) => new Item(need.id, count))];
    }

    /// <summary>The kinds of materials of an event.</summary>
    public static List<Item> Materials(int event_id) => Of(event_id) is [.., var last] ? last.materials : [];
}
