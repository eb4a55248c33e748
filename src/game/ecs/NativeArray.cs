using System.Collections;

namespace ECS;

/// <summary>A fixed number of slots, made by the caller and filled by the batch operations of <see cref="VexaEntityManager"/>.</summary>
public sealed class NativeArray<T>(int length) : IReadOnlyList<T>
{
    readonly T[] _data = new T[length];

    public int Length => _data.Length;
    int IReadOnlyCollection<T>.Count => Length;

    public T this[int index]
    {
        get => _data[index];
        set => _data[index] = value;
    }

    public IEnumerator<T> GetEnumerator() => new SlotEnumerator<T>(this);
    IEnumerator IEnumerable.GetEnumerator() => new UntypedSlotEnumerator<T>(this);
}
