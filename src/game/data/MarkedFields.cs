/*
 * Walks a record by reflection and yields its public instance fields that carry attribute T,
 * together with the object that holds each. In asks Of for the plan of the record's type, yields
 * the marked fields, then descends into inner records. Plans are built once per type and kept.
 */
using System.Collections;
using System.Reflection;

/// <summary>Finds the fields that bear a mark, in a record and in the records it is made of, but not in those it is linked to.</summary>
static class MarkedFields<T> where T : Attribute
{
    sealed record Plan((FieldInfo Field, T Mark)[] Marked, FieldInfo[] Inner)
    {
        public bool Empty => Marked.Length == 0 && Inner.Length == 0;
    }

    /// <summary>
    /// Each T has a dictionary of its own, as the class is generic.
    /// </summary>
    static readonly Dictionary<Type, Plan> Plans = [];

    public static IEnumerable<(object Record, FieldInfo Field, T Mark)> In(object record)
    {
        var plan = Of(record.GetType());
        foreach (var (field, mark) in plan.Marked) yield return (record, field, mark);
        // Null gives nothing, a list its elements, and a single record is wrapped.
        foreach (var field in plan.Inner)
            foreach (var inner in field.GetValue(record) switch { null => Array.Empty<object>(), IList list => list, var one => new[] { one } })
                foreach (var found in In(inner!)) yield return found;
    }

    static Plan Of(Type type)
    {
        if (Plans.TryGetValue(type, out var known)) return known;
        var fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public);
        // A plan is stored only after those of its inner types, so types that contain each other
        // need a Link to end the recursion.
        return Plans[type] = new(
            [.. from field in fields let mark = field.GetCustomAttribute<T>() where mark != null select (field, mark)],
            [.. fields.Where(field => !field.IsDefined(typeof(LinkAttribute)) && RecordIn(field.FieldType) is { } inner && !Of(inner).Empty)]);
    }

    static Type? RecordIn(Type type)
    {
        var inner = type.IsArray ? type.GetElementType()! : type.IsGenericType ? type.GenericTypeArguments[0] : type;
        // The assembly test keeps out strings and library classes.
        return inner.IsClass && inner.Assembly == typeof(BuildingData).Assembly ? inner : null;
    }
}
