namespace Common;

/// <summary>The columns that a table must have, with their types; the key comes first.</summary>
public sealed class TableColumns : Dictionary<string, TypeCode>
{
    internal TableColumns(string key)
    {
        Key = key;
        Add(key, typeof(int));
    }

    public string Key { get; }

    // Flags are written as numbers, members of an enumeration as numbers or by name.
    internal void Add(string column, Type type) =>
        this[column] = type.IsEnum || Type.GetTypeCode(type) == TypeCode.Object ? TypeCode.String
            : type == typeof(bool) ? TypeCode.Int32 : Type.GetTypeCode(type);
}

/// <summary>The first two lines of a table's file.</summary>
public sealed record TableHeader(string Name, TableColumns Columns)
{
    public override string ToString() => $"{string.Join('\t', Columns.Values)}\n{string.Join('\t', Columns.Keys)}\n";

    /// <summary>What is wrong with the columns of a file: one misspelt would silently read as nothing.</summary>
    public IEnumerable<TableFault> Judge(FileTable table)
    {
        var written = table.Columns.ToDictionary();
        foreach (var (name, type) in Columns)
        {
            if (!written.TryGetValue(name, out var found)) yield return new(table.File, 2, $"The column {name} is missing.");
            else if (found != type) yield return new(table.File, 1, $"The column {name} is of type {type}, not {found}.");
        }
        foreach (var name in written.Keys)
            if (!Columns.ContainsKey(name)) yield return new(table.File, 2, $"Nothing reads the column {name}. Give it the type Empty if it is a memo.");
    }
}
