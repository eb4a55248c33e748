using Engine;

/// <summary>The texts of content/texts in the player's language. A key without a text shows itself.</summary>
public static class Localization
{
    public static string Get(string key) => Texts.Get(key);
    public static string Format(string key, params ReadOnlySpan<object?> values) => KoreanParticles.Settle(string.Format(Texts.Get(key), values));
}
