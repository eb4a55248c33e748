using System.Collections;
using QelJSON.Types;

namespace QelJSON.Convert.Helper;

/// <summary>Makes an object of a wanted type from a tree.</summary>
static class JsonObjectToObject
{
    public static object? Convert(Type type, JsonObject node)
    {
        if (node is JsonNull) return null;
        if (type.IsInstanceOfType(node)) return type == typeof(object) ? Loose(node) : node;
        if (type.IsEnum) return Enum.ToObject(type, As<JsonNumber>().IntValue);
        if (type == typeof(int)) return As<JsonNumber>().IntValue;
        if (type == typeof(long)) return As<JsonNumber>().LongValue;
        if (type == typeof(uint)) return checked((uint)As<JsonNumber>().LongValue);
        if (type == typeof(float)) return As<JsonNumber>().FloatValue;
        if (type == typeof(double)) return As<JsonNumber>().DoubleValue;
        if (type == typeof(bool)) return As<JsonBool>().Value;
        if (type == typeof(string)) return As<JsonString>().Value;

        object made = Activator.CreateInstance(type)!;
        if (made is IDictionary map)
        {
            var (key, value) = (type.GenericTypeArguments[0], type.GenericTypeArguments[1]);
            foreach (var (name, member) in As<JsonDictonary>())
                map.Add(key == typeof(int) ? int.Parse(name) : key == typeof(long) ? long.Parse(name) : name, Convert(value, member));
        }
        else if (made is IList list)
        {
            foreach (var element in As<JsonArray>()) list.Add(Convert(type.GenericTypeArguments[0], element));
        }
        else
        {
            var members = As<JsonDictonary>();
            foreach (var property in ObjectToJsonObject.PropertiesOf(type))
                if (property.CanWrite && members.Contains(property.Name))
                    property.SetValue(made, Convert(property.PropertyType, members[property.Name]));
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
}
