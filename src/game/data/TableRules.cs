/// <summary>
/// What the game relies on beyond single cells: levels without a gap, draws that can end. A row that is missing here freezes a screen or
/// leaves a search running for ever.
/// </summary>
static class TableRules
{
    /// <summary>A broken rule: in a record, or in a table as a whole.</summary>
    public sealed record Broken(string Table, object? Record, string Text);

    public static IEnumerable<Broken> Judge(GameDatabaseImpl all) => [.. Ladders(all), .. Levels(all), .. Draws(all), .. Rows(all)];

    static IEnumerable<Broken> Ladders(GameDatabaseImpl all)
    {
        return [
            .. Ladder(nameof(all.player_ranks), all.player_ranks.Select(row => row.rank)),
            .. Ladder(nameof(all.nudge_times), all.nudge_times.Select(row => row.level)),
            .. Ladder(nameof(all.alchemy_ranks), all.alchemy_ranks.Select(row => row.rank)),
            .. Ladder(nameof(all.barn_storage), all.barn_storage.Select(row => row.level)),
            .. Ladder(nameof(all.silo_storage), all.silo_storage.Select(row => row.level)),
            .. all.deco_score_list.GroupBy(row => row.map)
                .SelectMany(map => Ladder(nameof(all.deco_score_list), map.Select(row => row.rank), $" of map {map.Key}")),
            .. all.player_ranks.SkipLast(1).Where(row => row.exp_total <= 0)
                .Select(row => new Broken("", row, $"The level after {row.rank} needs more experience than this one.")),
        ];

        // From 1 upward; the game takes the nth row for the nth level.
        static IEnumerable<Broken> Ladder(string table, IEnumerable<int> levels, string where = "")
        {
            var there = levels.ToHashSet();
            return Enumerable.Range(1, there.Count == 0 ? 0 : there.Max()).Where(level => !there.Contains(level))
                .Select(level => new Broken(table, null, $"There is no row for level {level}{where}."));
        }
    }

    // What must be there for every level that a player can reach.
    static IEnumerable<Broken> Levels(GameDatabaseImpl all)
    {
        var maps = Enumerable.Range(0, all.land_open.Count + 1);
        foreach (int level in all.player_ranks.Select(row => row.rank))
        {
            if (!all.guests.Exists(guest => guest.grade == 0 && guest.rank.Bound(level)))
                yield return Missing(nameof(all.guests), $"No guest of grade 0 comes at level {level}");
            foreach (int map in maps)
            {
                if (!all.guest_orders.Exists(order => order.map == map && order.min_rank <= level && level <= order.max_rank))
                    yield return Missing(nameof(all.guest_orders), $"There are no orders for level {level} on map {map}");
                if (!all.guest_controls.Exists(row => row.map == map && row.rank <= level))
                    yield return Missing(nameof(all.guest_controls), $"There is no row for level {level} on map {map}");
            }
            if (level > 1 && all.levelup_rewards.Count > 0 && !all.levelup_rewards.Exists(row => row.level == level))
                yield return Missing(nameof(all.levelup_rewards), $"There is no row for level {level}");
            if (all.playerLevels.Count > 0 && !all.playerLevels.Exists(row => row.level == level))
                yield return Missing(nameof(all.playerLevels), $"There is no row for level {level}");
            if (!all.mission_dailys.Exists(row => row.rank <= level)) yield return Missing(nameof(all.mission_dailys), $"There are no tasks for level {level}");
            if (!all.tipLoadings.Exists(row => row.rank <= level)) yield return Missing(nameof(all.tipLoadings), $"There is no tip for level {level}");
        }

        static Broken Missing(string table, string text) => new(table, null, text + ".");
    }

    const string NeverDrawn = "What has a rate of 0 is never drawn.";

    // A draw needs something that can be drawn.
    static IEnumerable<Broken> Draws(GameDatabaseImpl all)
    {
        return [
            .. Draw(all.gachas, row => row.materials.Select(one => one.rate)),
            .. Draw(all.random_boxs, row => row.reward.Select(one => one.rate)),
            .. Draw(all.alchemy, row => row.rewards.Select(one => one.count), gaps: true),
            .. Draw(all.alchemy_rewards, row => row.rate.Zip(row.rewards).Select(tier => tier.Second.list.Count > 0 ? tier.First : 0), gaps: true),
            .. Draw(all.airports, row => row.materials.Select(one => one.rate)),
            .. Draw(all.building_obstacles, row => row.reward.Select(one => one.rate)),
            .. Draw(all.roulettes, row => row.rewards.Select(one => one.rate)),
            .. Draw(all.watchs, row => row.bonus.Select(one => one.rate)),
            .. Group(all.item_boxs, row => row.id, row => row.rate),
            .. Group(all.cruise_normal, row => row.rank, row => row.rate),
            .. Group(all.wheely_shop, row => row.grade, row => row.rate),
            .. Group(all.alchemy_shop, row => row.grade, row => row.rate),
            .. Group(all.roulette_buff.total, row => row.grade, row => row.chance),
            .. Group(all.treasure_cave_rewards, row => row.id, row => row.rate),
            .. Group(all.pass_bonus_rewards, row => row.type, row => row.rate),
        ];

        static IEnumerable<Broken> Draw<T>(List<T> rows, Func<T, IEnumerable<int>> weights, bool gaps = false) where T : class
        {
            foreach (var row in rows)
            {
                if (!weights(row).Any(weight => weight > 0)) yield return new("", row, "Nothing can be drawn here: no weight is above 0.");
                else if (!gaps && weights(row).Any(weight => weight < 1)) yield return new("", row, NeverDrawn);
            }
        }

        static IEnumerable<Broken> Group<T>(List<T> rows, Func<T, int> group, Func<T, int> weight) where T : class =>
            rows.GroupBy(group).SelectMany(same => same.Any(row => weight(row) > 0)
                ? same.Where(row => weight(row) < 1).Select(row => new Broken("", row, NeverDrawn))
                : [new("", same.First(), $"Nothing can be drawn from the rows of {same.Key}: no weight is above 0.")]);
    }

    static IEnumerable<Broken> Rows(GameDatabaseImpl all)
    {
        const int WheelSlices = 8;
        foreach (var goods in all.recipes.Where(goods => goods.status < 1 || goods.make_cash < 1))
            yield return new("", goods, "Status and MakeCash divide the worth of an order: they must be above 0.");
        foreach (var wheel in all.roulettes.Where(wheel => wheel.rewards.Count != WheelSlices))
            yield return new("", wheel, $"The picture of the wheel has {WheelSlices} slices, and this row {wheel.rewards.Count} prizes.");
        foreach (var order in all.guest_orders)
            foreach (var item in order.items)
                if (!all.recipes.Exists(goods =>
                    goods.view && goods.attribute.Overlap(item.attributes) && item.min_rank <= goods.player_rank && goods.player_rank <= item.max_rank))
                    yield return new("", order,
                        $"No goods of level {item.min_rank} to {item.max_rank} have one of these attributes, and the guest would search for ever.");
        foreach (var day in all.mission_dailys.Concat(all.mission_weeklys).Where(day => day.complete > day.subjects.Count))
            yield return new("", day, $"Complete asks for {day.complete} of {day.subjects.Count} tasks.");
        foreach (var scroll in all.club_scrolls)
            if (all.club_scroll_missions.Find(row => row.id == scroll.mission_group && row.missions.Count < scroll.mission_count) is { } few)
                yield return new("", few, $"The scroll {scroll.id} draws {scroll.mission_count} different missions from these {few.missions.Count}.");
        foreach (var service in all.building_services.Where(service => !all.service_cost.Exists(cost => cost.id == service.id)))
            yield return new("", service, $"service_cost has no row {service.id}.");
        foreach (var service in all.building_services.Where(service => service.slot_total > 0))
        {
            if (!all.guest_building_scripts.Exists(row => row.id == service.id))
                yield return new("", service, $"guest_building_scripts has no row {service.id}: no guest who comes by would stop there.");
            if (!all.guest_service_scripts.Exists(row => row.id == service.id))
                yield return new("", service, $"guest_service_scripts has no row {service.id}: whoever sits there would never say a word.");
        }
        foreach (var service in all.building_services.Where(service => service.view))
            for (int map = 0; service.map >> map != 0; map++)
                if (service.CanStandOn(map) && !all.building_counts_all.Exists(limit => limit.id == service.id && limit.map_index == map))
                    yield return new("", service, $"building_counts_all has no row {service.id} for map {map}: any number could be built there.");
        foreach (var old in all.buildings)
            if (all.buildings.Find(row => row.id == old.next) is { } next && Worth(old).Zip(Worth(next)).Any(figure => figure.Second < figure.First))
                yield return new("", old, $"{next.name}, into which it is renovated, has less style, fewer seats or a smaller bonus.");
        foreach (var step in all.building_service_upgrades)
            if (all.building_services.Find(row => row.id == step.id) is { } raised && all.building_services.Find(row => row.id == step.group) is { } first
                && !raised.events.SequenceEqual(first.events))
                yield return new("", raised, $"It is {first.name} with a better service, and belongs to the same events.");
        // These draw what is in a box, and give as many of it as they say themselves.
        var drawn = new[] { all.attendance_daily, all.attendance_new, all.attendance_return, all.attendance_anniversary }.SelectMany(board => board)
            .SelectMany(board => board.rewards.Select(day => (Record: (object)board, day.id)))
            .Concat(all.roulettes.SelectMany(wheel => wheel.rewards.Select(slice => (Record: (object)wheel, slice.id))));
        foreach (var (record, box) in drawn)
            if (all.item_boxs.Find(row => row.id == box && row.count > 1 && IDHelper.TypeIs(row.item_id, KZMType.Currency)) is { } money)
                yield return new("", record, $"The {money.name} would hold a single one of {money.item_id}, not {money.count}.");
        foreach (var tier in Packages.All.Where(package => package.product_id != "").GroupBy(package => package.product_id))
            foreach (var odd in tier.DistinctBy(package => (package.price, package.revenue)).Skip(1))
                yield return new("", odd, $"Its price is not that of {tier.First().id}, which stands for all of {tier.Key}.");
        foreach (var maker in all.building_products.Where(maker => maker.extend_costs.Exists(cost => cost.count < 1)))
            yield return new("", maker, "Another one of these costs nothing. Without Extend it costs as much as the first.");
    }

    static int[] Worth(BuildingData building) => building is BuildingServiceData service
        ? [service.town_exp, service.slot_total, service.fee, service.bonus_gold, service.bonus_exp]
        : [building.town_exp];
}
