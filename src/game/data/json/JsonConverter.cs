using QelJSON.Convert.Helper;
using QelJSON.Types;

namespace QelJSON.Convert;

/// <summary>
/// Objects as JSON text and back, by their public properties: a field is not written, and a member without a property is skipped. After an
/// object is read, its method OnDeserialized runs, if it has one.
/// </summary>
public static class JsonConverter
{
    public static string ToJSON(object? obj) => ToJsonObject(obj).ToString()!;
    public static JsonObject ToJsonObject(string json) => JsonToJsonObject.Convert(json);
    public static JsonObject ToJsonObject(object? obj) => ObjectToJsonObject.Convert(obj);
    public static T? ToObject<T>(string json) => (T?)ToObject(typeof(T), json);
    public static T? ToObject<T>(JsonObject node) => (T?)ToObject(typeof(T), node);
    public static object? ToObject(Type type, string json) => ToObject(type, ToJsonObject(json));
    public static object? ToObject(Type type, JsonObject node) => JsonObjectToObject.Convert(type, node);
}
