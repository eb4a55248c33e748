namespace Engine;

/// <summary>
/// On a window, a card or a single button: a click on it is not for a hand that goes on clicking where it has clicked before it came up, or came
/// back from under something else. Whoever does so has read nothing. Switched off on a button, it leaves that one out.
/// </summary>
public sealed class ReadFirst : Component
{
    int _shown;

    protected override void OnEnable() => _shown = Time.Frame;

    /// <summary>What guards the thing that was hit, if that is one to click.</summary>
    internal static ReadFirst? Of<T>(SceneObject? hit) where T : Trigger => hit?.GetInParents<T>() != null ? hit.GetInParents<ReadFirst>() : null;

    /// <summary>Whether this is for no row of clicks that began in that frame, there or on something unguarded.</summary>
    internal bool Refuses(ReadFirst? began, int frame) => Running && (_shown > frame || began != null && began != this);
}
