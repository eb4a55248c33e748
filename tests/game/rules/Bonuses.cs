using Engine;
using TOWN;
using static BuildingUpgradeBuff;

namespace Game.Tests;

/// <summary>Buffs, draws, the rich friend's stall and the fee box.</summary>
public sealed class Bonuses : SmallTown
{
    [Fact]
    public void Buffs_add_up_until_the_tick_at_which_they_end()
    {
        Tables.buffs = [Faster(70001, 4, 10), Faster(70002, 4, 40), Faster(70003, 1, 7), Faster(70004, 51001, 5), Faster(70005, 2, 99)];
        foreach (int id in Enumerable.Range(70001, 6)) BuffHelper.Apply(Me, id, 0);
        const long end = TimeSpan.TicksPerHour;
        Cases.Hold((Me.buff.active.Count, 5), (BuffHelper.ReduceTimeInFactory(Me, 51001, 0), 12), (BuffHelper.BonusObtainInFactory(Me, 51001, 0), 0),
            (BuffHelper.ReduceTimeInCruise(Me, 5, end - 1), 2), (BuffHelper.ReduceTimeInCruise(Me, 7, end - 1), 4),
            (BuffHelper.ReduceTimeInCruise(Me, 7, end), 7));
        Me.buff.isChanged = false;
        Assert.Equal((false, true, 0), (BuffHelper.Remove(Me, end - 1), BuffHelper.Remove(Me, end), Me.buff.active.Count));

        static BuffData Faster(int id, int target, int value) =>
            new() { id = id, target = target, value = value, behaviour = TIME_REDUCE, duration = 60 };
    }

    [Fact]
    public void A_box_gives_the_building_of_an_event_only_while_it_runs()
    {
        Offer(new BuildingData { id = 54001, events = [3] });
        Tables.item_boxs = [new() { id = 60001, item_id = 54001, rate = 1, count = 2 }, new() { id = 60002, item_id = 10002, rate = 1 }];
        Assert.Empty(GachaHelper.MakeList(60001, 5));
        EventManager.Instace.list.Add(new() { id = 3, begin = Clock.DateTimeUtc, end = Clock.DateTimeUtc + 1 });
        Assert.Equal((5, 10), (GachaHelper.MakeList(60001, 5).Single().count, GachaHelper.MakeListByItem(60001, 5).Single().count));
    }

    [Fact]
    public void A_wheel_repeats_a_buff_only_when_none_is_left_and_a_blank_never_wins()
    {
        Tables.roulette_buff.total = [new() { id = 1, grade = 1 }, new() { id = 2, grade = 1, chance = 5 }, new() { id = 3, grade = 1 }];
        var game = new RouletteGame();
        for (int round = 0; round < 20; round++)
        {
            var wheel = game.Begin().AddException(3).Add(1, false).Add(1, false).Add(7, false).Add(1, false).End();
            Assert.Equal((3, 3, 2), (wheel.Count, wheel[0].id + wheel[1].id, wheel.SelectedItem.id));
        }
    }

    [Theory]
    [InlineData(90, 15), InlineData(90, -15), InlineData(-90, 25), InlineData(-450, 5), InlineData(0, -10)]
    public void A_spin_rests_at_its_angle_also_after_one_that_was_cut_short(float angle, float speed)
    {
        var (animator, finished) = (Start<RouletteAnimator>(), 0);
        var wheel = animator.Object;
        animator.Play(wheel, null, 10, () => finished += 100);
        wheel.Active = false;
        wheel.Active = true;
        wheel.ResetLocal();
        animator.Play(wheel, null, angle, speed, 0, () => finished++);
        animator.Play(wheel, null, 10, () => finished += 10);
        Pass(20);
        Assert.Equal(1, finished);
        Assert.Equal(0, MathF.IEEERemainder(wheel.Angles.Z - angle, 360), .02f);
    }

    [Fact]
    public void The_rich_friend_offers_first_what_the_player_lacks_and_keeps_the_stall_for_a_while()
    {
        Offer(new RecipeData { id = 30001, view = true, trade_min = 7 }, new() { id = 30002, trade_min = 7 },
            new() { id = 30003, view = true, player_rank = 2 });
        AssetHelper.AddCount(30003, 3);
        Start<ActionGuestRequest>().doing.Add(new() { order = [new(30003, 3), new(30002, 1)] });
        RecipeHelper.SetRichFriendsMarketList();
        var offers = Me.rich_friend.market.items;
        RecipeHelper.SetRichFriendsMarketList();
        Assert.Same(offers, Me.rich_friend.market.items);
        Assert.Equal([30002, 30001, 30001, 30001], offers.Select(offer => offer.id));
        Assert.All(offers, offer => Assert.Equal(7 * offer.count, offer.cost));

        // What is asked for in a friend's town is not asked of the player.
        (Me.rich_friend.market.time, SceneTown.owner) = (0, false);
        RecipeHelper.SetRichFriendsMarketList();
        Assert.All(Me.rich_friend.market.items, offer => Assert.Equal(30001, offer.id));
    }

    [Theory]
    [InlineData(100, 0, "0/100", 0), InlineData(20, 1, "1/20", 1), InlineData(100, 60, "60/100", 60)]
    public void The_fee_box_pays_once_and_exactly_when_its_button_is_on(int cap, int gathered, string shown, int paid)
    {
        Tables.player_ranks = [new() { rank = 1, bonus_limit = cap }];
        Me.service_fee.SetValue(gathered, 0);
        Start<SceneTownServiceFee>();
        Start<GameEventReceive>();
        var fees = Start<GetFees>();
        Start<UIPosition>().pivot = fees.Object;
        (fees.feeLabel, fees.feeTotalLabel, fees.feeLeftTimeLabel) = (Start<Label>(), Start<Label>(), Start<Label>());
        fees.feeAboutLabel = Start<Label>();
        (fees.button, fees.serviceFee, fees.coins) = (Start<Button>(), Start<UIPopupMypageServiceFee>(), [new("coins")]);

        fees.Work(true);
        Assert.Equal((shown, paid > 0), (fees.feeLabel.Text, fees.button.Interactive));
        fees.OnCollectFees();
        fees.OnCollectFees();
        Assert.Equal((paid, false), (Me.info.Coin, fees.button.Interactive));
    }
}
