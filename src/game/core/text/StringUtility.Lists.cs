// Lists as text: "[101,2][102,1]", one group an element, or plain "3,1,2". Nothing is escaped, so a field holds no "[", "]" or ",".
public static partial class StringUtility
{
    /// <summary>The writer appends each element to <see cref="builder"/>, with its brackets and whatever stands between elements.</summary>
    public static string Serialize<T>(IReadOnlyList<T>? list, Action<T> func)
    {
        if (list == null) return "";
        clear();
        for (int n = 0; n < list.Count; n++) func(list[n]);
        return toString();
    }

    /// <summary>The same with a comma before every element but the first.</summary>
    public static string Serialize2<T>(IReadOnlyList<T>? list, Action<T> func) => Serialize(list, item =>
    {
        if (builder.Length > 0) builder.Append(',');
        func(item);
    });

    /// <summary>
    /// What stands between brackets; everything else is skipped. A "[" inside a group starts it anew, a "]" too many repeats the group
    /// before it, and a group that is never closed is dropped.
    /// </summary>
    public static List<string> ConvertToStringArray(string value)
    {
        var groups = new List<string>();
        string group = "";
        int start = -1;
        for (int at = 0; at < value.Length; at++)
        {
            if (value[at] == '[') start = at + 1;
            if (value[at] != ']') continue;
            if (start >= 0) group = value[start..at];
            start = -1;
            groups.Add(group);
        }
        return groups;
    }

    /// <summary>Turns the fields of every group into an element; what the converter answers with null is left out.</summary>
    public static List<T> Deserialize<T>(string? value, Func<string[], T?> func)
    {
        var list = new List<T>();
        DeserializeNoneAlloc(value, fields => { if (func(fields) is { } item) list.Add(item); });
        return list;
    }

    public static void DeserializeNoneAlloc(string? value, Action<string[]> func)
    {
        if (string.IsNullOrEmpty(value)) return;
        foreach (var group in ConvertToStringArray(value)) func(group.Split(','));
    }

    public static List<int> ConvertToIntArray(string? value) => string.IsNullOrEmpty(value) ? [] : [.. value.Split(',').Select(Integer)];
}
