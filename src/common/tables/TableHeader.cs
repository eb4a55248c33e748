namespace Common;

/// <summary>Name, key and columns of a table file, as declared.</summary>
public sealed class TableHeader
{
    readonly Dictionary<string, TypeCode> _columns = [];

    internal TableHeader(string name, string key)
    {
        (Name, Key) = (name, key);
        Add(key, typeof(int));
    }

    public string Name { get; }
    public string Key { get; }
    public IReadOnlyDictionary<string, TypeCode> Columns => _columns;

    // Flags are written as numbers, members of an enumeration as numbers or by name.
    internal void Add(string column, Type type) =>
        _columns[column] = type.IsEnum || Type.GetTypeCode(type) == TypeCode.Object ? TypeCode.String
            : type == typeof(bool) ? TypeCode.Int32 : Type.GetTypeCode(type);

    /// <summary>The two lines with which the file begins.</summary>
    public override string ToString() => $"{string.Join('\t', _columns.Values)}\n{string.Join('\t', _columns.Keys)}\n";

    /// <summary>What is wrong with the columns of a file: one misspelt would silently read as nothing.</summary>
    public IEnumerable<Fault> Judge(FileTable table)
    {
        var written = table.Columns.ToDictionary();
        foreach (var (name, type) in _columns)
        {
            if (!written.TryGetValue(name, out var found)) yield return new(table.File, 2, $"The column {name} is missing.");
            else if (found != type) yield return new(table.File, 1, $"The column {name} is of type {type}, not {found}.");
        }
        foreach (var name in written.Keys)
            if (!_columns.ContainsKey(name)) yield return new(table.File, 2, $"Nothing reads the column {name}. Give it the type Empty if it is a memo.");
    }
}
