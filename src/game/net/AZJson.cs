using System.Collections;
using System.Globalization;
using System.Text;

namespace AzureClient;

/// <summary>
/// JSON text to plain values and back. An object is an ordered map, an array a list of objects, a number a double; only a whole number too
/// long for a double to carry (ticks, bit sets) is a long. The reader is lenient, the writer compact and pure ASCII.
/// </summary>
public static class AZJson
{
    const string Escaped = "\b\t\n\f\r\"\\", Letters = "btnfr\"\\";

    /// <summary>The first whole number that the fifteen written digits of a double cannot hold.</summary>
    internal const long Exact = 1_000_000_000_000_000;

    /// <exception cref="FormatException">The text ends too early, has a broken escape or is nested too deeply.</exception>
    public static object? From(string? json) => json == null ? null : Parser.Parse(json);
    public static string To(object? obj) => Serializer.Serialize(obj);

    public sealed class Parser(string json)
    {
        const string WHITE_SPACE = " \t\n\r", WORD_BREAK = WHITE_SPACE + "{}[],:\"";
        const int Deepest = 128;

        enum TOKEN { NONE, CURLY_OPEN, CURLY_CLOSE, SQUARED_OPEN, SQUARED_CLOSE, COLON, COMMA, STRING, NUMBER, TRUE, FALSE, NULL }

        int _at;

        public static object? Parse(string jsonString)
        {
            var parser = new Parser(jsonString);
            return parser.ParseByToken(parser.NextToken(), 0);
        }

        // A mark is taken with its token; a number is left for ParseNumber.
        TOKEN NextToken()
        {
            if (_at >= json.Length) throw new FormatException("The JSON text ends too early.");
            while (_at < json.Length && WHITE_SPACE.Contains(json[_at])) _at++;
            if (_at == json.Length) return TOKEN.NONE;
            if (json[_at] is '-' or 'I' or 'N' or >= '0' and <= '9') return TOKEN.NUMBER;
            if ("{}[]:,\"".IndexOf(json[_at]) is >= 0 and var mark)
            {
                _at++;
                return TOKEN.CURLY_OPEN + mark;
            }
            return Word() switch { "true" => TOKEN.TRUE, "false" => TOKEN.FALSE, "null" => TOKEN.NULL, _ => TOKEN.NONE };
        }

        ReadOnlySpan<char> Word()
        {
            int start = _at;
            while (_at < json.Length && !WORD_BREAK.Contains(json[_at])) _at++;
            return json.AsSpan(start, _at - start);
        }

        object? ParseByToken(TOKEN token, int depth) => token switch
        {
            _ when depth > Deepest => throw new FormatException("The JSON text is nested too deeply."),
            TOKEN.CURLY_OPEN => ParseObject(depth + 1),
            TOKEN.SQUARED_OPEN => ParseArray(depth + 1),
            TOKEN.STRING => ParseString(),
            TOKEN.NUMBER => ParseNumber(),
            TOKEN.TRUE => true,
            TOKEN.FALSE => false,
            _ => null,
        };

        OrderedDictionary<string, object?>? ParseObject(int depth)
        {
            var map = new OrderedDictionary<string, object?>();
            for (TOKEN token; (token = NextToken()) != TOKEN.CURLY_CLOSE;)
            {
                if (token == TOKEN.COMMA) continue;
                if (token != TOKEN.STRING) return null;
                var name = ParseString();
                if (NextToken() != TOKEN.COLON) return null;
                map[name] = ParseByToken(NextToken(), depth);
            }
            return map;
        }

        List<object?>? ParseArray(int depth)
        {
            var list = new List<object?>();
            for (TOKEN token; (token = NextToken()) != TOKEN.SQUARED_CLOSE;)
            {
                if (token == TOKEN.NONE) return null;
                if (token != TOKEN.COMMA) list.Add(ParseByToken(token, depth));
            }
            return list;
        }

        string ParseString()
        {
            var text = new StringBuilder();
            while (_at < json.Length && json[_at++] is not '"' and var letter)
            {
                if (letter != '\\') text.Append(letter);
                else if (_at < json.Length) Unescape(json[_at++], text);
            }
            return text.ToString();
        }

        void Unescape(char letter, StringBuilder text)
        {
            if (letter == '/') text.Append(letter);
            else if (Letters.IndexOf(letter) is >= 0 and var known) text.Append(Escaped[known]);
            else if (letter == 'u')
            {
                if (_at + 4 > json.Length) throw new FormatException("The JSON text ends inside an escape.");
                text.Append((char)ushort.Parse(json.AsSpan(_at, 4), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture));
                _at += 4;
            }
        }

        object ParseNumber()
        {
            var word = Word();
            if (long.TryParse(word, CultureInfo.InvariantCulture, out long whole) && whole is >= Exact or <= -Exact) return whole;
            return double.TryParse(word, NumberStyles.Float | NumberStyles.AllowTrailingSign, CultureInfo.InvariantCulture, out double number)
                ? number : 0d;
        }
    }

    public sealed class Serializer
    {
        readonly StringBuilder builder = new();

        public static string Serialize(object? obj)
        {
            var serializer = new Serializer();
            serializer.SerializeValue(obj);
            return serializer.builder.ToString();
        }

        void SerializeValue(object? value)
        {
            switch (value)
            {
                case IAZData data: SerializeValue(data.BaseData); break;
                case null: builder.Append("null"); break;
                case bool truth: builder.Append(truth ? "true" : "false"); break;
                case IDictionary map: SerializeObject(map); break;
                case IList list: SerializeArray(list); break;
                case double number: builder.Append(CultureInfo.InvariantCulture, $"{number:G15}"); break;
                case float number: builder.Append(CultureInfo.InvariantCulture, $"{number:G7}"); break;
                case sbyte or byte or short or ushort or int or uint or long or ulong or decimal:
                    builder.Append(CultureInfo.InvariantCulture, $"{value}");
                    break;
                default: SerializeString(value.ToString() ?? ""); break;
            }
        }

        void SerializeObject(IDictionary map)
        {
            int start = builder.Append('{').Length;
            foreach (DictionaryEntry member in map)
            {
                if (builder.Length > start) builder.Append(',');
                SerializeString($"{member.Key}");
                builder.Append(':');
                SerializeValue(member.Value);
            }
            builder.Append('}');
        }

        void SerializeArray(IList list)
        {
            int start = builder.Append('[').Length;
            foreach (var element in list)
            {
                if (builder.Length > start) builder.Append(',');
                SerializeValue(element);
            }
            builder.Append(']');
        }

        void SerializeString(string text)
        {
            builder.Append('"');
            foreach (char letter in text)
            {
                if (Escaped.IndexOf(letter) is >= 0 and var known) builder.Append('\\').Append(Letters[known]);
                else if (letter is >= ' ' and <= '~') builder.Append(letter);
                else builder.Append($"\\u{(int)letter:x4}");
            }
            builder.Append('"');
        }
    }
}
