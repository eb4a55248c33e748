namespace Common;

/// <summary>
/// A table as text: a line of type words (Int32, String ...), a line of column names, then one row a line, cells parted by tabs. A
/// column of type Empty is a memo that nobody reads. Any line ending serves, and a row may stop after its last filled cell.
/// </summary>
public sealed class FileTable
{
    readonly Dictionary<string, int> _columns = [];
    readonly List<TypeCode> _types = [];
    readonly char _separator;

    public string File { get; }

    /// <summary>In the order of the file.</summary>
    public List<Row> Rows { get; } = [];

    /// <summary>The columns that are read, with the types that the file gives them.</summary>
    public IEnumerable<(string Name, TypeCode Type)> Columns => _columns.Select(column => (column.Key, _types[column.Value]));

    public static FileTable LoadCsvTable(string file) => new(System.IO.File.ReadAllText(file), file);

    public FileTable(string text, string file = "", char separator = '\t')
    {
        (File, _separator) = (file, separator);
        string[] types = [];
        int line = 0;
        foreach (var row in text.AsSpan().EnumerateLines())
        {
            line++;
            if (line == 1) types = Parsing(row);
            else if (line == 2) SetColumn(types, Parsing(row));
            else if (!row.IsEmpty) Rows.Add(new(this, line, Parsing(row)));
        }
        if (line < 2) throw new ContentException(new(File, 1, "needs a line of types and a line of column names."));
    }

    void SetColumn(string[] types, string[] names)
    {
        for (int i = 0; i < names.Length; i++)
        {
            var word = i < types.Length ? types[i] : "";
            var type = TypeCode.Empty;
            if (names[i] != "" && !Enum.TryParse(word, out type))
                throw new ContentException(new(File, 1, $"\"{word}\" is no type; the column {names[i]} needs one such as Int32 or String."));
            _types.Add(type);
            if (type != TypeCode.Empty && !_columns.TryAdd(names[i], i)) throw new ContentException(new(File, 2, $"There are two columns {names[i]}."));
        }
    }

    // A cell that begins with a quote ends at the next quote before a separator, so it may hold separators itself.
    string[] Parsing(ReadOnlySpan<char> line)
    {
        var cells = new List<string>(_types.Count);
        for (int at = 0; at <= line.Length;)
        {
            var rest = line[at..];
            int end = rest.StartsWith('"') ? rest.IndexOf(['"', _separator]) + 1 : rest.IndexOf(_separator);
            if (end < 0 || end == 0 && rest.StartsWith('"')) end = rest.Length;
            cells.Add(rest[..end].Trim('"').ToString());
            at += end + 1;
        }
        return [.. cells];
    }

    public bool Has(string column) => _columns.ContainsKey(column);

    internal int IndexOf(string column) => _columns.GetValueOrDefault(column, int.MaxValue);

    /// <summary>The rows of each key together, keys ascending, numbers by value. A row without a key is skipped.</summary>
    public List<List<Row>> By(string key)
    {
        // A spreadsheet may have saved it with commas, and it would read as a table without rows.
        if (Rows.Count > 0 && !Has(key)) throw new ContentException(new(File, 2, $"There is no column {key}; cells are parted by tabs."));
        var groups = new Dictionary<(int Number, string Key), List<Row>>();
        var order = new List<(int Number, string Key)>();
        bool numbers = Has(key) && _types[_columns[key]] != TypeCode.String;
        foreach (var row in Rows)
        {
            if (row[key] is not { Length: > 0 } text) continue;
            // "52094 " is the same number.
            var own = numbers ? (row.GetInt(key), "") : (0, text);
            if (!groups.TryGetValue(own, out var group))
            {
                groups[own] = group = [];
                order.Add(own);
            }
            group.Add(row);
        }
        order.Sort((a, b) => a.Number != b.Number ? a.Number.CompareTo(b.Number) : string.CompareOrdinal(a.Key, b.Key));
        return order.ConvertAll(next => groups[next]);
    }
}

/// <summary>One row of a table. A column that the table lacks reads like an empty cell: 0, false or "".</summary>
public sealed class Row(FileTable table, int line, string[] cells)
{
    public FileTable Table => table;
    public int Line => line;
    public IReadOnlyList<string> Cells => cells;

    public string this[string column] => table.IndexOf(column) is var i && i < cells.Length ? cells[i] : "";

    public int GetInt(string column) => Read<int>(column);
    public float GetFloat(string column) => Read<float>(column);
    public bool GetBool(string column) => Read<bool>(column);

    /// <summary>A text for the player: "@" stands for a line break.</summary>
    public string GetStringAutoReplace(string column) => this[column].Replace('@', '\n');

    T Read<T>(string column) where T : struct
    {
        try { return (T)CellReader.For<T>()(this[column])!; }
        catch (FormatException e) { throw new ContentException(Fault($"{column}: {e.Message}")); }
    }

    public TableFault Fault(string text) => new(table.File, line, text);
}
