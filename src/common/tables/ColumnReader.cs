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
        var families = numbers.Select(n => Numbered(how, n)).ToArray();
        var reads = families.Select(names => Value(element, how, names, columns)).ToArray();
        return row => CellReader.Fill(type, reads.Where((_, i) => !how.Skip || row.GetInt(families[i][0]) > 0).Select(read => read(row)));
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
            catch (FormatException e) { throw Wrong(row, name, e.Message); }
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
            catch (FormatException e) { throw Wrong(row, name, e.Message); }
        };
    }

    static Func<Row, object?> Method(Type record, ColumnAttribute how, string[] names, TableColumns columns)
    {
        foreach (var name in names) columns.TryAdd(name, TypeCode.String);
        var method = record.GetMethod(how.Read, Static) ?? throw new MissingMethodException(record.Name, how.Read);
        var read = method.GetParameters()[0].ParameterType == typeof(Row) ? Call<Row>(method) : OfCell(Call<string>(method));
        return row =>
        {
            try { return read(row); }
            catch (FormatException e) { throw Wrong(row, names[0], e.Message); }
            catch (Exception e) when (e is IndexOutOfRangeException or ArgumentException or OverflowException)
            {
                throw Wrong(row, names[0], $"\"{row[names[0]]}\" lacks a piece, or has one that does not fit.");
            }
        };

        Func<Row, object?> OfCell(Func<string, object?> read) => row => read(row[names[0]]);
    }

    // As delegates, for invoking dozens of methods by reflection would cost a start some 30 ms.
    static Func<T, object?> Call<T>(MethodInfo method)
    {
        var type = method.ReturnType;
        return type == typeof(int) ? Boxed(method.CreateDelegate<Func<T, int>>())
            : type == typeof(bool) ? Boxed(method.CreateDelegate<Func<T, bool>>())
            : type == typeof(byte) ? Boxed(method.CreateDelegate<Func<T, byte>>())
            : type == typeof(float) ? Boxed(method.CreateDelegate<Func<T, float>>())
            : method.CreateDelegate<Func<T, object?>>();

        static Func<T, object?> Boxed<TResult>(Func<T, TResult> call) => cell => call(cell);
    }

    // "Increment_##" with 7 is Increment_07.
    static string[] Numbered(ColumnAttribute how, int number) =>
        [.. how.Names.Select(name => name.Replace("##", $"{number:00}").Replace("#", $"{number}"))];

    static ContentException Wrong(Row row, string name, string why) => new(row.Fault($"{name}: {why}"));
}
