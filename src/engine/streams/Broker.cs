using R3;

namespace Engine;

/// <summary>
/// One stream for each type of message. A message reaches its receivers inside <see cref="Publish"/>, in the order they subscribed;
/// one published by a receiver is delivered whole before the first goes on. Nothing is kept for those who come later.
/// </summary>
public static class Broker
{
    static readonly Dictionary<Type, object> Subjects = [];

    public static void Publish<T>(T message)
    {
        if (Subjects.TryGetValue(typeof(T), out var subject)) ((Subject<T>)subject).OnNext(message);
    }

    public static Observable<T> Receive<T>()
    {
        if (!Subjects.TryGetValue(typeof(T), out var subject)) Subjects[typeof(T)] = subject = new Subject<T>();
        return (Subject<T>)subject;
    }

    internal static void Reset() => Subjects.Clear();
}
