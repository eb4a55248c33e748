using Engine;
using SimpleObjectPool;

namespace MiniGame.SideScrolling;

/// <summary>
/// Puts things into the water ahead. Places and kinds are dealt like cards, so that none stays away for long.
/// </summary>
public class SideScrollingObjectSpawn : Component
{
    [Record]
    public class SpawnItem
    {
        public SPAWN_OBJECT id;
        public int chance = 1;
    }

    public SceneObject object_holder = null!;
    public SceneObject[] spawn_roots = [];
    public SpawnItem[] objects = [];
    public float spawn_time = 2.5f;
    public int spawn_plan_length = 100;
    public RangeVector3 spawn_position_error = new();

    [Runtime] public SideScrollingObjectPool pool = null!;
    [Runtime] public SPAWN_OBJECT[] spawn_plan = [];
    [Runtime] public float WaitForSpawn;
    [Runtime] public bool IsPlay;

    int[] indexs = [];
    int index_offset, spawn_plan_offset;

    public void Init()
    {
        IsPlay = false;
        WaitForSpawn = spawn_time;
        if (spawn_plan.Length > 0) return;
        indexs = [.. Enumerable.Range(0, spawn_roots.Length)];
        float total = objects.Sum(item => item.chance);
        spawn_plan = [.. objects.OrderBy(item => item.chance)
            .SelectMany(item => Enumerable.Repeat(item.id, (int)MathF.Round(item.chance / total * spawn_plan_length)))];
        Array.Resize(ref spawn_plan, spawn_plan_length);
    }

    public void Begin()
    {
        Init();
        indexs.Shuffle();
        spawn_plan.Shuffle();
        index_offset = spawn_plan_offset = 0;
        IsPlay = true;
    }

    public void Count(float step)
    {
        if (IsPlay && (WaitForSpawn -= step) <= 0) Spawn();
    }

    public void Spawn()
    {
        WaitForSpawn = spawn_time;
        if (spawn_roots.Get(NextPlace()) is not { } place || pool.GetItem(NextKind()) is not { } thing) return;
        thing.Object.SetParent(object_holder);
        thing.Object.Position = object_holder.ToLocal(place.WorldPosition) + spawn_position_error.Shuffle();
        thing.Object.Angles = default;
        thing.Object.Active = true;
    }

    int NextPlace()
    {
        if (index_offset < indexs.Length) return indexs[index_offset++];
        indexs.Shuffle();
        return index_offset = 0;
    }

    SPAWN_OBJECT NextKind()
    {
        if (spawn_plan_offset == spawn_plan.Length)
        {
            spawn_plan.Shuffle();
            spawn_plan_offset = 0;
        }
        return spawn_plan[spawn_plan_offset++];
    }
}

/// <summary>Keeps the things of the swim for the next time that one of their kind is needed.</summary>
public class SideScrollingObjectPool : Component
{
    [Record]
    public class PoolingObjectContainer
    {
        public SPAWN_OBJECT id;
        public SideScrollingObject item = null!;
        [Runtime] public ObjectPool<SideScrollingObject>? pool;
        public readonly List<SideScrollingObject> activing_object = [];
    }

    public SceneObject root = null!;
    public List<PoolingObjectContainer> pooling_objects = [];

    readonly Dictionary<SPAWN_OBJECT, long> itme_spawn_ids = [];

    public void Init()
    {
        foreach (var kind in pooling_objects)
            if (SideScrollingGame.Config.objects.Find(info => info.id == kind.id) is { } info)
                kind.item.SetEffects(info.values);
    }

    ObjectPool<SideScrollingObject> PoolOf(PoolingObjectContainer kind) => kind.pool ??= new(() =>
    {
        long number = itme_spawn_ids.GetValueOrDefault(kind.id);
        itme_spawn_ids[kind.id] = number + 1;
        var thing = kind.item.Object.Copy(root, active: false).Get<SideScrollingObject>()!;
        thing.Init((int)kind.id, number);
        thing.SetReturnToPoolEvent(ReturnItem);
        return thing;
    });

    /// <summary>It is still switched off.</summary>
    public SideScrollingObject? GetItem(SPAWN_OBJECT kind)
    {
        if (pooling_objects.Find(container => container.id == kind) is not { } found) return null;
        found.activing_object.Add(PoolOf(found).Get());
        return found.activing_object[^1];
    }

    /// <summary>One of an unknown kind becomes the template of that kind.</summary>
    public void ReturnItem(SideScrollingObject? thing)
    {
        if (thing == null) return;
        thing.Object.Active = false;
        thing.Object.SetParent(root);
        var id = (SPAWN_OBJECT)thing.pool_id;
        if (pooling_objects.Find(container => container.id == id) is not { } kind)
            pooling_objects.Add(new() { id = id, item = thing });
        else if (kind.activing_object.Remove(thing)) PoolOf(kind).Put(thing);
    }

    public void DeactiveAllObjects() =>
        pooling_objects.SelectMany(kind => kind.activing_object).ToList().ForEach(ReturnItem);
}
