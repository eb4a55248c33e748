using TOWN;
using static GameEvent.BEHAVIOUR;
using static MissionData.OPERFATOR;

namespace Game.Tests;

public class Missions : SmallTown
{
    static MissionData.SUBJECT Orders(int count) => new() { behaviour = SERVICE_START, count = count };

    [Theory]
    [InlineData(0, (MissionData.OPERFATOR)0, "4 5 6")]
    [InlineData(5, (MissionData.OPERFATOR)0, "")]
    [InlineData(5, EQUAL, "5")]
    [InlineData(5, GRATER_EQUAL, "5 6")]
    public void A_subject_counts_the_ids_that_its_target_allows(int target, MissionData.OPERFATOR test, string counted)
    {
        var subject = new MissionData.SUBJECT { behaviour = RANK, target = target, @operator = test };
        Assert.Equal(counted, string.Join(' ', Enumerable.Range(4, 3).Where(id => subject.Matches(new(RANK, id)))));
    }

    [Fact]
    public void A_subject_is_announced_once_and_the_mission_when_all_are_reached()
    {
        var data = new MissionData { id = 7, subjects = [Orders(2), Orders(5)] };
        Tables.missions.Add(data);
        Me.mission.Add(7);
        var heard = Listen(MISSION_UPDATE, MISSION_SUBJECT_COMPLETE, MISSION_COMPLETE);

        var item = Me.mission.Find(7)!;
        var completes = Enumerable.Range(0, 3).Select(_ => MissionHelper.Count(item, data, new(SERVICE_START, 0, 3)));
        Assert.Equal([false, true, false], completes.ToList());
        Assert.Equal([3, 6], item.values);
        Assert.Equal("SUBJECT_COMPLETE UPDATE UPDATE SUBJECT_COMPLETE UPDATE COMPLETE",
            string.Join(' ', heard).Replace("MISSION_", "").Replace(" 7 1", ""));
    }

    [Fact]
    public void Daily_goals_tell_the_hints_how_far_they_are()
    {
        Tables.mission_dailys.Add(new()
        {
            id = 1,
            subjects =
                [new() { behaviour = SERVICE_START, count = 10 }, new() { behaviour = OBSTACLE_REMOVE, count = 1 }],
        });
        Start<MissionDaily>();

        Assert.Equal("---", After(SERVICE_START, 7));
        Assert.Equal("x--", After(SERVICE_START, 1));
        Assert.Equal("x--", After(OBSTACLE_REMOVE, 1));     // level 1 counts only orders
        Me.info.Rank = 2;
        Assert.Equal("-x-", After(OBSTACLE_REMOVE, 1));
        Assert.Equal("-xx", After(SERVICE_START, 5));

        static string After(GameEvent.BEHAVIOUR kind, int count)
        {
            GameEvent.Publish(kind, 0, count);
            return string.Concat(Enumerable.Range((int)TownStateID.MISSION_TODAY_PROGRESS, 3)
                .Select(flag => TownState.Instance.GetValue(flag, 0) ? 'x' : '-'));
        }
    }

    [Theory]
    [InlineData(9, "1 3", 20)]
    [InlineData(10, "1 3", 20)]
    [InlineData(11, "2 3", 20)]
    [InlineData(8, "1 3", 9)]
    public void A_bingo_board_takes_a_row_of_each_run_and_the_tier_above_the_level(int level, string rows, int tier)
    {
        foreach (var (type, rank) in ((int, int)[])[(1, 10), (2, 20), (3, 20)])
            Tables.mission_bingo.Add(new() { type = type, rank = rank });
        foreach (int rank in (int[])[9, 20]) Tables.reward_bingo.Add(new() { id = rank, rank = rank });

        Assert.Equal(rows, string.Join(' ', BingoDraw.RowsFor(level).Select(row => row.type)));
        Assert.Equal(Enumerable.Repeat(tier, 6), BingoDraw.Rewards(level).Select(reward => reward.id));
        Assert.Equal(9, BingoDraw.Blocks(level).Count);
    }

    [Fact]
    public void A_bingo_draw_takes_one_of_a_bundle_and_ends_when_nothing_is_left()
    {
        Tables.reward_bingo.AddRange(
            [new() { id = 1, rank = 9, bundle = 1 }, new() { id = 1, rank = 9, bundle = 1 },
                new() { id = 2, rank = 9, unique = 1 }]);
        Assert.Equal([1, 2], BingoDraw.Rewards(5).Select(reward => reward.id).Order());
    }

    [Theory]
    [InlineData("a#b#c", "[000000]a[FF0000]b[-]c")]
    [InlineData("$x#y@z", "[000000][0000FF]x[-]y\nz")]
    [InlineData("Hi ^!", "[000000]Hi [[/s]FF0000]Ann!")]
    public void A_line_of_a_dialogue_is_coloured_but_not_by_the_players_name(string line, string shown)
    {
        Start<ColorPool>().script = new() { @default = new(0, 0, 0), red = new(1, 0, 0), blue = new(0, 0, 1) };
        Me.info.Name = "[FF0000]Ann";
        Assert.Equal(shown, ScriptMarkup.Format(line));
    }

    [Fact]
    public void An_older_quest_knows_at_once_what_the_player_has()
    {
        Me.info.Rank = 5;
        Assert.Equal([1, 0, 0], Begun(Of("user_info", level: 5), Of("user_info", level: 6), Of("user_info", exp: 100)));
        Assert.Equal([1, 1, 0], Begun(Of("auto_complete"), Of("building"), Of("ground", target: 2)));

        static Subject Of(string reference, int level = 0, int exp = 0, int target = 0) =>
            new() { refrence = reference, arg = [level, exp], target = target };

        List<int> Begun(params Subject[] steps)
        {
            Tables.quest = [.. steps.Select(step => new QuestData { npc = 3, id = 1, subject = step })];
            var quests = new USER.Quest();
            quests.Add(3, 1);
            return quests.list[0].values;
        }
    }

    [Fact]
    public void An_older_condition_takes_an_event_that_is_big_enough()
    {
        var sale = new Subject { behaviour = "sale", target = 7, arg = [2, 0] };
        Cases.Hold((Subject.CheckBehaviour(sale, "sale", 7, 3, [2, 0]), 3), (Subject.CheckBehaviour(sale, "sale", 7, 3, [1, 0]), 0),
            (Subject.CheckBehaviour(sale, "sale", 8, 3, [2]), 0), (Subject.CheckBehaviour(sale, "gift", 7, 3, []), 0));
    }
}
