/*
 * Holds the subscriptions to component events whose listeners do not name a component type. It
 * raises nothing itself: a store calls the events from its Add, Update and Remove, and the
 * manager, which listens to its stores, raises its own set in turn. Derived classes must call
 * DropListenersOf before an entity's id is used again, or changes of the next owner would reach
 * the listeners of the old one.
 */
namespace ECS;

/// <summary>The four events that tell of components of any type. Each store has them, and so has the manager, for all its stores.</summary>
public abstract class ComponentEventSource
{
    /// <summary>
    /// Raised once the value is in its slot and counted, so a listener can read it from the store.
    /// An Add refused because the entity is already there raises nothing.
    /// </summary>
    protected readonly ComponentAddedToEntityEvent _componentAddedToEntityEvent = new();
    /// <summary>
    /// If a listener removes the same entity once from here, this event is raised twice but the
    /// removed event once, since the outer Remove finds the entity gone and returns.
    /// </summary>
    protected readonly ComponentRemovingFromEntityEvent _componentRemovingFromEntityEvent = new();
    /// <summary>
    /// Carries the Type instead of the value, since the gap is closed by then and another entity's
    /// component may sit in the old place.
    /// </summary>
    protected readonly ComponentRemovedFromEntityEvent _componentRemovedFromEntityEvent = new();
    /// <summary>
    /// Raised when Update replaces a value, not by a first Add, nor by changing a field inside a
    /// component that is a class.
    /// </summary>
    protected readonly ComponentChangedOfEntityEvent _componentChangedOfEntityEvent = new();

    public void SubscribeOnComponentAddedToEntity(IComponentAddedToEntityEventListener listener) =>
        _componentAddedToEntityEvent.Subscribe(listener);
    public void UnsubscribeOnComponentAddedToEntity(IComponentAddedToEntityEventListener listener) =>
        _componentAddedToEntityEvent.Unsubscribe(listener);
    /// <summary>
    /// On a store this follows one type of the entity; on the manager it follows the types of all
    /// its stores.
    /// </summary>
    public void SubscribeOnComponentAddedToEntity(Entity entity, IComponentAddedToEntityEventListener listener) =>
        _componentAddedToEntityEvent.Subscribe(entity, listener);
    public void UnsubscribeOnComponentAddedToEntity(Entity entity, IComponentAddedToEntityEventListener listener) =>
        _componentAddedToEntityEvent.Unsubscribe(entity, listener);

    public void SubscribeOnComponentRemovingFromEntity(IComponentRemovingFromEntityEventListener listener) =>
        _componentRemovingFromEntityEvent.Subscribe(listener);
    public void UnsubscribeOnComponentRemovingFromEntity(IComponentRemovingFromEntityEventListener listener) =>
        _componentRemovingFromEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentRemovingFromEntity(Entity entity, IComponentRemovingFromEntityEventListener listener) =>
        _componentRemovingFromEntityEvent.Subscribe(entity, listener);
    public void UnsubscribeOnComponentRemovingFromEntity(Entity entity, IComponentRemovingFromEntityEventListener listener) =>
        _componentRemovingFromEntityEvent.Unsubscribe(entity, listener);

    public void SubscribeOnComponentRemovedFromEntity(IComponentRemovedFromEntityEventListener listener) =>
        _componentRemovedFromEntityEvent.Subscribe(listener);
    public void UnsubscribeOnComponentRemovedFromEntity(IComponentRemovedFromEntityEventListener listener) =>
        _componentRemovedFromEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentRemovedFromEntity(Entity entity, IComponentRemovedFromEntityEventListener listener) =>
        _componentRemovedFromEntityEvent.Subscribe(entity, listener);
    public void UnsubscribeOnComponentRemovedFromEntity(Entity entity, IComponentRemovedFromEntityEventListener listener) =>
        _componentRemovedFromEntityEvent.Unsubscribe(entity, listener);

    public void SubscribeOnComponentChangedOfEntity(IComponentChangedOfEntityEventListener listener) =>
        _componentChangedOfEntityEvent.Subscribe(listener);
    public void UnsbscribeOnComponentChangedOfEntity(IComponentChangedOfEntityEventListener listener) =>
        _componentChangedOfEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentChangedOfEntity(Entity entity, IComponentChangedOfEntityEventListener listener) =>
        _componentChangedOfEntityEvent.Subscribe(entity, listener);
    public void UnsbscribeOnComponentChangedOfEntity(Entity entity, IComponentChangedOfEntityEventListener listener) =>
        _componentChangedOfEntityEvent.Unsubscribe(entity, listener);

    /// <summary>
    /// Each of the four events must be cleared here, as one left out would carry its listeners over
    /// to the next owner of the id. Release comes here after the components are gone, so the
    /// entity's listeners still hear of those last removals.
    /// </summary>
    protected void DropListenersOf(Entity entity)
    {
        _componentAddedToEntityEvent.RemoveEntityFromEvent(entity);
        _componentRemovingFromEntityEvent.RemoveEntityFromEvent(entity);
        _componentRemovedFromEntityEvent.RemoveEntityFromEvent(entity);
        _componentChangedOfEntityEvent.RemoveEntityFromEvent(entity);
    }
}
