/*
 * Offers two simple ways to tell many parties of something: ECSEvent calls delegates that can be
 * taken out again, and the Messanger classes call receiver objects that stay registered.
 */
namespace ECS;

/// <summary>A list of callbacks, each in it once.</summary>
public sealed class ECSEvent<T>
{
    readonly List<Action<T>> eventListeners = [];

    public void Subscribe(Action<T> callback)
    {
        // Delegates are equal when target and method are, so subscribing the same method of the
        // same object twice still gives one call.
        if (!eventListeners.Contains(callback)) eventListeners.Add(callback);
    }

    public void Unsubscribe(Action<T> callback) => eventListeners.Remove(callback);

    public void CallEvent(T eventArg)
    {
        // Reads the live list: a callback added meanwhile is called too, and one that removes
        // itself makes the next be skipped.
        for (int i = 0; i < eventListeners.Count; i++) eventListeners[i](eventArg);
    }
}

public interface IMessageReceiver
{
    void Notify();
}

public interface IMessageReceiver<in TMessage>
{
    void Notify(TMessage message);
}

/// <summary>Tells its receivers in the order of registering. None may register while it does.</summary>
public sealed class Messanger
{
    readonly List<IMessageReceiver> receiverList = [];

    public void Register(IMessageReceiver receiver) => receiverList.Add(receiver);
    /// <summary>
    /// ForEach stops and throws InvalidOperationException once a receiver has changed the list.
    /// </summary>
    public void Notify() => receiverList.ForEach(receiver => receiver.Notify());
}

/// <inheritdoc cref="Messanger"/>
public sealed class Messanger<TMessage>
{
    readonly List<IMessageReceiver<TMessage>> receiverList = [];

    public void Register(IMessageReceiver<TMessage> receiver) => receiverList.Add(receiver);
    public void Notify(TMessage message) => receiverList.ForEach(receiver => receiver.Notify(message));
}
