using Engine;

namespace ECS;

/// <summary>A wrapper of this class is only ever put on an object by hand.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class EditorOnlyAttribute : Attribute;

/// <summary>Holds one component's value on a scene object. While it is enabled and the object is bound, the entity has that component.</summary>
public abstract class ComponentWrapper : Component
{
    [Runtime] public abstract IComponent? Component { get; set; }
    public abstract Type ComponentType { get; }

    /// <summary>Gives a copy of the value to an entity that is made from this object as a template.</summary>
    public abstract void AddComponentToEntity(Entity entity, EntityManager entityManager);
    public abstract void Initialize(Entity entity, EntityManager entityManager);
    public abstract void SetComponentToEntityManager();

    protected GameObjectEntity Link => Object.GetOrAdd<GameObjectEntity>();
}

/// <summary>What the wrappers of class components and of value components share.</summary>
public abstract class TypedWrapper<TComponent> : ComponentWrapper, IComponentChangedOfEntityEventListener<TComponent>
    where TComponent : IComponent, new()
{
    [Authored] protected TComponent _component = new();

    public TComponent TypedComponent => _component;
    public override Type ComponentType => typeof(TComponent);

    [Runtime]
    public override IComponent? Component
    {
        get => _component;
        set => _component = (TComponent)value!;
    }

    public virtual void OnComponentChanged(object sender, Entity entity, TComponent component) => _component = component;

    public override void Initialize(Entity entity, EntityManager entityManager)
    {
        // An object that is bound before it wakes comes here twice.
        entityManager.UnsbscribeOnComponentChangedOfEntity(entity, this);
        entityManager.SubscribeOnComponentChangedOfEntity(entity, this);
        if (!Enabled && !typeof(TComponent).IsValueType) return;
        if (entityManager.TryGetComponent(entity, out TComponent held)) _component = held;
        else entityManager.AddComponent(entity, _component);
    }

    protected override void OnEnable()
    {
        if (Link.IsInitialized && Link.LiveManager is { } manager) Initialize(Link.Entity, manager);
    }

    protected override void OnDisable()
    {
        if (Get<GameObjectEntity>() is not { LiveManager: { } manager } link) return;
        manager.UnsbscribeOnComponentChangedOfEntity(link.Entity, this);
        if (manager.HasComponent<TComponent>(link.Entity)) manager.RemoveComponent<TComponent>(link.Entity);
    }
}

/// <summary>Shares its component object with the entity. Mark the class [Record], or copies of a template share it too.</summary>
public abstract class ComponentWrapper<TComponent> : TypedWrapper<TComponent> where TComponent : class, IComponent, ICloneable, new()
{
    public override void AddComponentToEntity(Entity entity, EntityManager entityManager)
    {
        if (Enabled) entityManager.AddComponent(entity, (TComponent)_component.Clone());
    }

    /// <summary>There is nothing to write back: the entity holds the same object.</summary>
    public override void SetComponentToEntityManager() { }
}

/// <summary>Keeps a copy of the entity's value, which follows every change.</summary>
public abstract class ComponentDataWrapper<TComponent> : TypedWrapper<TComponent> where TComponent : struct, IComponent
{
    public override void AddComponentToEntity(Entity entity, EntityManager entityManager) => entityManager.AddComponent(entity, _component);
    public override void SetComponentToEntityManager() => Link.SetComponentToEntityManager(_component);
}
