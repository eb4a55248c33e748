using System.Collections;
using System.Globalization;
using System.Text;

namespace QelJSON.Types;

/// <summary>A JSON value. As a text it is JSON without white space.</summary>
public abstract class JsonObject
{
    public enum TYPE { ARRAY, DICTONARY, NUMBER, BOOL, STRING, NULL }

    public abstract TYPE Type { get; }

    /// <summary>This value if it is of that kind, else null.</summary>
    public JsonArray? AsArray => this as JsonArray;
    public JsonDictonary? AsDictonary => this as JsonDictonary;
    public JsonNumber? AsNumber => this as JsonNumber;
    public JsonBool? AsBool => this as JsonBool;
    public JsonString? AsString => this as JsonString;
    public JsonNull? AsNull => this as JsonNull;
}

public sealed class JsonArray : JsonObject, IEnumerable<JsonObject>
{
    readonly List<JsonObject> _values = [];

    public override TYPE Type => TYPE.ARRAY;
    public int Count => _values.Count;
    public JsonObject this[int index] => _values[index];
    public void Add(JsonObject value) => _values.Add(value);
    public IEnumerator<JsonObject> GetEnumerator() => _values.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    public override string ToString() => $"[{string.Join(',', _values)}]";
}

/// <summary>Members in the order in which they came.</summary>
public sealed class JsonDictonary : JsonObject, IEnumerable<KeyValuePair<string, JsonObject>>
{
    readonly OrderedDictionary<string, JsonObject> _dict = [];

    public override TYPE Type => TYPE.DICTONARY;
    public int Count => _dict.Count;
    public JsonObject this[string key] => _dict[key];
    public bool Contains(string key) => _dict.ContainsKey(key);
    public void Add(string key, JsonObject value) => _dict.Add(key, value);
    public IEnumerator<KeyValuePair<string, JsonObject>> GetEnumerator() => _dict.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    public override string ToString() => $"{{{string.Join(',', _dict.Select(member => $"\"{JsonString.Escape(member.Key)}\":{member.Value}"))}}}";
}

/// <summary>A number as it is written; it is judged when it is read.</summary>
public sealed class JsonNumber(string value) : JsonObject
{
    public JsonNumber(long value) : this(value.ToString(CultureInfo.InvariantCulture)) { }
    public JsonNumber(float value) : this(value.ToString(CultureInfo.InvariantCulture)) { }
    public JsonNumber(double value) : this(value.ToString(CultureInfo.InvariantCulture)) { }

    public override TYPE Type => TYPE.NUMBER;
    public int IntValue => int.Parse(value, CultureInfo.InvariantCulture);
    public long LongValue => long.Parse(value, CultureInfo.InvariantCulture);
    public ulong ULongValue => ulong.Parse(value, CultureInfo.InvariantCulture);
    public float FloatValue => float.Parse(value, CultureInfo.InvariantCulture);
    public double DoubleValue => double.Parse(value, CultureInfo.InvariantCulture);
    public override string ToString() => value;
}

public sealed class JsonBool(bool value) : JsonObject
{
    public override TYPE Type => TYPE.BOOL;
    public bool Value => value;
    public override string ToString() => value ? "true" : "false";
}

public sealed class JsonNull : JsonObject
{
    public override TYPE Type => TYPE.NULL;
    public override string ToString() => "null";
}

public sealed class JsonString(string value) : JsonObject
{
    const string Escaped = "\b\t\n\f\r\"/\\", Letters = "btnfr\"/\\";

    public override TYPE Type => TYPE.STRING;
    public string Value => value;
    public override string ToString() => $"\"{Escape(value)}\"";

    public static string Escape(string text)
    {
        var escaped = new StringBuilder(text.Length);
        foreach (char letter in text)
        {
            int at = Escaped.IndexOf(letter);
            if (at < 0) escaped.Append(letter);
            else escaped.Append('\\').Append(Letters[at]);
        }
        return escaped.ToString();
    }

    /// <summary>An unknown escape is dropped.</summary>
    public static string UnEscape(string text)
    {
        var plain = new StringBuilder(text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            if (text[i] != '\\') plain.Append(text[i]);
            else if (++i < text.Length && Letters.IndexOf(text[i]) is >= 0 and var at) plain.Append(Escaped[at]);
            else if (i + 4 < text.Length && text[i] == 'u'
                && ushort.TryParse(text.AsSpan(i + 1, 4), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out ushort code))
            {
                plain.Append((char)code);
                i += 4;
            }
        }
        return plain.ToString();
    }
}
