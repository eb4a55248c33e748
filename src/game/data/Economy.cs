/// <summary>
/// What the tables add up to for a player who follows the missions, plays an hour at first and then three times ten minutes a day, and
/// spends no cash. Orders are taken at their average and no slot stands idle. Trips, mini-games and the stall would come on top.
/// </summary>
public sealed class Economy(GameDatabaseImpl all)
{
    const int Purse = 3000, FirstSittings = 6, SittingsADay = 3, SittingSeconds = 600, OrdersByHand = 18;

    /// <summary>One level: the day on which it begins, the gold it brings, what its news and missions cost, and what is left after it.</summary>
    public sealed record Level(
        int Number, double Day, int Orders, int FromOrders, int FromGifts, int FromFees, int Needed, int Spare, List<string> News)
    {
        public int Earned => FromOrders + FromGifts + FromFees;
    }

    /// <summary>What serving something brings once the harvest is paid for, and the runs of the harvest workshop that it takes.</summary>
    readonly record struct Yield(double Gold, double Exp, double Runs, double Seconds)
    {
        public static Yield operator +(Yield a, Yield b) => new(a.Gold + b.Gold, a.Exp + b.Exp, a.Runs + b.Runs, a.Seconds + b.Seconds);
        public static Yield operator *(Yield a, double times) => new(a.Gold * times, a.Exp * times, a.Runs * times, a.Seconds * times);
    }

    IEnumerable<MissionData> Story => all.missions.Where(mission => MissionHelper.Family(mission.id) == MissionHelper.MainFamily);

    /// <summary>The levels that the story leads through.</summary>
    public List<Level> Levels()
    {
        List<Level> levels = [];
        double sittings = 0;
        int spare = Purse, style = 0;
        foreach (var rank in all.player_ranks.Where(row => Story.Any(mission => mission.requireRank >= row.rank)))
        {
            int level = rank.rank;
            var missions = Story.Where(mission => mission.requireRank == level).ToList();
            var order = Order(level);
            int orders = order.Exp > 0 ? (int)Math.Ceiling(Math.Max(0, rank.exp_total - missions.Sum(mission => mission.exp)) / order.Exp) : 0;

            double day = Day(sittings);
            sittings += orders / OrdersASitting(level, order);
            int fee = Math.Min(rank.bonus_limit,
                all.building_services.Where(service => service.view && Opens(service) <= level).Sum(service => service.fee));
            var gift = all.levelup_rewards.Find(row => row.level == level)?.rewards.Find(item => item.id == (int)KZMType.Gold);

            var bought = all.buildings.Where(building => IsSold(building) && building.category != 4 && building.level == level).ToList();
            var subjects = missions.SelectMany(mission => mission.subjects).ToList();
            style += bought.Sum(building => building.town_exp);
            int wanted = subjects.Select(Style).Append(style).Max();
            int needed = bought.Sum(building => Gold(building.cost)) + subjects.Sum(LandPrice) + (int)((wanted - style) * GoldForStyle(level));
            style = wanted;

            var row = new Level(level, day, orders, (int)(orders * order.Gold), missions.Sum(mission => mission.coin) + (gift?.count ?? 0),
                (int)(fee * (Day(sittings) - day)), needed, 0, News(level));
            spare += row.Earned - needed;
            levels.Add(row with { Spare = spare });
        }
        return levels;

        static double Day(double sittings) => 1 + Math.Max(0, sittings - FirstSittings) / SittingsADay;
    }

    public IEnumerable<string> Faults()
    {
        var levels = Levels();
        foreach (var level in levels)
        {
            if (level.News.Count == 0) yield return $"Level {level.Number} brings nothing new.";
            if (level.Spare < 0) yield return $"Level {level.Number} leaves the player {-level.Spare:N0} gold short of its buildings and missions.";
        }

        var steps = all.building_service_upgrades.Select(step => step.data).OfType<BuildingData>();
        foreach (var building in all.buildings.Where(IsSold).Union(steps))
            if (levels.Find(level => level.Number == Opens(building)) is { } level && Gold(building.cost) > Math.Max(Purse, level.Earned))
                yield return $"{building.name} costs more than all of level {level.Number} brings.";

        foreach (var fault in Unmakeable().Concat(Unfindable()).Concat(Endless())) yield return fault;
    }

    // A repair is bought like a building.
    static bool IsSold(BuildingData building) => building.view || building is BuildingSystemData { products.Count: > 0 };
    static int Gold(CostData cost) => cost.type == KZMType.Gold ? cost.count : 0;

    // What a town rank opens is counted from the level at which a mission asks for that rank.
    int Opens(BuildingData building) => building.level > 0 ? building.level : Story
        .Where(mission => mission.subjects.Exists(one => one.behaviour == GameEvent.BEHAVIOUR.TOWNRANK_UP && one.target >= building.tier))
        .Select(mission => mission.requireRank).Append(int.MaxValue).Min();

    List<string> News(int level) =>
    [
        .. all.buildings.Where(building => IsSold(building) && building.category != 4 && building.level == level).Select(building => building.name),
        .. all.recipes.Where(goods => goods.view && goods.player_rank == level).Select(goods => goods.name),
    ];

    int Style(MissionData.SUBJECT subject) => subject.behaviour != GameEvent.BEHAVIOUR.TOWNRANK_UP ? 0
        : all.deco_score_list.Find(row => row.map == 0 && row.rank == subject.target)?.exp ?? 0;

    double GoldForStyle(int level) => all.building_decos.Where(deco => deco.view && deco.level <= level && Gold(deco.cost) > 0 && deco.town_exp > 0)
        .Select(deco => (double)deco.cost.count / deco.town_exp).DefaultIfEmpty().Average();

    // A mission names its land, or counts: then the nth is the nth cheapest.
    int LandPrice(MissionData.SUBJECT subject)
    {
        var lands = all.lands.Where(land => land.type == 0 && land.material is [{ count: > 0 }, ..]).OrderBy(land => land.material[0].count);
        var land = subject.behaviour switch
        {
            GameEvent.BEHAVIOUR.LAND_OPEN_SORT_COUNT => lands.FirstOrDefault(land => land.sort == subject.target),
            GameEvent.BEHAVIOUR.LAND_OPEN_COUNT => lands.ElementAtOrDefault(subject.count - 1),
            _ => null,
        };
        return land?.material[0].count ?? 0;
    }

    Yield Order(int level) => Mean(all.guest_orders.Where(order => order.map == 0 && order.min_rank <= level && level <= order.max_rank)
        .Select(order => Sum(order.items.Select(line => Mean(Pool(line, level).Select(goods => Served(goods, level))) * line.count))));

    IEnumerable<RecipeData> Pool(GuestOrderData.ITEM line, int level) => all.recipes.Where(goods =>
        goods.view && goods.attribute.Overlap(line.attributes)
        && line.min_rank <= goods.player_rank && goods.player_rank <= Math.Min(level, line.max_rank));

    Yield Served(RecipeData goods, int level) => new Yield(goods.price + level, goods.exp + level, 0, 0) + Made(goods);

    Yield Made(RecipeData goods)
    {
        int runs = Maker(goods)?.sub_category == 0 ? 1 : 0;
        var parts = from part in goods.materials let made = GameDatabaseSearch.Recipe(part.id) where made != null select Made(made) * part.count;
        return (new Yield(-goods.make_gold, goods.reward_exp, runs, runs * goods.make_time) + Sum(parts)) * (1.0 / Math.Max(1, goods.reward_count));
    }

    BuildingProductData? Maker(RecipeData goods) => all.building_products.Find(workshop => workshop.products.Contains(goods.id));

    // The harvest workshop limits the island: each slot runs through the sitting, and once more after it.
    double OrdersASitting(int level, Yield order)
    {
        if (order.Seconds <= 0) return OrdersByHand;
        int slots = all.building_products.Where(workshop => workshop.sub_category == 0)
            .Sum(factory => GameDatabase.FindMarketSlotCount(factory.id, level));
        return Math.Min(OrdersByHand, Math.Max(1, slots) * (SittingSeconds / order.Seconds + 1 / order.Runs));
    }

    static Yield Sum(IEnumerable<Yield> yields) => yields.Aggregate(default(Yield), (sum, one) => sum + one);
    static Yield Mean(IEnumerable<Yield> yields) => Sum(yields) * (1.0 / Math.Max(1, yields.Count()));

    public IEnumerable<string> Unmakeable()
    {
        foreach (var goods in all.recipes.Where(goods => goods.view))
        {
            if (Hindrance(goods, goods.player_rank, []) is { } reason)
                yield return $"{goods.name} cannot be made from nothing at level {goods.player_rank}: {reason}.";
        }
        var asked =
            from mission in all.missions
            from subject in mission.subjects
            let goods = GameDatabaseSearch.Recipe(subject.target)
            where goods != null && Hindrance(goods, mission.requireRank, []) != null
            select $"Mission {mission.id} asks for {goods.name}, which cannot be made at level {mission.requireRank}.";
        foreach (string fault in asked) yield return fault;
    }

    /// <summary>Whether a player of the level can make or catch them, starting from an empty barn.</summary>
    public bool IsWithinReach(int goods, int level) =>
        GameDatabaseSearch.Recipe(goods) is { } recipe && Hindrance(recipe, level, []) == null;

    /// <summary>What keeps a player with an empty barn from making these goods; null when nothing does.</summary>
    /// <param name="wanting">The goods for which they are needed.</param>
    string? Hindrance(RecipeData goods, int level, RecipeData[] wanting)
    {
        if (wanting.Contains(goods)) return $"{goods.name} is made of itself";
        if (goods.player_rank > level) return $"it comes before its ingredient {goods.name}";
        if (goods.view && all.fishing.Exists(ground => ground.rank <= level && ground.items.Exists(fish => fish.id == goods.id)))
            return null;
        if (!goods.view || Maker(goods) is not { } workshop) return $"no workshop offers {goods.name}";
        if (workshop.level > level) return $"it comes before its workshop {workshop.name}";
        int places = workshop.sub_category == 0 ? GameDatabase.FindMarketSlotCount(workshop.id, level) : workshop.slot_start;
        if (places < 1) return $"{workshop.name} has no slot";
        return goods.materials
            .Select(part => GameDatabaseSearch.Recipe(part.id) is { } made
                ? Hindrance(made, level, [.. wanting, goods]) : $"no workshop offers {part.id}")
            .FirstOrDefault(reason => reason != null);
    }

    // Gifts run out; what is needed again and again must be found again and again.
    IEnumerable<string> Unfindable()
    {
        var found = all.building_obstacles.SelectMany(obstacle => obstacle.reward).Where(reward => reward.rate > 0).Select(reward => reward.id)
            .Concat(all.building_service_upgrades.SelectMany(step => step.rewards.Concat(step.bonus_rewards)).Select(reward => reward.v0));
        var needed = all.lands.SelectMany(land => land.material).Concat(all.building_systems.SelectMany(site => site.materials))
            .Concat(all.building_service_upgrades.SelectMany(step => step.materials)).Select(item => item.id)
            .Concat(all.barn_storage.SelectMany(level => level.material).Select(item => item.id));
        return needed.Where(id => id.Is(KZMType.Material)).Except(found)
            .Select(id => $"{GameDatabaseSearch.Item(id)?.name} is needed and only cash brings it.");
    }

    // A chain of trades that take no time must not end with as much as it began with, however lucky the player is.
    IEnumerable<string> Endless()
    {
        foreach (var goods in all.recipes.Where(goods => goods.view && goods.make_time < 1)) yield return $"{goods.name} is made in no time.";

        // From currency to currency, directly or over one thing; the best rate of each pair.
        var trades = Trades().ToLookup(trade => trade.From);
        var best = trades.Where(from => from.Key.Is(KZMType.Currency)).SelectMany(from => from)
            .SelectMany(trade => trade.To.Is(KZMType.Currency) ? [trade] : trades[trade.To].Select(trade.Then))
            .GroupBy(trade => (trade.From, trade.To), (_, same) => same.MaxBy(trade => trade.Rate)!).ToList();
        foreach (var loop in best.SelectMany(first => Loops(first, [first.To])).Where(loop => loop.Rate >= 1).DistinctBy(loop => loop.From))
            yield return $"{all.language.GetValueOrDefault(loop.From)} can be earned without limit: {loop.How}.";

        IEnumerable<Trade> Loops(Trade chain, int[] passed) => chain.From == chain.To ? [chain] : best
            .Where(next => next.From == chain.To && !passed.Contains(next.To)).SelectMany(next => Loops(chain.Then(next), [.. passed, next.To]));
    }

    sealed record Trade(int From, int To, double Rate, string How)
    {
        public Trade Then(Trade next) => new(From, next.To, Rate * next.Rate, $"{How}, {next.How}");
    }

    IEnumerable<Trade> Trades()
    {
        foreach (var building in all.buildings)
        {
            if (building.view) yield return new((int)building.cost.type, building.id, 1.0 / Math.Max(1, building.cost.count), $"buy {building.name}");
            yield return new(building.id, (int)building.sell.type, building.sell.count, "sell it");
        }
        foreach (var goods in all.recipes)
        {
            yield return new((int)KZMType.BlueStone, goods.id, 1.0 / Math.Max(1, goods.make_cash), $"buy {goods.name}");
            yield return new(goods.id, (int)KZMType.Gold, Math.Max(1, goods.price / 2), "sell it from the barn");
        }
        foreach (var box in all.random_boxs)
            foreach (var price in box.cost.Concat(box.reset))
                foreach (var (id, count) in Prizes(box))
                    yield return new((int)price.type, id, (double)count / Math.Max(1, price.count),
                        $"win {all.language.GetValueOrDefault(id)} from box {box.id}");
    }

    IEnumerable<(int Id, int Count)> Prizes(RandomBoxData box)
    {
        int until = all.random_boxs.Find(next => next.id == box.id && next.rank > box.rank)?.rank ?? int.MaxValue;
        var pool = box.id switch { 2 => all.waterfall_tip_normals, 3 => all.waterfall_cash_normals, _ => [] };
        return all.recipes.Where(goods => goods.view && goods.player_rank < until).Select(goods => (goods.id, 1))
            .Concat(pool.Select(prize => (prize.id, prize.count_max)));
    }
}
