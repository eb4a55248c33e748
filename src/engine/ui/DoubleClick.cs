using System.Numerics;

namespace Engine;

/// <summary>
/// The rule for quick clicks at one place: they are for nothing but what the first one has hit. What has come up, moved there or grown in meanwhile
/// hears none of them, whichever finger it was. It waits only for the time of a double click, however often the player clicks on.
/// </summary>
sealed class DoubleClick
{
    const double Seconds = .4;
    /// <summary>Units around the first click that are the same place. Fingers come down less exactly.</summary>
    const float MouseStrays = 12, FingerStrays = 24;

    object? _picked;
    Vector2 _at;
    int? _held;
    double _until;

    /// <summary>The last press was one too many.</summary>
    public bool IsEcho { get; private set; }

    public bool WouldEcho(Vector2 at, object? picked, int finger) =>
        Time.RealNow < _until && Apart(at) <= (finger == 0 ? MouseStrays : FingerStrays) && !Equals(picked, _picked);

    float Apart(Vector2 at) => Vector2.Distance(at, _at) * Canvas.Height / Screen.Height;

    /// <summary>Before anybody else hears of it.</summary>
    public void Take(InputEvent e)
    {
        bool byMouse = e.Kind <= InputKind.Up;
        if (byMouse && e.Code != 0) return;
        if (e.Kind is InputKind.Down or InputKind.TouchDown)
        {
            var picked = Pointer.PickedAt(e.At);
            IsEcho = WouldEcho(e.At, picked, e.Code);
            if (!IsEcho) (_at, _picked, _held, _until) = (e.At, picked, e.Code, Time.RealNow + Seconds);
        }
        else if (_held == e.Code && e.Kind is InputKind.Move or InputKind.Up or InputKind.TouchMove or InputKind.TouchUp)
        {
            // A drag is no click, and another may begin at the same place.
            bool strayed = Apart(e.At) >= PointerFamily.DragThreshold;
            if (strayed || e.Kind is InputKind.Up or InputKind.TouchUp) (_held, _until) = (null, strayed ? 0 : Time.RealNow + Seconds);
        }
    }

    /// <summary>What lies at or below this path is no longer what was hit.</summary>
    public void Renew(string path)
    {
        if (IsWithin(_picked as string, path)) _picked = this;
    }

    public static bool IsWithin(string? hit, string path) => hit != null && $"{hit}/".StartsWith($"{path}/", StringComparison.Ordinal);
}
