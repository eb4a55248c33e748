using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Common;

/// <summary>Makes the value of a field out of the text of a cell. A text that does not fit is a FormatException with a plain sentence.</summary>
static class CellReader
{
    public static readonly ColumnAttribute Plainly = new();

    /// <summary>For a whole cell, which may be empty.</summary>
    public static Func<string, object?> For(Type type, ColumnAttribute how)
    {
        if (Plain(type) is { } plain)
        {
            if (type == typeof(string)) return plain;
            object zero = Activator.CreateInstance(type)!;
            return type == typeof(bool) ? text => text != "" && Whole(text) == 1 : text => text == "" ? zero : plain(text);
        }
        if (ElementOf(type) is { } element) return List(type, element, how);
        var record = Record(type, how);
        return text => record(Groups(text) is [.., var last] ? last : text);
    }

    public static Func<string, object?> For<T>() => OfType<T>.Read;
    static class OfType<T> { public static readonly Func<string, object?> Read = For(typeof(T), Plainly); }

    // Numbers, flags, enumerations and texts.
    static Func<string, object>? Plain(Type type)
    {
        if (type.IsEnum) return text => Enum.ToObject(type, int.TryParse(text, out int number) ? number : Named(type, text));
        return Type.GetTypeCode(type) switch
        {
            TypeCode.String => static text => text,
            TypeCode.Int32 => static text => Whole(text),
            TypeCode.Int64 => static text => long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out long number)
                ? number : throw Wrong(text, "is no whole number"),
            TypeCode.Single => static text =>
                float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) ? number : throw Wrong(text, "is no number"),
            TypeCode.Boolean => static text => text == "1",
            _ => null,
        };
    }

    static int Whole(string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number : throw Wrong(text, "is no whole number");

    static object Named(Type type, string text) => Enum.TryParse(type, text, out var value) ? value : throw Wrong(text, $"is no {type.Name}");

    static Func<string, object> List(Type type, Type element, ColumnAttribute how)
    {
        var plain = Plain(element);
        var read = plain ?? (ElementOf(element) is { } inner ? List(element, inner, Plainly) : Record(element, how));
        return text =>
        {
            IList<string> parts = text == "" ? [] : plain != null ? text.Split(',') : Groups(text);
            if (plain == null && parts.Count == 0 && text is not ("" or "0")) throw Wrong(text, "needs square brackets");
            if (parts.Count < how.Least) throw Wrong(text, $"needs {how.Least} values");
            return Fill(type, parts.Take(how.Most).Select(read));
        };
    }

    static Func<string, object> Record(Type type, ColumnAttribute how)
    {
        var fill = Pieces(type, how);
        return text =>
        {
            var record = Activator.CreateInstance(type)!;
            fill(record, text);
            return record;
        };
    }

    /// <summary>Fills fields of a record from "10001,5", in order; a list at the end takes all that is left.</summary>
    public static Action<object, string> Pieces(Type type, ColumnAttribute how)
    {
        var fields = Named(type, how);
        if (fields is [{ } only] && ElementOf(only.FieldType) != null)
        {
            var whole = For(only.FieldType, Plainly);
            return (record, text) => only.SetValue(record, whole(text));
        }
        var reads = fields.Select(field => field == null ? null : Plain(field.FieldType) ?? For(field.FieldType, Plainly)).ToArray();
        bool rest = fields[^1] is { } last && ElementOf(last.FieldType) != null;
        int least = rest ? fields.Length - 1 : fields.Length;
        return (record, text) =>
        {
            var pieces = text.Split(',', rest ? fields.Length : int.MaxValue);
            if (pieces.Length < least && pieces.Length != how.Short || text == "" && least > 0)
            {
                if (how.Loose) return;
                throw Wrong(text, $"needs {least} values: {string.Join(", ", fields.Take(least).Select(field => field?.Name ?? "any"))}");
            }
            for (int i = 0; i < fields.Length && i < pieces.Length; i++) fields[i]?.SetValue(record, reads[i]!(pieces[i]));
        };
    }

    /// <summary>The fields of a record that pieces or columns fill, in order.</summary>
    public static FieldInfo?[] Named(Type type, ColumnAttribute how)
    {
        var names = how.Pieces != "" ? how.Pieces : type.GetCustomAttribute<PiecesAttribute>()?.Fields;
        return names == null ? [.. FieldsOf(type)] : [.. names.Split(',').Select(name => name == "-" ? null : FieldOf(type, name))];
    }

    /// <summary>Those of the base class first, each class in the order of its text.</summary>
    public static IEnumerable<FieldInfo> FieldsOf(Type type) => (type.BaseType is { } parent ? FieldsOf(parent) : [])
        .Concat(type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly).OrderBy(field => field.MetadataToken));

    public static FieldInfo FieldOf(Type type, string name) => type.GetField(name) ?? throw new MissingFieldException(type.Name, name);

    public static Type? ElementOf(Type type) => type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GenericTypeArguments[0] : null;

    /// <summary>A list or array of this type with these elements.</summary>
    public static object Fill(Type type, IEnumerable<object?> elements)
    {
        if (!type.IsArray)
        {
            var list = (IList)Activator.CreateInstance(type)!;
            foreach (var element in elements) list.Add(element);
            return list;
        }
        var all = elements.ToArray();
        var array = Array.CreateInstance(type.GetElementType()!, all.Length);
        for (int i = 0; i < all.Length; i++) array.SetValue(all[i], i);
        return array;
    }

    /// <summary>What stands between brackets.</summary>
    static List<string> Groups(string text)
    {
        var groups = new List<string>();
        for (int at = 0; (at = text.IndexOf('[', at) + 1) > 0;)
        {
            int end = text.AsSpan(at).IndexOfAny('[', ']');
            if (end < 0 || text[at + end] == '[') throw Wrong(text, "lacks a closing bracket");
            groups.Add(text.Substring(at, end));
            at += end;
        }
        return groups;
    }

    static FormatException Wrong(string text, string why) => new(text == "" ? $"An empty text {why}." : $"\"{text}\" {why}.");
}
