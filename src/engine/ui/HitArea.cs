using System.Numerics;

namespace Engine;

/// <summary>Lets a widget be hit by the pointer. Code switches it on and off.</summary>
public class HitArea : Component
{
    /// <summary>Zero takes the widget's own rectangle.</summary>
    public Vector2 Size { get; set; }

    /// <summary>Enlarges the area on every side.</summary>
    public float Extra { get; set; }

    /// <summary>How small a button is drawn while it is held. It takes the pointer where it was, or a press on its edge would be lost.</summary>
    internal float Shrunk { get; set; } = 1;

    /// <summary>Of its own widget, or of one that belongs to it and stands out.</summary>
    public Rect Area(Widget widget)
    {
        if (widget.Object != Object) return widget.Area;
        var area = Size == Vector2.Zero ? widget.Area : Rect.Around(widget.Rect.Center, Size);
        return Extra == 0 ? area : area.Grow(Extra);
    }

    // Without a widget it has no place in the order, and no alpha to ask for.
    protected override void Awake()
    {
        if (Object.TreeRoot is not Canvas || Get<Widget>() is not null) return;
        Object.Add(new Widget { Size = Size, Depth = Object.GetInParents<Widget>()?.Depth ?? 0 });
    }
}
