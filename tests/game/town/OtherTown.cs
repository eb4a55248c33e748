using TOWN;
using USER;

namespace Game.Tests;

/// <summary>A buff reaches the saved timers of the town that is not shown.</summary>
public sealed class OtherTown : SmallTown
{
    static long Now => Clock.date_time_now;

    public OtherTown()
    {
        Start<Archive>();
        Start<SceneTownBuffAirport>();
        Start<SceneTownBuffCruise>();
        Start<SceneTownBuffFishing>();
        Start<SceneTownBuffHeliport>();
        Start<SceneTownBuffProduct>();
        SceneTown.map_id = 1;
    }

    void Light(int target)
    {
        Tables.buffs.Add(new() { id = 70000 + target, target = target, value = 25, behaviour = BuildingUpgradeBuff.TIME_REDUCE, duration = 60 });
        BuffHelper.Apply(Me, 70000 + target, Now);
        GameEvent.onBuffUpdate.OnNext(Tables.buffs[^1]);
    }

    static IData Work(long index)
    {
        Me.work.Add(index);
        return Me.work.Get(index)!;
    }

    [Theory]
    [InlineData(4, Maps.CoralHill), InlineData(53, Maps.Sunmere)]
    public void A_flight_is_shortened_once_and_only_by_a_buff_for_trips(long aircraft, int shown)
    {
        SceneTown.map_id = shown;
        var flight = Work(aircraft).AddNumber("state", 2).AddNumber("delivery_duration", 400).AddNumber("delivery_time", Now);
        foreach (int target in (int[])[1, 4, 4]) Light(target);
        Assert.Equal((300, Now - 100 * TimeSpan.TicksPerSecond), (flight.GetInt("delivery_duration"), flight.GetLong("delivery_time")));
    }

    [Fact]
    public void The_ship_and_the_boats_that_are_out_come_back_sooner()
    {
        const long Minute = TimeSpan.TicksPerMinute;
        Tables.json_data.cruise.travel_time = 240;
        Tables.fishing = [new() { index = 1, time = 120 }];
        var ship = Work(42).AddNumber("state", 2).AddNumber("travel_time", 240);
        Work(13).AddDataList("botas", [Boat(Now + 100 * Minute), Boat(Now - Minute)]);
        foreach (int target in (int[])[1, 4]) Light(target);
        Assert.Equal(180, ship.GetInt("travel_time"));
        Assert.Equal([70, -1], Work(13).GetDataList("botas")!.Select(boat => (boat.EndTime - Now) / Minute));

        static IData Boat(long end) => new GameSparksData().AddNumber("point", 1).AddNumber("end_time", end);
    }

    static IData Job(long end, int duration = 0) => new GameSparksData().AddNumber("ID", 30001).AddNumber("Time", end).AddNumber("Duration", duration);

    /// <summary>What a juice bar there works at; each job takes 100 seconds.</summary>
    IData Queue(params List<IData> jobs)
    {
        Tables.recipes = [new() { id = 30001, make_time = 100 }];
        Tables.building_products = [new() { id = 51002, sub_category = 1 }];
        Me.town2.data.AddData("51002", new GameSparksData().AddNumber("9", 0));
        return Work(9).AddDataList("Working", jobs);
    }

    [Fact]
    public void Waiting_jobs_get_the_shorter_time_unless_theirs_is_fixed()
    {
        var bar = Queue(Job(1100), Job(1200), Job(1290, 90));
        Light(BuffHelper.TARGET_BUILDING_PRODUCT);
        Assert.Equal(["1000-1100", "1100-1175", "1175-1265"],
            bar.GetDataList("Working")!.Select(job => $"{job.GetLong("StartTime")}-{job.GetLong("Time")}"));
    }

    [Fact]
    public void A_raised_time_option_shortens_the_running_job_and_those_behind_it()
    {
        long now = Clock.EpochSeconds;
        var bar = Queue(Job(now - 50), Job(now + 50), Job(now + 150), Job(now + 240, 90));
        Tables.building_upgrade_ranks = [new() { id = 51002, values = [0, 0, 3] }];
        Me.building_upgrade.list = [new() { id = 51002, option_list = [0, 0, 1] }];
        SceneTownBuffProduct.ShortenForUpgradeInOtherTown(51002);
        Assert.Equal([-50, 47, 144, 234], bar.GetDataList("Working")!.Select(job => job.GetLong("Time") - now));
    }
}
