namespace Engine;

/// <summary>
/// On a window, a card or a single button: a click on it is not for a hand that goes on clicking where it has clicked before it came up, or came
/// back from under something else. Whoever does so has read nothing. Switched off on a button, it leaves that one out.
/// </summary>
public sealed class ReadFirst : Component
{
    int _shown;
    double _awake;

    /// <summary>Seconds in which it is for nobody after it has come up: for a card that opens over the next thing to click.</summary>
    public float Rest { get; set; }

    internal bool Rests => Running && Time.RealNow < _awake;

    protected override void OnEnable() => (_shown, _awake) = (Time.Frame, Time.RealNow + Rest);

    /// <summary>What guards the thing that was hit, if that is one to click.</summary>
    internal static ReadFirst? Of<T>(SceneObject? hit) where T : Trigger => hit?.GetInParents<T>() != null ? hit.GetInParents<ReadFirst>() : null;

    /// <summary>Whether this is for no row of clicks that began in that frame, there or on something unguarded.</summary>
    internal bool Refuses(ReadFirst? began, int frame) => Running && (_shown > frame || began != null && began != this);
}
