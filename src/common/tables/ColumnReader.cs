using System.Reflection;

namespace Common;

/// <summary>Makes the value of a field out of the columns that its mark names, and tells the header about them.</summary>
static class ColumnReader
{
    const BindingFlags Static = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.FlattenHierarchy;

    /// <summary>A cell that does not fit comes as a ContentException with its row and column.</summary>
    public static Func<Row, object?> For(Type type, Type record, ColumnAttribute how, TableColumns columns)
    {
        var numbers = Enumerable.Range(how.From, Math.Max(0, how.To - how.From + 1));
        if (how.Read != "") return Method(record, how, how.To < 0 ? how.Names : [.. numbers.SelectMany(n => Numbered(how, n))], columns);
        if (how.To < 0) return Value(type, how, how.Names, columns);

        var element = CellReader.ElementOf(type)!;
        var family = numbers.Select(n => Value(element, how, Numbered(how, n), columns)).ToArray();
        return row => CellReader.Fill(type, family.Where((_, i) => !how.Skip || row.Int(Numbered(how, how.From + i)[0]) > 0).Select(one => one(row)));
    }

    // The cells of these columns are the fields of a record or the elements of a list; a single one may hold all of it.
    static Func<Row, object?> Value(Type type, ColumnAttribute how, string[] names, TableColumns columns)
    {
        var element = CellReader.ElementOf(type);
        var fields = element == null && Type.GetTypeCode(type) == TypeCode.Object ? CellReader.Named(type, how) : [];
        if (names is [var name] && fields.Length != 1) return Cell(type, how, name, columns);
        if (element != null)
        {
            var each = names.Select(one => Cell(element, how, one, columns)).ToArray();
            return row => CellReader.Fill(type, each.Select(one => one(row)));
        }
        var cells = names.Select((one, i) => Cell(fields[i]!.FieldType, CellReader.Plainly, one, columns)).ToArray();
        return row =>
        {
            var record = Activator.CreateInstance(type)!;
            for (int i = 0; i < cells.Length; i++) fields[i]!.SetValue(record, cells[i](row));
            return record;
        };
    }

    static Func<Row, object?> Cell(Type type, ColumnAttribute how, string name, TableColumns columns)
    {
        columns.Add(name, type);
        var read = CellReader.For(type, how);
        return row =>
        {
            try { return read(row[name]); }
            catch (FormatException e) { throw Wrong(row, name, e); }
        };
    }

    /// <summary>Fills several fields of a record from the pieces of one cell.</summary>
    public static Action<object, Row> Spread(Type record, ColumnAttribute how, TableColumns columns)
    {
        string name = how.Names[0];
        columns.Add(name, typeof(string));
        var fill = CellReader.Pieces(record, how);
        return (made, row) =>
        {
            try { fill(made, row[name].Trim('[', ']')); }
            catch (FormatException e) { throw Wrong(row, name, e); }
        };
    }

    static Func<Row, object?> Method(Type record, ColumnAttribute how, string[] names, TableColumns columns)
    {
        foreach (var name in names) columns.TryAdd(name, TypeCode.String);
        var method = record.GetMethod(how.Read, Static) ?? throw new MissingMethodException(record.Name, how.Read);
        bool whole = method.GetParameters()[0].ParameterType == typeof(Row);
        return row =>
        {
            try { return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [whole ? row : row[names[0]]], null); }
            catch (FormatException e) { throw Wrong(row, names[0], e); }
        };
    }

    // "Increment_##" with 7 is Increment_07.
    static string[] Numbered(ColumnAttribute how, int number) =>
        [.. how.Names.Select(name => name.Replace("##", $"{number:00}").Replace("#", $"{number}"))];

    static ContentException Wrong(Row row, string name, FormatException e) => new(row.Fault($"{name}: {e.Message}"));
}
