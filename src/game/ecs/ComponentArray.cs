using System.Collections;

namespace ECS;

/// <summary>A store of components as seen by those who know its type only at run time.</summary>
public abstract class ComponentArray : ComponentEventSource, IEntityRemovedEventListener
{
    public abstract Type ComponentType { get; }

    public abstract bool Contains(Entity entity);
    public abstract bool Add(Entity entity, IComponent? component);
    /// <summary>Adds the entity with the value that the manager holds for it.</summary>
    public abstract bool Add(Entity entity, EntityManager entityManager);
    public abstract bool Remove(Entity entity);
    public abstract void TryGetValue(Entity entity, out IComponent? component);

    /// <summary>Forgets those who listen to this one entity, so that they never hear of the next owner of its id.</summary>
    public virtual void OnEntityRemoved(object sender, Entity entity) => DropListenersOf(entity);

    internal static ComponentArray Of(Type componentType) =>
        (ComponentArray)Activator.CreateInstance(typeof(ComponentArray<>).MakeGenericType(componentType))!;
}

/// <summary>
/// The components of one type, packed without gaps: a removal moves the last one into the hole. Every change is told first to the
/// listeners of any type, then to those of this type.
/// </summary>
public sealed partial class ComponentArray<TComponent> : ComponentArray, IReadOnlyList<TComponent> where TComponent : IComponent
{
    const int StartSize = 8, ResizeFactor = 2, SmallestToShrink = 64;

    readonly Dictionary<Entity, int> _componentsMap = [];
    Entity[] _entities = new Entity[StartSize];
    TComponent[] _components = new TComponent[StartSize];
    int _size;

    public override Type ComponentType => typeof(TComponent);
    public int Length => _size;
    int IReadOnlyCollection<TComponent>.Count => _size;

    public TComponent this[int index] => _components[index];
    public Entity GetEntity(int index) => _entities[index];

    public override bool Contains(Entity entity) => _componentsMap.ContainsKey(entity);
    public TComponent GetComponent(Entity entity) => _components[_componentsMap[entity]];

    public bool TryGetComponent(Entity entity, out TComponent component)
    {
        bool found = _componentsMap.TryGetValue(entity, out int at);
        component = found ? _components[at] : default!;
        return found;
    }

    public override void TryGetValue(Entity entity, out IComponent? component) => component = TryGetComponent(entity, out var held) ? held : null;

    public override bool Add(Entity entity, IComponent? component) => Add(entity, (TComponent)component!);
    public override bool Add(Entity entity, EntityManager entityManager) =>
        !Contains(entity) && Add(entity, entityManager.GetComponent<TComponent>(entity));

    /// <summary>False, and the old value stays, when the entity is already here.</summary>
    public bool Add(Entity entity, TComponent component)
    {
        if (!_componentsMap.TryAdd(entity, _size)) return false;
        if (_size == _components.Length) Resize(_size * ResizeFactor);
        _entities[_size] = entity;
        _components[_size] = component;
        _size++;
        _componentAddedToEntityEvent.CallEvent(this, entity, component);
        _typedComponentAddedToEntityEvent.CallEvent(this, entity, component);
        return true;
    }

    /// <summary>Replaces the value of an entity that is here; does nothing for any other.</summary>
    public void Update(Entity entity, TComponent component)
    {
        if (!_componentsMap.TryGetValue(entity, out int at)) return;
        _components[at] = component;
        _componentChangedOfEntityEvent.CallEvent(this, entity, component);
        _typedComponentChangedOfEntityEvent.CallEvent(this, entity, component);
    }

    public override bool Remove(Entity entity)
    {
        if (!TryGetComponent(entity, out var component)) return false;
        _componentRemovingFromEntityEvent.CallEvent(this, entity, component);
        _typedComponentRemovingFromEntityEvent.CallEvent(this, entity, component);
        // The place is looked up again because a listener may have moved or removed the entity.
        if (!_componentsMap.Remove(entity, out int hole)) return true;
        CloseGap(hole);
        _componentRemovedFromEntityEvent.CallEvent(this, entity, ComponentType);
        _typedComponentRemovedFromEntityEvent.CallEvent(this, entity);
        return true;
    }

    void CloseGap(int hole)
    {
        _size--;
        if (hole < _size)
        {
            _entities[hole] = _entities[_size];
            _components[hole] = _components[_size];
            _componentsMap[_entities[hole]] = hole;
        }
        _components[_size] = default!;
        if (_components.Length >= SmallestToShrink && _size <= _components.Length / 4) Resize(_components.Length / ResizeFactor);
    }

    void Resize(int capacity)
    {
        Array.Resize(ref _entities, capacity);
        Array.Resize(ref _components, capacity);
    }

    public SlotEnumerator<TComponent> GetEnumerator() => new(this);
    IEnumerator<TComponent> IEnumerable<TComponent>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => new UntypedSlotEnumerator<TComponent>(this);
}
