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
    /// <summary>The letters of the longest request. Whoever needs more than this reads and stores whole parts of a record.</summary>
    public int Longest { get; init; } = 32 << 10;
}

/// <summary>Who may ask.</summary>
enum Caller { Anybody, Session, ShutOut, Player }

/// <summary>
/// What a handler returns when the rest of its work is slow and needs no database: others are answered meanwhile. What the work gives
/// goes on in a transaction of its own, where anything may have changed.
/// </summary>
sealed record Aside(Func<Func<Call, object>> Work);

sealed class Handler(MethodInfo method, EventAttribute mark)
{
    static readonly Dictionary<string, Handler> Routes = (
        from type in typeof(Handler).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
        from mark in method.GetCustomAttributes<EventAttribute>()
        select (mark.Route, new Handler(method, mark))).ToDictionary();

    static readonly object Nothing = new();

    readonly ParameterInfo[] _parameters = method.GetParameters();

    public Caller From => mark.From;
    public int Longest => mark.Longest;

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
