using Engine;

/// <summary>
/// The dark ground behind a popup. All take the pointer, but only the foremost is seen, so that stacked popups do not add up to black.
/// </summary>
public class UIPopupBlock : Component
{
    /// <summary>From back to front.</summary>
    static readonly List<UIPopupBlock> list = [];

    int _layer;

    /// <summary>Whether the popup that opens now lies over another one.</summary>
    public static bool Stacked => list.Count > 1;

    protected override void OnEnable()
    {
        // What opens is the foremost of its layer, but may lie under a dialog that was there before.
        _layer = UIPopupRoot.LayerOf(Object);
        if (list.Count > 0) Get<TweenAlpha>()?.Finish();        // it is dark already: fading in would flash
        list.Insert(list.FindLastIndex(other => other._layer <= _layer) + 1, this);
        ShowForemost();
    }

    protected override void OnDisable()
    {
        list.Remove(this);
        ShowForemost();
    }

    static void ShowForemost()
    {
        foreach (var block in list) if (block.Get<Sprite>() is { } ground) ground.Solid = block == list[^1];
    }
}
