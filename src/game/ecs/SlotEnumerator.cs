using System.Collections;

namespace ECS;

/// <summary>Walks slots 0, 1, 2 and so on, reading the live size at every step: a change during the walk never makes it fail.</summary>
public struct SlotEnumerator<T>(IReadOnlyList<T> slots) : IEnumerator<T>
{
    const int Finished = int.MaxValue;

    int _next;

    public T Current { get; private set; } = default!;
    readonly object? IEnumerator.Current => Current;

    public bool MoveNext()
    {
        if (_next >= slots.Count)
        {
            _next = Finished;
            return false;
        }
        Current = slots[_next++];
        return true;
    }

    public readonly void Reset() => throw new NotSupportedException();
    public readonly void Dispose() { }
}

/// <summary>The same walk with each element wrapped once, and nothing before the first step.</summary>
sealed class UntypedSlotEnumerator<T>(IReadOnlyList<T> slots) : IEnumerator
{
    SlotEnumerator<T> _walk = new(slots);

    public object? Current { get; private set; }

    public bool MoveNext()
    {
        if (!_walk.MoveNext()) return false;
        Current = _walk.Current;
        return true;
    }

    public void Reset() => _walk.Reset();
}
