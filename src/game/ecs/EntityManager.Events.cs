/*
 * Lets callers listen to a world's entities and to its components, either of one type or of any.
 * Entity events are raised by the manager's own create and destroy steps, while typed component
 * subscriptions go straight to the store of that type. For the untyped events the manager listens
 * to the stores it makes: a change in a store calls one of the On methods here, which raises the
 * matching inherited event. A store raises its untyped event first, so the manager's listeners
 * hear of a change before the typed ones.
 */
namespace ECS;

public partial class EntityManager : IComponentAddedToEntityEventListener, IComponentRemovingFromEntityEventListener,
    IComponentRemovedFromEntityEventListener, IComponentChangedOfEntityEventListener
{
    /// <summary>
    /// Raised inside CreateEntity, before its caller has the entity; the id is registered by then,
    /// so a listener may already add components.
    /// </summary>
    readonly EntityAddedEvent _entityAddedEvent = new();
    /// <summary>
    /// Raised while the components can still be read, but the entity is already marked as dying, so
    /// AddComponent ignores it.
    /// </summary>
    readonly EntityRemovingEvent _entityRemovingEvent = new();
    /// <summary>
    /// Raised before the id is freed, so an entity that a listener creates here cannot receive the
    /// same number.
    /// </summary>
    readonly EntityRemovedEvent _entityRemovedEvent = new();

    public void SubscribeOnEntityAdded(IEntityAddedEventListener listener) => _entityAddedEvent.Subscribe(listener);
    public void UnsubscribeOnEntityAdded(IEntityAddedEventListener listener) => _entityAddedEvent.Unsubscribe(listener);
    /// <summary>
    /// Release drops this subscription when the entity is destroyed, so the next owner of the id
    /// needs a new one.
    /// </summary>
    public void SubscribeOnEntityRemoving(Entity entity, IEntityRemovingEventListener listener) => _entityRemovingEvent.Subscribe(entity, listener);
    public void UnsubscribeOnEntityRemoving(Entity entity, IEntityRemovingEventListener listener) =>
        _entityRemovingEvent.Unsubscribe(entity, listener);
    public void SubscribeOnEntityRemoved(Entity entity, IEntityRemovedEventListener listener) => _entityRemovedEvent.Subscribe(entity, listener);
    public void UnsubscribeOnEntityRemoved(Entity entity, IEntityRemovedEventListener listener) => _entityRemovedEvent.Unsubscribe(entity, listener);

    /// <summary>
    /// Store&lt;T&gt; makes a missing store, so a listener can wait for a type that no entity has
    /// carried yet.
    /// </summary>
    public void SubscribeOnComponentAddedToEntity<T>(IComponentAddedToEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentAddedToEntity(listener);
    public void UnsubscribeOnComponentAddedToEntity<T>(IComponentAddedToEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsubscribeOnComponentAddedToEntity(listener);
    public void SubscribeOnComponentAddedToEntity<T>(Entity entity, IComponentAddedToEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentAddedToEntity(entity, listener);
    public void UnsubscribeOnComponentAddedToEntity<T>(Entity entity, IComponentAddedToEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsubscribeOnComponentAddedToEntity(entity, listener);

    /// <summary>
    /// RemoveComponentImmediate strikes the type from the entity's set first, so here HasComponent
    /// by Type can say false while GetComponent&lt;T&gt; still finds the value.
    /// </summary>
    public void SubscribeOnComponentRemovingFromEntity<T>(IComponentRemovingFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentRemovingFromEntity(listener);
    public void UnsubscribeOnComponentRemovingFromEntity<T>(IComponentRemovingFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsubscribeOnComponentRemovingFromEntity(listener);
    public void SubscribeOnComponentRemovingFromEntity<T>(Entity entity, IComponentRemovingFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentRemovingFromEntity(entity, listener);
    public void UnsubscribeOnComponentRemovingFromEntity<T>(Entity entity, IComponentRemovingFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsubscribeOnComponentRemovingFromEntity(entity, listener);

    /// <summary>
    /// The manager inspects its groups after the store's removal has finished, so a group can still
    /// list the entity when these listeners run.
    /// </summary>
    public void SubscribeOnComponentRemovedFromEntity<T>(IComponentRemovedFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentRemovedFromEntity(listener);
    public void UnsubscribeOnComponentRemovedFromEntity<T>(IComponentRemovedFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsubscribeOnComponentRemovedFromEntity(listener);
    public void SubscribeOnComponentRemovedFromEntity<T>(Entity entity, IComponentRemovedFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentRemovedFromEntity(entity, listener);
    public void UnsubscribeOnComponentRemovedFromEntity<T>(Entity entity, IComponentRemovedFromEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsubscribeOnComponentRemovedFromEntity(entity, listener);

    public void SubscribeOnComponentChangedOfEntity<T>(IComponentChangedOfEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentChangedOfEntity(listener);
    public void UnsbscribeOnComponentChangedOfEntity<T>(IComponentChangedOfEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsbscribeOnComponentChangedOfEntity(listener);
    public void SubscribeOnComponentChangedOfEntity<T>(Entity entity, IComponentChangedOfEntityEventListener<T> listener)
        where T : IComponent => Store<T>().SubscribeOnComponentChangedOfEntity(entity, listener);
    public void UnsbscribeOnComponentChangedOfEntity<T>(Entity entity, IComponentChangedOfEntityEventListener<T> listener)
        where T : IComponent => Store<T>().UnsbscribeOnComponentChangedOfEntity(entity, listener);

    /// <summary>
    /// The manager does not subscribe to the arrays inside groups, so a component held by its store
    /// and two groups is announced here once, not three times. An override that leaves out the base
    /// call silences the manager's listeners of this event.
    /// </summary>
    public virtual void OnComponentAddedToEntity<T>(object sender, Entity entity, T component) where T : IComponent =>
        _componentAddedToEntityEvent.CallEvent(sender, entity, component);

    /// <summary>
    /// Destroying an entity with two components brings two calls here, one for each type, between
    /// the entity's own removing and removed events.
    /// </summary>
    public virtual void OnComponentRemovingFromEntity<T>(object sender, Entity entity, T component) where T : IComponent =>
        _componentRemovingFromEntityEvent.CallEvent(sender, entity, component);

    public virtual void OnComponentRemovedFromEntity(object sender, Entity entity, Type componentType) =>
        _componentRemovedFromEntityEvent.CallEvent(sender, entity, componentType);

    /// <summary>
    /// Calls can nest: if a listener answers a change to 5 by setting 7, typed listeners hear 7
    /// first and then 5, while the store keeps 7. Read the store when the latest value matters.
    /// </summary>
    public virtual void OnComponentChangedOfEntity<T>(object sender, Entity entity, T component) where T : IComponent =>
        _componentChangedOfEntityEvent.CallEvent(sender, entity, component);
}
