namespace Engine;

/// <summary>
/// What an input method is composing: in Korean the last syllable, until the next one begins. Who clicks on OK, looks at another window or presses
/// Ctrl in the middle of it has written it as he sees it. But Windows forgets it then, and so do some input methods of X11, while others hand it over a
/// moment later; with Ctrl or Alt held, SDL takes no text under X11. So the game keeps it each time, and leaves out what comes again.
/// </summary>
public static class Composing
{
    // Nanoseconds from the end of a syllable to the key that has ended it, as SDL tells of them.
    const ulong SameMoment = 100_000_000;

    // What is being composed, and what was, from its end until it is written: if Ctrl has ended it, no text comes.
    static string _now = "", _ended = "";
    static ulong _endedAt;
    // What the game has kept, until something else is composed: it may still come as text.
    static string _kept = "";
    // What X11 goes on showing behind that, though it was kept.
    static string _stale = "";

    /// <summary>The input method shows what it has; nothing, once it has ended or the player has taken it all back.</summary>
    public static void Show(string text, ulong at)
    {
        // The first letter after something was kept tells whether that is still shown.
        if (text == "" || _kept != "" && !(text.Length > _stale.Length && text.EndsWith(_stale, StringComparison.Ordinal))) _stale = "";
        if (text != "") _kept = "";
        if (text.EndsWith(_stale, StringComparison.Ordinal)) text = text[..^_stale.Length];
        if (text == "" && _now != "") (_ended, _endedAt) = (_now, at);
        _now = text;
        Input.Feed(new(InputKind.Compose, Text: text));
    }

    public static void Write(string text)
    {
        bool again = text == _kept;
        _now = _ended = _kept = _stale = "";
        if (!again) Input.Feed(new(InputKind.Text, Text: text));
    }

    /// <summary>Ctrl or Alt is down.</summary>
    public static void Command(ulong at)
    {
        if (_ended != "" && at - _endedAt < SameMoment) Keep(_ended);
    }

    /// <summary>Another window has the focus.</summary>
    public static void Leave()
    {
        if (_now != "") Keep(_now);
    }

    static void Keep(string text)
    {
        Input.Feed(new(InputKind.Text, Text: text));
        Kept(text);
    }

    /// <summary>The field has written it.</summary>
    public static void TakeOver() => Kept(_now);

    // Where an input method of X11 has forgotten it, SDL has not: it shows it behind all that is composed next, until that is written.
    static void Kept(string text) => (_kept, _stale, _now, _ended) = (text, _now + _stale, "", "");
}
