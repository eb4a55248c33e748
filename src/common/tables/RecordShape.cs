using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Common;

/// <summary>How the rows of a key become a record: one step for each mark.</summary>
sealed class RecordShape
{
    /// <summary>Makes a value out of the rows of a key; null leaves a field as it is.</summary>
    delegate object? Maker(IReadOnlyList<Row> rows, TableFolder folder);

    delegate void Step(object record, IReadOnlyList<Row> rows, TableFolder folder);

    // At a start game and back end read their tables side by side.
    static readonly ConcurrentDictionary<Type, RecordShape> Known = [];

    readonly Maker _make;

    /// <summary>Lists without marks of their own share the shape of their record.</summary>
    public static RecordShape Of(Type record, string key, FieldInfo? list)
    {
        ColumnAttribute[] marks = [.. list?.GetCustomAttributes<ColumnAttribute>() ?? []];
        return marks.Length > 0 ? new(record, key, marks) : Known.GetOrAdd(record, _ => new(record, key, marks));
    }

    RecordShape(Type record, string key, ColumnAttribute[] marks)
    {
        Columns = new(key);
        _make = marks is [{ Field: "", Pieces: "" } whole] ? Value(record, record, whole, Columns) : Record(record, Columns, marks);
    }

    public TableColumns Columns { get; }
    public List<TableHeader> Joined { get; } = [];

    /// <summary>Whether all rows of a key make one record.</summary>
    public bool Merges { get; private set; }

    /// <summary>Mostly one record. A cell that does not fit is left out; the folder knows the fault then.</summary>
    public IEnumerable<object> Make(IReadOnlyList<Row> rows, TableFolder folder) => Each(folder.Try(() => _make(rows, folder)));

    // A method that makes values may answer several.
    static IEnumerable<object> Each(object? value) => value switch
    {
        null => [],
        IList list => list.Cast<object>(),
        _ => [value],
    };

    static Maker Value(Type type, Type owner, ColumnAttribute column, TableColumns columns)
    {
        var read = ColumnReader.For(type, owner, column, columns);
        return (rows, _) => read(rows[0]);
    }

    Maker Record(Type record, TableColumns columns, ColumnAttribute[] more)
    {
        var steps = new List<Step>();
        var fields = CellReader.FieldsOf(record).ToList();
        foreach (var field in fields.Where(field => field.DeclaringType != record)) Mark(field);
        foreach (var mark in record.GetCustomAttributes<ColumnAttribute>().Concat(more))
        {
            if (mark.Field == "") steps.Add(Spread(record, mark, columns));
            else if (CellReader.FieldOf(record, mark.Field) is var field) steps.Add(Set(field, Value(field.FieldType, record, mark, columns)));
        }
        foreach (var field in fields.Where(field => field.DeclaringType == record)) Mark(field);

        return (rows, folder) =>
        {
            object made = Activator.CreateInstance(record)!;
            foreach (var step in steps)
                try { step(made, rows, folder); }
                catch (ContentException e) { folder.Faults.Add(e.Fault); }
            return made;
        };

        void Mark(FieldInfo field)
        {
            if (Of(field, columns) is { } make) steps.Add(Set(field, make));
        }
    }

    // What fills a field by its own marks, if it has any.
    Maker? Of(FieldInfo field, TableColumns columns)
    {
        var marks = field.GetCustomAttributes(inherit: false);
        var column = marks.OfType<ColumnAttribute>().FirstOrDefault();
        var join = marks.OfType<JoinAttribute>().FirstOrDefault();
        bool rows = marks.OfType<RowsAttribute>().Any();
        if (column == null && join == null && !rows) return null;

        if (join != null) Joined.Add(new(join.Table, columns = new(join.Key)));
        else Merges |= rows && columns == Columns;

        var type = rows ? CellReader.ElementOf(field.FieldType)! : field.FieldType;
        var make = column != null ? Value(type, field.DeclaringType!, column, columns) : Record(type, columns, []);
        if (rows)
        {
            var element = make;
            make = (all, folder) => CellReader.Fill(field.FieldType, all.SelectMany(row => Each(folder.Try(() => element([row], folder)))));
        }
        if (join == null) return make;
        string key = join.By != "" ? join.By : join.Key;
        return (own, folder) => folder.Rows(join.Table, join.Key, own[0][key]) is { Count: > 0 } found ? make(found, folder) : null;
    }

    static Step Set(FieldInfo field, Maker make) => (record, rows, folder) =>
    {
        if (make(rows, folder) is { } value) field.SetValue(record, value);
    };

    // One cell fills several fields of the record.
    static Step Spread(Type record, ColumnAttribute mark, TableColumns columns)
    {
        var fill = ColumnReader.Spread(record, mark, columns);
        return (made, rows, _) => fill(made, rows[0]);
    }
}
