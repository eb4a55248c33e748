/// <summary>
/// What must hold between the tables: every level up to Coral Hill brings something new, whatever is asked for can be made or found, and no
/// chain of trades pays for itself. How fast a player gets on is seen by playing: <c>./play bench career</c>.
/// </summary>
public sealed class Economy(GameDatabaseImpl all)
{
    public IEnumerable<string> Faults()
    {
        // From there on it is the hill that grows.
        for (int level = 1; level <= all.chapter.Where(row => row.behaviour == CHAPTER_BEHAVIOUR.MAP_OPEN).Max(row => row.rank); level++)
            if (!BringsNews(level)) yield return $"Level {level} brings nothing new.";

        foreach (var goods in all.items.Where(goods => goods.trade_min > 0 && StallRules.Proceeds(goods.trade_min, StallRules.Fee) < goods.SalePrice))
            yield return $"{goods.name} can be put on the stall for less than the barn pays.";

        // Attractions without orders earn no fee.
        var earners = all.building_services.Where(service => service.view && service.cost.type == KZMType.Gold && service.fee > 0)
            .OrderBy(service => service.cost.count).ToList();
        foreach (var (cheaper, dearer) in earners.Zip(earners.Skip(1)).Where(pair => pair.First.fee > pair.Second.fee))
            yield return $"{dearer.name} costs more than {cheaper.name} and earns less a day.";

        foreach (var goods in all.recipes.Where(goods => goods.view && goods.make_time > 0 && !goods.attribute.Contains(TreeFruit)))
            if (GainOf(goods) < LeastGain * Math.Sqrt(goods.make_time))
                yield return $"{goods.name} takes {goods.make_time} seconds and brings only {GainOf(goods)} gold more than what it is made of.";

        foreach (var goods in all.recipes.Where(goods => goods.view && goods.make_time > 0 && IsWithinReach(goods.id, goods.player_rank)))
            if (HourlyGain(goods) is > BestHour and var gain)
                yield return $"{goods.name}, made and sold from the barn again and again, brings {gain:N0} gold an hour.";

        foreach (var level in all.levelup_rewards)
            if (GoalsOf(level.level) is var goals && goals < LeastOfLevel * Gold(level.rewards))
                yield return $"At level {level.level} a whole day's goals bring {goals:N0} gold, and the level itself brings {Gold(level.rewards):N0}.";

        foreach (var level in all.player_ranks.Where(level => level.rank > LevelsOfTheFirstDay))
            if (DailyFees(level.rank) is var fees && fees > level.bonus_limit)
                yield return $"At level {level.rank} one of each service earns {fees:N0} gold a day, and the fee box holds {level.bonus_limit:N0}.";

        foreach (var fault in Unmakeable().Concat(Unfindable()).Concat(Endless())) yield return fault;
    }

    // What a level brings grows like all else that the player earns and pays there.
    const double LeastOfLevel = .1;

    int GoalsOf(int level) => all.mission_dailys.Where(day => day.rank <= level).MaxBy(day => day.rank)?.subjects
        .SelectMany(goal => goal.reward).Where(reward => reward.id.IsCurrency(KZMType.Gold)).Sum(reward => reward.count) ?? 0;

    static int Gold(List<Item> rewards) => rewards.Where(reward => reward.id.IsCurrency(KZMType.Gold)).Sum(reward => reward.count);

    const int LevelsOfTheFirstDay = 5;

    /// <summary>What one of each service earns, at the finest step that the level allows.</summary>
    int DailyFees(int level) => all.building_services.Where(service => service.view && service.level <= level)
        .Sum(service => service.upgrades.Where((_, i) => i == 0 || service.upgrades[i - 1].rank <= level).LastOrDefault()?.data
            is BuildingServiceData finest ? finest.fee : service.fee);

    // Longer work brings more gold, though less by the hour: it grows with the root of the time.
    const double LeastGain = 1.6;

    static int GainOf(RecipeData goods) =>
        goods.price - goods.materials.Sum(part => part.count * (GameDatabaseSearch.Recipe(part.id)?.price ?? 0));

    // Guests bring 4,000 an hour at level 12, and more later.
    const int BestHour = 2500;

    /// <summary>With all places of the workshop at work, and everything that goes into the goods made, too.</summary>
    int HourlyGain(RecipeData goods)
    {
        if (Maker(goods) is not { } workshop) return 0;
        int places = workshop.sub_category == 0 ? GameDatabase.FindMarketSlotTotalCount(workshop.id) : 1;
        return (int)(places * 3600.0 / goods.make_time * Math.Max(1, goods.reward_count) * (goods.SalePrice - CostOf(goods)));
    }

    double CostOf(RecipeData goods) => (goods.make_gold + goods.materials.Sum(part => part.count * (GameDatabaseSearch.Recipe(part.id) is { } made ? CostOf(made) : 0)))
        / Math.Max(1, goods.reward_count);

    // A fruit tree works without a hand, and bears one fruit after the other.
    const int TreeFruit = 3;

    bool BringsNews(int level) => all.recipes.Exists(goods => goods.view && goods.player_rank == level)
        || all.buildings.Exists(building => IsSold(building) && building.category != 4 && building.level == level);

    // A repair is bought like a building.
    static bool IsSold(BuildingData building) => building.view || building is BuildingSystemData { products.Count: > 0 };

    BuildingProductData? Maker(RecipeData goods) => all.building_products.Find(workshop => workshop.products.Contains(goods.id));

    IEnumerable<string> Unmakeable()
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
            yield return new(goods.id, (int)KZMType.Gold, goods.SalePrice, "sell it from the barn");
        }
        int highest = all.player_ranks.Max(level => level.rank);
        foreach (var pack in all.gold_purchases.Concat(all.tip_purchases).Select(pack => pack.AtLevel(highest)))
            yield return new((int)KZMType.BlueStone, pack.values[0].id, (double)pack.values[0].count / pack.price, $"exchange cash for {pack.package}");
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
