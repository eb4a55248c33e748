/*
 * Binds a scene object to an entity through SetEntity, then keeps both in step by listening to
 * that entity's events. An added component gets a wrapper at once, while the wrapper of a removed
 * one waits in componentsToDelete until LateUpdate. The end can start from either side:
 * OnEntityRemoved destroys the object, OnDestroy destroys the entity, and _ended keeps one from
 * setting off the other again.
 */
using Engine;

namespace ECS;

/// <summary>
/// Makes its scene object the face of one entity: wrappers come and go with the entity's components, and when either of the two ends,
/// so does the other.
/// </summary>
public class GameObjectEntity
    : Component, IEntityRemovedEventListener, IComponentAddedToEntityEventListener, IComponentRemovedFromEntityEventListener
{
    [Runtime] public int id;
    /// <summary>Binding adds the wrappers of the object's own engine components.</summary>
    public bool autoAddECSComponents = true;
    public bool destroy_Immediate;
    public Callbacks onInitialized = new();

    readonly Dictionary<Type, ComponentWrapper> _componentWrapperMap = [], componentsToDelete = [];
    bool _ended;

    public Entity Entity { get; private set; }
    public EntityManager? EntityManager { get; private set; }
    /// <summary>
    /// Set at the end of SetEntity, so a wrapper enabled during binding does not initialize itself
    /// from OnEnable; the loop there does it. It is not reset, so a link binds once.
    /// </summary>
    public bool IsInitialized { get; private set; }

    /// <summary>The manager while the entity lives. Afterwards its id may be somebody else's.</summary>
    internal EntityManager? LiveManager => _ended ? null : EntityManager;

    public void SetEntity(Entity entity, EntityManager entityManager)
    {
        if (IsInitialized) return;
        id = entity.Id;
        Entity = entity;
        EntityManager = entityManager;
        _componentWrapperMap.Clear();
        entityManager.SubscribeOnEntityRemoved(entity, this);
        entityManager.SubscribeOnComponentAddedToEntity(entity, this);
        entityManager.SubscribeOnComponentRemovedFromEntity(entity, this);
        if (autoAddECSComponents) EngineWrappers.AddTo(Object);
        foreach (var wrapper in GetComponents())
        {
            // Entered before Initialize, which may add the component to the entity: the added
            // event must find this wrapper known, or it would fill the key first and Add would
            // throw. Two wrappers for one component type throw here too.
            _componentWrapperMap.Add(wrapper.ComponentType, wrapper);
            wrapper.Initialize(entity, entityManager);
        }
        IsInitialized = true;
        onInitialized.Run();
    }

    public ComponentWrapper[] GetComponents() => [.. Object.Components.OfType<ComponentWrapper>()];

    /// <summary>
    /// Throws when there is no living entity, whereas SetComponentToEntityManager then does
    /// nothing.
    /// </summary>
    public TComponent GetComponentFromEntityManager<TComponent>() where TComponent : IComponent =>
        (LiveManager ?? throw new InvalidOperationException($"{Name} has no entity")).GetComponent<TComponent>(Entity);

    public void SetComponentToEntityManager<TComponent>(TComponent component) where TComponent : IComponent =>
        LiveManager?.SetComponent(Entity, component);

    public virtual void OnEntityRemoved(object sender, Entity entity)
    {
        // Set before Destroy, so that OnDestroy and the wrappers' OnDisable find no live manager
        // and leave the entity's id alone.
        _ended = true;
        Object.Destroy();
    }

    public virtual void OnComponentAddedToEntity<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent
    {
        var type = typeof(TComponent);
        // Takes back a removal from earlier in the frame; the old wrapper is still in the map and
        // is used again.
        componentsToDelete.Remove(type);
        if (_componentWrapperMap.TryGetValue(type, out var known) && known != null) return;
        if (WrapperOf<TComponent>.Class is not { } wrapperClass) return;
        _componentWrapperMap[type] = (ComponentWrapper)(Object.Get(wrapperClass) ?? Object.Add((Component)Activator.CreateInstance(wrapperClass)!));
    }

    public virtual void OnComponentRemovedFromEntity(object sender, Entity entity, Type componentType)
    {
        // A disabled wrapper stays. Disabling it is itself what takes its component off the
        // entity, and enabling it again puts the component back.
        if (_componentWrapperMap.TryGetValue(componentType, out var wrapper) && wrapper.Enabled) componentsToDelete.TryAdd(componentType, wrapper);
    }

    // Late, so that a component that is removed and added again within a frame keeps its wrapper.
    protected override void LateUpdate()
    {
        foreach (var (type, wrapper) in componentsToDelete)
        {
            _componentWrapperMap.Remove(type);
            wrapper.Destroy();
        }
        componentsToDelete.Clear();
    }

    protected override void OnDestroy()
    {
        if (LiveManager is not { } manager) return;
        _ended = true;
        // Unsubscribing comes first, so destroying the entity does not call back into this object.
        manager.UnsubscribeOnEntityRemoved(Entity, this);
        manager.UnsubscribeOnComponentAddedToEntity(Entity, this);
        manager.UnsubscribeOnComponentRemovedFromEntity(Entity, this);
        if (destroy_Immediate) manager.DestroyEntityImmediate(Entity);
        else manager.DestroyEntity(Entity);
    }

    /// <summary>
    /// Searches the component's own assembly for its wrapper class, once per component type, as the
    /// static field keeps the answer. The listener interface that TypedWrapper implements shows
    /// which component a wrapper is for. Null means that the component gets no wrapper.
    /// </summary>
    static class WrapperOf<TComponent> where TComponent : IComponent
    {
        public static readonly Type? Class = typeof(TComponent).Assembly.GetTypes().FirstOrDefault(type => !type.IsAbstract
            && type.IsSubclassOf(typeof(ComponentWrapper)) && type.IsAssignableTo(typeof(IComponentChangedOfEntityEventListener<TComponent>))
            && !type.IsDefined(typeof(EditorOnlyAttribute), inherit: true));
    }
}
