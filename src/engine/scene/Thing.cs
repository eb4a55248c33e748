using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// What scene objects and components share: once destroyed, they equal null, wherever a reference to them still lies.
/// Test with == and !=; <c>?.</c>, <c>??</c> and <c>is null</c> on a kept reference look past that and are build errors.
/// </summary>
public abstract class Thing
{
    public bool Destroyed { get; private protected set; }

    public static bool operator ==(Thing? a, Thing? b) =>
        ReferenceEquals(a, b) || (a is null ? b!.Destroyed : b is null && a.Destroyed);

    public static bool operator !=(Thing? a, Thing? b) => !(a == b);

    // Identity, so that a dead key can still be taken out of a dictionary.
    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);
    public sealed override int GetHashCode() => RuntimeHelpers.GetHashCode(this);
}
