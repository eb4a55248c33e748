using System.Reflection;

namespace ECS.Extensions;

public static class TypeExtensions
{
    const BindingFlags EveryOwn =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>The fields of a class, then those of each base class, each class's in the order of their declaration.</summary>
    public static IEnumerable<FieldInfo> GetFieldsRecursive(this Type? type, BindingFlags bindingAttr) =>
        type.GetTypesRecursive().Reverse().SelectMany(at => at.GetFields(bindingAttr).OrderBy(f => (f.DeclaringType != at, f.MetadataToken)));

    /// <summary>The chain of classes from the root down to this one.</summary>
    public static IEnumerable<Type> GetTypesRecursive(this Type? type) => type is null ? [] : type.BaseType.GetTypesRecursive().Append(type);

    internal static IEnumerable<FieldInfo> FieldsMarked<TMark>(this Type type) where TMark : Attribute =>
        type.GetFieldsRecursive(EveryOwn).Where(field => field.IsDefined(typeof(TMark)));
}
