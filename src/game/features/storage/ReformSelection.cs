namespace TOWN;

/// <summary>
/// The stored buildings that the player has chosen for a reform. One building may fill several entries.
/// </summary>
public sealed class ReformSelection
{
    /// <param name="From">Where its copies lie.</param>
    public sealed record Entry(BuildingData Building, int Count, Shelf From)
    {
        public BuildingData Next => GameDatabaseSearch.Building(Building.next)!;
    }

    public readonly List<Entry> list = [];

    public int GetCount(int id, Shelf from) =>
        list.Where(entry => entry.Building.id == id && entry.From == from).Sum(entry => entry.Count);

    /// <summary>Of each currency, by rising id.</summary>
    public List<CostData> GetCost() =>
    [
        .. list
            .SelectMany(entry => entry.Building.next_costs.Select(cost => (cost.type, count: cost.count * entry.Count)))
            .GroupBy(cost => cost.type).OrderBy(costs => costs.Key)
            .Select(costs => new CostData(costs.Key, costs.Sum(cost => cost.count))),
    ];

    /// <summary>
    /// Whether the copies are there and the player can pay; he is told what is missing. A lesson is free.
    /// </summary>
    public bool Check()
    {
        if (list.Count == 0) return Refuse("1700 Choose a building first.");
        if (list.Exists(entry => entry.From.Count(entry.Building.id) < GetCount(entry.Building.id, entry.From)))
            return Refuse("883 None in storage.");
        return UIPopupBase.IsTutorial || GetCost().TrueForAll(AssetHelper.CheckCurrency);
    }

    /// <summary>Pays, and swaps the buildings. The new ones go into the normal storage.</summary>
    public bool Reform()
    {
        if (!Check()) return false;
        if (!UIPopupBase.IsTutorial) GetCost().ForEach(GameEvent.Use);
        foreach (var (building, count, from) in list)
        {
            from.Add(building.id, -count);
            GameEvent.Obtain(building.next, count);
            GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_REFORM, building.id, count);
        }
        return true;
    }

    static bool Refuse(string key)
    {
        UIToast.Message(Localization.Get(key));
        return false;
    }
}
