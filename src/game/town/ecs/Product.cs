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

    public int Remaining(long now) => (int)Math.Max(0, time - now);

    public void Clear() => Set(new());

    public void Set(Item item)
    {
        id = item.id;
        count = item.count;
        duration = item.duration;
        start_time = item.start_time;
        time = item.time;
        data = item.data;
    }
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
