namespace Common;

/// <summary>The tables of a folder, found by name, and the faults met while reading them.</summary>
/// <param name="place">Says where the file of a name lies, where that may be another folder.</param>
public sealed class TableFolder(string root, Func<string, string>? place = null)
{
    readonly Dictionary<string, ILookup<string, Row>> _joined = [];

    public List<TableFault> Faults { get; } = [];

    /// <summary>From which row each record came, once this is set to an empty map.</summary>
    public Dictionary<object, Row>? Origins { get; set; }

    public string File(string name) => place?.Invoke(name) ?? Path.Combine(root, name);

    /// <summary>Null when there is no such file.</summary>
    public string? Find(string name) => System.IO.File.Exists(File(name)) ? File(name) : null;

    /// <summary>Null when there is no such file, or one that is no table.</summary>
    public FileTable? Open(string name) => Find(name + ".tsv") is { } file ? Try(() => Whole(FileTable.LoadCsvTable(file))) : null;

    // With its column of prices misnamed, all in a host's table would be free. One that is only missing may be newer than his table.
    FileTable Whole(FileTable table)
    {
        string file = Path.Combine(root, Path.GetFileName(table.File));
        if (Path.GetDirectoryName(table.File) == root || !System.IO.File.Exists(file)) return table;
        var own = FileTable.LoadCsvTable(file);
        string? missing = own.Columns.Select(column => column.Name).FirstOrDefault(name => !table.Has(name));
        return missing == null || table.Columns.All(column => own.Has(column.Name)) ? table
            : throw new ContentException(new(table.File, 2, $"There is no column {missing}; cells are parted by tabs."));
    }

    /// <summary>The rows of a table with this key.</summary>
    public List<Row> Rows(string name, string column, string key)
    {
        if (!_joined.TryGetValue(name, out var rows))
            _joined[name] = rows = (Try(() => Open(name)?.By(column)) ?? []).SelectMany(same => same).ToLookup(row => row[column]);
        return [.. rows[key]];
    }

    /// <summary>The list that a table gives, by the marks of its records.</summary>
    public List<T> Read<T>(string name)
    {
        var list = new List<T>();
        new RecordTable(name, typeof(T)).Read(this, list);
        return list;
    }

    /// <summary>The result, or nothing and one more fault.</summary>
    public T? Try<T>(Func<T> read)
    {
        try { return read(); }
        catch (ContentException e)
        {
            Faults.Add(e.Fault);
            return default;
        }
    }
}
