using ECS;
using ECS.VisualDebugging;
using Engine;
using TOWN.ECS;
using TOWN.ECS.Product;
using Board = TOWN.ECS.Board;

namespace Game.Tests;

public class RunningSystems
{
    struct Mark : IComponent;
    struct Tag : IComponent;

    sealed class BrokenSystem : ComponentSystem
    {
        public override void OnUpdate() => throw new InvalidOperationException("no sand");
    }

    class CountingSystem : ComponentSystem
    {
        [InjectTuple("marked")] public readonly ComponentArray<Mark> Marks = null!;
        [InjectTuple("tagged")] public readonly ComponentArray<Tag> Tags = null!;
        public int Frames;
        public string Joined = "";

        public override void OnUpdate() => Frames++;
        public override void OnEntityAdded(string? groupName, Entity entity) => Joined += groupName;
    }

    sealed class Heir : CountingSystem;

    readonly TOWN.ECS.EntityManager _manager = InjectionManager.Container.Resolve<TOWN.ECS.EntityManager>();

    public RunningSystems() => World.Reset();

    [Fact]
    public void A_system_that_throws_stops_no_other_and_is_logged_once_with_its_name()
    {
        var (root, counting, logged) = (new RootSystem(), new CountingSystem(), new List<string>());
        root.AddSystem<BrokenSystem>();
        root.AddSystem(counting);
        var entity = _manager.CreateEntity();
        _manager.AddComponent(entity, new Mark());
        _manager.DestroyEntity(entity);
        void Note(LogKind kind, string text, string stack) => logged.Add(text);

        Log.Written += Note;
        for (int i = 0; i < 3; i++) root.Update();
        Log.Written -= Note;

        Assert.Equal(3, counting.Frames);
        Assert.Empty(counting.Marks);
        Assert.Contains(nameof(BrokenSystem), Assert.Single(logged));
    }

    [Fact]
    public void An_heir_gets_its_groups_but_not_the_hooks_and_hears_nothing_once_removed()
    {
        var (root, heir) = (new RootSystem(), new Heir());
        root.AddSystem(heir);
        var entity = _manager.CreateEntity();
        _manager.AddComponent(entity, new Tag());
        root.Update();
        root.RemoveSystem(heir);
        _manager.AddComponent(entity, new Mark());

        Assert.Equal((0, "tagged", 1), (heir.Frames, heir.Joined, heir.Tags.Length));
        _manager.DestroyEntityImmediate(entity);
    }

    class Dependent
    {
        [InjectDependency] readonly TOWN.ECS.EntityManager _hidden = null!;
        public object Hidden => _hidden;
    }

    sealed class Built(TOWN.ECS.EntityManager given) : Dependent
    {
        [InjectDependency] public readonly TOWN.ECS.EntityManager Own = new();
        public object Given => given;
    }

    [Fact]
    public void Injection_fills_parameters_and_empty_fields_of_base_classes()
    {
        var made = InjectionManager.CreateObject<Built>();
        Assert.Same(_manager, made.Given);
        Assert.Same(_manager, made.Hidden);
        Assert.NotSame(_manager, made.Own);
        Assert.NotSame(made, InjectionManager.CreateObject<Built>());
        Assert.Equal("The type EntityManager has not been registered", Assert.ThrowsAny<Exception>(() => new StandardSystemRoot()).Message);
    }

    [Fact]
    public void A_timed_view_runs_its_active_systems_unless_paused()
    {
        var (outer, inner, running, resting) = (new DebugSystems("all"), new DebugSystems("part"), new CountingSystem(), new CountingSystem());
        outer.AddSystem(inner);
        inner.AddSystem(running);
        inner.AddSystem(resting);
        inner.updateSystemInfos[1].isActive = false;
        outer.OnUpdate();
        outer.paused = true;
        outer.OnUpdate();

        Assert.Equal((1, 0, 2), (running.Frames, resting.Frames, outer.totalOnUpdateSystemsCount));
        Assert.Equal("Counting", inner.updateSystemInfos[0].systemName);
        Assert.True(outer.updateSystemInfos[0].AverageExecutionDuration > 0);
    }

    sealed class Harbour : ECSController<RootSystem, TOWN.ECS.EntityManager>
    {
        protected override void Initialize() => AddSystem<Board.DeliverySystem>();
    }

    [Fact]
    public void A_controller_takes_up_the_objects_of_its_scene_and_runs_its_systems()
    {
        InjectionManager.Container.Register<RootSystem, RootSystem>(LifeTime.PerInstance);
        var boat = new SceneObject("boat");
        var hull = boat.Add<BoxCollider>();
        var link = boat.Add<GameObjectEntity>();
        new SceneObject("harbour").Add<Harbour>();
        List<CostData> pay = [new() { type = KZMType.Gold, count = 5 }];
        _manager.AddComponent(link.Entity, new Board.Delivery(TimeControl.Now, pay));
        World.Step();
        World.Step();

        Assert.Same(hull, Assert.Single(_manager.GetComponent<ColliderComponent>(link.Entity).collider!));
        Assert.Same(pay, _manager.GetComponent<Board.Reward>(link.Entity).list);
        Assert.False(_manager.HasComponent<Board.Delivery>(link.Entity));
        Assert.Equal(0, Log.Errors);
        _manager.DestroyEntityImmediate(link.Entity);
    }

    Entity Produce(long end)
    {
        var entity = _manager.CreateEntity();
        _manager.AddComponent(entity, new TOWN.ECS.Product.Item { time = end });
        _manager.AddComponent(entity, new Working());
        return entity;
    }

    [Fact]
    public void Production_completes_at_its_second_and_its_listener_may_start_the_next()
    {
        new SceneObject().Add<Systems>();
        var (first, cancelled, later) = (Produce(100), Produce(100), Produce(101));
        Entity? next = null;
        _manager.SubscribeOnComponentAddedToEntity(first, new ComponentAddedToEntityEventListener<Complete>((_, _) =>
        {
            _manager.DestroyEntityImmediate(cancelled);
            next = Produce(200);
        }));

        SyncTimeControl.Instance.SetTime(99_999);
        World.Step();
        Assert.Null(next);
        SyncTimeControl.Instance.SetTime(100_000);
        World.Step();

        Assert.Equal(cancelled, next);
        Entity[] all = [first, cancelled, later];
        Assert.Equal([true, false, false], all.Select(_manager.HasComponent<Complete>));
        Assert.Equal([false, true, true], all.Select(_manager.HasComponent<Working>));
        Array.ForEach(all, _manager.DestroyEntityImmediate);
    }

    [Fact]
    public void Board_slots_become_empty_when_their_time_has_come()
    {
        new SceneObject().Add<Systems>();
        Entity[] slots = [_manager.CreateEntity(), _manager.CreateEntity(), _manager.CreateEntity()];
        _manager.AddComponent(slots[0], new Board.Trash(TimeControl.Now));
        _manager.AddComponent(slots[1], new Board.Close(TimeControl.Now));
        _manager.AddComponent(slots[2], new Board.Close(TimeControl.Instance.AddHour(1)));
        World.Step();

        Assert.Equal([true, true, false], slots.Select(_manager.HasComponent<Board.Empty>));
        Array.ForEach(slots, _manager.DestroyEntityImmediate);
    }
}
