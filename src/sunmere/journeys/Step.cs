using System.Numerics;
using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>
/// Marks a static method as a line of a journey: <c>[Step("expect building _ at _")]</c>. Each underscore is a parameter: a text, a number,
/// a pair ("56,25"), a span of time ("90s", "5m", "2h", "1d"), one of an enumeration, or a <see cref="Token"/> as it was written.
/// "500 gold" or "3 coconuts" may stand for "500 of 10002" and "3 of 33018".
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
sealed class StepAttribute(string form) : Attribute
{
    public string[] Form { get; } = form.Split(' ');
}

/// <summary>One word of a line. In quotes it is something the player reads; bare, it is a name.</summary>
readonly record struct Token(string Text, bool Quoted)
{
    public override string ToString() => Quoted ? $"\"{Text}\"" : Text;
}

static partial class Step
{
    [GeneratedRegex("\"(?<quoted>[^\"]*)\"|'(?<bare>[^']*)'|(?<bare>[^\\s\"]+)")]
    private static partial Regex Words { get; }

    /// <summary>Plays one line; of the forms that fit it, the one with the most fixed words. "in Korean ..." is for that language alone.</summary>
    public static void Play(string line)
    {
        var tokens = Words.Matches(line).Select(m => m.Groups["quoted"] is { Success: true } quoted
            ? new Token(quoted.Value, true) : new Token(m.Groups["bare"].Value, false)).ToArray();
        if (tokens is [{ Text: "in", Quoted: false }, var (language, _), .. var then] && Texts.Languages.Contains(language))
        {
            if (Texts.Language != language) return;
            tokens = then;
        }
        if (Played(tokens) || Things.WithIds(tokens) is { } amount && Played(amount)) return;
        var similar = Marked<StepAttribute>.All.Where(s => s.Mark.Form[0] == tokens[0].Text).Select(s => string.Join(' ', s.Mark.Form));
        throw new Refusal($"no step reads like this{(similar.Any() ? "; there are: " + string.Join(" | ", similar) : "")}");
    }

    static bool Played(Token[] tokens)
    {
        foreach (var step in Marked<StepAttribute>.All.OrderByDescending(s => s.Mark.Form.Count(word => word != "_")))
        {
            if (Fit(step, tokens) is not { } values) continue;
            step.Call(values);
            return true;
        }
        return false;
    }

    static object?[]? Fit(Marked<StepAttribute> step, Token[] tokens)
    {
        var form = step.Mark.Form;
        if (form.Length != tokens.Length) return null;
        var parameters = step.Method.GetParameters();
        var values = parameters.Select(p => p.HasDefaultValue ? p.DefaultValue : null).ToArray();
        for (int i = 0, next = 0; i < form.Length; i++)
        {
            if (form[i] != "_" && (tokens[i].Quoted || tokens[i].Text != form[i])) return null;
            if (form[i] == "_" && (values[next] = Read(tokens[i], parameters[next++].ParameterType)) == null) return null;
        }
        return values;
    }

    static object? Read(Token token, Type type)
    {
        string text = token.Text;
        if (type == typeof(Token)) return token;
        if (type == typeof(string)) return text;
        if (token.Quoted) return null;
        if (type == typeof(int) || type == typeof(int?))
            return int.TryParse(text, out int whole) ? whole : null;
        if (type == typeof(float)) return float.TryParse(text, out float number) ? number : null;
        if (type == typeof(Vector2))
            return text.Split(',') is [var a, var b] && float.TryParse(a, out float x) && float.TryParse(b, out float y) ? new Vector2(x, y) : null;
        if (type == typeof(TimeSpan))
            return text.Length > 1 && "smhd".IndexOf(text[^1]) is >= 0 and var unit && double.TryParse(text[..^1], out double count)
                ? TimeSpan.FromSeconds(count * SecondsIn[unit]) : null;
        return Enum.TryParse(type, text, ignoreCase: true, out var value) ? value : null;
    }

    static readonly int[] SecondsIn = [1, 60, 3600, 86400];
}
