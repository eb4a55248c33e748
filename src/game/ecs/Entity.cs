namespace ECS;

/// <summary>Only a number. Numbers start at 0 and are used again, so the default value and a value kept too long name somebody else.</summary>
public readonly record struct Entity(int Id)
{
    public override int GetHashCode() => Id;
}

/// <summary>What an entity can carry. A struct is copied in and out of the stores; an object of a class is shared by all who hold it.</summary>
public interface IComponent;

public sealed class InvalidTComponentException() : Exception(TComponentIsIComponentTypeException)
{
    public const string TComponentIsIComponentTypeException = "TComponent cant be IComponent directly! Please cast to the specific Type";
}
