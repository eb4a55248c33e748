namespace ECS;

public enum LifeTime { Singleton, PerInstance }

/// <summary>The field is filled from the container by <see cref="InjectionManager.ResolveDependency"/>, unless it holds something.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InjectDependencyAttribute : Attribute;

/// <summary>The lifetime that a class is meant to be registered with. It registers nothing.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class InjectableDependencyAttribute(LifeTime lifetime) : Attribute
{
    public LifeTime Lifetime { get; set; } = lifetime;
}

/// <summary>The field of a system gets a component array of a group. Fields with equal marks make one group, in their order.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InjectTupleAttribute : Attribute
{
    public readonly int GroupId;
    public readonly string? GroupName;

    public InjectTupleAttribute() { }
    public InjectTupleAttribute(string group) => (GroupId, GroupName) = (group.GetHashCode(), group);
    public InjectTupleAttribute(int groupId) => (GroupId, GroupName) = (groupId, groupId.ToString());

    public override bool Equals(object? obj) => obj is InjectTupleAttribute other && other.GroupId == GroupId;
    public override int GetHashCode() => GroupId;
}
