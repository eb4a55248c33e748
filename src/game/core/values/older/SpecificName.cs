using System.Reflection;

/// <summary>A name to show for a member of an enumeration.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SpecificName(string specificName) : Attribute
{
    public string specificName { get; } = specificName;

    /// <summary>Empty for a member without one.</summary>
    public static string Get(Enum id) => id.GetType().GetField(id.ToString())!.GetCustomAttribute<SpecificName>()?.specificName ?? "";
}
