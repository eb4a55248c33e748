namespace Common;

/// <summary>The tables below a folder, found by name, and the faults met while reading them.</summary>
public sealed class TableFolder(string root)
{
    readonly Dictionary<string, string> _files = Directory.Exists(root)
        ? Directory.EnumerateFiles(root, "*.tsv", SearchOption.AllDirectories).ToDictionary(file => Path.GetFileNameWithoutExtension(file)!) : [];
    readonly Dictionary<string, FileTable?> _open = [];
    readonly Dictionary<(string, string), ILookup<string, Row>> _keys = [];

    public List<Fault> Faults { get; } = [];

    /// <summary>From which row each record came, once this is set to an empty map.</summary>
    public Dictionary<object, Row>? Origins { get; set; }

    /// <summary>Null when there is no such file, or one that is no table.</summary>
    public FileTable? Open(string name)
    {
        if (!_open.TryGetValue(name, out var table))
            _open[name] = table = _files.TryGetValue(name, out var file) ? Try(() => FileTable.Load(file)) : null;
        return table;
    }

    /// <summary>The rows of a table with this key.</summary>
    public List<Row> Rows(string name, string column, string key)
    {
        if (!_keys.TryGetValue((name, column), out var rows)) _keys[(name, column)] = rows = (Open(name)?.Rows ?? []).ToLookup(row => row[column]);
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
    internal T? Try<T>(Func<T> read)
    {
        try { return read(); }
        catch (ContentException e)
        {
            Faults.Add(e.Fault);
            return default;
        }
    }
}
