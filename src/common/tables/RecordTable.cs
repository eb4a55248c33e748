using System.Collections;
using System.Reflection;

namespace Common;

/// <summary>A list of records and its table, joined by the marks on the list and on its records.</summary>
public sealed class RecordTable
{
    const BindingFlags Static = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    readonly Type _record;
    readonly TableAttribute _table;
    readonly FieldInfo? _list;
    RecordShape? _shape;

    /// <summary>Marks on the field that holds the list add to those of the record, or stand in for them.</summary>
    public RecordTable(string name, Type record, FieldInfo? list = null)
    {
        Name = name;
        _record = record;
        _list = list;
        _table = list?.GetCustomAttribute<TableAttribute>() ?? record.GetCustomAttribute<TableAttribute>()
            ?? throw new ArgumentException($"{record.Name} has no table.");
    }

    /// <summary>The table that fills this field, or null when none does.</summary>
    public static RecordTable? Of(FieldInfo list) =>
        CellReader.ElementOf(list.FieldType) is { } record && (list.IsDefined(typeof(TableAttribute)) || record.IsDefined(typeof(TableAttribute)))
            ? new(list.Name, record, list) : null;

    public string Name { get; }
    public TableHeader Header => new(Name, Shape.Columns);

    /// <summary>Those of the tables that only complete these records.</summary>
    public IEnumerable<TableHeader> Joined => Shape.Joined;

    // Made when there is a row to read: a start has no time for tables that are empty.
    RecordShape Shape => _shape ??= RecordShape.Of(_record, _table.Key, _list);

    /// <summary>Puts the records of the folder's table into the list. What does not fit is among the folder's faults.</summary>
    public void Read(TableFolder folder, IList into)
    {
        if (folder.Open(Name) is not { } table) return;
        foreach (var rows in folder.Try(() => table.By(_table.Key)) ?? [])
        {
            if (Shape.Merges || !_table.Every) Add(rows);
            else foreach (var row in rows) Add([row]);
        }
        if (_table.Sort != "") Sort(into);
        if (_table.Then != "") _record.GetMethod(_table.Then, Static)!.Invoke(null, [into]);

        void Add(IReadOnlyList<Row> rows)
        {
            foreach (var record in Shape.Make(rows, folder))
            {
                into.Add(record);
                folder.Origins?.TryAdd(record, rows[0]);
            }
        }
    }

    /// <summary>What reading would pass over in silence: columns that nothing reads, rows without a key, rows after the first of a key.</summary>
    public IEnumerable<TableFault> Judge(FileTable table)
    {
        foreach (var fault in Header.Judge(table)) yield return fault;
        foreach (var row in table.Rows)
            if (row[_table.Key] == "" && row.Cells.Any(cell => cell != "")) yield return row.Fault($"{_table.Key} is missing, so nothing reads this row.");
        if (_table.Every || Shape.Merges) yield break;
        foreach (var twin in table.Rows.Where(row => row[_table.Key] != "").GroupBy(row => row[_table.Key].Trim()).SelectMany(same => same.Skip(1)))
            yield return twin.Fault($"There is a row {_table.Key} {twin[_table.Key]} before this one, and only the first counts.");
    }

    void Sort(IList list)
    {
        var fields = _table.Sort.Split(',').Select(name => CellReader.FieldOf(_record, name)).ToArray();
        var sorted = fields.Skip(1).Aggregate(list.Cast<object>().OrderBy(fields[0].GetValue), (order, field) => order.ThenBy(field.GetValue)).ToList();
        for (int i = 0; i < sorted.Count; i++) list[i] = sorted[i];
    }
}
