using System.Collections;
using System.Reflection;

namespace Common;

/// <summary>A list of records and its table, joined by the marks on the list and its records.</summary>
public sealed class RecordTable
{
    /// <summary>Makes a value out of the rows of one key; null leaves a field as it is.</summary>
    delegate object? Maker(IReadOnlyList<Row> rows, TableFolder folder);

    readonly Type _record;
    readonly TableAttribute _table;
    readonly Maker _make;
    readonly List<TableHeader> _joined = [];

    /// <summary>Whether all rows of a key make one record.</summary>
    readonly bool _merges;

    /// <summary>The table of a field that holds a list. Marks on the field add to those of the record, or stand in for them.</summary>
    public RecordTable(string name, Type record, FieldInfo? list = null)
    {
        _record = record;
        _table = list?.GetCustomAttribute<TableAttribute>() ?? record.GetCustomAttribute<TableAttribute>() ?? throw new ArgumentException($"{record.Name} has no table.");
        Header = new(name, _table.Key);
        ColumnAttribute[] marks = [.. list?.GetCustomAttributes<ColumnAttribute>() ?? []];
        _make = marks is [{ Field: "", Pieces: "" } whole] ? Value(record, record, whole, Header) : Record(record, Header, marks);
        _merges = CellReader.FieldsOf(record).Any(field => field.IsDefined(typeof(RowsAttribute)) && !field.IsDefined(typeof(JoinAttribute)));
    }

    /// <summary>The table that fills this field, or null when none does.</summary>
    public static RecordTable? Of(FieldInfo list) =>
        CellReader.ElementOf(list.FieldType) is { } record && (list.IsDefined(typeof(TableAttribute)) || record.IsDefined(typeof(TableAttribute)))
            ? new(list.Name, record, list) : null;

    public TableHeader Header { get; }

    /// <summary>The tables that only complete these records.</summary>
    public IReadOnlyList<TableHeader> Joined => _joined;

    /// <summary>Puts the records of the folder's table into the list. What does not fit is among the folder's faults.</summary>
    public void Read(TableFolder folder, IList into)
    {
        if (folder.Open(Header.Name) is not { } table) return;
        foreach (var rows in folder.Try(() => table.By(Header.Key).ToList()) ?? [])
        {
            if (_merges || !_table.Every) Add(rows);
            else foreach (var row in rows) Add([row]);
        }
        if (_table.Sort != "") Sort(into);
        if (_table.Then != "") _record.GetMethod(_table.Then)!.Invoke(null, [into]);

        void Add(IReadOnlyList<Row> rows)
        {
            foreach (var record in Each(folder.Try(() => _make(rows, folder))))
            {
                into.Add(record);
                folder.Origins?.TryAdd(record, rows[0]);
            }
        }
    }

    // A method that makes values may answer several.
    static IEnumerable<object> Each(object? value) => value switch
    {
        null => [],
        IList list => list.Cast<object>(),
        _ => [value],
    };

    static Maker Value(Type type, Type owner, ColumnAttribute column, TableHeader header)
    {
        var read = ColumnReader.For(type, owner, column, header);
        return (rows, _) => read(rows[0]);
    }

    Maker Record(Type record, TableHeader header, IEnumerable<ColumnAttribute> more)
    {
        var steps = new List<Action<object, IReadOnlyList<Row>, TableFolder>>();
        foreach (var field in CellReader.FieldsOf(record))
            if (Of(field, header) is { } make) steps.Add(Set(field, make));
        foreach (var mark in record.GetCustomAttributes<ColumnAttribute>().Concat(more))
        {
            if (mark.Field == "") steps.Add(Spread(record, mark, header));
            else if (CellReader.FieldOf(record, mark.Field) is var field) steps.Add(Set(field, Value(field.FieldType, record, mark, header)));
        }
        return (rows, folder) =>
        {
            object made = Activator.CreateInstance(record)!;
            foreach (var step in steps) step(made, rows, folder);
            return made;
        };
    }

    Maker? Of(FieldInfo field, TableHeader header)
    {
        var column = field.GetCustomAttribute<ColumnAttribute>();
        var join = field.GetCustomAttribute<JoinAttribute>();
        bool rows = field.IsDefined(typeof(RowsAttribute));
        if (column == null && join == null && !rows) return null;

        if (join != null) _joined.Add(header = new(join.Table, join.Key));
        var type = rows ? CellReader.ElementOf(field.FieldType)! : field.FieldType;
        var make = column != null ? Value(type, field.DeclaringType!, column, header) : Record(type, header, []);
        if (rows)
        {
            var element = make;
            make = (all, folder) => CellReader.Fill(field.FieldType, all.SelectMany(row => Each(folder.Try(() => element([row], folder)))));
        }
        if (join == null) return make;
        string key = join.By != "" ? join.By : join.Key;
        return (own, folder) => folder.Rows(join.Table, join.Key, own[0][key]) is { Count: > 0 } found ? make(found, folder) : null;
    }

    static Action<object, IReadOnlyList<Row>, TableFolder> Set(FieldInfo field, Maker make) => (record, rows, folder) =>
    {
        if (folder.Try(() => make(rows, folder)) is { } value) field.SetValue(record, value);
    };

    // One cell fills several fields of the record.
    static Action<object, IReadOnlyList<Row>, TableFolder> Spread(Type record, ColumnAttribute mark, TableHeader header)
    {
        var fill = ColumnReader.Spread(record, mark, header);
        return (made, rows, folder) => folder.Try(() => { fill(made, rows[0]); return made; });
    }

    void Sort(IList list)
    {
        var fields = _table.Sort.Split(',').Select(name => CellReader.FieldOf(_record, name)).ToArray();
        var sorted = fields.Skip(1).Aggregate(list.Cast<object>().OrderBy(fields[0].GetValue), (order, field) => order.ThenBy(field.GetValue)).ToList();
        for (int i = 0; i < sorted.Count; i++) list[i] = sorted[i];
    }
}
