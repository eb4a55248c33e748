using ECS;

namespace TOWN.ECS.Product;

/// <summary>One queued production. Its times are epoch seconds of the synchronised clock.</summary>
public class Item : IComponent
{
    public int id, count;
    /// <summary>A production time frozen at registration; 0 when it follows the recipe and the buffs.</summary>
    public int duration;
    public long start_time;
    /// <summary>When it is finished.</summary>
    public long time;
    public RecipeData? data;

    public long Duration => data?.make_time ?? 0;
    public long Duration2 => data?.play_time ?? 0;

    /// <summary>The seconds from its start to its end: the most that can ever be left of it.</summary>
    public long Length => start_time > 0 ? Math.Clamp(time - start_time, 0, Duration) : Duration;

    public int Remaining(long now) => (int)Math.Clamp(time - now, 0, Length);

    /// <summary>By how much its end lies further ahead than it is long. Above 0, the clock has been set back.</summary>
    public long Excess(long now) => time - now - Length;

    /// <summary>Moves the whole job towards the past.</summary>
    public void Advance(long seconds)
    {
        if (start_time > 0) start_time -= seconds;
        time -= seconds;
    }

    public void Clear() => (id, count, duration, start_time, time, data) = (0, 0, 0, 0, 0, null);
    public void Set(Item item) =>
        (id, count, duration, start_time, time, data) = (item.id, item.count, item.duration, item.start_time, item.time, item.data);
}

public struct Working : IComponent;

/// <summary>The building that owns the item listens for this to be added.</summary>
public struct Complete : IComponent;

public class WorkingSystem : TimerSystem<Working, Complete>
{
    [InjectTuple] readonly ComponentArray<Item> items = null!;
    [InjectTuple] readonly ComponentArray<Working> workings = null!;

    public override void OnUpdate() => SwapDue(workings, SyncTimeControl.Instance.EpochSeconds);

    protected override long EndOf(Entity entity) => items.GetComponent(entity).time;
}
