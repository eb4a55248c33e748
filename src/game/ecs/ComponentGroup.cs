namespace ECS;

/// <summary>
/// The entities that carry all of some component types, kept current by the manager. It has an array of its own for each type, and
/// position i of every one of them belongs to the same entity.
/// </summary>
public sealed class ComponentGroup
{
    public readonly EntityAddedEvent entityAddedEvent = new();
    /// <summary>The member's values can still be read from the group, even when the manager has already let them go.</summary>
    public readonly EntityRemovingEvent entityRemovingEvent = new();
    public readonly EntityRemovedEvent entityRemovedEvent = new();

    readonly GroupMatcher _groupMatcher;
    readonly ComponentArray[] _components;
    readonly EntityManager _entityManager;

    public ComponentGroup(EntityManager entityManager, params Type[] componentTypes)
    {
        if (componentTypes.Distinct().Count() != componentTypes.Length) throw new ArgumentException("A group names each component type once");
        _entityManager = entityManager;
        _groupMatcher = new(componentTypes);
        _components = Array.ConvertAll(componentTypes, ComponentArray.Of);
    }

    public ComponentArray? GetComponent(Type componentType)
    {
        for (int i = 0; i < _components.Length; i++)
            if (_groupMatcher[i] == componentType) return _components[i];
        return null;
    }

    /// <summary>The group's live array of a type; for a type that it does not list, a new empty one.</summary>
    public ComponentArray<TComponent> GetComponent<TComponent>() where TComponent : IComponent =>
        (ComponentArray<TComponent>?)GetComponent(typeof(TComponent)) ?? new();

    public void Update<TComponent>(Entity entity, TComponent component) where TComponent : IComponent =>
        ((ComponentArray<TComponent>?)GetComponent(typeof(TComponent)))?.Update(entity, component);

    public void Inspect(Entity entity)
    {
        for (int i = 0; i < _components.Length; i++)
        {
            if (_entityManager.HasComponent(entity, _groupMatcher[i])) continue;
            if (_components[i].Contains(entity)) RemoveEntity(entity);
            return;
        }
        AddEntity(entity);
    }

    public void AddEntity(Entity entity)
    {
        bool joined = false;
        foreach (var array in _components) joined |= array.Add(entity, _entityManager);
        if (joined) entityAddedEvent.CallEvent(this, entity);
    }

    public void RemoveEntity(Entity entity)
    {
        entityRemovingEvent.CallEvent(this, entity);
        bool left = false;
        foreach (var array in _components) left |= array.Remove(entity);
        if (left) entityRemovedEvent.CallEvent(this, entity);
    }

    internal void DropListenersOf(Entity entity)
    {
        foreach (var array in _components) array.OnEntityRemoved(this, entity);
        entityAddedEvent.RemoveEntityFromEvent(entity);
        entityRemovingEvent.RemoveEntityFromEvent(entity);
        entityRemovedEvent.RemoveEntityFromEvent(entity);
    }

    public void SubscribeOnEntityAdded(IEntityAddedEventListener listener) => entityAddedEvent.Subscribe(listener);
    public void UnsubscribeOnEntityAdded(IEntityAddedEventListener listener) => entityAddedEvent.Unsubscribe(listener);
    public void SubscribeOnEntityRemoving(IEntityRemovingEventListener listener) => entityRemovingEvent.Subscribe(listener);
    public void UnsubscribeOnEntityRemoving(IEntityRemovingEventListener listener) => entityRemovingEvent.Unsubscribe(listener);
    public void SubscribeOnEntityRemoved(IEntityRemovedEventListener listener) => entityRemovedEvent.Subscribe(listener);
    public void UnsubscribeOnEntityRemoved(IEntityRemovedEventListener listener) => entityRemovedEvent.Unsubscribe(listener);
}
