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
}
