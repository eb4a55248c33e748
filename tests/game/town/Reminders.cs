using Engine;
using TOWN;
using USER;

namespace Game.Tests;

public sealed class Reminders : SmallTown
{
    static readonly DateTime Wednesday = new(2027, 3, 10, 23, 0, 0, DateTimeKind.Utc);

    static IEnumerable<int> Ids => Notifications.Scheduled.Select(one => one.Id).Order();

    void Leave(Action arrange)
    {
        var (clock, zone, wanted) = (Time.Clock, Time.Zone, Option.Instance.push_notifications);
        try
        {
            Time.Clock = () => Wednesday;
            Time.Zone = TimeZoneInfo.Utc;
            // The server's machine is five hours ahead.
            Clock.SetTime(new DateTimeOffset(Wednesday.AddHours(5)).ToUnixTimeMilliseconds());
            Option.Instance.push_notifications = [0, 1, 2, 10];
            foreach (int id in (int[])[1, 7, 12, 26, 27, 28, 36]) Tables.local_notifications.Add(new() { id = id });
            Tables.retention_rewards.Add(new() { rank = 1, items = [new(10002, 50)] });
            Me.construct.list.Add(new() { time = Clock.AddHour(2) });
            Notifications.Clear();
            arrange();
            TownReminders.Schedule();
        }
        finally { (Time.Clock, Time.Zone, Option.Instance.push_notifications) = (clock, zone, wanted); }
    }

    [Fact]
    public void Who_leaves_at_night_hears_of_the_building_and_of_gifts_from_the_next_evening_on()
    {
        Leave(() => Me.info.rank = 4);
        // Five times in three days; then four weekends, of which Friday and Saturday are among those days.
        Assert.Equal([7, 12, 29, 30, 31, .. Enumerable.Range(100, 15)], Ids);
        Assert.InRange((Notifications.Scheduled.First(one => one.Id == 7).Due - Wednesday).TotalMinutes, 119, 120);
        var gift = new GameSparksData(Preferences.Text("retention_reward")).GetDataList("list")![0];
        Assert.Equal((10002, Wednesday.AddHours(19).Ticks), (gift.GetInt("id"), gift.GetNumber("start")));
    }

    [Theory]
    [InlineData(1, 12, false)]
    [InlineData(6, 2, true)]
    public void The_anniversary_takes_the_place_of_the_gifts_until_its_last_days(
        int daysRunning, int reminders, bool gifts)
    {
        Leave(() =>
        {
            SceneTown.owner = false;
            Me.info.rank = 11;
            Tables.attendance_anniversary.Add(new() { rewards = [new()] });
            EventManager.Instace.anniversary_3rd_start = Clock.Epoch - daysRunning * TimeSpan.MillisecondsPerDay;
        });
        Assert.Equal([12, .. Enumerable.Range(100, gifts ? 15 : 0), .. Enumerable.Range(200, reminders)], Ids);
    }
}
