namespace Engine;

/// <summary>
/// On a window or card: its buttons are not for a hand that goes on clicking where it has clicked before they came up, or came back from under
/// something else. Whoever does so has read nothing. Switched off on a button, it leaves that one out.
/// </summary>
public sealed class ReadFirst : Component
{
    int _shown;

    protected override void OnEnable() => _shown = Time.Frame;

    /// <summary>Whether this is a button of a window other than that on which a row of clicks began, or of one that has come up since that frame.</summary>
    internal static bool Guards(SceneObject? hit, ReadFirst? began, int frame) =>
        hit?.GetInParents<Button>() != null && hit.GetInParents<ReadFirst>() is { Running: true } window && (window._shown > frame || began != null && window != began);
}
