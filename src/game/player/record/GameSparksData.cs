using System.Collections;
using AzureClient;
using USER;
using Members = System.Collections.Generic.IDictionary<string, object?>;

/// <summary>
/// The player's records in the form in which they travel. Unlike the server client's own getters, these share every nested record and read
/// a number whatever width it was added with, so that a record behaves the same before and after it has been saved and loaded. A number
/// that does not fit counts as missing.
/// </summary>
public sealed class GameSparksData(AZData record) : IData
{
    public AZRequestData Data { get; private set; } = new(record);

    public GameSparksData() : this(new AZData()) { }
    /// <summary>A copy.</summary>
    public GameSparksData(Members members) : this(new AZData(members)) { }
    /// <summary>Empty when the text is no JSON object.</summary>
    public GameSparksData(string json) : this(new AZRequestData(json)) { }

    public Members BaseData => Data.BaseData;

    public string toJSON() => Data.JSON;
    public void fromJSON(string value) => Data = new(value);
    public bool ContainsKey(string key) => Data.ContainsKey(key);

    public bool? GetBoolean(string name) => Data.GetBoolean(name);
    public DateTime? GetDate(string name) => Data.GetDate(name);
    public string GetString(string name) => Data.GetString(name) ?? "";
    public int? GetInt(string name) => AsInt(Member(name));
    public long? GetLong(string name) => AsLong(Member(name));
    public long? GetNumber(string name) => GetLong(name);
    public double? GetDouble(string name) => AsDouble(Member(name));
    public float? GetFloat(string name) => AsFloat(Member(name));
    public IData? GetData(string name) => AsRecord(Member(name));

    public List<bool>? GetBooleanList(string name) => Data.GetBooleanList(name);
    public List<string>? GetStringList(string name) => Data.GetStringList(name);
    public List<int>? GetIntList(string name) => ListOf<int>(name, element => AsInt(element));
    public List<long>? GetLongList(string name) => ListOf<long>(name, element => AsLong(element));
    public List<double>? GetDoubleList(string name) => ListOf<double>(name, element => AsDouble(element));
    public List<float>? GetFloatList(string name) => ListOf<float>(name, element => AsFloat(element));
    public List<IData>? GetDataList(string name) => ListOf<IData>(name, AsRecord);

    public IData Add(string paramName, object? value)
    {
        Data.Add(paramName, value is GameSparksData child ? child.Data : value);
        return this;
    }

    public IData AddBoolean(string paramName, bool value) => Add(paramName, value);
    public IData AddString(string paramName, string? value) => Add(paramName, value);
    public IData AddNumber(string paramName, double value) => Add(paramName, value);
    public IData AddNumber(string paramName, float value) => Add(paramName, value);
    public IData AddNumber(string paramName, int value) => Add(paramName, value);
    public IData AddNumber(string paramName, long value) => Add(paramName, value);
    public IData AddNumberList(string paramName, List<double> child) => Add(paramName, child);
    public IData AddNumberList(string paramName, List<float> child) => Add(paramName, child);
    public IData AddNumberList(string paramName, List<int> child) => Add(paramName, child);
    public IData AddNumberList(string paramName, List<long> child) => Add(paramName, child);
    public IData AddStringList(string paramName, List<string> child) => Add(paramName, child);
    public IData AddData(string paramName, IData child) => Add(paramName, child);
    public IData AddDataList(string paramName, List<IData> child) => Add(paramName, child.ConvertAll<object?>(one => ((GameSparksData)one).Data));
    public IData AddJSONStringAsObject(string paramName, string jsonString) => Add(paramName, AZJson.From(jsonString));

    public IData AddDate(string paramName, DateTime date)
    {
        Data.AddDate(paramName, date);
        return this;
    }

    object? Member(string name) => BaseData.TryGetValue(name, out var value) ? value : null;
    List<T>? ListOf<T>(string name, Func<object?, object?> read) =>
        Member(name) is IList list ? [.. list.Cast<object?>().Select(read).OfType<T>()] : null;

    static int? AsInt(object? value) => AsLong(value) is >= int.MinValue and <= int.MaxValue and var number ? (int)number : null;
    static long? AsLong(object? value) => value switch
    {
        int number => number,
        long number => number,
        _ => AsDouble(value) is >= long.MinValue and < long.MaxValue and var number ? (long)Math.Round(number) : null,
    };
    static float? AsFloat(object? value) => AsDouble(value) is >= float.MinValue and <= float.MaxValue and var number ? (float)number : null;
    static double? AsDouble(object? value) => value is int or long or float or double ? Convert.ToDouble(value) : null;

    static GameSparksData? AsRecord(object? value) => value switch
    {
        AZData data => new(data),
        Members members => new(new View(members)),
        _ => null,
    };

    sealed class View : AZData
    {
        public View(Members members) => _data = members;
    }
}

public sealed class GameSparksDataCreator : IDataCreator
{
    public IData AddInstance() => new GameSparksData();
    public IData AddInstanceFromJSON(string value) => new GameSparksData(value);
    public IData AddInstanceFromBase(Members value) => new GameSparksData(value);
    public Members? ConvertBaseData(object? data) => data is Members members ? new AZData(members).BaseData : (data as AZData)?.BaseData;
}
