using TOWN;
using TOWN.ALCHEMY;

namespace Sunmere;

/// <summary>The flags that say where a building or a shard can be had follow the tables that give it out.</summary>
static class RouteCheck
{
    /// <summary>In the order of the flags. Those that no table tells are left alone.</summary>
    enum Route { AlchemyShop, MarketPlace, RandomBox, ClanShop, Cave = 5, Reform = 8, MagicPot = 10, Shards = 12, Offers }

    [Check("routes")]
    static IEnumerable<object> Run()
    {
        var tables = GameDatabase.Instance;
        tables.Initialize();
        var boxes = tables.waterfall_tip_normals.Concat(tables.waterfall_cash_normals)
            .Concat(tables.waterfall_tip_events).Concat(tables.waterfall_cash_events);
        var cards = UIPopupCashCardShop.Candidates([.. tables.buildings.SelectMany(building => building.events).Distinct()]);
        var potted = tables.event_items.Where(item => PotRoll.DrawnTypes.Contains(item.type)).Select(item => item.id).ToHashSet();
        Dictionary<Route, HashSet<int>> given = new()
        {
            [Route.AlchemyShop] = [.. tables.alchemy_shop.Select(offer => offer.id)],
            [Route.MarketPlace] = [.. tables.wheely_shop.Select(offer => offer.id)],
            [Route.RandomBox] = [.. boxes.Select(prize => prize.id)],
            [Route.ClanShop] = [.. tables.club_shop.Select(offer => offer.id)],
            [Route.Cave] = [.. tables.treasure_cave_rewards.Select(reward => reward.reward_id)],
            [Route.Reform] = [.. tables.buildings.Select(building => building.next)],
            [Route.MagicPot] = [.. tables.building_shards.Where(shard => potted.Contains(shard.building)).Select(shard => shard.id)],
            [Route.Shards] = [.. tables.building_shards.Select(shard => shard.building)],
            // The discount shop sells them whole, the season shop in shards.
            [Route.Offers] = [.. cards.Select(building => building.id),
                .. cards.FindAll(UIPopupStoreSeasonMyShop.SellsAsShard).Select(building => BuildingHelper.GetBuildingToShard(building.id))],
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
