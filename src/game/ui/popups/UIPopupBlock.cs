using Engine;

/// <summary>
/// The dark ground behind a popup. All take the pointer, but only the newest is seen, so that stacked popups do not add up to black.
/// </summary>
public class UIPopupBlock : Component
{
    static readonly List<UIPopupBlock> list = [];

    /// <summary>Whether the popup that opens now lies over another one.</summary>
    public static bool Stacked => list.Count > 1;

    protected override void OnEnable()
    {
        if (list.Count > 0)
        {
            list[^1].Show(false);
            Get<TweenAlpha>()?.Finish();        // it is dark already: fading in would flash
        }
        list.Add(this);
        Show(true);
    }

    protected override void OnDisable()
    {
        list.Remove(this);
        if (list.Count > 0) list[^1].Show(true);
    }

    void Show(bool on)
    {
        if (Get<Sprite>() is { } sprite) sprite.Solid = on;
    }
}
