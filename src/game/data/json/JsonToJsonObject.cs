using QelJSON.Types;

namespace QelJSON.Convert.Helper;

/// <summary>Reads one JSON text. A comma before a closing bracket is let pass; what follows the first value is not looked at.</summary>
sealed class JsonToJsonObject(string text)
{
    const int Deepest = 256;

    int _at, _depth;

    public static JsonObject Convert(string json_string) => new JsonToJsonObject(json_string).Read();

    JsonObject Read() => Next() is '[' or '{' ? Value() : throw new FormatException("unhandled json start character");

    // The next letter that is no white space, not yet taken.
    char Next()
    {
        while (_at < text.Length && text[_at] is '\t' or '\n' or '\f' or '\r' or ' ') _at++;
        return _at < text.Length ? text[_at] : throw new FormatException("The JSON text ends too early.");
    }

    JsonObject Value()
    {
        if (_depth++ > Deepest) throw new FormatException("The JSON text is nested too deeply.");
        JsonObject value = Next() switch
        {
            '[' => Array(),
            '{' => Dictonary(),
            '"' => new JsonString(String()),
            '-' or >= '0' and <= '9' => Number(),
            'n' => Word("null", new JsonNull(), "unhandled null string"),
            't' => Word("true", new JsonBool(true), "unhandled boolean string"),
            'f' => Word("false", new JsonBool(false), "unhandled boolean string"),
            var other => throw new FormatException($"unhandled character {other}"),
        };
        _depth--;
        return value;
    }

    JsonArray Array()
    {
        var array = new JsonArray();
        for (_at++; Next() != ']'; Separator(']')) array.Add(Value());
        _at++;
        return array;
    }

    JsonDictonary Dictonary()
    {
        var all = new JsonDictonary();
        for (_at++; Next() != '}'; Separator('}'))
        {
            string? key = Next() == '"' ? String() : null;
            if (key == null || Next() != ':') throw new FormatException("unhandled character in dictonary");
            _at++;
            all.Add(key, Value());
        }
        _at++;
        return all;
    }

    void Separator(char end)
    {
        if (Next() == ',') _at++;
        else if (Next() != end) throw new FormatException($"unhandled character {Next()}");
    }

    string String()
    {
        int start = ++_at;
        for (; _at < text.Length && text[_at] != '"'; _at++) if (text[_at] == '\\') _at++;
        if (_at >= text.Length) throw new FormatException("The JSON text ends too early.");
        return JsonString.UnEscape(text[start.._at++]);
    }

    JsonNumber Number()
    {
        int start = _at;
        while (_at < text.Length && text[_at] is '+' or '-' or '.' or 'E' or 'e' or >= '0' and <= '9') _at++;
        return new(text[start.._at]);
    }

    JsonObject Word(string word, JsonObject value, string otherwise)
    {
        if (string.CompareOrdinal(text, _at, word, 0, word.Length) != 0) throw new FormatException(otherwise);
        _at += word.Length;
        return value;
    }
}
