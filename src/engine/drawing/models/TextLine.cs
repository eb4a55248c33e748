using System.Globalization;

namespace Engine;

/// <summary>One line of a model or map: a word, loose arguments, key=value options, and the lines indented below it.</summary>
sealed class TextLine(string file, int number)
{
    public string Word { get; private set; } = "";
    public int Number => number;
    public List<string> Args { get; } = [];
    public Dictionary<string, string> Options { get; } = [];
    public List<TextLine> Children { get; } = [];

    /// <summary>An option that stands in the line more than once.</summary>
    public string? Doubled { get; private set; }

    public Fault Fault(string text) => new(file, number, "", text);
    public string Arg(int index) => index < Args.Count ? Args[index] : throw new FormatException($"a value is missing after '{Word}'");

    public static float Parse(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            ? value
            : throw new FormatException($"'{text}' is not a number");

    public static float[] ParseList(string text) => [.. text.Split(',').Select(Parse)];

    /// <summary>Reads a text into a tree by indentation. "# " starts a comment; quotes keep the blanks of a value.</summary>
    public static TextLine Read(string file, string text)
    {
        var root = new TextLine(file, 1);
        var open = new Stack<(int Indent, TextLine Line)>([(-1, root)]);
        foreach (var (index, raw) in text.Split('\n').Index())
        {
            var whole = raw.TrimEnd();
            if (whole.IndexOf("# ", StringComparison.Ordinal) is >= 0 and var cut) whole = whole[..cut].TrimEnd();
            var body = whole.TrimStart();
            if (body is "" or "#") continue;
            var line = new TextLine(file, index + 1);
            foreach (var token in Tokens(body)) line.Take(token);
            int indent = whole.Length - body.Length;
            while (open.Peek().Indent >= indent) open.Pop();
            open.Peek().Line.Children.Add(line);
            open.Push((indent, line));
        }
        return root;
    }

    void Take(string token)
    {
        int equals = token.IndexOf('=');
        if (Word == "") Word = token;
        else if (equals <= 0) Args.Add(token);
        else if (!Options.TryAdd(token[..equals], token[(equals + 1)..])) Doubled = token[..equals];
    }

    static IEnumerable<string> Tokens(string body)
    {
        bool quoted = false;
        for (int i = 0, start = 0; i <= body.Length; i++)
        {
            if (i < body.Length && body[i] == '"') quoted = !quoted;
            if (i < body.Length && (quoted || body[i] != ' ')) continue;
            if (i > start) yield return body[start..i].Replace("\"", "");
            start = i + 1;
        }
    }
}

/// <summary>Arithmetic in values: numbers, $parameters, '^' (top of the part before), + - * / and brackets.</summary>
ref struct Sum(string text, Func<string, string> parameter, float top, int depth)
{
    int _at;

    public static float Of(string text, Func<string, string> parameter, float top, int depth = 0)
    {
        if (float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float plain)) return plain;
        if (depth > 16) throw new FormatException($"'{text}' is made of itself");
        var sum = new Sum(text, parameter, top, depth);
        float value = sum.Terms();
        return sum._at == text.Length ? value : throw new FormatException($"cannot work out '{text}'");
    }

    readonly char Next => _at < text.Length ? text[_at] : '\0';

    float Terms()
    {
        float value = Factors();
        while (Next is '+' or '-') value = text[_at++] == '+' ? value + Factors() : value - Factors();
        return value;
    }

    float Factors()
    {
        float value = Atom();
        while (Next is '*' or '/') value = text[_at++] == '*' ? value * Atom() : value / Atom();
        return value;
    }

    float Atom()
    {
        if (Skip('-')) return -Atom();
        if (Skip('^')) return top;
        if (Skip('('))
        {
            float inner = Terms();
            return Skip(')') ? inner : throw new FormatException($"a bracket stays open in '{text}'");
        }
        bool named = Skip('$');
        int start = _at;
        while (char.IsLetterOrDigit(Next) || Next is '.' or '_') _at++;
        var word = text[start.._at];
        return named ? Of(parameter(word), parameter, top, depth + 1) : TextLine.Parse(word);
    }

    bool Skip(char sign)
    {
        if (Next != sign) return false;
        _at++;
        return true;
    }
}
