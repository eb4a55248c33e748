using USER;

namespace Game.Tests;

public class DailyMissions : PlayerFixture
{
    [Fact]
    public void A_daily_mission_keeps_its_progress_until_the_day_ends()
    {
        var daily = new DailyMission();
        Me.info.Rank = GameDatabase.Instance.mission_dailys[0].rank;
        daily.Initialize();
        Assert.False(daily.IsCompleteAll());
        daily.AllComplete();
        daily.Initialize();
        Assert.True(daily.IsCompleteAll());
        daily.day--;
        daily.Initialize();
        Assert.False(daily.IsCompleteAll());
    }

    [Fact]
    public void A_week_ends_with_Sunday_and_one_that_began_with_the_game_clocks_Monday_goes_on()
    {
        var weekly = Me.weekly_mission;
        bool GoesOn(int day, int hour)
        {
            SyncTimeControl.Instance.SetTime(new DateTimeOffset(2027, 3, day, hour, 0, 0, default).ToUnixTimeMilliseconds());
            return weekly.Current == weekly.Period;
        }
        GoesOn(8, 0);
        weekly.Period = weekly.Current;
        Cases.Hold((GoesOn(14, 23), true), (GoesOn(15, 0), false));

        GoesOn(21, 17);
        weekly.Period = weekly.Current + 1;
        Cases.Hold((GoesOn(21, 23), true), (GoesOn(22, 0), true), (GoesOn(28, 23), true), (GoesOn(29, 0), false));
    }
}
