namespace Engine;

/// <summary>Keeps objects that are needed again and again, switched off, instead of destroying them.</summary>
public abstract class ComponentPool<T> where T : Component
{
    readonly Queue<T> _idle = new();

    protected abstract T CreateInstance();
    protected virtual void OnBeforeRent(T instance) => instance.Object.Active = true;
    protected virtual void OnBeforeReturn(T instance) { }

    /// <summary>The one that has been idle longest, else a new one; switched on.</summary>
    public T Rent()
    {
        T? instance = null;
        while (instance == null && _idle.Count > 0) instance = _idle.Dequeue();
        if (instance == null) instance = CreateInstance();
        OnBeforeRent(instance);
        return instance;
    }

    /// <summary>Takes one back and switches it off. One that is destroyed or back already is ignored.</summary>
    public void Return(T instance)
    {
        if (instance == null || _idle.Contains(instance)) return;
        OnBeforeReturn(instance);
        instance.Object.Active = false;
        _idle.Enqueue(instance);
    }

    /// <summary>Destroys the idle ones.</summary>
    public void Clear()
    {
        while (_idle.TryDequeue(out var instance)) instance.Object.Destroy();
    }
}
