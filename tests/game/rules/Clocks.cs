using Engine;
using TOWN;
using static System.TimeSpan;

namespace Game.Tests;

public sealed class Clocks : SmallTown
{
    [Theory]
    [InlineData(-5, 1, 1, 1), InlineData(1, 1, 1, 3), InlineData(10, 3, 4, 11), InlineData(60, 7, 8, 29), InlineData(1440, 27, 38, 171)]
    public void Skipping_a_wait_is_dearer_on_the_second_map(int minutes, int first, int second, int other)
    {
        var device = TimeControl.Instance;
        long ticks = minutes * TicksPerMinute;
        Cases.Hold((device.toCash(ticks), first), (Clock.toCash(minutes * 60), first), (device.toCash2(ticks), other));
        SceneTown.map_id = 1;
        Cases.Hold((device.toCash(ticks), second), (Clock.toCash(minutes * 60), second), (Clock.toCash(minutes * 60, map_ignore: true), first));
    }

    [Fact]
    public void A_minute_begun_is_paid_in_full()
    {
        var device = TimeControl.Instance;
        Cases.Hold((device.toHeart(61 * TicksPerSecond, 2), 4), (device.toHeart(TicksPerMinute, 2), 2), (device.toHeart(0, 2), 0),
            (device.toCash(61 * TicksPerSecond, 3), 6), (device.toCash(TicksPerDay, 3), 100));
    }

    [Fact]
    public void The_device_clock_is_nine_hours_ahead_and_follows_the_time_scale_from_the_moment_it_is_set()
    {
        var utc = new DateTime(2024, 1, 1, 15, 0, 1, DateTimeKind.Utc);
        Time.Clock = () => utc;
        Time.Zone = TimeZoneInfo.CreateCustomTimeZone("west", FromHours(-7), "", "");
        Assert.Equal((utc.AddHours(9).Ticks, DayOfWeek.Tuesday, 1_704_121_201), (TimeControl.Now, TimeControl.DayOfWeek, TimeControl.GetUtcNow()));

        long start = TimeControl.Now;
        utc = utc.AddSeconds(5);
        TimeControl.timeScale = 2;
        utc = utc.AddSeconds(10);
        Assert.Equal(25 * TicksPerSecond, TimeControl.Now - start);
    }

    [Fact]
    public void The_server_clock_names_one_instant_in_both_units()
    {
        Clock.SetTime(0);
        Cases.Hold((Clock.date_time_now, 621_356_292_000_000_000), (Clock.DateTimeUtc, DateTime.UnixEpoch.Ticks),
            (Clock.GetNextDayEpochSeconds(), 86_400),
            (Clock.GetDateTimeTicksToEpochSeconds(Clock.AddMinute(2)), 120), (Clock.GetDateTimeTicksToEpochSeconds(1_700_000_000), 1_700_000_000),
            (Clock.CompareEpochSeconds(86_399, 86_400), -1), (Clock.CompareEpochSeconds(86_400, 172_799), 0));
    }

    [Fact]
    public void Minutes_in_a_town_are_counted_and_ride_along_with_one_save()
    {
        var saves = Start<USER.Archive>().pre_sendrequest;
        Start<PlayTime>();
        Pass(61);
        SceneTown.done = true;
        Pass(60);
        // A machine that draws eight pictures a second plays its minutes too.
        for (int frame = 0; frame < 60 * 8; frame++) World.Step(1 / 8.0);

        List<USER.IData> first = [], second = [];
        saves.OnNext(first);
        saves.OnNext(second);
        Assert.Equal((2, "USER_PlayTime", 0), (Me.play_time.value, first.Single().GetString("Key"), second.Count));
    }
}
