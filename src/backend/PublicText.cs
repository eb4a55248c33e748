using System.Globalization;

namespace Backend;

/// <summary>A player can save any text into his record, so whatever another player will read passes through here.</summary>
static class PublicText
{
    /// <summary>At most so many letters, without markup, line breaks or marks that turn the writing round.</summary>
    public static string Clean(string? text, int longest) => Keep(text, longest, letter => letter is not ('[' or ']'));

    /// <summary>The same with its brackets, for what is shown with markup off.</summary>
    public static string AsTyped(string? text, int longest) => Keep(text, longest, _ => true);

    static string Keep(string? text, int longest, Func<char, bool> isWanted)
    {
        string kept = string.Concat((text ?? "").Where(letter => IsPlain(letter) && isWanted(letter)).Take(longest));
        bool halved = kept.Length > 0 && char.IsHighSurrogate(kept[^1]);
        return (halved ? kept[..^1] : kept).Trim();
    }

    static bool IsPlain(char letter) => char.GetUnicodeCategory(letter) is not
        (UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator);
}
