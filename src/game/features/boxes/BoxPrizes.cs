using Engine;
using static WaterfallFormulaData;

namespace TOWN;

// What lies in the waterfall's boxes.
public partial class UIPopupRandomBox
{
    const int RecipeRate = 40, Previews = 3;

    public static int GetRate(int _rank, int _id, TYPE _type) =>
        GameDatabase.Instance.waterfall_formulas.Find(row => row.area == _id && row.type == _type) is { } formula
            ? (int)MathF.Floor((formula.increase * (_rank - formula.rank) + formula.rate) * 10) : 0;

    public static List<RewardData> GetNewRewardList(int _id, int _rank)
    {
        var kinds = new Chances<TYPE>();
        foreach (var kind in Enum.GetValues<TYPE>()) kinds.Push(GetRate(_rank, _id, kind), kind);
        int count = GameDatabase.Instance.random_boxs.FindLast(row => row.id == _id && row.rank <= _rank)!.count;
        return [.. Enumerable.Range(0, count)
            .Select(_ => Pool(_id, _rank, kinds.Get(Dice.Range(1, kinds.Total + 1))).GetRandom() is { } row
            ? new RewardData(row.id, Dice.Range(row.count_min, row.count_max + 1), row.weight_order)
            : new RewardData(RecipeHelper.GetRankRecipes(_rank, true).GetRandom()!.id, 1, RecipeRate))];
    }

    /// <summary>Where this is empty, the prize is a recipe.</summary>
    static List<WaterfallData> Pool(int box, int rank, TYPE kind)
    {
        var all = GameDatabase.Instance;
        return (kind, box) switch
        {
            (TYPE.MATERIAL, _) =>
                all.waterfall_materials.FindAll(row =>
                    GameDatabaseSearch.Material(row.id) != null && AssetHelper.GetRank(row.id) <= rank),
            (TYPE.NORMAL, > 1) => box == 2 ? all.waterfall_tip_normals : all.waterfall_cash_normals,
            (TYPE.EVENT, > 1) =>
                [.. (box == 2 ? all.waterfall_tip_events : all.waterfall_cash_events)
                    .Where(row => EventManager.Instace.CheckActive(row.event_id))],
            _ => [],
        };
    }

    public void CreateRewardList(int _id)
    {
        RefreshEvents();
        Store(_id, GetNewRewardList(_id, UserHelper.GetRank()));
    }

    static void RefreshEvents() =>
        EventManager.Instace.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());

    void Store(int id, List<RewardData> prizes)
    {
        // There is a card for each: what a table names beyond them would count as picked.
        if (prizes.Count > items.Length) prizes.RemoveRange(items.Length, prizes.Count - items.Length);
        work!.reward_list[id] = prizes;
        work.reward_select_list[id] = [.. Shuffled(prizes).Take(Previews).Select(prize => prize.id)];
        work.reward_open_list[id] = false;
        work.Save(false);
    }

    /// <summary>
    /// The older way to fill a box: from item boxes, none of whose things comes twice before all have come.
    /// </summary>
    public void MakeRewardList(int id)
    {
        RefreshEvents();
        var box = BuildingWorkRandomBox.RowOf(id - 1);
        var sources = box.reward.FindAll(source => Candidates(source.id).Count > 0);
        var left = sources.ConvertAll(source => Candidates(source.id));
        List<RewardData> drawn = [], ordered = [];
        while (sources.Count > 0 && drawn.Count < box.count)
        {
            int at = Weights.Draw(sources.Select(source => source.rate));
            if (left[at].Count == 0) left[at] = Candidates(sources[at].id);
            int item = Take(left[at], row => row.rate).item_id;
            drawn.Add(new(item, Dice.Range(sources[at].min, sources[at].max + 1), sources[at].item_rate));
        }
        while (drawn.Count > 0) ordered.Add(Take(drawn, prize => prize.rate));
        Store(id, ordered);
    }

    static List<ItemBoxData> Candidates(int itemBox) => GameDatabase.Instance.item_boxs.FindAll(row => row.id == itemBox
        && (PrizeBuildings.Of(row.item_id) is > 0 and var building
            ? EventManager.Instace.CheckBuilding(GameDatabaseSearch.Building(building)!)
            : !PrizeBuildings.IsShard(row.item_id) && UserHelper.GetRank() >= AssetHelper.GetRank(row.item_id)));

    static T Take<T>(List<T> from, Func<T, int> weight)
    {
        int at = Weights.Draw(from.Select(weight));
        var taken = from[at];
        from.RemoveAt(at);
        return taken;
    }

    static List<T> Shuffled<T>(List<T> list)
    {
        List<T> copy = [.. list];
        copy.Shuffle();
        return copy;
    }
}
