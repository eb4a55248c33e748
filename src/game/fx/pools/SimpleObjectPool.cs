using System.Collections.Concurrent;

namespace SimpleObjectPool;

/// <summary>Plain objects, used again. The initializer runs on everything that is handed out, new or not.</summary>
public abstract class PoolBase<T>(IProducerConsumerCollection<T> objects, Func<T> objectGenerator, Action<T>? initializer)
{
    public T Get()
    {
        var item = objects.TryTake(out var idle) ? idle : objectGenerator();
        initializer?.Invoke(item);
        return item;
    }

    public void Put(T item) => objects.TryAdd(item);
}

/// <summary>Hands out the oldest first.</summary>
public class ObjectPool<T>(Func<T> objectGenerator, Action<T>? initializer = null)
    : PoolBase<T>(new ConcurrentQueue<T>(), objectGenerator, initializer);

public class ThreadableObjectPool<T>(Func<T> objectGenerator, Action<T>? initializer = null)
    : PoolBase<T>(new ConcurrentBag<T>(), objectGenerator, initializer);
