using Engine;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

namespace Game.Tests;

/// <summary>What an order pays on each screen, and how goods and rewards for watching are drawn.</summary>
public sealed class Orders : SmallTown
{
    const int Juice = 30001, Bread = 30002, Kiosk = 52101, Index = 1300, OtherMap = 1;

    readonly BuildingServiceData _kiosk = new() { id = Kiosk, bonus_gold = 10, order_bonus_reward = [-1, 3, 4] };

    public Orders()
    {
        Offer(new RecipeData { id = Juice, price = 50, exp = 5, bell = 2 }, new() { id = Bread, price = 15, exp = 1 });
        Offer(_kiosk);
        Tables.player_ranks = [new() { rank = 1, exp_total = 9999 }];
        Me.info.Rank = 10;
        Me.town3.data.AddData($"{Kiosk}", UserHelper.data_creator.AddInstance().AddNumber($"{Index}", 0));
        Start<Archive>();
    }

    [Theory]
    [InlineData(0, 7), InlineData(39, 7), InlineData(40, 8)]
    public void Guests_order_by_the_level_before_until_the_player_is_some_way_into_the_new_one(int percent, int level)
    {
        Tables.player_ranks = [new() { rank = 8, exp_total = 300, order = 40 }];
        (Me.info.Rank, Me.info.Exp) = (8, 3 * percent);
        Assert.Equal(level, UserHelper.GetOrderRank());
    }

    static GuestOrder Place(params Item[] goods)
    {
        var order = new GuestOrder(OtherMap, 7, Index, [.. goods]);
        order.Save(slot: 0);
        return order;
    }

    [Theory]
    [InlineData(Juice, 2, 10, 132, 30), InlineData(Bread, 1, 50, 37, 11), InlineData(Bread, 3, 50, 113, 33)]
    public void Each_piece_pays_its_worth_and_the_level_and_halves_go_to_the_even_side(
        int good, int count, int percent, int gold, int exp)
    {
        _kiosk.bonus_gold = percent;
        var reward = OrderReward.Of(Me, [new(good, count)], _kiosk);
        Assert.Equal((gold, exp), (reward.Gold, reward.Exp));
    }

    [Fact]
    public void An_option_of_two_percent_is_felt_with_the_cheapest_goods()
    {
        Tables.building_products = [new() { id = 51011, products = [Bread] }];
        Tables.building_upgrade_ranks = [new() { id = 51011, values = [2, 2] }];
        Me.building_upgrade.list = [new() { id = 51011, option_list = [1, 1] }];
        var reward = OrderReward.Of(Me, [new(Bread, 3)], service: null);
        Assert.Equal((77, 34), (reward.Gold, reward.Exp));
    }

    [Theory]
    [InlineData(-1, 0, 0), InlineData(-1, 1, 20), InlineData(-1, 2, 0), InlineData(99, 0, 0), InlineData(99, 2, 5)]
    [InlineData(99, null, 5)]
    public void The_first_order_brings_no_tip_the_second_twenty_and_later_ones_by_chance(
        int chance, int? served, int tip)
    {
        _kiosk.order_bonus_reward = [chance, 3, 4];
        Assert.Equal(tip, OrderReward.DrawTip(_kiosk, level: 10, served));
    }

    [Theory]
    [InlineData("list", "CLOVER_OBTAIN 10005 6|GOLD_OBTAIN 0 255|EXP_OBTAIN 0 41|SERVICE_START 52101 1")]
    [InlineData("page", "CLOVER_OBTAIN 10005 6|GOLD_OBTAIN 0 255|EXP_OBTAIN 0 41|SERVICE_START 52101 1")]
    [InlineData("plain", "GOLD_OBTAIN 0 159|EXP_OBTAIN 0 41|BELL_OBTAIN 0 4|SERVICE_START 52101 1")]
    public void Buffs_and_bonuses_are_paid_by_the_terms_of_the_screen_and_only_once(string screen, string events)
    {
        GameDatabaseSearch.Recipe(Juice)!.bonus_rewards = [new() { map_id = OtherMap, id = 10002, count = 11 }];
        GameDatabaseSearch.Recipe(Bread)!.bonus_rewards =
            [new() { map_id = 0, id = 10002, count = 999 }, new() { map_id = OtherMap, id = 10005, count = 3 }];
        Tables.buffs = [Buff(73001, BuildingUpgradeBuff.GOLD_ADD, 50), Buff(73401, BuildingUpgradeBuff.TIP_ADD, 100)];
        foreach (var buff in Tables.buffs) BuffHelper.Apply(Me, buff.id, Clock.date_time_now);
        var delivery = screen switch
        {
            "list" => OrderDelivery.List,
            "page" => OrderDelivery.PageOfOtherMap,
            _ => OrderDelivery.Plain,
        };
        var order = Place(new(Juice, 2), new(Bread, 1));
        var paid = Listen(GOLD_OBTAIN, EXP_OBTAIN, CLOVER_OBTAIN, BELL_OBTAIN, SERVICE_START);
        var taken = Listen(GOODS_USE);

        Assert.Equal((true, false, false), (delivery.Serve(order), delivery.Serve(order), order.Refuse()));
        Assert.Equal(events.Split('|'), paid);
        Assert.Equal(["GOODS_USE 30001 2", "GOODS_USE 30002 1"], taken);

        static BuffData Buff(int id, BuildingUpgradeBuff kind, int percent) =>
            new() { id = id, target = BuffHelper.TARGET_GUEST, behaviour = kind, value = percent, duration = 60 };
    }

    [Fact]
    public void Sales_on_the_other_map_stop_at_the_goal_and_keep_its_rewards()
    {
        var reward = new BuildingServiceUpgradeData.REWARD { v0 = 10002, v1 = 70, v2 = 70 };
        Tables.building_service_upgrades = [new() { id = Kiosk, sale_count = 2, rewards = [reward] }];
        OrderDelivery.PageOfOtherMap.Serve(Place(new Item(Juice, 1)));
        var work = Me.work.Get(Index)!;
        Assert.False(work.ContainsKey("close_rewards"));
        OrderDelivery.List.Serve(Place(new Item(Juice, 1)));
        reward.v1 = reward.v2 = 5;
        OrderDelivery.List.Serve(Place(new Item(Juice, 1)));
        Assert.Equal((2, "[10002,70]"), (work.GetInt("close_sales"), work.GetString("close_rewards")));
    }

    [Theory]
    [InlineData(5, "[30001,4][30002,4]"), InlineData(6, "[30002,4]")]
    public void An_order_asks_only_for_what_the_player_can_make_and_from_level_six_for_nothing_twice(
        int level, string goods)
    {
        const int Product = 22, Seafood = 29;
        Me.info.Rank = level;
        Me.map_state.FindMapState(0);
        Tables.recipes.Clear();
        Offer(Good(Juice), Good(Bread), Good(30003, view: false), Good(30004, level: 7), Good(30005, map: 1));
        Offer(new RecipeData { id = 35001, view = true, player_rank = 1, attribute = new([Product, Seafood]) });    // there is no fishing port
        var line = new GuestOrderData.ITEM { attributes = new([Product]), max_rank = 99, count = 4 };
        Tables.guest_orders = [new() { map = OtherMap, max_rank = 99, items = [line, line, line] }];
        Place(new Item(Juice, 1));
        Assert.Equal(goods, GuestOrder.Write(ActionGuestRequest.SelectRecipes(OtherMap).OrderBy(good => good.id)));

        static RecipeData Good(int id, bool view = true, int level = 1, int map = 0) =>
            new() { id = id, view = view, player_rank = level, map = map, attribute = new([Product]) };
    }

    [Fact]
    public void A_new_level_allows_another_open_order_at_once()
    {
        const int HiddenMap = 0;
        Content.File("building/kinds.xml", """
            <scene><object name="kinds"><object name="any"><component class="TOWN.BuildingWorkServiceBuilding"/></object></object></scene>
            """);
        Resources.Use(Content.PathOf(""));
        SceneTown.map_id = OtherMap;
        Me.map_state.FindMapState(HiddenMap);
        Tables.guest_controls = [new() { rank = 1, max = 1 }, new() { rank = 11, max = 2 }];
        Tables.guest_orders = [new() { max_rank = 99, items = [new() { attributes = new([22]), max_rank = 99, count = 1 }] }];
        Tables.recipes.ForEach(recipe => (recipe.view, recipe.attribute) = (true, new([22])));
        var kiosks = UserHelper.data_creator.AddInstance();
        for (int i = 0; i < 4; i++)
        {
            kiosks.AddNumber($"{Index + i}", 0);
            UserHelper.GetGuest(HiddenMap).Add(i + 1, 1);
        }
        UserHelper.GetTown(HiddenMap).data.AddData($"{Kiosk}", kiosks);
        Start<ActionGuestRequest>();
        SceneTown.Instance.Object.Destroy();        // it would open the HUD
        World.Step();
        GameEvent.onLoadComplete.OnNext(0);

        int OpenOrders()
        {
            for (int i = 0; i < 9; i++) ActionGuestRequest.Instance.DoUpdate(0, 0);
            return UserHelper.GetGuest(HiddenMap).events.Count;
        }
        Assert.Equal(1, OpenOrders());
        Me.info.Rank = 11;
        Assert.Equal(2, OpenOrders());
    }

    [Fact]
    public void Seven_adverts_a_day_pay_the_list_and_the_seventh_draws_a_bonus()
    {
        var bonus = new WatchData.BONUS { id = 10005, rate = 1, min = 1, mid = 8, max = 8, hi_rate = 100 };
        Tables.watchs = [new() { rank = 1, list = [.. Enumerable.Repeat(new Item(10002, 1), 7)], bonus = [bonus] }];
        Start<SceneTownActions>();
        Start<USER.Archive>();
        var adverts = Start<ActionGuestAdvertisment>();
        var schedule = GameSparksContents.Instance.purchase.adv;
        var asked = Listen(APP_RATE_US_CHECK);
        int watched = 0;
        for (; watched < 9 && adverts.GetDataID(Clock.date_time_now); watched++)
        {
            Assert.Equal(10002, schedule.GetReward().id);
            adverts.UpdateWatchCount();
        }
        Assert.Equal((7, 1), (watched, asked.Count));
        Assert.Equal((10005, 8), (schedule.GetReward().id, schedule.GetReward().count));
        Assert.Equal(Clock.epoch_now + 24 * TimeControl.echoTickPerHour, schedule.next_ad_time);
        Assert.Equal((true, 0), (adverts.GetDataID(Clock.AddHour(24)), schedule.data_index));
    }
}
