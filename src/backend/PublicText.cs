namespace Backend;

/// <summary>A player can save any text into his record, so whatever another player will read passes through here.</summary>
static class PublicText
{
    /// <summary>At most so many letters, without markup, line breaks or marks that turn the writing round.</summary>
    public static string Clean(string? text, int longest) => AsTyped(text?.Replace("[", "").Replace("]", ""), longest);

    /// <summary>The same with its brackets, for what is shown with markup off.</summary>
    public static string AsTyped(string? text, int longest)
    {
        string seen = TextRules.Seen(text ?? "");
        if (seen.Length <= longest) return seen;
        return seen[..(char.IsHighSurrogate(seen[longest - 1]) ? longest - 1 : longest)].Trim();
    }
}
