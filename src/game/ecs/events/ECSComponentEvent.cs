namespace ECS;

/// <summary>
/// The listeners of one event: those of every entity and those of single ones. A delivery walks the live lists by position and catches
/// nothing: a listener added meanwhile is called too, and one that takes itself out makes the next one miss this delivery.
/// </summary>
public abstract class ECSComponentEvent<TComponentEventListener>(bool entityListenersFirst = false)
{
    readonly Dictionary<Entity, List<TComponentEventListener>> eventListenerMap = [];
    readonly List<TComponentEventListener> eventListeners = [];

    protected delegate void Hearing<in TValue>(TComponentEventListener listener, object sender, Entity entity, TValue value);

    public void Subscribe(TComponentEventListener listener) => eventListeners.Add(listener);
    public void Unsubscribe(TComponentEventListener listener) => eventListeners.Remove(listener);

    public void Subscribe(Entity entity, TComponentEventListener listener)
    {
        if (!eventListenerMap.TryGetValue(entity, out var listeners)) eventListenerMap[entity] = listeners = [];
        listeners.Add(listener);
    }

    public void Unsubscribe(Entity entity, TComponentEventListener listener)
    {
        if (!eventListenerMap.TryGetValue(entity, out var listeners)) return;
        listeners.Remove(listener);
        if (listeners.Count == 0) eventListenerMap.Remove(entity);
    }

    public void RemoveEntityFromEvent(Entity entity) => eventListenerMap.Remove(entity);

    protected void Deliver<TValue>(object sender, Entity entity, TValue value, Hearing<TValue> hear)
    {
        if (!entityListenersFirst) Walk(eventListeners);
        if (eventListenerMap.TryGetValue(entity, out var own)) Walk(own);
        if (entityListenersFirst) Walk(eventListeners);

        void Walk(List<TComponentEventListener> listeners)
        {
            for (int i = 0; i < listeners.Count; i++) hear(listeners[i], sender, entity, value);
        }
    }
}
