using TOWN;

namespace Sunmere;

/// <summary>Makes what the guests, the mission and the trips ask for, and a little ahead of them.</summary>
static class Producing
{
    const int MostAhead = 2;
    const float CropsAhead = .6f, ProductsAhead = .7f, Tight = .85f;

    /// <summary>By goods: how many more are wanted than there are or will be.</summary>
    public static Dictionary<int, int> Lacking()
    {
        Dictionary<int, int> lack = [];
        foreach (var good in (Item[])[.. Serving.Wanted, .. ForTheMission, .. Travelling.Wanted, .. Venturing.Wanted]) Add(good.id, good.count);
        // Products first: what they are made of is wanted in their place.
        foreach (var product in GameDatabase.Instance.recipes.Where(recipe => recipe.materials.Count > 0 && lack.ContainsKey(recipe.id)))
        {
            lack[product.id] -= AssetHelper.GetCount(product.id) + Coming(product.id);
            foreach (var part in product.materials) Add(part.id, part.count * Math.Max(0, lack[product.id]));
        }
        foreach (int raw in lack.Keys.Where(id => GameDatabaseSearch.Recipe(id) is { materials.Count: 0 }).ToList())
            lack[raw] -= AssetHelper.GetCount(raw) + Coming(raw);
        return lack;

        void Add(int id, int count) => lack[id] = lack.GetValueOrDefault(id) + count;
    }

    static IEnumerable<Item> ForTheMission => Pursuing.Goal is { behaviour: GameEvent.BEHAVIOUR.GOODS_OBTAIN or GameEvent.BEHAVIOUR.GOODS_COUNT } goal
        ? [new(goal.target, AssetHelper.GetCount(goal.target) + Math.Max(0, goal.count - Pursuing.Mission!.values[0]))] : [];

    static List<T> With<T>() where T : BuildingWork => [.. SceneTown.Buildings.Select(building => building.goWork).OfType<T>()];

    static int Coming(int id) =>
        With<BuildingWorkFactory>().Sum(factory => factory.Slots.Count(slot => factory.GetItem(slot).id == id
            && (factory.HasWork(slot) || factory.HasComplete(slot)))) * BuildingWorkFactory.Yield
        + With<BuildingWorkProduct4>().Sum(shop => shop.list.Count(job => job.id == id) + shop.complete_list.Count(one => one == id));

    /// <summary>Goods that nobody wants take the room of others.</summary>
    public static bool IsBarnTight => Stock >= Tight * Capacity;

    static int Stock => USER.User.me.barn.GetCount();
    static int Capacity => USER.User.me.info.GetBarnCapacity();
    public static bool BarnHasRoom => Stock + BuildingWorkFactory.Yield <= Capacity;

    /// <summary>With what is being made, so much of the barn is for goods that nobody has asked for yet.</summary>
    static bool MayWorkAhead(float share) => Stock + With<BuildingWorkFactory>().Sum(factory => factory.Slots.Count(factory.HasWork)
        + factory.Slots.Count(factory.HasComplete)) * BuildingWorkFactory.Yield < share * Capacity;

    /// <summary>Ripe fruit that somebody wants, or of which there is none.</summary>
    public static bool Fruit()
    {
        var lack = Lacking();
        var ripe = With<BuildingWorkTree>().Find(tree => tree.HasCompletedWork() && BarnHasRoom
            && (lack.GetValueOrDefault(tree.Fruit.id) > 0 || AssetHelper.GetCount(tree.Fruit.id) == 0));
        return ripe != null && Try.Tap(ripe.building);
    }

    public static bool Harvest()
    {
        bool worked = false;
        foreach (var factory in With<BuildingWorkFactory>())
        {
            bool ripe = BarnHasRoom && factory.HasFinishedGoods;
            if (!ripe && (factory.GetEmptyIndex() < 0 || NextCrop(factory) == null) || !Try.Tap(factory.building)) continue;
            foreach (int slot in factory.Slots.Where(factory.HasComplete).ToList()) worked |= Try.Tap($"town_factory/GRID/{slot}");
            while (factory.GetEmptyIndex() >= 0 && NextCrop(factory) is { } crop && Try.TapInList($"town_factory/{crop.id}/img_working")) worked = true;
            Player.Settle();
        }
        return worked;
    }

    /// <summary>What lacks most; when nothing does, what there is least of.</summary>
    static RecipeData? NextCrop(BuildingWorkFactory factory)
    {
        var lack = Lacking();
        bool ahead = MayWorkAhead(CropsAhead);
        if (factory.recipes.Count == 0) factory.SettingRecipes();
        return factory.recipes.Where(recipe => !RecipeList.IsLocked(recipe) && recipe.make_gold <= AssetHelper.GetCount(KZMType.Gold))
            .Where(recipe => ahead || lack.GetValueOrDefault(recipe.id) > 0)
            .MaxBy(recipe => lack.TryGetValue(recipe.id, out int count) ? count : -AssetHelper.GetCount(recipe.id) - Coming(recipe.id));
    }

    public static bool Workshops()
    {
        bool worked = false;
        foreach (var shop in With<BuildingWorkProduct4>())
        {
            if (!(shop.HasFinishedGoods && BarnHasRoom) && NextProduct(shop) == null || !Try.Tap(shop.building)) continue;
            // The tap may have opened another one, which stands before it.
            if (SceneTown.objectSelected.Value == shop.building)
            {
                foreach (var (place, good) in shop.complete_list.Index().Reverse().ToList())
                    if (good != 0) worked |= Try.Tap($"town_product/right_grid/{place}");
                while (NextProduct(shop) is { } next && Order(shop, next)) worked = true;
            }
            Player.Settle();
        }
        return worked;
    }

    /// <summary>Tells whether the queue has taken it.</summary>
    static bool Order(BuildingWorkProduct4 shop, RecipeData product)
    {
        var last = shop.list.LastOrDefault();
        return Try.TapInList($"town_product/LIST/{shop.recipes.IndexOf(product)}/handle") && Try.Tap("town_product/Sprite_18")
            && shop.list.LastOrDefault() is { } order && order != last;
    }

    /// <summary>What lacks most; when nothing does, one of what there is least of.</summary>
    static RecipeData? NextProduct(BuildingWorkProduct4 shop)
    {
        if (shop.list.Count >= shop.slot_capacity.count) return null;
        if (shop.recipes.Count == 0) shop.SetList();
        var lack = Lacking();
        var makeable = shop.recipes.Where(recipe => !RecipeList.IsLocked(recipe) && BuildingWorkProduct4.TimesMakeable(recipe) > 0
            && (Venturing.IsForTheMission(recipe.id) || Venturing.CanSpare(recipe.materials.Select(part => new Item(part.id, part.count))))).ToList();
        return makeable.Where(recipe => lack.GetValueOrDefault(recipe.id) > 0)
                .MaxBy(recipe => (Venturing.IsForTheMission(recipe.id), lack[recipe.id]))
            ?? makeable.Where(recipe => MayWorkAhead(ProductsAhead) && AssetHelper.GetCount(recipe.id) + Coming(recipe.id) < MostAhead
                && recipe.materials.TrueForAll(part => lack.GetValueOrDefault(part.id, -part.count) <= -part.count))
                .MinBy(recipe => AssetHelper.GetCount(recipe.id) + Coming(recipe.id));
    }
}
