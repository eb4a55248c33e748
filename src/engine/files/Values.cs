/*
 * Turns attribute texts from content files into typed values. Read takes the wanted type and hands
 * the text to the first branch that fits, calling itself again for the inside of a nullable and
 * for the items of a list. The readers for single types can also be called directly, as a
 * component may do in ReadAttribute. Those made of several numbers cut the text at blanks and
 * commas and pass each word through Number, where tokens are replaced. Text that does not fit ends
 * in a FormatException that quotes it; there are no silent defaults.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>A component that understands attributes which are not simply its fields.</summary>
public interface IReadsAttributes
{
    /// <summary>Takes an attribute of the element; false when it has nothing special to do with it.</summary>
    bool ReadAttribute(string name, string text, Values values);
}

/// <summary>Turns texts of content files into values. Tokens of the library stand for numbers and colours.</summary>
public sealed class Values(IReadOnlyDictionary<string, string> tokens)
{
    static readonly char[] Blanks = [' ', ','];

    /// <summary>
    /// Looked up once: text that is no token comes back as it is, and a token's value is not looked
    /// up again.
    /// </summary>
    string Token(string text) => tokens.GetValueOrDefault(text, text);
    static FormatException Bad(string text, string wanted) => new($"'{text}' is not {wanted}");
    static string[] Words(string text) => text.Split(Blanks, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// The invariant culture keeps "0.5" the same number on every machine. The fault quotes the
    /// text as written, not the token's value.
    /// </summary>
    public float Number(string text) =>
        float.TryParse(Token(text), NumberStyles.Float, CultureInfo.InvariantCulture, out float number) ? number : throw Bad(text, "a number or token");

    public float[] Numbers(string text) => [.. Words(text).Select(Number)];

    public bool Truth(string text) => text switch { "true" or "1" => true, "false" or "0" => false, _ => throw Bad(text, "true or false") };

    /// <summary>"x y", or one number for both.</summary>
    public Vector2 Pair(string text) =>
        Numbers(text) switch { [var both] => new(both), [var x, var y] => new(x, y), _ => throw Bad(text, "one or two numbers") };

    /// <summary>
    /// Two numbers leave z at 0, while a single one fills all three: "2" is (2, 2, 2), "2 3" is (2,
    /// 3, 0).
    /// </summary>
    public Vector3 Triple(string text) => Numbers(text) switch
    {
        [var all] => new(all),
        [var x, var y] => new(x, y, 0),
        [var x, var y, var z] => new(x, y, z),
        _ => throw Bad(text, "one to three numbers"),
    };

    /// <summary>A token or RRGGBB, with "*0.5" for half transparent.</summary>
    public Color Color(string text)
    {
        // The factor multiplies the alpha the colour already has: a colour with alpha 0.5 and
        // "*0.5" ends at 0.25. Only the part before the star is looked up as the colour's token;
        // the factor may be a token of its own.
        var (name, alpha) = text.Split('*') is [var n, var a] ? (n, Number(a)) : (text, 1);
        if (!Engine.Color.TryParse(Token(name), out var color)) throw Bad(text, "a colour (RRGGBB) or token");
        return color with { A = color.A * alpha };
    }

    /// <summary>
    /// "4 8" gives top 4, right 8, bottom 4, left 8. Three numbers are refused.
    /// </summary>
    public Edges Edges(string text) => Numbers(text) switch
    {
        [var all] => new(all, all, all, all),
        [var v, var h] => new(v, h, v, h),
        [var top, var right, var bottom, var left] => new(top, right, bottom, left),
        _ => throw Bad(text, "1, 2 (vertical horizontal) or 4 (top right bottom left) numbers"),
    };

    /// <summary>
    /// The two words are matched before numbers, so a token named "fill" or "auto" is not reached
    /// here. "50%" keeps 50, not 0.5.
    /// </summary>
    public Length Length(string text) => text switch
    {
        "fill" => new(Unit.Fill),
        "auto" => default,
        _ when text.EndsWith('%') => new(Unit.Percent, Number(text[..^1])),
        _ => new(Unit.Units, Number(text)),
    };

    /// <summary>"top-left", "right", "center": a point of a rectangle, 0 to 1 from the lower left.</summary>
    public Vector2 Spot(string text)
    {
        // Each word is checked first, because the search below only looks for parts of the text
        // and would let a misspelt word pass. "top-left" gives (0, 1); "right" gives (1, 0.5), as
        // an axis that is not named stays in the middle.
        foreach (var word in text.Split('-'))
            if (word is not ("top" or "bottom" or "left" or "right" or "center")) throw Bad(text, "a place like top-left, right or center");
        return new(text.Contains("left") ? 0 : text.Contains("right") ? 1 : .5f, text.Contains("bottom") ? 0 : text.Contains("top") ? 1 : .5f);
    }

    /// <summary>Keys "time:value", or "time:value:in:out" with slopes; without slopes the curve is smooth. An easing's name serves too.</summary>
    public Curve Curve(string text)
    {
        // An easing becomes 33 keys at times 0, 1/32, 2/32 up to 1, both ends included. The name
        // must match in case.
        if (Enum.TryParse<Ease>(text, out var ease)) return Engine.Curve.Through([.. Enumerable.Range(0, 33).Select(i => (i / 32f, ease.At(i / 32f)))]);
        var keys = Words(text).Select(key => key.Split(':').Select(Number).ToArray()).ToArray();
        if (keys.Length == 0 || keys.Any(key => key.Length is not (2 or 4))) throw Bad(text, "a curve: write time:value for each key");
        if (keys.All(key => key.Length == 2)) return Engine.Curve.Through([.. keys.Select(key => (key[0], key[1]))]);
        // Reached when at least one key has slopes; a key without them then gets 0 for both. "0:0
        // 1:1:2:2" starts flat.
        return new([.. keys.Select(key => new CurveKey(key[0], key[1], key.ElementAtOrDefault(2), key.ElementAtOrDefault(3)))]);
    }

    public Gradient Gradient(string text)
    {
        // Cut at the first colon only; the rest is read by Color, so "1:ff0000*0.5" works.
        var keys = Words(text).Select(key => key.Split(':', 2)).ToArray();
        if (keys.Length == 0 || keys.Any(key => key.Length != 2)) throw Bad(text, "a gradient: write time:colour for each key");
        return new([.. keys.Select(key => (Number(key[0]), Color(key[1])))]);
    }

    /// <summary>Reads a value of any type that can be written as one text.</summary>
    public object? Read(string text, Type type)
    {
        // The order of these tests matters: special types come before the general rules for enums,
        // primitives and Parse, which might otherwise take them.
        if (Nullable.GetUnderlyingType(type) is { } inner) return text == "" ? null : Read(text, inner);
        if (type == typeof(string)) return text;
        if (type == typeof(bool)) return Truth(text);
        if (type == typeof(float)) return Number(text);
        if (type == typeof(Color)) return Color(text);
        if (type == typeof(Vector2)) return Pair(text);
        if (type == typeof(Vector3)) return Triple(text);
        if (type == typeof(Vector4)) return Numbers(text) is [var x, var y, var z, var w] ? new Vector4(x, y, z, w) : throw Bad(text, "four numbers");
        if (type == typeof(Quaternion)) return Turn.FromAngles(Triple(text));
        if (type == typeof(Curve)) return text == "" ? null : Curve(text);
        if (type == typeof(Gradient)) return text == "" ? null : Gradient(text);
        if (type == typeof(FloatRange))
            return Numbers(text) is [var min, var max] ? new FloatRange(min, max) : throw Bad(text, "a lowest and a highest number");
        // A number, or a token that stands for one, goes on to the primitives below; other text is
        // read as names of layers.
        if (type == typeof(uint) && !uint.TryParse(Token(text), out _)) return Mask(text);
        // Flags may be parted by blanks, commas or both: "A, B" becomes "A,,B" and then "A,B", the
        // form Enum.TryParse combines.
        if (type.IsEnum)
            return Enum.TryParse(type, text.Replace(' ', ',').Replace(",,", ","), ignoreCase: true, out var member)
                ? member : throw Bad(text, "one of " + string.Join(", ", Enum.GetNames(type)));
        if (type.IsPrimitive)
        {
            // A value too large for the type, such as 300 for a byte, is reported like a misspelt
            // one.
            try { return Convert.ChangeType(Token(text), type, CultureInfo.InvariantCulture); }
            catch (Exception e) when (e is FormatException or OverflowException) { throw Bad(text, "a whole number that fits"); }
        }
        // Each word is one item, so "1 2" as a list of Vector2 gives (1, 1) and (2, 2), not one
        // pair.
        if (ItemOf(type) is { } item) return List(type, item, Words(text).Select(word => Read(word, item)));
        // Exceptions are not wrapped, so a FormatException from Parse reaches the caller as
        // itself.
        if (type.GetMethod("Parse", [typeof(string)]) is { IsStatic: true } parse)
            return parse.Invoke(null, System.Reflection.BindingFlags.DoNotWrapExceptions, null, [text], null);
        if (Resources.Knows(type))
            return text == "" ? null : Resources.Load(type, text) ?? throw new FormatException($"no {type.Name.ToLowerInvariant()} '{text}' in content/");
        throw new FormatException($"a {type.Name} cannot be written as text");
    }

    static uint Mask(string text)
    {
        // Index 31 counts as an unknown name, except for "Building", which is let through by name.
        foreach (var name in Words(text)) if (name != "Building" && Layers.Index(name) == 31) throw Bad(name, "a layer");
        return Layers.Mask(Words(text));
    }

    /// <summary>The type of the items of an array or list; null for anything else.</summary>
    internal static Type? ItemOf(Type type)
    {
        if (type.IsArray) return type.GetElementType();
        return type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;
    }

    internal static object List(Type type, Type item, IEnumerable<object?> values)
    {
        // The values are read here, so a bad word throws before a collection is made.
        var all = values.ToArray();
        if (type.IsArray)
        {
            var array = Array.CreateInstance(item, all.Length);
            for (int i = 0; i < all.Length; i++) array.SetValue(all[i], i);
            return array;
        }
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (var value in all) list.Add(value);
        return list;
    }
}
