using Engine;

namespace TOWN;

// An order asks for three goods, which take turns in the boxes.
public partial class BuildingWorkCruise
{
    public const int Kinds = 3;
    /// <summary>The thousands of an id tell what goods are.</summary>
    public const int Category = 1000, Raw = 33, Bait = 34, Fish = 35;
    const int MostDraws = 100, Percent = 100;

    public void SelectCruise()
    {
        past_recipes = [.. boxs.Select(box => box.item.id).Where(goods => goods > 0).Distinct()];
        help_count = 0;
        time = Now;
        id = DrawVoyage();
        if (Data is not { } voyage) return;

        var airport = SceneTown.Instance.FindBuildingWorkAirport();
        var candidates = OrderDraw.Goods(0, OrderDraw.SettledLevel).Where(OrderDraw.IsOnOpenMap)
            .Where(goods => Level < VarietyLevel || !past_recipes.Contains(goods.id) && !Flies(goods.id)).ToList();
        List<int> selected_list = [];
        for (int kind = 0; kind < Kinds; kind++)
        {
            var order = DrawGoods(voyage, candidates, selected_list);
            selected_list.Add(order.id);
            for (int i = kind; i < Boxes; i += Kinds) Order(i).Set(order.id, order.count);
        }

        bool Flies(int goods) => airport != null && airport.Contains(goods);
    }

    /// <summary>One of the voyages of the highest level that the player has reached.</summary>
    static int DrawVoyage()
    {
        int band = Tables.cruise_normal.Where(row => row.rank <= Level).MaxBy(row => row.rank)?.rank ?? 0;
        var chances = new Chances<int>();
        foreach (var row in Tables.cruise_normal.Where(row => row.rank == band)) chances.Push(row.rate, row.id);
        return chances.Get();
    }

    static Item DrawGoods(CruiseData voyage, List<RecipeData> candidates, List<int> taken)
    {
        var order = new Item(Coconut, 1);
        for (int draw = 0; draw < MostDraws; draw++)
        {
            var (pool, worth) = Dice.Range(0, Percent) <= Settings.rate_sea ? (Fish, voyage.status_fish)
                : Dice.Range(0, Percent) <= Settings.rate_recipe ? (Raw, voyage.status_recipe)
                : (0, voyage.status_food);
            // The airport and the last order can have all the fish between them: then the dice roll again.
            if (candidates.FindAll(goods => PoolOf(goods) == pool).GetRandom() is not { } drawn) continue;
            int pieces = OrderDraw.Pieces(OrderDraw.Between(worth.min, worth.max), drawn.make_cash);
            order = new(drawn.id, Math.Min(worth.limit, pieces));
            if (!taken.Contains(drawn.id)) break;
        }
        return order;
    }

    /// <summary>0 for all that is made.</summary>
    static int PoolOf(RecipeData goods) => goods.id / Category is (Raw or Bait or Fish) and var pool ? pool : 0;
}
