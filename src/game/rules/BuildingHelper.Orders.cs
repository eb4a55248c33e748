using TOWN;

// The goods that a guest orders.
public static partial class BuildingHelper
{
    const int Seafood = 29, MostSeafood = 2, MostOpenLines = 3, MostOpenPieces = 10_000, OrderWeight = 10_000;

    /// <summary>
    /// Fills an order pattern of the player's level with different recipes of the list. Without a pattern nobody is called; when a line finds no
    /// recipe, <paramref name="onError"/> is, and the order is completed with the lines before it.
    /// </summary>
    public static void SetServiceRecipeList(int player_rank, List<RecipeData> recipe_list, Action<List<Item>> onComplete, Action? onError = null)
    {
        if (DrawOrder(SceneTown.map_id, player_rank, recipe_list, onError) is { } order) onComplete(order);
    }

    /// <summary>The same for either map; null without a pattern.</summary>
    public static List<Item>? DrawOrder(int map, int player_rank, List<RecipeData> recipe_list, Action? onError = null)
    {
        var patterns = Tables.guest_orders.FindAll(one => one.map == map && one.min_rank <= player_rank && player_rank <= one.max_rank);
        if (patterns.Count == 0) return null;
        var order = new List<Item>();
        int seafood = 0;
        foreach (var line in CommonUtility.RandomSelect(patterns).items)
        {
            var recipe = DrawNew(recipe_list, order, one => one.attribute.Overlap(line.attributes)
                && line.min_rank <= one.player_rank && one.player_rank <= line.max_rank
                && (seafood < MostSeafood || !one.attribute.Contains(Seafood)));
            if (recipe == null)
            {
                onError?.Invoke();
                break;
            }
            order.Add(new(recipe.id, line.count));
            if (recipe.attribute.Contains(Seafood)) seafood++;
        }
        return order;
    }

    /// <summary>Spends the budget of the player's level on a few different recipes, then on more pieces of those.</summary>
    public static void SetServiceOpenRecipeList(int player_rank, List<RecipeData> recipe_list, Action<List<Item>> onComplete)
    {
        int budget = Tables.player_ranks.FindLast(row => row.rank <= player_rank)?.service_open_level ?? 0;
        var order = new List<Item>();
        while (order.Count < MostOpenLines && budget > 0)
        {
            if (DrawNew(recipe_list, order, one => one.player_rank <= player_rank && one.make_cash <= budget) is not { } recipe) break;
            order.Add(new(recipe.id, 1));
            budget -= recipe.make_cash;
        }
        for (int piece = 0; piece < MostOpenPieces && budget > 0 && order.GetRandom() is { } line; piece++)
        {
            budget -= recipe_list.Find(recipe => recipe.id == line.id)!.make_cash;
            if (budget >= 0) line.count++;
        }
        onComplete(order);
    }

    static RecipeData? DrawNew(List<RecipeData> recipes, List<Item> order, Predicate<RecipeData> fits)
    {
        var chances = new Chances<RecipeData>();
        foreach (var recipe in recipes)
            if (fits(recipe) && !order.Exists(line => line.id == recipe.id)) chances.Push(OrderWeight, recipe);
        return chances.Get();
    }
}
