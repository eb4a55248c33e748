using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using QelJSON.Types;

namespace QelJSON.Convert;

/// <summary>
/// Objects as JSON text and back, by their public properties: a field is not written, and a member without a property is skipped. After an
/// object is read, its method OnDeserialized runs, if it has one.
/// </summary>
public static class JsonConverter
{
    static readonly ConcurrentDictionary<Type, PropertyInfo[]> Known = [];

    public static string ToJSON(object? obj) => ToJsonObject(obj).ToString()!;
    public static JsonObject ToJsonObject(string json) => new JsonReader(json).Read();
    public static T? ToObject<T>(string json) => (T?)ToObject(typeof(T), json);
    public static T? ToObject<T>(JsonObject node) => (T?)ToObject(typeof(T), node);
    public static object? ToObject(Type type, string json) => ToObject(type, ToJsonObject(json));

    public static JsonObject ToJsonObject(object? obj) => obj switch
    {
        null => new JsonNull(),
        int number => new JsonNumber(number),
        uint number => new JsonNumber(number),
        long number => new JsonNumber(number),
        float number => new JsonNumber(number),
        double number => new JsonNumber(number),
        bool truth => new JsonBool(truth),
        string text => new JsonString(text),
        JsonObject node => node,
        IDictionary map => Members(map.Keys.Cast<object>().Select(key => ($"{key}", map[key]))),
        IList list => Elements(list),
        Enum member => new JsonNumber(System.Convert.ToInt64(member)),
        _ => Members(PropertiesOf(obj.GetType()).Where(property => property.CanRead).Select(property => (property.Name, property.GetValue(obj)))),
    };

    static JsonArray Elements(IList list)
    {
        var array = new JsonArray();
        foreach (var element in list) array.Add(ToJsonObject(element));
        return array;
    }

    static JsonDictonary Members(IEnumerable<(string, object?)> members)
    {
        var all = new JsonDictonary();
        foreach (var (name, value) in members) all.Add(name, ToJsonObject(value));
        return all;
    }

    public static object? ToObject(Type type, JsonObject node)
    {
        if (node is JsonNull) return null;
        if (type.IsInstanceOfType(node)) return type == typeof(object) ? Loose(node) : node;
        if (type.IsEnum) return Enum.ToObject(type, As<JsonNumber>().IntValue);
        if (type == typeof(int)) return As<JsonNumber>().IntValue;
        if (type == typeof(long)) return As<JsonNumber>().LongValue;
        if (type == typeof(float)) return As<JsonNumber>().FloatValue;
        if (type == typeof(double)) return As<JsonNumber>().DoubleValue;
        if (type == typeof(bool)) return As<JsonBool>().Value;
        if (type == typeof(string)) return As<JsonString>().Value;

        object made = Activator.CreateInstance(type)!;
        if (made is IDictionary map)
        {
            var (key, value) = (type.GenericTypeArguments[0], type.GenericTypeArguments[1]);
            foreach (var (name, member) in As<JsonDictonary>())
                map.Add(key == typeof(int) ? int.Parse(name) : key == typeof(long) ? long.Parse(name) : name, ToObject(value, member));
        }
        else if (made is IList list)
        {
            foreach (var element in As<JsonArray>()) list.Add(ToObject(type.GenericTypeArguments[0], element));
        }
        else
        {
            var members = As<JsonDictonary>();
            foreach (var property in PropertiesOf(type))
                if (property.CanWrite && members.Contains(property.Name)) property.SetValue(made, ToObject(property.PropertyType, members[property.Name]));
            type.GetMethod("OnDeserialized", [])?.Invoke(made, null);
        }
        return made;

        T As<T>() where T : JsonObject => node as T ?? throw new FormatException($"unmatched type {type.FullName} {node.Type}");
    }

    static object Loose(JsonObject node) => node switch
    {
        JsonNumber number => number.IntValue,
        JsonString text => text.Value,
        JsonBool truth => truth.Value,
        _ => throw new FormatException("unmathced object type"),
    };

    // The type's own first, then those of each base class.
    static PropertyInfo[] PropertiesOf(Type type) => Known.GetOrAdd(type, static type =>
    {
        var all = new List<PropertyInfo>();
        for (var at = type; at != null; at = at.BaseType)
            all.AddRange(at.GetProperties(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                .Where(property => property.GetIndexParameters().Length == 0 && !all.Exists(known => known.Name == property.Name)));
        return [.. all];
    });
}
