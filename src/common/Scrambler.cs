namespace Common;

/// <summary>
/// How a request can be made unreadable at a glance. Whoever wants to read it can, so it protects nothing. A request has only ASCII letters,
/// and the offset leaves them that, so the text arrives as it was sent.
/// </summary>
public static class Scrambler
{
    const int Offset = 1;

    public static string Encrypt(string text) => Turn(text, Offset);
    public static string Decrypt(string text) => Turn(text, -Offset);

    /// <summary>It begins with what was the end of a JSON object. No JSON text does.</summary>
    public static bool IsScrambled(string body) => body.StartsWith((char)('}' + Offset));

    static string Turn(string text, int offset)
    {
        var turned = new char[text.Length];
        for (int i = 0; i < text.Length; i++) turned[^(i + 1)] = (char)(text[i] + offset);
        return new(turned);
    }
}
