using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using QelJSON.Types;

namespace QelJSON.Convert.Helper;

/// <summary>Makes the tree of an object.</summary>
static class ObjectToJsonObject
{
    static readonly ConcurrentDictionary<Type, PropertyInfo[]> Known = [];

    public static JsonObject Convert(object? obj) => obj switch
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
        foreach (var element in list) array.Add(Convert(element));
        return array;
    }

    static JsonDictonary Members(IEnumerable<(string, object?)> members)
    {
        var all = new JsonDictonary();
        foreach (var (name, value) in members) all.Add(name, Convert(value));
        return all;
    }

    // The type's own first, then those of each base class.
    public static PropertyInfo[] PropertiesOf(Type type) => Known.GetOrAdd(type, static type =>
    {
        var all = new List<PropertyInfo>();
        for (var at = type; at != null; at = at.BaseType)
            all.AddRange(at.GetProperties(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                .Where(property => property.GetIndexParameters().Length == 0 && !all.Exists(known => known.Name == property.Name)));
        return [.. all];
    });
}
