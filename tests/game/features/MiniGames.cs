using System.Numerics;
using Engine;
using MiniGame;
using MiniGame.SideScrolling;
using TOWN;
using static MiniGame.SideScrolling.MISSION_OPERATOR;

namespace Game.Tests;

/// <summary>The odds of the games of chance as the shipped tables make them, and the rules of the swim.</summary>
public sealed class MiniGames : PlayerFixture
{
    const int Draws = 100_000;
    static readonly int[] Symbols = new UIPopupSlotMachine().recipe_ids;

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public MiniGames() => Dice.Seed(5);

    static void AssertShare(double expected, int hits, int draws) =>
        Assert.InRange(hits, expected * draws - 4 * Math.Sqrt(expected * draws),
            expected * draws + 4 * Math.Sqrt(expected * draws));

    [Fact]
    public void The_fruit_machine_draws_its_lines_at_their_rates_and_keeps_a_little()
    {
        var table = new PayTable(Tables.slotmachines, Symbols);
        var outcomes = Enumerable.Range(0, Draws).Select(i => table.GetRewardValue((i + .5f) / Draws)).ToList();
        foreach (var line in Tables.slotmachines)
            Assert.InRange(outcomes.Count(one => one == line.index), line.rate - 1, line.rate + 1);
        var multiples = outcomes.ConvertAll(table.GetRewardMultiple);
        double paidPlays = Draws - multiples.Count(multiple => multiple == 0);
        Assert.InRange(multiples.Where(multiple => multiple > 0).Sum() / paidPlays, .85, .99);
    }

    [Fact]
    public void Its_reels_show_the_line_that_was_drawn_and_no_other()
    {
        var table = new PayTable(Tables.slotmachines, Symbols);
        for (int play = 0; play < 900; play++)
        {
            int outcome = play % (Tables.slotmachines.Count + 1);
            List<int>[] strips = [table.MakeStrip(), table.MakeStrip(), table.MakeStrip()];
            var shown = table.GetStopPosition(strips, outcome)!.Zip(strips, (stop, strip) => strip[stop]).ToList();
            Assert.Equal(outcome, Tables.slotmachines.SingleOrDefault(line => line.isSuccess(shown))?.index ?? 0);
        }
        var cannotLose = new PayTable([new() { index = 1, id = [7, 7, 7] }], [.. Enumerable.Repeat(7, Symbols.Length)]);
        Assert.Null(cannotLose.Symbols(outcome: 0));
    }

    [Theory]
    [InlineData(15), InlineData(30)]
    public void The_prize_machine_gives_back_less_than_it_takes(int level)
    {
        // The waterfall asks 600 gold or 8 tips for boxes of a kind.
        const int GoldForATip = 75;
        double worth = UIPopupSlotMachine2.PrizesAt(level).Average(id =>
        {
            var (counts, percents) = UIPopupSlotMachine2.CountsOf(id);
            int each = (KZMType)id switch
            {
                KZMType.Gold => 1,
                KZMType.Clover => GoldForATip,
                _ => AssetHelper.GetCoin(id),
            };
            return each * counts.Zip(percents, (count, weight) => count * weight).Sum() / (double)percents.Sum();
        });
        Assert.InRange(worth / 2, 1, UIPopupSlotMachine2.Price * GoldForATip);
    }

    [Fact]
    public void The_wheel_draws_its_slices_at_their_rates()
    {
        var slices = Tables.roulettes[0].rewards;
        var hits = Enumerable.Range(0, Draws).CountBy(_ => Weights.Draw(slices.Select(slice => slice.rate)))
            .ToDictionary();
        foreach (var (i, slice) in slices.Index())
            AssertShare(slice.rate / (double)slices.Sum(one => one.rate), hits[i], Draws);
    }

    [Fact]
    public void The_cave_draws_grades_and_bonuses_at_their_rates_and_a_lesson_gets_one_find()
    {
        const int Trips = 10_000;
        var area = Tables.treasure_cave_areas[^1];
        var finds = Enumerable.Range(0, Trips).SelectMany(_ => CaveRolls.SelectMainReward(area)).ToList();
        AssertShare(area.reward_count.Average(), finds.Count, Trips);
        foreach (var (i, rate) in area.grade_rate.Index())
            AssertShare(rate / 100.0, finds.Count(find => find.Grade == i + 1), finds.Count);
        AssertShare(area.special_rate[1] / 100.0, finds.Count(find => find is { IsSpecial: true, Count: > 2 }),
            finds.Count);
        AssertShare(area.bonus_rate[0] / 100.0, Enumerable.Range(0, Trips)
            .Count(_ => CaveRolls.SelectBonusReward(area) != null), Trips);
        UIPopupBase.IsTutorial = true;
        Assert.Single(CaveRolls.SelectMainReward(area));
        Assert.Empty(CaveRolls.SelectMainReward(new() { id = -1, reward_count = [2, 2], grade_rate = [1] }));
    }

    [Theory]
    [InlineData(12), InlineData(25)]
    public void A_new_bingo_board_brings_other_tasks_and_not_only_other_figures(int level)
    {
        var always = Enumerable.Range(0, 100).Select(_ => BingoDraw.Blocks(level)
            .Select(block => (block.behaviour, GameDatabaseSearch.Mission(block.id)!.subjects[0].target)))
            .Aggregate((common, board) => common.Intersect(board).ToList());
        Assert.InRange(always.Count(), 0, 5);
    }

    [Fact]
    public void Mine_and_wheel_pay_less_than_a_tenth_of_a_day()
    {
        // Three sittings with a full tank, at the level of the mine.
        const int Strokes = 180, DaysGold = 12_000, Spins = 8;
        var blocks = Tables.mineMapTable.Skip(Tables.mineMapTable.Count / 2).SelectMany(row => row.depth)
            .Select(id => Tables.mineBlockDefines.Find(kind => kind.id == id)!).Where(kind => !kind.IsUnbreakable)
            .ToList();
        double mine = Strokes * blocks.Sum(kind =>
            Gold(kind.reward.id) * (kind.reward.min_count + kind.reward.max_count) / 2.0)
            / blocks.Sum(kind => kind.hp);
        var slices = Tables.roulettes[0].rewards;
        double wheel = Spins * slices.Sum(slice => Gold(slice.id) * slice.count * slice.rate) / slices.Sum(slice =>
            slice.rate);
        Assert.InRange(mine + wheel, DaysGold / 40, DaysGold / 10);

        static double Gold(int id) => id == (int)KZMType.Gold ? 1 : AssetHelper.GetCoin(id) / 2;
    }

    [Theory]
    [InlineData(70, 0, 70, 69), InlineData(10, 7, 12, 11), InlineData(0, 16, 5, 4), InlineData(10, 600, 60, 59),
        InlineData(10, -60, 10, 9)]
    public void Fuel_comes_back_by_the_clock_up_to_a_full_tank(int bells, int minutes, int fuel, int afterUse)
    {
        var mine = new BuildingWorkMine();
        SyncTimeControl.Instance.SetTime(1_800_000_000_000);
        mine.Flush();
        AssetHelper.SetCount(MineGame.FUEL_ID, bells);
        SyncTimeControl.Instance.SetTime(1_800_000_000_000 + minutes * 60_000);
        Assert.Equal(fuel, mine.Fuel);
        mine.Use(1);
        Assert.Equal(afterUse, mine.Fuel);
    }

    [Fact]
    public void The_buff_of_the_day_counts_on_its_day_only()
    {
        Tables.weekly_buffs = [new() { id = BuffHelper.Weekday, lists = [new(75001, 30)] }];
        Assert.Equal(.3f, BuffHelper.BonusItemRateInMine(Me, 0), .001f);
        Tables.weekly_buffs[0].id = BuffHelper.Weekday % 7 + 1;
        Assert.Equal(0, BuffHelper.BonusItemRateInMine(Me, 0));
    }

    [Theory]
    [InlineData(GREATER_THAN_OR_EQUAL, 3, true, true), InlineData(GREATER_THAN, 3, false, false),
        InlineData(EQUAL, 4, false, false)]
    [InlineData(LESS_THAN, 2, false, true), InlineData(LESS_THAN, 3, false, false),
        InlineData(LESS_THAN_OR_EQUAL, 3, false, true)]
    public void A_swim_mission_to_stay_below_is_done_only_at_the_end(MISSION_OPERATOR how, int score, bool during,
        bool after)
    {
        var run = new GameData { point = score };
        run.missions.Add(new() { @operator = how, behavior = MISSION_BEHAVIOR.GET_SCORE, goal = 3 });
        SideScrollingMission.Update(run, last: false);
        Assert.Equal(during, run.missions[0].isCompleted);
        SideScrollingMission.Update(run, last: true);
        Assert.Equal(after, run.missions[0].isCompleted);
    }

    [Theory]
    [InlineData(new[] { 1, 2 }, new[] { 33, 67 }), InlineData(new[] { 1, 1, 1 }, new[] { 33, 33, 33, 1 })]
    public void A_spawner_plans_its_kinds_by_their_chances(int[] chances, int[] planned)
    {
        var spawner = new SideScrollingObjectSpawn
        {
            objects = [.. chances.Select((chance, i) =>
                new SideScrollingObjectSpawn.SpawnItem { id = SPAWN_OBJECT.ITEM_POINT + i, chance = chance })],
        };
        spawner.Init();
        Assert.Equal(planned, spawner.spawn_plan.CountBy(kind => kind).Select(kind => kind.Value));
    }

    [Fact]
    public void Angles_are_folded_and_limited_around_zero()
    {
        Assert.Equal([90f, 90, 270], [MiniGameHelper.ConvertAngle180(270), MiniGameHelper.ConvertAngle180(-270),
            MiniGameHelper.ConvertAngle360(-90)]);
        Assert.Equal([330f, 45], [MiniGameHelper.ClampAngle(-30, -45, 45), MiniGameHelper.ClampAngle(60, -45, 45)]);
        Assert.Equal(Vector3.One,
            MiniGameHelper.CalculateCubicBezierPoint(1, default, Vector3.UnitX, Vector3.UnitY, Vector3.One));
    }
}
