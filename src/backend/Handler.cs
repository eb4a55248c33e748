using System.Reflection;
using System.Text.Json;

namespace Backend;

/// <summary>
/// Marks a static method as the answer to an event key, or to one "handler" or "operator" of a family. Its first parameter is the
/// <see cref="Call"/>; the others are the request's attributes of the same names, required unless they have a default. What it returns
/// is the reply's "scriptData".
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
sealed class EventAttribute(params string[] route) : Attribute
{
    public string Route { get; } = string.Join('/', route);
    public Caller From { get; init; } = Caller.Player;
}

/// <summary>Who may ask.</summary>
enum Caller { Anybody, Session, ShutOut, Player }

sealed class Handler(MethodInfo method, Caller from)
{
    static readonly Dictionary<string, Handler> Routes = (
        from type in typeof(Handler).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
        from mark in method.GetCustomAttributes<EventAttribute>()
        select (mark.Route, new Handler(method, mark.From))).ToDictionary();

    static readonly object Nothing = new();

    readonly ParameterInfo[] _parameters = method.GetParameters();

    public Caller From => from;

    public static Handler? Find(string eventKey, JsonElement request)
    {
        var route = eventKey;
        foreach (var attribute in (ReadOnlySpan<string>)["handler", "operator"])
        {
            if (!Routes.ContainsKey(route) && request.Text(attribute) is { } name) route += "/" + name;
        }
        return Routes.GetValueOrDefault(route);
    }

    public object Answer(Call call, JsonElement request)
    {
        var arguments = Array.ConvertAll(_parameters, parameter => parameter.Position == 0 ? call : Read(parameter, request));
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null) ?? Nothing;
    }

    static object? Read(ParameterInfo parameter, JsonElement request)
    {
        if (!request.TryGetProperty(parameter.Name!, out var value) || value.ValueKind == JsonValueKind.Null)
            return parameter.HasDefaultValue ? parameter.DefaultValue : throw new Refused(Refused.Malformed);
        if (parameter.ParameterType == typeof(JsonElement)) return value;
        Refused.Unless(value.ValueKind != JsonValueKind.Array || value.EnumerateArray().All(element => element.ValueKind != JsonValueKind.Null));
        try { return value.Deserialize(parameter.ParameterType, Wire.Options); }
        catch (JsonException) { throw new Refused(Refused.Malformed); }
    }
}
