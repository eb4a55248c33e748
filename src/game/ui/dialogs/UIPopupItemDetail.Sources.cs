using static GameEvent.BEHAVIOUR;

namespace TOWN;

// Where goods come from. The tables that give them out know it.
public partial class UIPopupItemDetail
{
    /// <summary>A place where goods are got, and the deed by which. It is offered when its popup is part of the game.</summary>
    /// <param name="Gives">At a level, which is at least that of the place.</param>
    sealed record Source(int Building, GameEvent.BEHAVIOUR Deed, string? Popup, Func<ItemData, int, bool> Gives, bool OnMainMap = false)
    {
        /// <summary>What the way asks for: the goods, unless the place itself is meant.</summary>
        public int Target { get; init; }

        public MissionData.SUBJECT WayTo(int goods) => new()
        {
            behaviour = Deed,
            target = Target > 0 ? Target : goods,
            map = OnMainMap ? 0 : UIWidgetMission.AnyMap,
            use_map_move = OnMainMap,
        };
    }

    /// <summary>The clan, which is asked in its chat.</summary>
    static readonly Source Clan = new(0, NONE, UIPopupClans_Request.Layout, (goods, _) => goods is RecipeData { view: true, club_request: > 0 });

    static readonly Source[] Sources =
    [
        new(BuildingIds.FishingPort, FISHING_START, "town_fishing", OnMainMap: true, Gives: (goods, level) =>
            Tables.fishing.Exists(ground => ground.rank <= level && ground.items.Exists(fish => Holds(fish.id, goods)))),
        new(BuildingIds.Airport, AIRPORT_FILL, "town_airport5", (goods, level) =>
            Tables.airports.FindLast(row => row.player_rank <= level) is { } row && row.materials.Exists(one => Holds(one.id, goods))),
        new(BuildingIds.Mine, MINE_BLOCK_BREAK, "town_mine", (goods, _) => Tables.mineBlockDefines.Exists(block => Holds(block.reward.id, goods))),
        new(BuildingIds.Cruise, CRUISE_FILL, "town_cruise", (goods, level) => Tables.cruise_normal.Exists(row =>
            row.rank <= level && row.rewards.Exists(step => step.list.Exists(reward => Holds(reward.id, goods))))),
        new(BuildingIds.HarbourStall, NEWSTAND_BUY, "town_market2", (goods, _) => goods is RecipeData { view: true, trade_max: > 0 }),
        Clan,
        new(BuildingIds.Waterfall, RANDOM_BOX_OPEN, "town_random_box", OnMainMap: true, Gives: (goods, _) =>
            Tables.waterfall_materials.Concat(Tables.waterfall_tip_normals).Concat(Tables.waterfall_cash_normals).Any(prize => Holds(prize.id, goods))),
        new(BuildingIds.GoodsShop, POPUP_LINA_SHOP_OPEN, "town_lina_shop", (goods, _) => Tables.lina_shop.Exists(offer => Holds(offer.id, goods)), OnMainMap: true),
        new(BuildingIds.MarketPlace, GLOBAL_MARKET_GOODS_BUY, "town_marketplace", (goods, _) => goods is RecipeData { view: true }, OnMainMap: true),
        new(BuildingIds.AlchemyTent, ALCHEMY_PLAY, "town_alchemy", OnMainMap: true, Gives: (goods, _) =>
            Tables.alchemy_rewards.Exists(row => row.rewards.Exists(tier => tier.list.Exists(prize => Holds(prize.id, goods))))),
        new(BuildingIds.AlchemyShop, ALCHEMYSHOP_BUY, "town_alchemy_shop", (goods, _) => BuildingWorkAlchemyShop.AlwaysSells(goods.id), OnMainMap: true),
        new(BuildingIds.TreasureCave, TREASURECAVE_SELECT_AREA, "town_cave", OnMainMap: true, Gives: (goods, _) =>
            Tables.treasure_cave_rewards_bonus.Exists(find => Holds(find.reward_id, goods))),
        new(BuildingIds.ClanShop, CLUB_SHOP_BUY, "town_club_shop2", (goods, _) => Tables.club_shop.Exists(offer => Holds(offer.id, goods))),
    ];

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    /// <summary>It is the goods, or a box in which they may lie.</summary>
    static bool Holds(int given, ItemData goods) =>
        given == goods.id || Tables.item_boxs.Exists(content => content.id == given && content.item_id == goods.id);

    /// <summary>The nearest first: their workshop, the shore, a building whose guests bring them.</summary>
    static List<Source> SourcesOf(ItemData goods)
    {
        List<Source> found = [];
        if (!IDHelper.IsFish(goods.id) && GameDatabaseSearch.Maker(goods.id) is { } maker) found.Add(At(maker.id, GOODS_OBTAIN, goods.id));
        if (OnTheShore(goods) is { } heap) found.Add(At(heap.id, OBSTACLE_REMOVE, heap.id));
        if (FromGuests(goods) is { } busy) found.Add(At(busy.ID, BUILDING_BUILD, busy.ID));
        found.AddRange(Sources.Where(source => source.Gives(goods, Math.Max(UserHelper.GetRank(), LevelOf(source)))
            && UIPopupRoot.Instance.Find(source.Popup!) != null && (source == Clan || GameDatabaseSearch.Building(source.Building) != null)));
        return found;

        static Source At(int building, GameEvent.BEHAVIOUR deed, int target) => new(building, deed, null, (_, _) => true) { Target = target };
    }

    static int LevelOf(Source source) => GameDatabaseSearch.Building(source.Building)?.level ?? 0;

    /// <summary>What the tide brings that holds them most often. What lies about comes first, here before the other map.</summary>
    static BuildingObstacleData? OnTheShore(ItemData goods)
    {
        return Tables.building_obstacles.Where(heap => Chance(heap) > 0).MaxBy(heap => (Nearness(Maps.Find(heap.id)), Chance(heap)));

        static int Nearness(Maps.Place? place) => place == null ? 0 : place.Map == SceneTown.map_id ? 2 : 1;
        int Chance(BuildingObstacleData heap) => heap.reward.Find(reward => reward.id == goods.id)?.rate ?? 0;
    }

    static BuildingBase? FromGuests(ItemData goods) => SceneTown.Instance == null ? null
        : SceneTown.Buildings.FirstOrDefault(building => building.GetState() == BuildingBase.STATE.DONE
            && Tables.building_service_upgrades.Exists(step => step.id == building.ID
                && step.rewards.Concat(step.bonus_rewards).Any(reward => reward.v0 == goods.id)));

    // To a workshop that the town lacks the way leads through the building shop.
    MissionData.SUBJECT WayTo(Source source)
    {
        var way = source.WayTo(id);
        return source.Deed != GOODS_OBTAIN || UIWidgetMission.Leads(way)
            ? way
            : new() { behaviour = BUILDING_BUILD, target = source.Building, count = 1, map = UIWidgetMission.AnyMap };
    }
}
