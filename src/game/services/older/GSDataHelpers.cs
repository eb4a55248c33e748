using System.Collections;
using AzureClient;
using QelJSON.Convert.Helper;
using USER;

/// <summary>Plain objects as records that name their class, and back, by their public properties.</summary>
public static class GSDataHelpers
{
    const string Class = "class";

    /// <summary>What is null, or of a kind that no record holds, is left out.</summary>
    public static AZRequestData ObjectToGSData(object value)
    {
        var record = new AZRequestData().AddString(Class, value.GetType().FullName);
        foreach (var property in ObjectToJsonObject.PropertiesOf(value.GetType()).Where(property => property.CanRead))
            Add(record, property.Name, property.GetValue(value));
        return record;
    }

    static AZRequestData Add(AZRequestData record, string name, object? value) => value switch
    {
        string or bool or int or long or float or double => record.Add(name, value),
        DateTime date => record.AddDate(name, date),
        IEnumerable<string> texts => record.AddStringList(name, [.. texts]),
        IEnumerable<int> numbers => record.AddNumberList(name, [.. numbers]),
        IEnumerable<float> numbers => record.AddNumberList(name, [.. numbers]),
        IList others => record.AddObjectList(name, [.. others.OfType<object>().Where(one => IsRecord(one.GetType())).Select(ObjectToGSData)]),
        not null when IsRecord(value.GetType()) => record.AddObject(name, ObjectToGSData(value)),
        _ => record,
    };

    static bool IsRecord(Type type) => type is { IsClass: true, IsGenericType: false, IsArray: false };

    /// <summary>Null for a record that is missing or of a class that is no <typeparamref name="T"/>: it may come from anybody.</summary>
    public static T? GSDataToObject<T>(AZData? record) where T : class =>
        record == null ? null : (T?)Read(typeof(T), new GameSparksData(record));

    static object? Read(Type wanted, IData? record)
    {
        if (record?.GetString(Class) is not { Length: > 0 } name) return null;
        if (wanted.Assembly.GetType(name) is not { } type || !wanted.IsAssignableFrom(type)) return null;
        object made = Activator.CreateInstance(type)!;
        foreach (var property in ObjectToJsonObject.PropertiesOf(type).Where(property => property.CanWrite && record.ContainsKey(property.Name)))
            if (Value(property.PropertyType, record, property.Name) is { } value) property.SetValue(made, value);
        return made;
    }

    static object? Value(Type type, IData record, string name)
    {
        if (type == typeof(string)) return record.GetString(name);
        if (type == typeof(bool)) return record.GetBoolean(name);
        if (type == typeof(int)) return record.GetInt(name);
        if (type == typeof(long)) return record.GetLong(name);
        if (type == typeof(float)) return record.GetFloat(name);
        if (type == typeof(double)) return record.GetDouble(name);
        if (type == typeof(DateTime)) return record.GetDate(name);
        if (IsRecord(type)) return Read(type, record.GetData(name));
        return typeof(IList).IsAssignableFrom(type) ? Elements(type, type.GetElementType() ?? type.GenericTypeArguments[0], record, name) : null;
    }

    static IList? Elements(Type type, Type element, IData record, string name)
    {
        IEnumerable? found = element == typeof(string) ? record.GetStringList(name)
            : element == typeof(int) ? record.GetIntList(name)
            : element == typeof(float) ? record.GetFloatList(name)
            : record.GetDataList(name)?.Select(one => Read(element, one)).OfType<object>();
        if (found == null) return null;
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(element))!;
        foreach (var one in found) list.Add(one);
        if (!type.IsArray) return list;
        var array = Array.CreateInstance(element, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    /// <summary>In bytes, as a text in memory.</summary>
    public static int SizeOfGSData(AZData record) => record.JSON.Length * sizeof(char);

    /// <summary>The competition that belongs to an event, as the login told it; empty when there is none.</summary>
    public static string GetPlayerCompetition(string event_id) =>
        GameSparksContents.Instance.datas.GetValueOrDefault("player_script_data")?.GetGSDataList("Competition")?
            .Find(competition => competition.GetString("event_id") == event_id)?.GetString("competition_id") ?? "";
}
