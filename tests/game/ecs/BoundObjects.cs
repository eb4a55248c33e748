using ECS;
using Engine;

namespace Game.Tests;

public class BoundObjects
{
    record struct Heat(int Degrees) : IComponent;
    sealed class HeatWrapper : ComponentDataWrapper<Heat>;

    readonly VexaEntityManager _manager = new();
    readonly SceneObject _template;

    public BoundObjects()
    {
        World.Reset();
        _template = new SceneObject("stove");
        _template.Add<HeatWrapper>().Component = new Heat(20);
        _template.Add<ECSTransform>();
    }

    GameObjectEntity Spawn() => _manager.InstantiateWithGameObject(_template).Get<GameObjectEntity>()!;

    [Fact]
    public void Copies_have_their_own_components_and_their_wrappers_follow_changes()
    {
        var (first, second) = (Spawn(), Spawn());
        _manager.SetComponent(first.Entity, new Heat(30));

        Assert.Equal(new Heat(30), first.Get<HeatWrapper>()!.TypedComponent);
        Assert.Equal(new Heat(20), _manager.GetComponent<Heat>(second.Entity));
        Assert.Same(first.Object, _manager.GetComponent<TransformComponent>(first.Entity).transform);
    }

    [Fact]
    public void A_wrapper_comes_and_goes_with_its_component()
    {
        var link = Spawn();
        var wrapper = link.Get<HeatWrapper>()!;
        _manager.RemoveComponentImmediate<Heat>(link.Entity);
        _manager.AddComponent(link.Entity, new Heat(1));
        World.Step();
        Assert.Same(wrapper, link.Get<HeatWrapper>());

        wrapper.Enabled = false;
        _manager.HandleDeletion();
        World.Step();
        Assert.False(_manager.HasComponent<Heat>(link.Entity));
        wrapper.Enabled = true;
        Assert.True(_manager.HasComponent<Heat>(link.Entity));

        _manager.RemoveComponentImmediate<Heat>(link.Entity);
        World.Step();
        Assert.True(wrapper.Destroyed);
        _manager.AddComponent(link.Entity, new Heat(2));
        Assert.Equal(new Heat(2), link.Get<HeatWrapper>()!.TypedComponent);
        Assert.Equal(0, Log.Errors);
    }

    [Fact]
    public void Object_and_entity_end_together_and_spare_the_next_owner_of_the_id()
    {
        var old = Spawn();
        _manager.DestroyEntityImmediate(old.Entity);
        var next = Spawn();
        World.Step();
        _manager.HandleDeletion();
        Assert.True(old.Destroyed);
        Assert.Equal(old.Entity, next.Entity);
        Assert.True(_manager.HasComponent<Heat>(next.Entity));

        next.Object.DestroyNow();
        _manager.HandleDeletion();
        Assert.Equal(next.Entity, _manager.CreateEntity());
    }
}
