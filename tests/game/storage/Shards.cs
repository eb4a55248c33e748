namespace Game.Tests;

public class Shards : OnlineFixture
{
    const int Turtle = 84105;

    static GameSparksBuildingShard Service => Services.building_shard;

    void Load()
    {
        Service.IsLoadComplete = false;
        Service.Load();
        Until(() => Service.IsLoadComplete);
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
            if (body.Contains("changeCountList")) batches++;
            return Deliver(key, body);
        };
        for (int id = 80_001; id <= 80_120; id++)
        {
            Service.AddCount(id, 3);
            Service.AddCount(id, -1);
        }
        Frames(120);
        Assert.Equal((3, 240), (batches, StoredTotal()));
    }

    [Fact]
    public void A_batch_whose_answer_was_lost_counts_once_after_the_next_load()
    {
        Load();
        Line = (key, body) =>
        {
            (Line = Deliver)(key, body);
            return Lost;
        };
        Service.AddCount(Turtle, 3);
        Until(() => !Service.IsWait());
        Service.AddCount(Turtle, 2);
        Load();
        Assert.Equal(5, Service.GetCount(Turtle));
        Frames(120);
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
    }
}
