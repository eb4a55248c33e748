using System.Collections;
using System.Reflection;

/// <summary>Finds fields of a kind in a record and in the records it is made of, but not in those it is linked to.</summary>
sealed class FieldFinder<T>(Func<FieldInfo, T?> mark) where T : class
{
    /// <summary>A field, the record that has it, and the field of the outermost record through which it was reached.</summary>
    public sealed record Found(FieldInfo Outer, object Record, FieldInfo Field, T Mark)
    {
        public object? Value => Field.GetValue(Record);
    }

    sealed record Plan((FieldInfo Field, T Mark)[] Marked, FieldInfo[] Inner);

    readonly Dictionary<Type, Plan> _plans = [];

    public IEnumerable<Found> In(object record, FieldInfo? outer = null)
    {
        var plan = Of(record.GetType());
        foreach (var (field, found) in plan.Marked) yield return new(outer ?? field, record, field, found);
        foreach (var field in plan.Inner)
            foreach (var inner in field.GetValue(record) switch { null => Array.Empty<object>(), IList list => list, var one => new[] { one } })
                foreach (var found in In(inner!, outer ?? field)) yield return found;
    }

    // A marked field speaks for all that is in it.
    Plan Of(Type type)
    {
        if (_plans.TryGetValue(type, out var known)) return known;
        var fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public);
        var marked = (from field in fields let found = mark(field) where found != null select (field, found)).ToArray();
        return _plans[type] = new(marked, [.. fields.Where(field => !field.IsDefined(typeof(LinkAttribute)) && mark(field) == null
            && RecordIn(field.FieldType) is { } inner && Of(inner) is not { Marked: [], Inner: [] })]);
    }

    static Type? RecordIn(Type type)
    {
        var inner = type.IsArray ? type.GetElementType()! : type.IsGenericType ? type.GenericTypeArguments[0] : type;
        return inner.IsClass && (inner.Assembly == typeof(BuildingData).Assembly || inner.Assembly == typeof(Item).Assembly) ? inner : null;
    }
}
