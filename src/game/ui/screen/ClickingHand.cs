using System.Numerics;
using Engine;

/// <summary>Where the mouse or a finger clicks. It counts as there for as long as another click may follow at the same place.</summary>
public class ClickingHand : Component
{
    const float StrayPixels = 10;
    const double LongestPause = 1.5;

    static double _until;
    static int _since;

    public static Vector2 At { get; private set; }
    /// <summary>The window or card that its last click was on.</summary>
    public static UIStepsAside? On { get; private set; }

    /// <summary>Whether it has clicked at this place from before that frame until now.</summary>
    public static bool IsThereSince(int frame) => _since <= frame && Time.RealNow < _until;

    protected override void Update()
    {
        foreach (var touch in Input.Touches)
        {
            bool isThere = Time.RealNow < _until && Vector2.Distance(touch.Position, At) < StrayPixels;
            if (touch.Phase == TouchPhase.Began)
            {
                if (!isThere) _since = Time.Frame;
                At = touch.Position;
                On = WindowUnder(touch.Finger);
                isThere = true;
            }
            _until = isThere ? Time.RealNow + LongestPause : 0;
        }
        if (Pointer.Scheme == InputScheme.Mouse && Vector2.Distance(Input.Mouse, At) > StrayPixels) _until = 0;
    }

    static UIStepsAside? WindowUnder(int finger) =>
        Pointer.Ui.Contacts.FirstOrDefault(contact => contact.Finger == finger) is { Over: { } over } ? over.GetInParents<UIStepsAside>() : null;
}
