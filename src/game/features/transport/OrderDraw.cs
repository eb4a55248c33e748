using Engine;
using USER;

namespace TOWN;

/// <summary>What the draws of the plane, the helicopter and the ship have in common.</summary>
public static class OrderDraw
{
    /// <summary>The flag of goods that are too heavy for the plane.</summary>
    const int Ingot = 26;

    /// <summary>The player's level, or one less while that is still new: its goods are not asked for at once.</summary>
    public static int SettledLevel
    {
        get
        {
            int level = UserHelper.GetRank();
            int percent = (int)(100 * MathUtility.Dive(User.me.info.Exp, RankRow.exp_total));
            return percent < RankRow.order ? level - 1 : level;
        }
    }

    public static PlayerRankData RankRow =>
        GameDatabase.Instance.player_ranks.FindLast(row => row.rank <= UserHelper.GetRank())!;

    public static AirportData? AirportRow =>
        GameDatabase.Instance.airports.FindLast(row => row.player_rank <= UserHelper.GetRank());

    /// <summary>The order that the story prescribes for the next flight, if it does.</summary>
    public static TownTutorial.AIRPORT? Lesson =>
        TownTutorial.Instance?.airport.ElementAtOrDefault(User.me.tutorial.Airport);

    /// <summary>The goods that are on offer and open between two levels, both included.</summary>
    public static List<RecipeData> Goods(int lowest, int highest) => GameDatabase.Instance.recipes
        .FindAll(goods => goods.view && goods.player_rank >= lowest && goods.player_rank <= highest);

    /// <summary>What the plane may ask for: something recent, or something that the player has long known.</summary>
    public static List<RecipeData> AirFreight(AirportData row, int level, bool recent) =>
        (recent ? Goods(row.min_rank_key, level) : Goods(1, row.max_rank_other))
        .FindAll(goods => !goods.attribute.Contains(Ingot));

    public static bool IsOnOpenMap(RecipeData goods) => User.me.map_state.IsOpen(goods.map);

    /// <summary>One of them, the likelier the lower its level; null when there is none.</summary>
    public static RecipeData? Pick(IEnumerable<RecipeData> candidates)
    {
        var chances = new Chances<RecipeData>();
        foreach (var goods in candidates) chances.Push(goods.player_rank, goods);
        chances.Inverse();
        return chances.Get();
    }

    /// <summary>Both ends included.</summary>
    public static int Between(int least, int most) => Dice.Range(least, most + 1);

    /// <summary>How many pieces make up a worth; one at the least.</summary>
    public static int Pieces(int worth, int each) => Math.Max(1, (int)MathF.Ceiling(worth / (float)Math.Max(1, each)));

    /// <summary>So many different rewards of the plane, or as many as the row has.</summary>
    public static List<Item> Rewards(AirportData row, int count)
    {
        List<Item> rewards = [];
        while (rewards.Count < count)
        {
            var chances = new Chances<AirportData.MATERIAL>();
            foreach (var material in row.materials.Where(material => !rewards.Exists(won => won.id == material.id)))
                chances.Push(material.rate, material);
            if (chances.Get() is not { } drawn) break;
            rewards.Add(new(drawn.id, Dice.Range(drawn.min, drawn.max)));
        }
        return rewards;
    }
}
