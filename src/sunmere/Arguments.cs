using System.Globalization;

namespace Sunmere;

/// <summary>What was typed after ./play: names, options ("size=1920x1080") and flags ("--window"). Leading dashes are optional on options.</summary>
sealed class Arguments
{
    readonly Dictionary<string, string> _options = [];

    public Arguments(IEnumerable<string> typed)
    {
        foreach (var one in typed)
        {
            if (one.Split('=', 2) is [var key, var value] && IsName(key)) _options[key.TrimStart('-')] = value;
            else if (one.StartsWith("--")) _options[one[2..]] = "";
            else Names.Add(one);
        }
    }

    // What a host says to his players may hold a "=" too.
    static bool IsName(string key) => key != "" && key.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_');

    public List<string> Names { get; } = [];

    /// <summary>The options and flags as they can be typed again.</summary>
    public IEnumerable<string> Options => _options.Select(o => o.Value == "" ? $"--{o.Key}" : $"{o.Key}={o.Value}");

    public string? this[string option] => _options.GetValueOrDefault(option);

    public bool Has(string flag) => _options.ContainsKey(flag);

    /// <summary>Whether a flag was given, with or without dashes; it is no longer among the names then.</summary>
    public bool Take(string flag) => Names.Remove(flag) | Has(flag);

    public string? TakeFirst()
    {
        if (Names is not [var first, ..]) return null;
        Names.RemoveAt(0);
        return first;
    }

    public float Number(string option, float otherwise) =>
        this[option] is not { } text ? otherwise
        : float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number
        : throw new Refusal($"{option}={text}: that is not a number.");

    public (int Width, int Height) Size => SizeOf(this["size"] ?? "1280x720");

    public static (int Width, int Height) SizeOf(string text) =>
        text.Split('x') is [var w, var h] && int.TryParse(w, out int width) && int.TryParse(h, out int height) && width > 0 && height > 0
            ? (width, height) : throw new Refusal($"'{text}' is not a size such as 1280x720.");
}
