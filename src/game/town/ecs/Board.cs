using ECS;

namespace TOWN.ECS.Board;

public class ITEM
{
    public int id { get; set; }
    public int count { get; set; }
}

// The states of a slot on an order board. Times are ticks of the game clock.
public struct Rank(int _index) : IComponent { public int index = _index; }
public struct Empty : IComponent;
public struct Checked : IComponent;
public struct Trash(long _time) : IComponent { public long time = _time; }
public struct Close(long _time) : IComponent { public long time = _time; }

public struct Order(int _id, List<ITEM>[]? _items, List<CostData>[]? _rewards, DeliveryData? _data) : IComponent
{
    public int id = _id;
    public List<ITEM>[]? items = _items;
    public List<CostData>[]? rewards = _rewards;
    public DeliveryData? data = _data;
}

public struct Delivery(long _time, List<CostData> _list) : IComponent
{
    public long time = _time;
    public List<CostData> list = _list;
}

public struct Reward(List<CostData> _list) : IComponent, ICloneable
{
    public List<CostData> list = _list;

    public readonly object Clone() => this;
}

/// <summary>Holds the group of ranked empty slots. No rule chooses any of them for an order, so it changes nothing.</summary>
public class EmptySystem : ComponentSystem
{
    [InjectTuple] public readonly ComponentArray<Rank> ranks = null!;
    [InjectTuple] public readonly ComponentArray<Empty> emptys = null!;
}

public class TrashSystem : TimerSystem<Trash, Empty>
{
    [InjectTuple] readonly ComponentArray<Trash> trashs = null!;

    public override void OnUpdate() => SwapDue(trashs, TimeControl.Now);

    protected override long EndOf(Entity entity) => trashs.GetComponent(entity).time;
}

public class CloseSystem : TimerSystem<Close, Empty>
{
    [InjectTuple] readonly ComponentArray<Close> closes = null!;

    public override void OnUpdate() => SwapDue(closes, TimeControl.Now);

    protected override long EndOf(Entity entity) => closes.GetComponent(entity).time;
}

public class DeliverySystem : ComponentSystem
{
    [InjectTuple] readonly ComponentArray<Delivery> deliverys = null!;

    public override void OnUpdate()
    {
        long now = TimeControl.Now;
        for (int i = 0; i < deliverys.Length; i++)
        {
            if (deliverys[i].time > now) continue;
            var entity = deliverys.GetEntity(i);
            EntityManager.AddComponent(entity, new Reward(deliverys[i].list));
            EntityManager.RemoveComponent<Delivery>(entity);
        }
    }
}
