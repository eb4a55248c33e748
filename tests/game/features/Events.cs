using Engine;
using TOWN;

namespace Game.Tests;

public sealed class Events : SmallTown
{
    /// <summary>The maintenance begins at 18:00; on its day it is announced at 9 and 11.</summary>
    [Fact]
    public void A_maintenance_is_announced_once_for_all_marks_that_have_passed()
    {
        var day = new DateTime(2027, 3, 10, 0, 0, 0, DateTimeKind.Utc);
        var check = EventManager.Instace.server_check;
        check.inspection_time = At("18:00:00");
        check.alert.times = [9, 11];
        var banner = new SceneObject("banner").Add<FlowServerInspectionNoticeController>();
        (banner.main, banner.labelFlow) = (banner.Object.Add<Sprite>(), banner.Object.Add<LabelFlow>());

        bool Announces(string time)
        {
            Clock.SetTime(At(time));
            long before = banner.lastCheckTime;
            banner.Check();
            return banner.lastCheckTime != before;
        }

        Cases.Hold((Announces("10:00:00"), true), (Announces("11:00:03"), true), (Announces("11:00:08"), false),
            (Announces("17:50:02"), true), (Announces("17:54:59"), false), (Announces("17:55:00"), true));
        Announces("18:00:00");
        Assert.True(Window.Closed);
        Window.Closed = false;

        long At(string time) => new DateTimeOffset(day + TimeSpan.Parse(time)).ToUnixTimeMilliseconds();
    }

    /// <summary>The game's own begins at 15:00 UTC, and a game may stay open over it.</summary>
    [Fact]
    public void A_board_turns_with_the_day_that_it_counts()
    {
        var boards = new SceneObject("boards").Add<GameSparksAttendance>();
        boards.Check(KZMEvent.DAILY);
        boards.Check(KZMEvent.ANNIVERSARY_ATTENDANCE);
        boards.DayRefresh();
        Assert.Equal((false, true), (boards.GetCheck(KZMEvent.DAILY), boards.GetCheck(KZMEvent.ANNIVERSARY_ATTENDANCE)));
        boards.DayRefreshUtc();
        Assert.False(boards.GetCheck(KZMEvent.ANNIVERSARY_ATTENDANCE));
    }

    [Theory]
    [InlineData(51, 957)]
    [InlineData(50, 956)]
    [InlineData(25, 955)]
    [InlineData(1, 0)]
    public void The_missions_of_a_return_follow_the_level_of_that_day(int level, int group)
    {
        Me.achievement.return_rank = level;
        Assert.Equal(group, EventMissionGroups.OfReturn());
    }

    [Fact]
    public void A_theme_has_the_group_of_missions_that_its_row_names()
    {
        const int Theme = 6, Group = 1234;
        Tables.theme_achievements = [new() { id = Theme, group_id = Group }];
        EventManager.Instace.active_theme_achievements = [new() { end = long.MaxValue }, new() { id = Theme }];
        Me.info.Rank = 10;
        Assert.Equal((Group, true), (EventMissionGroups.OfTheme(), EventMissionGroups.IsOpen(Group)));
    }
}
