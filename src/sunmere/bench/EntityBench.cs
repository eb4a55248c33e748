using ECS;

namespace Sunmere;

static class EntityBench
{
    const int Many = 100_000, ChangesPerRound = 1000;

    readonly record struct Place(long Value) : IComponent;
    readonly record struct Pace(long Value) : IComponent;
    struct Watched : IComponent;
    struct Other<T> : IComponent;

    static long _sum;

    [Bench("ecs")]
    static void Run()
    {
        var manager = new EntityManager();
        for (int i = 0; i < Many; i++)
        {
            var entity = manager.CreateEntity();
            manager.AddComponent(entity, new Place(i));
            manager.AddComponent(entity, new Pace(i % 7));
        }
        MeasureWalk(manager.GetComponentGroup<Place, Pace>());
        MeasureChange(manager);
    }

    static void MeasureWalk(ComponentGroup group)
    {
        var places = group.GetComponent<Place>().ToArray();
        var paces = group.GetComponent<Pace>().ToArray();
        var bare = Bench.Time(3000, () => _sum += Walk(places, paces));
        var grouped = Bench.Time(3000, () => _sum += Walk(group.GetComponent<Place>(), group.GetComponent<Pace>()));
        Bench.Report("ecs.walk.array", bare.Median, "ms");
        Bench.Report("ecs.walk.group", grouped.Median, "ms");
        Bench.Report("ecs.walk.ratio", grouped.Median / bare.Median, "x", atMost: 2);
        Bench.Report("ecs.walk.allocated", grouped.Bytes, "bytes", atMost: 0);
    }

    static long Walk(Place[] places, Pace[] paces)
    {
        long sum = 0;
        for (int i = 0; i < places.Length; i++) sum += places[i].Value * paces[i].Value;
        return sum;
    }

    static long Walk(ComponentArray<Place> places, ComponentArray<Pace> paces)
    {
        long sum = 0;
        for (int i = 0; i < places.Length; i++) sum += places[i].Value * paces[i].Value;
        return sum;
    }

    // The entity joins and leaves all ten groups every time.
    static void MeasureChange(EntityManager manager)
    {
        var entity = manager.CreateEntity();
        WatchWith<Watched>(manager, entity, groups: 10);
        var timing = Bench.Time(300, () =>
        {
            for (int i = 0; i < ChangesPerRound; i++)
            {
                manager.AddComponent(entity, new Watched());
                manager.RemoveComponentImmediate<Watched>(entity);
            }
        });
        Bench.Report("ecs.add_remove", timing.Median * 1000 / ChangesPerRound, "us", atMost: 10);
    }

    static void WatchWith<T>(EntityManager manager, Entity entity, int groups)
    {
        manager.AddComponent(entity, new Other<T>());
        manager.GetComponentGroup<Other<T>, Watched>();
        if (groups > 1) WatchWith<Other<T>>(manager, entity, groups - 1);
    }
}
