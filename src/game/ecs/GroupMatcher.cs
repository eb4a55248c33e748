using System.Collections;

namespace ECS;

/// <summary>The key of a group: its component types. The same types in another order are another key.</summary>
public readonly struct GroupMatcher(params Type[] types) : IEquatable<GroupMatcher>, IReadOnlyList<Type>
{
    readonly Type[] _types = [.. types];
    readonly int _hash = GenerateHash(types);

    public int Length => _types.Length;
    int IReadOnlyCollection<Type>.Count => Length;
    public Type this[int index] => _types[index];

    public static int GenerateHash(Type[] types) => types.Aggregate(5381, (hash, type) => unchecked(hash * 33 + type.GetHashCode()));

    public bool Equals(GroupMatcher other) => _hash == other._hash && _types.SequenceEqual(other._types, TypeComparer.typeComparer);
    public override bool Equals(object? other) => other is GroupMatcher matcher && Equals(matcher);
    public override int GetHashCode() => _hash;

    public IEnumerator<Type> GetEnumerator() => new SlotEnumerator<Type>(_types);
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>Tells types apart by identity: two types may well have one hash code.</summary>
public sealed class TypeComparer : IEqualityComparer<Type>
{
    public static readonly TypeComparer typeComparer = new();

    public bool Equals(Type? x, Type? y) => ReferenceEquals(x, y);
    public int GetHashCode(Type obj) => obj.GetHashCode();
}
