using System.Reflection;

namespace Engine;

/// <summary>
/// The fields and properties that files may set, by name: "max-length" is MaxLength or _maxLength. Public ones count, and private
/// fields marked <see cref="AuthoredAttribute"/>, those of base classes too.
/// </summary>
sealed class Member
{
    static readonly Dictionary<Type, Dictionary<string, Member>> Known = [];

    readonly PropertyInfo? _property;
    readonly FieldInfo? _field;

    Member(PropertyInfo property) => (_property, Name, Type) = (property, property.Name, property.PropertyType);
    Member(FieldInfo field) => (_field, Name, Type) = (field, field.Name, field.FieldType);

    public string Name { get; }
    public Type Type { get; }

    public void Set(object owner, object? value)
    {
        if (_property != null) _property.SetValue(owner, value);
        else _field!.SetValue(owner, value);
    }

    public static Member? Find(Type type, string name) => Of(type).GetValueOrDefault(Plain(name));
    public static IEnumerable<string> Names(Type type) => Of(type).Values.Select(m => m.Name.TrimStart('_'));

    /// <summary>The fields of an object that are declared as never null, and are.</summary>
    public static IEnumerable<string> Unset(object owner) =>
        from member in Of(owner.GetType()).Values
        where member._field is { FieldType.IsValueType: false } field && field.GetValue(owner) == null
            && new NullabilityInfoContext().Create(field).WriteState == NullabilityState.NotNull
        select member.Name.TrimStart('_');

    static string Plain(string name) => name.Replace("-", "").Replace("_", "").ToLowerInvariant();

    static Dictionary<string, Member> Of(Type type)
    {
        if (Known.TryGetValue(type, out var known)) return known;
        var all = Known[type] = [];
        foreach (var property in type.GetProperties(BindingFlags.Instance | BindingFlags.Public))
            if (property.SetMethod is { IsPublic: true } && property.GetIndexParameters().Length == 0 && !property.IsDefined(typeof(RuntimeAttribute))
                && !(property.DeclaringType == typeof(Component) && property.Name == nameof(Component.Name)))
                all.TryAdd(Plain(property.Name), new(property));
        for (var at = type; at != null; at = at.BaseType)
            foreach (var field in at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (!field.IsInitOnly && !field.IsDefined(typeof(RuntimeAttribute)) && (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute))))
                    all.TryAdd(Plain(field.Name), new(field));
        return all;
    }
}

/// <summary>The classes that files may name, by full name or by a short one that only one class has.</summary>
static class Classes
{
    static readonly Dictionary<Type, ILookup<string, Type>> Known = [];
    static int _assemblies;

    /// <summary>The class of this name that derives from a base; a sentence when there is none or more than one.</summary>
    public static Type Find(string name, Type kind)
    {
        // A nested class is written Outer.Inner.
        var all = Of(kind);
        var found = all[name].ToArray();
        if (found.Length == 1) return found[0];
        if (Array.Find(found, type => Full(type) == name) is { } outsideNamespaces) return outsideNamespaces;
        if (found.Length > 1) throw new FormatException($"several classes are called '{name}': write {string.Join(" or ", found.Select(Full))}");
        throw new FormatException($"no class '{name}'{Fault.Near(name, all.Select(g => g.Key))}");
    }

    static string Full(Type type) => type.FullName!.Replace('+', '.');

    static ILookup<string, Type> Of(Type kind)
    {
        var assemblies = AppDomain.CurrentDomain.GetAssemblies();
        if (assemblies.Length != _assemblies)       // others were loaded since
        {
            _assemblies = assemblies.Length;
            Known.Clear();
        }
        if (Known.TryGetValue(kind, out var known)) return known;
        var engine = typeof(Component).Assembly;
        return Known[kind] = assemblies.Where(a => a == engine || a.GetReferencedAssemblies().Any(r => r.Name == engine.GetName().Name))
            .SelectMany(a => a.GetTypes()).Where(t => kind.IsAssignableFrom(t) && !t.IsAbstract && !t.IsGenericTypeDefinition)
            .SelectMany(t => Names(t).Select(name => (name, t))).ToLookup(x => x.name, x => x.t);
    }

    // "UI.Button.State" is also Button.State and State.
    static IEnumerable<string> Names(Type type)
    {
        var full = Full(type);
        yield return full;
        for (int dot = full.IndexOf('.'); dot >= 0; dot = full.IndexOf('.', dot + 1)) yield return full[(dot + 1)..];
    }
}
