namespace Game.Tests;

public class Shards : OnlineFixture
{
    const int Turtle = 84105;

    static GameSparksBuildingShard Service => Services.building_shard;

    static void Load()
    {
        foreach (var service in (GameSparksItem[])[Services.users[0], Service])
        {
            service.IsLoadComplete = false;
            service.Load();
            Until(() => service.IsLoadComplete);
        }
    }

    int StoredTotal() => Ask(GameSparksBuildingShard.GetRequest("load").request).GetGSDataList("list")!
        .Sum(shard => shard.GetIntOrDefault("count"));

    [Fact]
    public void A_burst_of_changes_goes_out_in_batches_of_fifty()
    {
        Load();
        int batches = 0;
        Line = (key, body) =>
        {
            if (key == "BUILDING_SHARD") batches++;
            return Deliver(key, body);
        };
        for (int id = 80_001; id <= 80_120; id++)
        {
            Service.AddCount(id, 3);
            Service.AddCount(id, -1);
        }
        Until(() => Me.outbox.list.Count == 0);
        Assert.Equal((3, 240), (batches, StoredTotal()));
    }

    [Fact]
    public void A_batch_whose_answer_was_lost_counts_once_after_the_next_start()
    {
        Load();
        bool isLost = false;
        Line = (key, body) =>
        {
            var answer = Deliver(key, body);
            return (isLost = key == "BUILDING_SHARD") ? Lost : answer;
        };
        Service.AddCount(Turtle, 3);
        Until(() => isLost);
        Line = Deliver;
        Service.AddCount(Turtle, 2);
        Until(() => !Me.HasChanged() && Save.queue.Count == 0);
        Load();
        Assert.Equal(5, Service.GetCount(Turtle));
        Until(() => Me.outbox.list.Count == 0);
        Assert.Equal(5, StoredTotal());
    }

    [Fact]
    public void Only_a_gain_is_new_and_the_mark_goes_with_the_last_shard()
    {
        Load();
        Service.AddCount(Turtle, 3);
        Service.RemoveNew(Turtle);
        Service.AddCount(Turtle, -1);
        Assert.False(Service.HasNew());
        Service.AddCount(Turtle, 1);
        Assert.True(Service.IsNew(Turtle));
        Service.AddCount(Turtle, -3);
        Assert.False(Service.HasNew());
        // The player goes on to another island, which has none.
        Service.AddCountLocal(Turtle, 1);
        Load();
        Assert.False(Service.HasNew());
    }
}
