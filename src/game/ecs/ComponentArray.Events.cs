namespace ECS;

public sealed partial class ComponentArray<TComponent>
{
    readonly ComponentAddedToEntityEvent<TComponent> _typedComponentAddedToEntityEvent = new();
    readonly ComponentRemovingFromEntityEvent<TComponent> _typedComponentRemovingFromEntityEvent = new();
    readonly ComponentRemovedFromEntityEvent<TComponent> _typedComponentRemovedFromEntityEvent = new();
    readonly ComponentChangedOfEntityEvent<TComponent> _typedComponentChangedOfEntityEvent = new();

    public void SubscribeOnComponentAddedToEntity(IComponentAddedToEntityEventListener<TComponent> listener) =>
        _typedComponentAddedToEntityEvent.Subscribe(listener);
    public void UnsubscribeOnComponentAddedToEntity(IComponentAddedToEntityEventListener<TComponent> listener) =>
        _typedComponentAddedToEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentAddedToEntity(Entity entity, IComponentAddedToEntityEventListener<TComponent> listener) =>
        _typedComponentAddedToEntityEvent.Subscribe(entity, listener);
    public void UnsubscribeOnComponentAddedToEntity(Entity entity, IComponentAddedToEntityEventListener<TComponent> listener) =>
        _typedComponentAddedToEntityEvent.Unsubscribe(entity, listener);

    public void SubscribeOnComponentRemovingFromEntity(IComponentRemovingFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovingFromEntityEvent.Subscribe(listener);
    public void UnsubscribeOnComponentRemovingFromEntity(IComponentRemovingFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovingFromEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentRemovingFromEntity(Entity entity, IComponentRemovingFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovingFromEntityEvent.Subscribe(entity, listener);
    public void UnsubscribeOnComponentRemovingFromEntity(Entity entity, IComponentRemovingFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovingFromEntityEvent.Unsubscribe(entity, listener);

    public void SubscribeOnComponentRemovedFromEntity(IComponentRemovedFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovedFromEntityEvent.Subscribe(listener);
    public void UnsubscribeOnComponentRemovedFromEntity(IComponentRemovedFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovedFromEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentRemovedFromEntity(Entity entity, IComponentRemovedFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovedFromEntityEvent.Subscribe(entity, listener);
    public void UnsubscribeOnComponentRemovedFromEntity(Entity entity, IComponentRemovedFromEntityEventListener<TComponent> listener) =>
        _typedComponentRemovedFromEntityEvent.Unsubscribe(entity, listener);

    public void SubscribeOnComponentChangedOfEntity(IComponentChangedOfEntityEventListener<TComponent> listener) =>
        _typedComponentChangedOfEntityEvent.Subscribe(listener);
    public void UnsbscribeOnComponentChangedOfEntity(IComponentChangedOfEntityEventListener<TComponent> listener) =>
        _typedComponentChangedOfEntityEvent.Unsubscribe(listener);
    public void SubscribeOnComponentChangedOfEntity(Entity entity, IComponentChangedOfEntityEventListener<TComponent> listener) =>
        _typedComponentChangedOfEntityEvent.Subscribe(entity, listener);
    public void UnsbscribeOnComponentChangedOfEntity(Entity entity, IComponentChangedOfEntityEventListener<TComponent> listener) =>
        _typedComponentChangedOfEntityEvent.Unsubscribe(entity, listener);

    public override void OnEntityRemoved(object sender, Entity entity)
    {
        base.OnEntityRemoved(sender, entity);
        _typedComponentAddedToEntityEvent.RemoveEntityFromEvent(entity);
        _typedComponentRemovingFromEntityEvent.RemoveEntityFromEvent(entity);
        _typedComponentRemovedFromEntityEvent.RemoveEntityFromEvent(entity);
        _typedComponentChangedOfEntityEvent.RemoveEntityFromEvent(entity);
    }
}
