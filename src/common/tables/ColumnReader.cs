using System.Reflection;

namespace Common;

/// <summary>Makes the value of a field out of the columns that its mark names, and tells the header about them.</summary>
static class ColumnReader
{
    const BindingFlags Static = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.FlattenHierarchy;

    /// <summary>A cell that does not fit comes as a ContentException with its row and column.</summary>
    public static Func<Row, object?> For(Type type, Type record, ColumnAttribute how, TableHeader header)
    {
        var numbers = Enumerable.Range(how.From, Math.Max(0, how.To - how.From + 1));
        if (how.Read != "") return Method(record, how, how.To < 0 ? how.Names : [.. numbers.SelectMany(n => Numbered(how, n))], header);
        if (how.To < 0) return Value(type, how, how.Names, header);

        var element = CellReader.ElementOf(type)!;
        var family = numbers.Select(n => (First: Numbered(how, n)[0], Read: Value(element, how, Numbered(how, n), header))).ToArray();
        return row => CellReader.Fill(type, family.Where(one => !how.Skip || row.Int(one.First) > 0).Select(one => one.Read(row)));
    }

    // One cell, or the cells of several columns as the fields of a record or the elements of a list.
    static Func<Row, object?> Value(Type type, ColumnAttribute how, string[] columns, TableHeader header)
    {
        if (columns is [var column])
        {
            header.Add(column, type);
            var read = CellReader.For(type, how);
            return row => At(row, column, () => read(row[column]));
        }
        if (CellReader.ElementOf(type) is { } element)
        {
            var each = columns.Select(one => Value(element, how, [one], header)).ToArray();
            return row => CellReader.Fill(type, each.Select(one => one(row)));
        }
        var fields = CellReader.Named(type, how);
        var cells = columns.Select((one, i) => Value(fields[i]!.FieldType, CellReader.Plainly, [one], header)).ToArray();
        return row =>
        {
            var record = Activator.CreateInstance(type)!;
            for (int i = 0; i < cells.Length; i++) fields[i]!.SetValue(record, cells[i](row));
            return record;
        };
    }

    /// <summary>Fills several fields of a record from the pieces of one cell.</summary>
    public static Action<object, Row> Spread(Type record, ColumnAttribute how, TableHeader header)
    {
        string column = how.Names[0];
        header.Add(column, typeof(string));
        var fill = CellReader.Pieces(record, how);
        return (made, row) => At(row, column, () => { fill(made, row[column].Trim('[', ']')); return null; });
    }

    static Func<Row, object?> Method(Type record, ColumnAttribute how, string[] columns, TableHeader header)
    {
        foreach (var column in columns) header.Add(column, typeof(string));
        var method = record.GetMethod(how.Read, Static) ?? throw new MissingMethodException(record.Name, how.Read);
        bool whole = method.GetParameters()[0].ParameterType == typeof(Row);
        return row => At(row, columns[0], () => method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [whole ? row : row[columns[0]]], null));
    }

    // "Increment_##" with 7 is Increment_07.
    static string[] Numbered(ColumnAttribute how, int number) =>
        [.. how.Names.Select(name => name.Replace("##", $"{number:00}").Replace("#", $"{number}"))];

    static object? At(Row row, string column, Func<object?> read)
    {
        try { return read(); }
        catch (FormatException e) { throw new ContentException(row.Fault($"{column}: {e.Message}")); }
    }
}
