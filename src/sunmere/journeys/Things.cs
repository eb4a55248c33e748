using Engine;

namespace Sunmere;

/// <summary>Currencies and goods as journeys name them: "500 gold", "3 orange juice", "2 planks".</summary>
static class Things
{
    const int LongestName = 4;

    /// <summary>Ids by the English names, in small letters.</summary>
    static readonly Lazy<Dictionary<string, string>> Ids = new(() =>
    {
        var ids = new Dictionary<string, string>();
        foreach (var line in File.ReadLines(Resources.File("texts/String_Item", ".tsv")!))
            if (line.Split('\t') is [var id, var name, ..]) ids.TryAdd(name.ToLowerInvariant(), id);
        return ids;
    });

    /// <summary>The line with "of" and the id where a name follows a number; null if none does.</summary>
    public static Token[]? WithIds(Token[] line)
    {
        for (int number = 0; number < line.Length - 1; number++)
        {
            if (line[number].Quoted || !int.TryParse(line[number].Text, out _)) continue;
            for (int words = Math.Min(LongestName, line.Length - number - 1); words > 0; words--)
                if (IdOf(line.AsSpan(number + 1, words)) is { } id)
                    return [.. line[..(number + 1)], new("of", false), new(id, false), .. line[(number + 1 + words)..]];
        }
        return null;
    }

    static string? IdOf(ReadOnlySpan<Token> words)
    {
        var name = new List<string>();
        foreach (var word in words)
        {
            if (word.Quoted) return null;
            name.Add(word.Text.ToLowerInvariant());
        }
        string text = string.Join(' ', name);
        return Ids.Value.TryGetValue(text, out var id) || text.EndsWith('s') && Ids.Value.TryGetValue(text[..^1], out id) ? id : null;
    }
}
