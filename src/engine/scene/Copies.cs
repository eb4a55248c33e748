using System.Collections;
using System.Reflection;

namespace Engine;

/// <summary>Marks a private field that files can set and copies of a template take over.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>Marks a public field or property that only exists at run time: files cannot set it, copies start without it.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RuntimeAttribute : Attribute;

/// <summary>Marks plain data held by components; it is copied with them, not shared.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = true)]
public sealed class RecordAttribute : Attribute;

/// <summary>
/// Copies templates. A copy takes over what a file can set: public fields, public properties with a setter, and private fields
/// marked <see cref="AuthoredAttribute"/>. References into the template point into the copy; other objects and assets are shared.
/// </summary>
public static class Copies
{
    static readonly Dictionary<Type, FieldInfo[]> Known = [];
    static readonly Dictionary<Type, bool> Records = [];

    /// <summary>A deep copy below a parent (or as a root of the active scene), with the local transform of the template.</summary>
    public static SceneObject Copy(this SceneObject template, SceneObject? parent = null, bool? active = null)
    {
        var map = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = Shell(template, map);
        foreach (var (from, to) in map.ToArray()) if (from is Component) CopyFields(from, to, map);
        if (active is { } on) copy.Active = on;
        if (parent is null) copy.SetScene(Scene.Active);
        else copy.SetParent(parent);
        return copy;
    }

    static SceneObject Shell(SceneObject from, Dictionary<object, object> map)
    {
        var copy = SceneObject.Detached(from.Name);
        copy.Tag = from.Tag;
        copy.Layer = from.Layer;
        copy.Active = from.Active;
        copy.Position = from.Position;
        copy.Rotation = from.Rotation;
        copy.Scale = from.Scale;
        map[from] = copy;
        foreach (var component in from.Components)
        {
            var made = (Component)Activator.CreateInstance(component.GetType(), nonPublic: true)!;
            made.Enabled = component.Enabled;
            map[component] = made;
            copy.Add(made);
        }
        foreach (var child in from.Children) Shell(child, map).SetParent(copy);
        return copy;
    }

    static void CopyFields(object from, object to, Dictionary<object, object> map)
    {
        foreach (var field in Fields(from.GetType())) field.SetValue(to, Value(field.GetValue(from), map));
    }

    static object? Value(object? value, Dictionary<object, object> map)
    {
        if (value is null or string || value.GetType() is { IsValueType: true }) return value;
        if (map.TryGetValue(value, out var copied)) return copied;
        switch (value)
        {
            case Array array:
                var elements = (Array)array.Clone();
                if (!array.GetType().GetElementType()!.IsValueType)
                    for (int i = 0; i < array.Length; i++) elements.SetValue(Value(array.GetValue(i), map), i);
                return elements;
            case IList list when value.GetType().IsGenericType:
                var made = (IList)Activator.CreateInstance(value.GetType())!;
                foreach (var item in list) made.Add(Value(item, map));
                return made;
            case var _ when IsRecord(value.GetType()):
                var data = map[value] = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
                CopyFields(value, data, map);
                return data;
            default: return value;
        }
    }

    // Looking an attribute up takes long, and is asked for every value.
    static bool IsRecord(Type type) =>
        Records.TryGetValue(type, out bool known) ? known : Records[type] = type.IsDefined(typeof(RecordAttribute), inherit: true);

    static FieldInfo[] Fields(Type type)
    {
        if (Known.TryGetValue(type, out var known)) return known;
        var all = new List<FieldInfo>();
        for (var at = type; at != null && at != typeof(Component) && at != typeof(object); at = at.BaseType)
            foreach (var field in at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (IsCarried(at, field)) all.Add(field);
        return Known[type] = [.. all];
    }

    static bool IsCarried(Type type, FieldInfo field)
    {
        var kind = field.FieldType;
        if (field.IsInitOnly || field.IsDefined(typeof(RuntimeAttribute)) || typeof(Delegate).IsAssignableFrom(kind)) return false;
        // Look-ups and queues that a component has filled for itself are its own.
        if (typeof(IEnumerable).IsAssignableFrom(kind) && !typeof(IList).IsAssignableFrom(kind) && kind != typeof(string)) return false;
        if (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute))) return true;
        // The hidden field of a public property: public int Count { get; set; }
        return field.Name[0] == '<'
            && type.GetProperty(field.Name[1..field.Name.IndexOf('>')]) is { GetMethod.IsPublic: true, SetMethod.IsPublic: true } property
            && !property.IsDefined(typeof(RuntimeAttribute));
    }
}
