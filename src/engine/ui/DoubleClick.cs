using System.Numerics;

namespace Engine;

/// <summary>
/// The rule for quick clicks at one place: they are for nothing but what the first one has hit. What has come up, moved there or grown in meanwhile
/// hears none of them, whichever finger it was. It waits only for the time of a double click, however often the player clicks on; the buttons of a
/// window that has come up wait until he pauses or goes elsewhere (<see cref="ReadFirst"/>).
/// </summary>
sealed class DoubleClick
{
    const float Seconds = .4f;
    /// <summary>Whoever clicks twice a second goes on clicking.</summary>
    const float LongestRest = .7f;
    /// <summary>A frame that takes longer counts as so many: what it brings up has not been seen before it ends.</summary>
    const float LongestFrame = .04f;
    /// <summary>So much of a picture's time can count as a pause: while one takes longer, he sees nothing new, and clicks on.</summary>
    const float LongestPicture = .3f;
    /// <summary>Units around the first click that are the same place. Fingers come down less exactly, and a hand that clicks on drifts.</summary>
    const float MouseStrays = 12, FingerStrays = 24, Drift = 28;

    object? _picked;
    // Of the first click, and of the last.
    Vector2 _at, _last;
    int? _held;
    float _left, _goesOn;
    // Of the first button that the row of clicks has hit, and the frame in which it began. Whoever has closed a window by a click beside it means what
    // lies there.
    ReadFirst? _window;
    int _began;

    /// <summary>The last press was one too many.</summary>
    public bool IsEcho { get; private set; }
    /// <summary>The last press was the second one on the same thing.</summary>
    public bool IsSecond { get; private set; }

    public bool WouldEcho(Vector2 at, int finger) =>
        Follows(at, finger) && !Equals(Pointer.PickedAt(at), _picked)
        || ReadFirst.Of<Trigger>(Pointer.HitInWindow(at)) is { } guard && (guard.Rests || GoesOn(at) && guard.Refuses(_window, _began));

    bool Follows(Vector2 at, int finger) => _left > 0 && Apart(at, _at) <= (finger == 0 ? MouseStrays : FingerStrays);
    bool GoesOn(Vector2 at) => _goesOn > 0 && Apart(at, _last) <= Drift;

    static float Apart(Vector2 at, Vector2 from) => Vector2.Distance(at, from) * Canvas.Height / Screen.Height;

    public void Step()
    {
        _left -= MathF.Min(Time.RealDelta, LongestFrame);
        // Once a picture. All that time lies before the clicks that are read now.
        _goesOn -= MathF.Min(Time.InputDelta, LongestPicture);
    }

    /// <summary>Before anybody else hears of it.</summary>
    public void Take(InputEvent e)
    {
        bool byMouse = e.Kind <= InputKind.Up;
        if (byMouse && e.Code != 0) return;
        if (e.Kind is InputKind.Down or InputKind.TouchDown)
        {
            IsEcho = WouldEcho(e.At, e.Code);
            IsSecond = !IsEcho && Follows(e.At, e.Code);
            if (!GoesOn(e.At)) (_window, _began) = (ReadFirst.Of<Button>(Pointer.HitInWindow(e.At)), Time.Frame);
            else if (_window == null && !IsEcho) _window = ReadFirst.Of<Button>(Pointer.HitInWindow(e.At));
            if (!IsEcho) (_at, _picked, _held, _left) = (e.At, Pointer.PickedAt(e.At), e.Code, Seconds);
            (_last, _goesOn) = (e.At, LongestRest);
        }
        else if (_held == e.Code && e.Kind is InputKind.Move or InputKind.Up or InputKind.TouchMove or InputKind.TouchUp)
        {
            // A drag is no click, and another may begin at the same place.
            bool strayed = Apart(e.At, _at) >= PointerFamily.DragThreshold;
            if (strayed || e.Kind is InputKind.Up or InputKind.TouchUp) (_held, _left) = (null, strayed ? 0 : Seconds);
        }
    }

    /// <summary>What lies at or below this path is no longer what was hit.</summary>
    public void Renew(string path)
    {
        if (IsWithin(_picked as string, path)) _picked = this;
    }

    public static bool IsWithin(string? hit, string path) => hit != null && $"{hit}/".StartsWith($"{path}/", StringComparison.Ordinal);
}
