using ECS;

namespace Game.Tests;

public class Entities
{
    record struct A(int Value) : IComponent;
    record struct B(int Value) : IComponent;

    sealed class Ear(string name, List<string> heard) : IComponentAddedToEntityEventListener<A>, IComponentRemovingFromEntityEventListener<A>,
        IComponentRemovedFromEntityEventListener<A>, IComponentChangedOfEntityEventListener<A>,
        IEntityRemovingEventListener, IEntityRemovedEventListener
    {
        public void OnEntityAdded(object sender, Entity entity, A component) => heard.Add($"{name} added {component.Value}");
        public void OnEntityRemoved(object sender, Entity entity, A component) => heard.Add($"{name} removing {component.Value}");
        public void OnComponentChanged(object sender, Entity entity, A component) => heard.Add($"{name} changed {component.Value}");
        public void OnEntityRemoving(object sender, Entity entity) => heard.Add($"{name} removing");
        public void OnEntityRemoved(object sender, Entity entity) => heard.Add($"{name} removed");
    }

    readonly EntityManager _manager = new();
    readonly List<string> _heard = [];

    Ear Named(string name) => new(name, _heard);

    Entity With(int a)
    {
        var entity = _manager.CreateEntity();
        _manager.AddComponent(entity, new A(a));
        return entity;
    }

    [Fact]
    public void A_group_agrees_with_a_plain_model_through_random_changes()
    {
        var dice = new Random(5);
        var model = new Dictionary<Entity, (int? A, int? B)>();
        var group = _manager.GetComponentGroup<A, B>();
        for (int step = 0; step < 6000; step++)
        {
            if (model.Count == 0 || step < 3000 && dice.Next(3) == 0) model.Add(_manager.CreateEntity(), default);
            var (entity, (a, b)) = model.ElementAt(dice.Next(model.Count));
            switch (dice.Next(7))
            {
                case 0 or 1:
                    _manager.AddComponent(entity, new A(step));
                    _manager.AddComponent(entity, new B(-step));
                    model[entity] = (a ?? step, b ?? -step);
                    break;
                case 2 or 3:
                    _manager.SetComponent(entity, new A(step));
                    model[entity] = (a is null ? null : step, b);
                    break;
                case 4:
                    _manager.RemoveComponentImmediate<A>(entity);
                    model[entity] = (null, b);
                    break;
                case 5:
                    _manager.RemoveComponent<B>(entity);
                    model[entity] = (a, null);
                    break;
                default:
                    _manager.DestroyEntity(entity);
                    model.Remove(entity);
                    break;
            }
            _manager.HandleDeletion();
            if (step % 100 != 0) continue;
            var members = group.GetComponent<A>()
                .Select((held, i) => (group.GetComponent<A>().GetEntity(i).Id, held.Value, group.GetComponent<B>()[i].Value));
            var wanted = model.Where(m => m.Value is (not null, not null)).Select(m => (m.Key.Id, m.Value.A!.Value, m.Value.B!.Value));
            Assert.Equal(wanted.Order(), members.Order());
        }
    }

    [Fact]
    public void Events_come_in_their_order()
    {
        var entity = _manager.CreateEntity();
        var group = _manager.GetComponentGroup<A>();
        _manager.SubscribeOnComponentAddedToEntity(entity, Named("own"));
        _manager.SubscribeOnComponentAddedToEntity(Named("all"));
        _manager.SubscribeOnComponentAddedToEntity(new Entity(9), Named("stranger"));
        _manager.SubscribeOnComponentAddedToEntity(new ComponentAddedToEntityEventListener((_, type) => _heard.Add($"any {type.Name}")));
        _manager.SubscribeOnComponentChangedOfEntity(Named("all"));
        _manager.SubscribeOnComponentRemovingFromEntity(Named("all"));
        _manager.SubscribeOnComponentRemovedFromEntity(Named("all"));
        _manager.SubscribeOnEntityRemoving(entity, Named("entity"));
        _manager.SubscribeOnEntityRemoved(entity, Named("entity"));
        group.SubscribeOnEntityAdded(new EntityAddedEventListener(_ => _heard.Add("group added")));
        group.GetComponent<A>().SubscribeOnComponentChangedOfEntity(Named("group"));
        group.SubscribeOnEntityRemoving(Named("group"));
        group.SubscribeOnEntityRemoved(Named("group"));

        _manager.AddComponent(entity, new A(1));
        _manager.AddComponent(entity, new A(7));
        _manager.SetComponent(entity, new A(2));
        _manager.DestroyEntity(entity);
        _manager.DestroyEntity(entity);
        _heard.Add("|");
        _manager.HandleDeletion();

        Assert.Equal("any A, all added 1, own added 1, group added, all changed 2, group changed 2, |, "
            + "entity removing, all removing 2, all removed, group removing, group removed, entity removed", string.Join(", ", _heard));
    }

    [Fact]
    public void Nothing_meant_for_a_destroyed_entity_reaches_the_next_owner_of_its_id()
    {
        var old = With(1);
        var copies = _manager.GetComponentGroup<A>().GetComponent<A>();
        _manager.SubscribeOnComponentAddedToEntity(old, Named("typed"));
        _manager.SubscribeOnComponentAddedToEntity(old, new ComponentAddedToEntityEventListener((_, _) => _heard.Add("untyped")));
        _manager.SubscribeOnEntityRemoved(old, Named("entity"));
        copies.SubscribeOnComponentAddedToEntity(old, Named("group"));
        _manager.RemoveComponent<A>(old);
        _manager.DestroyEntity(old);
        _manager.DestroyEntityImmediate(old);
        _manager.DestroyEntity(old);
        _heard.Clear();

        var next = With(2);
        _manager.HandleDeletion();

        Assert.Equal(old, next);
        Assert.Equal(new A(2), _manager.GetComponent<A>(next));
        _manager.DestroyEntityImmediate(next);
        Assert.Empty(_heard);
    }

    [Fact]
    public void Listeners_of_a_destruction_may_call_back()
    {
        var (first, second) = (With(1), With(2));
        var group = _manager.GetComponentGroup<A>();
        _manager.SubscribeOnComponentRemovedFromEntity(first, new ComponentRemovedToEntityEventListener<A>(entity =>
        {
            _manager.DestroyEntityImmediate(entity);
            _manager.AddComponent(entity, new B(1));
            _manager.DestroyEntity(second);
        }));
        _manager.SubscribeOnEntityRemoved(first, new EntityRemovedEventListener(_ => Assert.NotEqual(first, With(3))));

        _manager.DestroyEntity(first);
        _manager.HandleDeletion();
        _manager.HandleDeletion();

        Assert.Equal([new A(3)], group.GetComponent<A>());
        Assert.False(_manager.HasComponent<B>(first));
        Assert.Equal([second, first, new Entity(3)], Enumerable.Range(0, 3).Select(_ => _manager.CreateEntity()).ToArray());
    }

    [Theory]
    [InlineData(0, "01")]
    [InlineData(1, "02")]
    [InlineData(2, "01")]
    public void A_walk_follows_the_live_array(int removed, string met)
    {
        Entity[] entities = [With(0), With(1), With(2)];
        foreach (var a in _manager.GetComponentGroup<A>().GetComponent<A>())
        {
            _heard.Add($"{a.Value}");
            _manager.RemoveComponentImmediate<A>(entities[removed]);
        }
        Assert.Equal(met, string.Concat(_heard));
    }

    sealed class Clashing() : System.Reflection.TypeDelegator(typeof(A))
    {
        public override int GetHashCode() => 1;
    }

    [Fact]
    public void Groups_are_found_by_the_identity_and_order_of_their_types()
    {
        Assert.Same(_manager.GetComponentGroup<A, B>(), _manager.GetComponentGroup(typeof(A), typeof(B)));
        Assert.NotSame(_manager.GetComponentGroup<A, B>(), _manager.GetComponentGroup<B, A>());
        Assert.False(new GroupMatcher(new Clashing()).Equals(new GroupMatcher(new Clashing())));
    }

    [Fact]
    public void Misuse_fails()
    {
        var entity = With(1);
        Assert.Throws<InvalidTComponentException>(() => _manager.AddComponent<IComponent>(entity, new B(1)));
        Assert.StartsWith("Entity doesn't have component ", Assert.ThrowsAny<Exception>(() => _manager.GetComponent<B>(entity)).Message);
        Assert.Throws<KeyNotFoundException>(() => _manager.AddComponent(new Entity(5), new A(1)));
        Assert.Throws<ArgumentException>(() => _manager.GetComponentGroup<A, A>());
    }

    sealed class Receiver(string name, List<string> heard) : IMessageReceiver, IMessageReceiver<int>
    {
        public void Notify() => heard.Add(name);
        public void Notify(int message) => heard.Add($"{name}{message}");
    }

    [Fact]
    public void Messages_reach_all_in_order_and_a_callback_once()
    {
        var (plain, typed, calls) = (new Messanger(), new Messanger<int>(), new ECSEvent<int>());
        foreach (string name in (string[])["a", "b"])
        {
            plain.Register(new Receiver(name, _heard));
            typed.Register(new Receiver(name, _heard));
        }
        plain.Notify();
        typed.Notify(5);
        void Hear(int value) => _heard.Add($"{value}");
        calls.Subscribe(Hear);
        calls.Subscribe(Hear);
        calls.CallEvent(7);
        calls.Unsubscribe(Hear);
        calls.CallEvent(8);
        Assert.Equal(["a", "b", "a5", "b5", "7"], _heard);
    }
}
