/*
 * Wraps delegates as listener objects, so that code with a plain handler can subscribe to the
 * events. The base class keeps the handler, and each adapter implements one listener interface by
 * passing on the arguments its handler takes and dropping the rest, the sender among them.
 * Adapters compare by reference: to unsubscribe, keep the adapter that was subscribed, since a new
 * one around the same handler is not found in the list.
 */
namespace ECS;

/// <summary>Lets a plain handler stand where a listener object is needed.</summary>
public abstract class ListenerAdapter<THandler>(THandler handler) where THandler : Delegate
{
    /// <summary>
    /// A null handler fails here, when the adapter is made, and not later in the middle of a
    /// delivery.
    /// </summary>
    protected readonly THandler _eventHandler = handler ?? throw new NullReferenceException();
}

public sealed class EntityAddedEventListener(Action<Entity> handler) : ListenerAdapter<Action<Entity>>(handler), IEntityAddedEventListener
{
    public void OnEntityAdded(object sender, Entity entity) => _eventHandler(entity);
}

public sealed class EntityRemovedEventListener(Action<Entity> handler) : ListenerAdapter<Action<Entity>>(handler), IEntityRemovedEventListener
{
    public void OnEntityRemoved(object sender, Entity entity) => _eventHandler(entity);
}

public sealed class ComponentAddedToEntityEventListener(Action<Entity, Type> handler)
    : ListenerAdapter<Action<Entity, Type>>(handler), IComponentAddedToEntityEventListener
{
    /// <summary>
    /// Passes on the type argument and not component.GetType(), so the handler sees the type under
    /// which the component was added. The value itself is dropped.
    /// </summary>
    public void OnComponentAddedToEntity<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent =>
        _eventHandler(entity, typeof(TComponent));
}

public sealed class ComponentRemovedToEntityEventListener(Action<Entity, Type> handler)
    : ListenerAdapter<Action<Entity, Type>>(handler), IComponentRemovedFromEntityEventListener
{
    public void OnComponentRemovedFromEntity(object sender, Entity entity, Type componentType) => _eventHandler(entity, componentType);
}

public sealed class ComponentAddedToEntityEventListener<TComponent>(Action<Entity, TComponent> handler)
    : ListenerAdapter<Action<Entity, TComponent>>(handler), IComponentAddedToEntityEventListener<TComponent> where TComponent : IComponent
{
    public void OnEntityAdded(object sender, Entity entity, TComponent component) => _eventHandler(entity, component);
}

public sealed class ComponentRemovedToEntityEventListener<TComponent>(Action<Entity> handler)
    : ListenerAdapter<Action<Entity>>(handler), IComponentRemovedFromEntityEventListener<TComponent> where TComponent : IComponent
{
    /// <summary>
    /// The handler gets no type, as TComponent already fixes which component went.
    /// </summary>
    public void OnEntityRemoved(object sender, Entity entity) => _eventHandler(entity);
}

public sealed class ComponentChangedToEntityEventListener<TComponent>(Action<Entity, TComponent> handler)
    : ListenerAdapter<Action<Entity, TComponent>>(handler), IComponentChangedOfEntityEventListener<TComponent> where TComponent : IComponent
{
    public void OnComponentChanged(object sender, Entity entity, TComponent component) => _eventHandler(entity, component);
}
