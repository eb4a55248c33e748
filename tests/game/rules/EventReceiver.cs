using R3;
using TOWN;
using static GameEvent.BEHAVIOUR;

namespace Game.Tests;

/// <summary>What events of obtaining and using do to the player's record and to the HUD's counters.</summary>
public sealed class EventReceiver : SmallTown
{
    readonly SceneTownCurrency _hud;

    public EventReceiver()
    {
        _hud = Start<SceneTownCurrency>();
        Start<GameEventReceive>();
    }

    sealed class Ranking : GameSparksRanking
    {
        public int Reports;
        public override void SET_TOWNRANK2(int map_id, Action? callback = null) => Reports++;
    }

    [Theory]
    [InlineData("FISH_OBTAIN", 21, 29), InlineData("FISH_OBTAIN", 22, 29), InlineData("RECIPE_OBTAIN", 21, 22), InlineData("PRODUCT_OBTAIN", 26, 29)]
    public void Goods_announce_their_kind_and_then_their_new_count(string kind, int flag, int another)
    {
        Offer(new RecipeData { id = 30001, storage = true, attribute = new(flag, another) });
        Me.barn.SetCount(30001, 4);
        var heard = Listen(FISH_OBTAIN, RECIPE_OBTAIN, PRODUCT_OBTAIN, GOODS_COUNT);
        GameEvent.Publish(GOODS_OBTAIN, 30001, 3);
        GameEvent.Publish(GOODS_USE, 30001, 2);
        Assert.Equal([$"{kind} 30001 3", "GOODS_COUNT 30001 7", "GOODS_COUNT 30001 5"], heard);
    }

    [Fact]
    public void Each_currency_is_gained_and_spent_by_the_events_that_the_accounting_names()
    {
        KZMType[] currencies =
            [KZMType.Gold, KZMType.BlueStone, KZMType.Heart, KZMType.Clover, KZMType.Point, KZMType.DailyCoin, KZMType.ClubCoin, KZMType.VipCoin];
        foreach (int id in currencies)
        {
            GameEvent.Publish(AssetHelper.GetBehaviour(id, obtain: true), count: id);
            GameEvent.Publish(AssetHelper.GetBehaviour(id, obtain: false), count: 10_000);
        }
        Assert.Equal([2, 1, 4, 5, 6, 8, 10, 12], currencies.Select(currency => AssetHelper.GetCount((int)currency)));

        GameEvent.onLoadComplete.OnNext(0);
        GameEvent.Publish(HEART_USE, count: 3);
        Assert.Equal((1, 2), (_hud.heart.Value, _hud.coin.Value));
    }

    [Fact]
    public void Two_levels_at_once_are_one_event_and_both_rewards()
    {
        Tables.player_ranks = [.. Enumerable.Range(1, 4).Select(rank => new PlayerRankData { rank = rank, exp_total = 10 })];
        Tables.levelup_rewards =
            [.. Enumerable.Range(1, 4).Select(level => new LevelupRewardData { level = level, rewards = [new(10002, level * 100)] })];
        var heard = Listen(RANK_UP);
        GameEvent.Publish(EXP_OBTAIN, count: 25);
        GameEvent.Publish(EXP_OBTAIN, count: 1);
        Assert.Equal(["RANK_UP 3 0"], heard);
        // The counter rises when the gifts fly from the page of each level.
        Assert.Equal((500, 0), (Me.info.Coin, _hud.coin.Value));
    }

    [Fact]
    public void The_town_rank_jumps_to_the_highest_reached_and_never_falls()
    {
        Tables.deco_scores.AddRange([new() { rank = 1, exp = 10 }, new() { rank = 2, exp = 20 }, new() { rank = 3, exp = 30 }]);
        var heard = Listen(TOWNRANK_UP, EVENT_DECO_SCORE);
        GameEvent.Publish(TOWN_EXP_OBTAIN, count: 5);
        GameEvent.Publish(TOWN_EXP_OBTAIN, count: 15);
        Pass(.5);
        GameEvent.Publish(TOWN_EXP_LOSS, count: 12);
        Pass(2);
        Assert.Equal(["TOWNRANK_UP 2 1", "EVENT_DECO_SCORE 0 1"], heard);
        Assert.Equal((2, 8, 8), (Me.info.TownRank, Me.info.TownExp, _hud.town_exp.Value));
    }

    [Fact]
    public void The_ranking_hears_of_the_own_town_once_in_six_hours()
    {
        var ranking = new Ranking();
        GameSparksContents.Instance.ranking = ranking;
        Cases.Hold((ReportsAfter(0, own: false), 0), (ReportsAfter(0, own: true), 1), (ReportsAfter(359, own: true), 1),
            (ReportsAfter(1, own: true), 2));

        int ReportsAfter(int minutes, bool own)
        {
            Clock.SetTime(Clock.AddEpochMinute(minutes));
            SceneTown.owner = own;
            GameEvent.Publish(TOWN_EXP_OBTAIN, count: 1);
            Pass(.5);
            return ranking.Reports;
        }
    }

    [Fact]
    public void A_burst_of_storage_updates_is_passed_on_as_its_last()
    {
        var passed = new List<int>();
        using var listening = GameEvent.onStorageUpdate.Subscribe(e => passed.Add(e.id));
        for (int id = 1; id <= 10; id++)
        {
            GameEvent.Publish(STORAGE_UPDATE, id);
            Pass(.1);
        }
        Assert.Empty(passed);
        Pass(.35);
        Assert.Equal([10], passed);
    }
}
