using TOWN;

namespace Sunmere;

/// <summary>Makes what the guests, the mission and the trips ask for, and a little ahead of them.</summary>
static class Producing
{
    const int Ahead = 4;

    /// <summary>By goods: how many more are wanted than there are or will be.</summary>
    static Dictionary<int, int> Lacking()
    {
        Dictionary<int, int> lack = [];
        foreach (var good in Serving.Wanted.Concat(ForTheMission)) Add(good.id, good.count);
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

    static bool BarnHasRoom => USER.User.me.barn.GetCount() < USER.User.me.info.GetBarnCapacity();

    public static bool Harvest()
    {
        bool worked = false;
        foreach (var factory in With<BuildingWorkFactory>())
        {
            if (!BarnHasRoom || factory.Slots.All(factory.HasWork) || !Try.Tap(factory.building)) continue;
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
        return factory.recipes.Where(recipe => !RecipeList.IsLocked(recipe) && recipe.make_gold <= AssetHelper.GetCount((int)KZMType.Gold))
            .Select(recipe => (Recipe: recipe, Lack: lack.TryGetValue(recipe.id, out int count)
                ? count : -AssetHelper.GetCount(recipe.id) - Coming(recipe.id)))
            .Where(one => one.Lack > -Ahead).OrderByDescending(one => one.Lack).Select(one => one.Recipe).FirstOrDefault();
    }

    public static bool Workshops()
    {
        bool worked = false;
        foreach (var shop in With<BuildingWorkProduct4>())
        {
            var next = NextProduct(shop);
            if ((!shop.HasFinishedGoods || !BarnHasRoom) && next == null || !Try.Tap(shop.building)) continue;
            foreach (var (place, good) in shop.complete_list.Index().Reverse().ToList())
                if (good != 0) worked |= Try.Tap($"town_product/right_grid/{place}");
            while (next != null && Try.TapInList($"town_product/LIST/{shop.recipes.IndexOf(next)}/handle") && Try.Tap("town_product/Sprite_18"))
            {
                worked = true;
                next = NextProduct(shop);
            }
            Player.Settle();
        }
        return worked;
    }

    static RecipeData? NextProduct(BuildingWorkProduct4 shop)
    {
        if (shop.list.Count >= shop.slot_capacity.count) return null;
        if (shop.recipes.Count == 0) shop.SetList();
        var lack = Lacking();
        return shop.recipes.Where(recipe => !RecipeList.IsLocked(recipe) && BuildingWorkProduct4.TimesMakeable(recipe) > 0)
            .Where(recipe => lack.GetValueOrDefault(recipe.id) > 0).MaxBy(recipe => lack[recipe.id]);
    }
}
