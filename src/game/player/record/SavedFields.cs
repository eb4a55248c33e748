using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace USER;

/// <summary>
/// The field is stored, in the order of declaration and under its own name unless another is given. It may be a number, a truth, a text, an
/// enumeration, an <see cref="IData"/>, an object with saved fields, or a list of numbers, such objects or <see cref="IElement"/>s.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SavedAttribute(string? key = null) : Attribute
{
    public string? Key => key;

    /// <summary>What a record without the key gives, when that is not zero or empty.</summary>
    public object? Missing { get; set; }

    /// <summary>Only older records have it: read, never written.</summary>
    public bool Former { get; set; }
}

/// <summary>
/// Objects to records and back. A value of the wrong kind counts as missing; keys that no field knows are written back as they came.
/// </summary>
static class SavedFields
{
    sealed record Field(FieldInfo Info, string Key, SavedAttribute Mark);

    static readonly ConcurrentDictionary<Type, Field[]> Known = [];
    static readonly ConditionalWeakTable<object, KeyValuePair<string, object?>[]> Strangers = [];

    public static IData Write(object from, IData stream, IDataCreator creator)
    {
        foreach (var (info, key, mark) in FieldsOf(from.GetType()))
        {
            if (mark.Former) continue;
            _ = info.GetValue(from) switch
            {
                Enum member => stream.AddNumber(key, Convert.ToInt32(member)),
                List<int> numbers => stream.AddNumberList(key, numbers.ToList()),
                List<long> numbers => stream.AddNumberList(key, numbers.ToList()),
                IList list => stream.AddDataList(key, [.. list.Cast<object>().Select(RecordOf)]),
                var plain and (null or string or ValueType) => stream.Add(key, plain),
                var nested => stream.AddData(key, RecordOf(nested)),
            };
        }
        if (Strangers.TryGetValue(from, out var strangers))
            foreach (var (key, value) in strangers) stream.Add(key, value);
        return stream;

        IData RecordOf(object value) => value as IData ?? (value as IElement)?.Base ?? Write(value, creator.AddInstance(), creator);
    }

    public static object Read(object into, IData stream)
    {
        var fields = FieldsOf(into.GetType());
        foreach (var field in fields) field.Info.SetValue(into, ValueOf(field, stream, field.Info.GetValue(into)));
        Strangers.AddOrUpdate(into, [.. stream.BaseData.Where(member => !Array.Exists(fields, field => field.Key == member.Key))]);
        return into;
    }

    static object? ValueOf(Field field, IData stream, object? now)
    {
        var (type, key, missing) = (field.Info.FieldType, field.Key, field.Mark.Missing);
        if (type.IsEnum) return Enum.ToObject(type, stream.GetInt(key) ?? 0);
        if (type == typeof(int)) return stream.GetInt(key) ?? Convert.ToInt32(missing);
        if (type == typeof(long)) return stream.GetLong(key) ?? Convert.ToInt64(missing);
        if (type == typeof(float)) return stream.GetFloat(key) ?? Convert.ToSingle(missing);
        if (type == typeof(bool)) return stream.GetBoolean(key) ?? Convert.ToBoolean(missing);
        if (type == typeof(string)) return stream.GetString(key);
        if (type == typeof(List<int>)) return stream.GetIntList(key) ?? [];
        if (type == typeof(List<long>)) return stream.GetLongList(key) ?? [];
        if (type == typeof(IData)) return stream.GetData(key) ?? UserHelper.data_creator.AddInstance();
        if (!type.IsAssignableTo(typeof(IList))) return stream.GetData(key) is { } nested ? Make(type, nested) : now;

        var list = (IList)Activator.CreateInstance(type)!;
        foreach (var record in stream.GetDataList(key) ?? []) list.Add(Make(type.GenericTypeArguments[0], record));
        return list;
    }

    static object Make(Type type, IData record) =>
        type.IsAssignableTo(typeof(IElement)) ? Activator.CreateInstance(type, record)! : Read(Activator.CreateInstance(type)!, record);

    // Those of the base classes first.
    static Field[] FieldsOf(Type type) => Known.GetOrAdd(type, static type =>
    [
        .. type.BaseType is { } parent ? FieldsOf(parent) : [],
        .. from info in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
           let mark = info.GetCustomAttribute<SavedAttribute>()
           where mark != null
           orderby info.MetadataToken
           select new Field(info, mark.Key ?? info.Name, mark),
    ]);
}
