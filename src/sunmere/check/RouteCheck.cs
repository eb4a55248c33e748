namespace Sunmere;

/// <summary>The flags that say where a building or a shard can be had follow the tables that give it out.</summary>
static class RouteCheck
{
    /// <summary>In the order of the flags. Those that no table tells are left alone.</summary>
    enum Route { AlchemyShop, MarketPlace, RandomBox, Cave = 5, Reform = 8, Shards = 12 }

    [Check("routes")]
    static IEnumerable<object> Run()
    {
        var tables = GameDatabase.Instance;
        var boxes = tables.waterfall_tip_normals.Concat(tables.waterfall_cash_normals)
            .Concat(tables.waterfall_tip_events).Concat(tables.waterfall_cash_events);
        Dictionary<Route, HashSet<int>> given = new()
        {
            [Route.AlchemyShop] = [.. tables.alchemy_shop.Select(offer => offer.id)],
            [Route.MarketPlace] = [.. tables.wheely_shop.Select(offer => offer.id)],
            [Route.RandomBox] = [.. boxes.Select(prize => prize.id)],
            [Route.Cave] = [.. tables.treasure_cave_rewards.Select(reward => reward.reward_id)],
            [Route.Reform] = [.. tables.buildings.Select(building => building.next)],
            [Route.Shards] = [.. tables.building_shards.Select(shard => shard.building)],
        };
        var ids = tables.buildings.Select(building => building.id)
            .Concat(tables.building_shards.Select(shard => shard.id));
        return
            from id in ids
            from route in given
            let gives = route.Value.Contains(id)
            where gives != BuildingHelper.GetSource(id).Get((int)route.Key)
            select $"{id}: flag {(int)route.Key} ({route.Key}) of its source table should be {(gives ? 1 : 0)}.";
    }
}
