namespace ECS;

/// <summary>
/// The entities of one world, their components and the groups over them. Listeners run inside the operation that causes their event
/// and may call back; nothing is caught.
/// </summary>
[InjectableDependency(LifeTime.Singleton)]
public partial class EntityManager : ComponentEventSource
{
    readonly record struct DeletionPair(Entity entity, ComponentArray componentArray);

    readonly Stack<int> _freeEntityIds = [];
    readonly List<Entity> _entities = [];
    readonly Dictionary<Entity, HashSet<Type>> _entityComponents = [];
    readonly Dictionary<Type, ComponentArray> _components = new(TypeComparer.typeComparer);
    readonly OrderedDictionary<GroupMatcher, ComponentGroup> _componentGroups = [];
    readonly List<DeletionPair> _deletableComponents = [];
    readonly List<Entity> _destroyableEntities = [];
    readonly HashSet<Entity> _dying = [];
    int _nextEntityId;

    public virtual Entity CreateEntity()
    {
        var entity = new Entity(_freeEntityIds.TryPop(out int free) ? free : _nextEntityId++);
        _entityComponents.Add(entity, []);
        _entities.Add(entity);
        _entityAddedEvent.CallEvent(this, entity);
        return entity;
    }

    /// <summary>The entity stays as it is until the next <see cref="HandleDeletion"/>.</summary>
    public virtual void DestroyEntity(Entity entity)
    {
        if (_entityComponents.ContainsKey(entity) && !_destroyableEntities.Contains(entity)) _destroyableEntities.Add(entity);
    }

    public virtual void DestroyEntityImmediate(Entity entity)
    {
        if (!_entityComponents.TryGetValue(entity, out var types) || !_dying.Add(entity)) return;
        try
        {
            _entityRemovingEvent.CallEvent(this, entity);
            foreach (var type in types.ToArray()) _components[type].Remove(entity);
            _entities.Remove(entity);
            _entityComponents.Remove(entity);
            InspectComponentGroups(entity);
            _entityRemovedEvent.CallEvent(this, entity);
            Release(entity);
        }
        finally
        {
            _dying.Remove(entity);
        }
    }

    // The id is free only now: no listener and no waiting request of its old owner may reach the next one.
    void Release(Entity entity)
    {
        DropListenersOf(entity);
        _entityRemovingEvent.RemoveEntityFromEvent(entity);
        _entityRemovedEvent.RemoveEntityFromEvent(entity);
        foreach (var store in _components.Values) store.OnEntityRemoved(this, entity);
        foreach (var group in _componentGroups.Values) group.DropListenersOf(entity);
        _deletableComponents.RemoveAll(request => request.entity == entity);
        _destroyableEntities.Remove(entity);
        _freeEntityIds.Push(entity.Id);
    }

    /// <summary>Applies the requested removals, then the requested destructions. What listeners request meanwhile may have to wait.</summary>
    public void HandleDeletion()
    {
        for (int left = _deletableComponents.Count; left > 0 && _deletableComponents is [var request, ..]; left--)
        {
            var (entity, store) = request;
            if (store.Remove(entity) && _entityComponents.TryGetValue(entity, out var types))
            {
                if (!store.Contains(entity)) types.Remove(store.ComponentType);
                InspectComponentGroups(entity);
            }
            _deletableComponents.Remove(request);
        }
        for (int left = _destroyableEntities.Count; left > 0 && _destroyableEntities is [var entity, ..]; left--)
        {
            DestroyEntityImmediate(entity);
            _destroyableEntities.Remove(entity);
        }
    }

    /// <summary>
    /// An entity that has the type keeps its old value, and one that is being destroyed takes nothing more. The listeners of the
    /// addition run before the groups take the entity in.
    /// </summary>
    public void AddComponent<TComponent>(Entity entity, TComponent component) where TComponent : IComponent
    {
        var store = Find<TComponent>() ?? Store<TComponent>();
        if (_dying.Contains(entity) || !_entityComponents[entity].Add(typeof(TComponent))) return;
        store.Add(entity, component);
        InspectComponentGroups(entity);
    }

    /// <summary>Replaces a value here and in the groups; does nothing for an entity without the component.</summary>
    public void SetComponent<TComponent>(Entity entity, TComponent component) where TComponent : IComponent
    {
        if (Find<TComponent>() is not { } store) return;
        store.Update(entity, component);
        // A listener may have replaced the value once more.
        if (store.TryGetComponent(entity, out var latest)) UpdateComponentGroups(entity, latest);
    }

    /// <summary>The component stays until the next <see cref="HandleDeletion"/>.</summary>
    public void RemoveComponent<TComponent>(Entity entity) where TComponent : IComponent
    {
        if (!_entityComponents.ContainsKey(entity) || GetComponentMap<TComponent>(false) is not { } store) return;
        var request = new DeletionPair(entity, store);
        if (!_deletableComponents.Contains(request)) _deletableComponents.Add(request);
    }

    public void RemoveComponentImmediate<TComponent>(Entity entity) where TComponent : IComponent
    {
        if (Find<TComponent>() is not { } store || !store.Contains(entity)) return;
        _entityComponents[entity].Remove(typeof(TComponent));
        store.Remove(entity);
        InspectComponentGroups(entity);
    }

    public bool HasComponent<TComponent>(Entity entity) where TComponent : IComponent => Find<TComponent>()?.Contains(entity) ?? false;
    public bool HasComponent(Entity entity, Type componentType) =>
        _entityComponents.TryGetValue(entity, out var types) && types.Contains(componentType);

    public TComponent GetComponent<TComponent>(Entity entity) where TComponent : IComponent =>
        (Find<TComponent>() ?? throw new InvalidOperationException($"Entity doesn't have component {typeof(TComponent).FullName}"))
            .GetComponent(entity);

    public bool TryGetComponent<TComponent>(Entity entity, out TComponent component) where TComponent : IComponent
    {
        component = default!;
        return Find<TComponent>()?.TryGetComponent(entity, out component) ?? false;
    }

    public IComponent? GetComponent(Entity entity, Type componentType)
    {
        if (!_components.TryGetValue(componentType, out var store)) return null;
        store.TryGetValue(entity, out var component);
        return component;
    }

    public List<IComponent> GetComponents(Entity entity) =>
        [.. _entityComponents[entity].Select(type => GetComponent(entity, type)).OfType<IComponent>()];

    public ComponentArray<TComponent>? GetComponentMap<TComponent>(bool createIfNotFound) where TComponent : IComponent
    {
        if (_components.TryGetValue(typeof(TComponent), out var known)) return (ComponentArray<TComponent>)known;
        if (!createIfNotFound) return null;
        var store = new ComponentArray<TComponent>();
        store.SubscribeOnComponentAddedToEntity(this);
        store.SubscribeOnComponentRemovingFromEntity(this);
        store.SubscribeOnComponentRemovedFromEntity(this);
        store.SubscribeOnComponentChangedOfEntity(this);
        _components.Add(typeof(TComponent), store);
        return store;
    }

    ComponentArray<TComponent> Store<TComponent>() where TComponent : IComponent => GetComponentMap<TComponent>(true)!;

    ComponentArray<TComponent>? Find<TComponent>() where TComponent : IComponent =>
        typeof(TComponent) == typeof(IComponent) ? throw new InvalidTComponentException() : GetComponentMap<TComponent>(false);

    /// <summary>The one group of these types in this order, made and filled at the first request; none for no types.</summary>
    public ComponentGroup? GetComponentGroup(params Type[] componentTypes)
    {
        if (componentTypes.Length == 0) return null;
        var matcher = new GroupMatcher(componentTypes);
        if (_componentGroups.TryGetValue(matcher, out var group)) return group;
        group = new ComponentGroup(this, componentTypes);
        foreach (var entity in _entities)
            if (!_dying.Contains(entity)) group.Inspect(entity);
        _componentGroups.Add(matcher, group);
        return group;
    }

    public ComponentGroup GetComponentGroup<T>() where T : IComponent => GetComponentGroup(typeof(T))!;
    public ComponentGroup GetComponentGroup<T1, T2>() where T1 : IComponent where T2 : IComponent => GetComponentGroup(typeof(T1), typeof(T2))!;

    // Both walk by position: a listener may ask for a new group.
    public void InspectComponentGroups(Entity entity)
    {
        for (int i = 0; i < _componentGroups.Count; i++) _componentGroups.GetAt(i).Value.Inspect(entity);
    }

    public void UpdateComponentGroups<TComponent>(Entity entity, TComponent component) where TComponent : IComponent
    {
        for (int i = 0; i < _componentGroups.Count; i++) _componentGroups.GetAt(i).Value.Update(entity, component);
    }
}
