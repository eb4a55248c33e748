using System.Globalization;

namespace Backend;

/// <summary>A player can save any text into his record, so whatever another player will read passes through here.</summary>
static class PublicText
{
    /// <summary>At most so many letters, without markup, line breaks or marks that turn the writing round.</summary>
    public static string Clean(string? text, int longest)
    {
        string kept = string.Concat((text ?? "").Where(IsPlain).Take(longest));
        bool halved = kept.Length > 0 && char.IsHighSurrogate(kept[^1]);
        return (halved ? kept[..^1] : kept).Trim();
    }

    static bool IsPlain(char letter) => letter is not ('[' or ']') && char.GetUnicodeCategory(letter)
        is not (UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator);
}
