namespace USER;

/// <summary>
/// A JSON record with typed access. A getter gives nothing for a key that is missing or holds another kind; an adder replaces what was
/// there and returns the record. Nested records are shared, lists of numbers and texts are handed out as copies.
/// </summary>
public interface IData
{
    /// <summary>The live members.</summary>
    IDictionary<string, object?> BaseData { get; }

    string toJSON();
    void fromJSON(string value);
    bool ContainsKey(string key);

    bool? GetBoolean(string name);
    List<bool>? GetBooleanList(string name);
    DateTime? GetDate(string name);
    double? GetDouble(string name);
    List<double>? GetDoubleList(string name);
    float? GetFloat(string name);
    List<float>? GetFloatList(string name);
    IData? GetData(string name);
    List<IData>? GetDataList(string name);
    int? GetInt(string name);
    List<int>? GetIntList(string name);
    long? GetLong(string name);
    List<long>? GetLongList(string name);
    long? GetNumber(string name);
    /// <summary>Empty when there is no text.</summary>
    string GetString(string name);
    List<string>? GetStringList(string name);

    IData Add(string paramName, object? value);
    IData AddBoolean(string paramName, bool value);
    IData AddDate(string paramName, DateTime date);
    IData AddJSONStringAsObject(string paramName, string jsonString);
    IData AddNumber(string paramName, double value);
    IData AddNumber(string paramName, float value);
    IData AddNumber(string paramName, int value);
    IData AddNumber(string paramName, long value);
    IData AddNumberList(string paramName, List<double> child);
    IData AddNumberList(string paramName, List<float> child);
    IData AddNumberList(string paramName, List<int> child);
    IData AddNumberList(string paramName, List<long> child);
    IData AddData(string paramName, IData child);
    IData AddDataList(string paramName, List<IData> child);
    IData AddString(string paramName, string? value);
    IData AddStringList(string paramName, List<string> child);
}

public interface IDataCreator
{
    IData AddInstance();
    IData AddInstanceFromJSON(string value);
    IData AddInstanceFromBase(IDictionary<string, object?> value);

    /// <summary>The members of anything that is a record; null for other values.</summary>
    IDictionary<string, object?>? ConvertBaseData(object? data);
}
