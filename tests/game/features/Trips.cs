using TOWN;

namespace Game.Tests;

/// <summary>The rules of the trips that no journey can see, because dice or the calendar stand in the way.</summary>
public sealed class Trips : SmallTown
{
    const int Corn = 33007, Bread = 31001, Beads = 34001;

    static FishingData Ground(params int[] rates) => new()
    {
        items = [.. rates.Select((rate, place) => new FishingData.REWARD(35001 + place, 2, 3, rate))],
        extraRates = [new() { id = Corn, list = [5000, 0] }, new() { id = Bread, list = [0, 100] },
            new() { id = Beads, list = [0, 1] }],
    };

    [Fact]
    public void Bait_makes_a_catch_certain_and_shrimps_double_all_but_the_last()
    {
        var catches = Enumerable.Range(0, 100)
            .SelectMany(_ => FishingCatch.Roll(Ground(0, 10_000), [new(Corn, 2), new(FishingCatch.Shrimps, 1)]))
            .ToLookup(fish => fish.id, fish => fish.count);
        Assert.Equal(100, catches[35001].Count());
        Assert.Equal([4, 5, 6], catches[35001].Distinct().Order());
        Assert.Equal([2, 3], catches[35002].Distinct().Order());
    }

    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(2, 0, true)]
    [InlineData(0, 100, false)]
    public void No_more_bait_is_taken_once_certainty_has_counted_three_times(int corn, int bread, bool refused) =>
        Assert.Equal(refused, FishingCatch.IsSaturated(Ground(0, 0),
            [new(Corn, corn), new(Bread, bread), new(Beads, 0)]));

    [Theory]
    [InlineData(2, "")]
    [InlineData(4, "10004x1")]
    [InlineData(9, "10004x5 10006x2")]
    public void The_ship_pays_every_tier_that_its_boxes_reach(int filled, string paid)
    {
        var voyage = new CruiseData
        {
            reward_line = [3, 6, 9],
            rewards =
                [new() { list = [new(10004, 1)] }, new() { list = [new(10006, 2)] }, new() { list = [new(10004, 4)] }],
        };
        var rewards = BuildingWorkCruise.RewardsOf(voyage, filled);
        Assert.Equal(paid, string.Join(' ', rewards.Select(item => $"{item.id}x{item.count}")));
    }

    [Theory]
    [InlineData("2027-01-04T00:30+09:00", "2027-01-11T00:00+09:00")]
    [InlineData("2027-01-09T23:30-05:00", "2027-01-11T00:00-05:00")]
    [InlineData("2027-01-10T12:00+00:00", "2027-01-18T00:00+00:00")]
    public void The_week_of_visits_ends_on_a_local_Monday(DateTimeOffset now, DateTimeOffset end) =>
        Assert.Equal(end.ToUnixTimeSeconds(), BuildingWorkHeliport.MondayAfter(now.ToUnixTimeSeconds(), now.Offset));

    [Fact]
    public void The_plane_brings_different_rewards_and_no_more_than_there_are()
    {
        var row = new AirportData { materials = [.. Enumerable.Range(1, 4).Select(Material)] };
        var rewards = OrderDraw.Rewards(row, 6);
        Assert.Equal([1, 2, 3, 4], rewards.Select(item => item.id).Order());
        Assert.All(rewards, item => Assert.Equal(2, item.count));

        static AirportData.MATERIAL Material(int id) => new() { id = id, rate = id * id, min = 2, max = 3 };
    }
}
