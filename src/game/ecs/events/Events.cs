/*
 * Ties each kind of entity or component change to the listener interface that hears it. CallEvent
 * hands a value and a small lambda to the inherited Deliver, which finds the listeners and sets
 * their order. The lambdas are static and capture nothing, so what a listener needs travels
 * through Deliver's value parameter. The non-generic component events serve components of any
 * type, the generic ones a single type. Raising one kind does not raise the other, so a caller
 * that wants both told must call both.
 */
namespace ECS;

public sealed class EntityAddedEvent : ECSComponentEvent<IEntityAddedEventListener>
{
    /// <summary>
    /// The 0 merely fills Deliver's value parameter; the lambda drops it, as an added entity has
    /// nothing more to tell.
    /// </summary>
    public void CallEvent(object sender, Entity entity) => Deliver(sender, entity, 0, static (to, s, e, _) => to.OnEntityAdded(s, e));
}

/// <summary>
/// Listeners of the single entity hear this before the general ones, the reverse of the order for
/// added entities.
/// </summary>
public sealed class EntityRemovingEvent() : ECSComponentEvent<IEntityRemovingEventListener>(entityListenersFirst: true)
{
    public void CallEvent(object sender, Entity entity) => Deliver(sender, entity, 0, static (to, s, e, _) => to.OnEntityRemoving(s, e));
}

public sealed class EntityRemovedEvent() : ECSComponentEvent<IEntityRemovedEventListener>(entityListenersFirst: true)
{
    public void CallEvent(object sender, Entity entity) => Deliver(sender, entity, 0, static (to, s, e, _) => to.OnEntityRemoved(s, e));
}

public sealed class ComponentAddedToEntityEvent : ECSComponentEvent<IComponentAddedToEntityEventListener>
{
    /// <summary>
    /// The listener's type argument is inferred from the static type at the call: a component
    /// passed in a variable of type IComponent is heard as IComponent, not as its own class.
    /// </summary>
    public void CallEvent<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent =>
        Deliver(sender, entity, component, static (to, s, e, value) => to.OnComponentAddedToEntity(s, e, value));
}

public sealed class ComponentRemovingFromEntityEvent : ECSComponentEvent<IComponentRemovingFromEntityEventListener>
{
    public void CallEvent<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent =>
        Deliver(sender, entity, component, static (to, s, e, value) => to.OnComponentRemovingFromEntity(s, e, value));
}

public sealed class ComponentRemovedFromEntityEvent : ECSComponentEvent<IComponentRemovedFromEntityEventListener>
{
    /// <summary>
    /// The Type travels as the value, so listeners learn which component went without receiving it.
    /// </summary>
    public void CallEvent(object sender, Entity entity, Type componentType) =>
        Deliver(sender, entity, componentType, static (to, s, e, value) => to.OnComponentRemovedFromEntity(s, e, value));
}

public sealed class ComponentChangedOfEntityEvent : ECSComponentEvent<IComponentChangedOfEntityEventListener>
{
    public void CallEvent<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent =>
        Deliver(sender, entity, component, static (to, s, e, value) => to.OnComponentChangedOfEntity(s, e, value));
}

public sealed class ComponentAddedToEntityEvent<TComponent> : ECSComponentEvent<IComponentAddedToEntityEventListener<TComponent>>
    where TComponent : IComponent
{
    public void CallEvent(object sender, Entity entity, TComponent component) =>
        Deliver(sender, entity, component, static (to, s, e, value) => to.OnEntityAdded(s, e, value));
}

public sealed class ComponentRemovingFromEntityEvent<TComponent> : ECSComponentEvent<IComponentRemovingFromEntityEventListener<TComponent>>
    where TComponent : IComponent
{
    /// <summary>
    /// Calls the OnEntityRemoved that takes the component, while the removed event calls the one
    /// without it.
    /// </summary>
    public void CallEvent(object sender, Entity entity, TComponent component) =>
        Deliver(sender, entity, component, static (to, s, e, value) => to.OnEntityRemoved(s, e, value));
}

public sealed class ComponentRemovedFromEntityEvent<TComponent> : ECSComponentEvent<IComponentRemovedFromEntityEventListener<TComponent>>
    where TComponent : IComponent
{
    public void CallEvent(object sender, Entity entity) => Deliver(sender, entity, 0, static (to, s, e, _) => to.OnEntityRemoved(s, e));
}

public sealed class ComponentChangedOfEntityEvent<TComponent> : ECSComponentEvent<IComponentChangedOfEntityEventListener<TComponent>>
    where TComponent : IComponent
{
    public void CallEvent(object sender, Entity entity, TComponent component) =>
        Deliver(sender, entity, component, static (to, s, e, value) => to.OnComponentChanged(s, e, value));
}
