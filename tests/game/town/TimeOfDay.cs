using TOWN;

namespace Game.Tests;

public class TimeOfDay : SmallTown
{
    SceneTownTimeOfDay ClockAt(float hour)
    {
        Me.play_time.day_time = hour;
        var clock = Start<SceneTownTimeOfDay>();
        clock.run = true;
        return clock;
    }

    [Fact]
    public void The_free_clock_wraps_at_midnight_and_is_remembered()
    {
        ClockAt(23.9f);
        Pass(5);
        Assert.Equal(.1, SceneTownTimeOfDay.value, 2);
        Assert.Equal(.1, Me.play_time.day_time, 2);
    }

    [Fact]
    public void A_pinned_hour_is_reached_forwards_through_the_night_and_kept()
    {
        var clock = ClockAt(20.5f);
        Me.play_time.SetHour(1, 6);
        clock.SetHour(6, 4);
        Pass(2);
        Assert.Equal(1.25, SceneTownTimeOfDay.value, 2);
        Pass(5);
        Assert.Equal(6, SceneTownTimeOfDay.value);
    }
}
