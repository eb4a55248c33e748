using System.Globalization;
using Map = System.Collections.Generic.IDictionary<string, object?>;

namespace AzureClient;

/// <summary>Whatever is written to JSON as a map.</summary>
public interface IAZData
{
    Map BaseData { get; }
}

/// <summary>
/// A JSON object with typed getters, which give null for a member that is missing or of another kind. A number that was added as an int is
/// no long and the other way round, until it has been through JSON text; <see cref="GetNumber"/> reads them all.
/// </summary>
public class AZData : IAZData
{
    protected const string DateForm = "yyyy-MM-dd'T'HH:mm'Z'";

    protected Map _data;

    public AZData() => _data = new OrderedDictionary<string, object?>();

    /// <summary>Shares the members of the other.</summary>
    public AZData(AZData wrapper) => _data = wrapper._data;

    /// <summary>A copy in which every member that is a map is a data object. Lists stay shared.</summary>
    public AZData(Map data) : this()
    {
        foreach (var (name, value) in data) _data[name] = value is Map map ? new AZData(map) : value;
    }

    public virtual Map BaseData => _data;
    public string JSON => AZJson.To(_data);

    public bool ContainsKey(string key) => _data.ContainsKey(key);

    public string? GetString(string name) => Member(name) as string;
    public bool? GetBoolean(string name) => Member(name) as bool?;
    public int? GetInt(string name) => AsInt(Member(name));
    public long? GetLong(string name) => AsLong(Member(name));
    public float? GetFloat(string name) => AsFloat(Member(name));
    public double? GetDouble(string name) => AsDouble(Member(name));
    public long? GetNumber(string name) => Member(name) is (int or long or float or double) and var number ? Convert.ToInt64(number) : null;
    public DateTime? GetDate(string name) => GetString(name) is { } text ? DateTime.ParseExact(text, DateForm, CultureInfo.InvariantCulture) : null;

    /// <summary>The member of a parsed reply itself; of one stored by AddObject, a copy.</summary>
    public AZData? GetGSData(string name) => AsData(Member(name));
    public AZData? GetObject(string name) => GetGSData(name);

    /// <summary>The list itself, if it came from JSON text.</summary>
    public List<object?>? GetObjectList(string name) => Member(name) as List<object?>;
    public List<AZData>? GetGSDataList(string name) => GetObjectList(name)?.Select(AsData).OfType<AZData>().ToList();
    public List<string>? GetStringList(string name) => ListOf<string>(name, element => element);
    public List<bool>? GetBooleanList(string name) => ListOf<bool>(name, element => element);
    public List<int>? GetIntList(string name) => ListOf<int>(name, element => AsInt(element));
    public List<long>? GetLongList(string name) => ListOf<long>(name, element => AsLong(element));
    public List<float>? GetFloatList(string name) => ListOf<float>(name, element => AsFloat(element));
    public List<double>? GetDoubleList(string name) => ListOf<double>(name, element => AsDouble(element));

    object? Member(string name) => _data.TryGetValue(name, out var value) ? value : null;

    List<T>? ListOf<T>(string name, Func<object?, object?> read) => Member(name) switch
    {
        List<object?> values => [.. values.Select(read).OfType<T>()],
        List<T> typed => [.. typed.OfType<T>()],
        _ => null,
    };

    static int? AsInt(object? value) => value is double number ? Convert.ToInt32(number) : value as int?;
    static long? AsLong(object? value) => value is double number ? Convert.ToInt64(number) : value as long?;
    static float? AsFloat(object? value) => (float?)AsDouble(value) ?? value as float?;
    static double? AsDouble(object? value) => value is long and (>= AZJson.Exact or <= -AZJson.Exact) ? (long)value : value as double?;
    static AZData? AsData(object? value) => value is Map map ? new AZData(map) : value as AZData;
}

/// <summary>A data object that takes members. Lists and children are stored themselves, not copied.</summary>
public class AZRequestData : AZData
{
    public AZRequestData() { }
    public AZRequestData(AZData wrapper) : base(wrapper) { }
    public AZRequestData(Map data) : base(data) { }

    /// <summary>Empty when the text is no JSON object.</summary>
    public AZRequestData(string? jsonString)
    {
        if (AZJson.From(jsonString) is Map map) _data = map;
    }

    /// <summary>A member that is there already keeps its place.</summary>
    public AZRequestData Add(string paramName, object? value)
    {
        _data[paramName] = value;
        return this;
    }

    public AZRequestData AddString(string paramName, string? value) => Add(paramName, value);
    public AZRequestData AddBoolean(string paramName, bool value) => Add(paramName, value);
    public AZRequestData AddNumber(string paramName, int value) => Add(paramName, value);
    public AZRequestData AddNumber(string paramName, long value) => Add(paramName, value);
    public AZRequestData AddNumber(string paramName, float value) => Add(paramName, value);
    public AZRequestData AddNumber(string paramName, double value) => Add(paramName, value);
    public AZRequestData AddNumberList(string paramName, List<int> child) => Add(paramName, child);
    public AZRequestData AddNumberList(string paramName, List<long> child) => Add(paramName, child);
    public AZRequestData AddNumberList(string paramName, List<float> child) => Add(paramName, child);
    public AZRequestData AddNumberList(string paramName, List<double> child) => Add(paramName, child);
    public AZRequestData AddStringList(string paramName, List<string> child) => Add(paramName, child);
    public AZRequestData AddObject(string paramName, AZData child) => Add(paramName, child.BaseData);
    public AZRequestData AddObjectList(string paramName, List<AZData> child) => Add(paramName, child);
    public AZRequestData AddJSONStringAsObject(string paramName, string? jsonString) => Add(paramName, AZJson.From(jsonString));

    public AZRequestData AddDate(string paramName, DateTime date)
    {
        var ahead = date.Kind == DateTimeKind.Utc ? default : Engine.Time.Zone.GetUtcOffset(date);
        // East of UTC, a date that was never set would lie before the first one.
        var universal = new DateTime(Math.Clamp(date.Ticks - ahead.Ticks, 0, DateTime.MaxValue.Ticks));
        return Add(paramName, universal.ToString(DateForm, CultureInfo.InvariantCulture));
    }
}

/// <summary>A request, a reply or a message: a data object that names its kind.</summary>
public class AZObject : AZRequestData
{
    public AZObject() { }
    public AZObject(string type) => AddString("@class", type);
    public AZObject(Map data) : base(data) { }

    /// <summary>A copy of the other.</summary>
    public AZObject(AZData wrapper) : base(wrapper.BaseData) { }

    public string? Type => GetString("@class");

    /// <summary>Null when the text is no JSON object.</summary>
    public static AZObject? FromJson(string? json) => AZJson.From(json) is Map map ? new AZObject(map) : null;
}
