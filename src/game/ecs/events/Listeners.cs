/*
 * Defines what a class implements to hear of entities and components; the event classes call these
 * methods directly, so a listener runs inside the call that raises the event. General component
 * listeners get the component type as a type argument or a Type, so one object can hear of many
 * types. The generic interfaces fix the type, and a class may implement one of them for several
 * components.
 */
namespace ECS;

public interface IEntityAddedEventListener
{
    void OnEntityAdded(object sender, Entity entity);
}

public interface IEntityRemovingEventListener
{
    void OnEntityRemoving(object sender, Entity entity);
}

public interface IEntityRemovedEventListener
{
    void OnEntityRemoved(object sender, Entity entity);
}

public interface IComponentAddedToEntityEventListener
{
    void OnComponentAddedToEntity<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent;
}

public interface IComponentRemovingFromEntityEventListener
{
    void OnComponentRemovingFromEntity<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent;
}

public interface IComponentRemovedFromEntityEventListener
{
    /// <summary>
    /// A listener that needs the last value has to take it earlier, in
    /// OnComponentRemovingFromEntity.
    /// </summary>
    void OnComponentRemovedFromEntity(object sender, Entity entity, Type componentType);
}

public interface IComponentChangedOfEntityEventListener
{
    void OnComponentChangedOfEntity<TComponent>(object sender, Entity entity, TComponent component) where TComponent : IComponent;
}

public interface IComponentAddedToEntityEventListener<TComponent> where TComponent : IComponent
{
    void OnEntityAdded(object sender, Entity entity, TComponent component);
}

public interface IComponentRemovingFromEntityEventListener<TComponent> where TComponent : IComponent
{
    /// <summary>The component is about to go and is still stored.</summary>
    void OnEntityRemoved(object sender, Entity entity, TComponent component);
}

public interface IComponentRemovedFromEntityEventListener<TComponent> where TComponent : IComponent
{
    /// <summary>
    /// The missing component parameter tells this apart from the removing listener's method of the
    /// same name.
    /// </summary>
    void OnEntityRemoved(object sender, Entity entity);
}

public interface IComponentChangedOfEntityEventListener<TComponent> where TComponent : IComponent
{
    void OnComponentChanged(object sender, Entity entity, TComponent component);
}
