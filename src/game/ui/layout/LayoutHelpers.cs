using System.Numerics;
using Engine;

/// <summary>
/// Sets its visible children side by side. It keeps the row that it first found, until <see cref="Clear"/>.
/// </summary>
public class UIContentAlignment : Component
{
    public enum PIVOT { LEFT, CENTER, RIGHT }

    const float Invisible = 1e-6f;

    public PIVOT pivot = PIVOT.CENTER;
    public float space;

    readonly List<Widget> list = [];

    public virtual void Reposition()
    {
        CollectWidgets();
        Align();
    }

    public void Clear() => list.Clear();

    public void CollectWidgets()
    {
        if (list.Count > 0) return;
        list.AddRange(Object.Children.Where(child => child.ActiveInTree).Select(child => child.Get<Widget>())
            .OfType<Widget>()
            .Where(widget => widget.Alpha > Invisible).OrderBy(widget => widget.Object.Position.X));
    }

    public float GetTotalWidth() => list.Sum(widget => widget.Width) + space * Math.Abs(list.Count - 1);

    public float GetStart(float width) => list.Count == 0 ? 0 : pivot switch
    {
        PIVOT.CENTER => -width / 2,
        PIVOT.RIGHT => -width,
        _ => 0,
    };

    public void Align()
    {
        float x = GetStart(GetTotalWidth());
        foreach (var widget in list)
        {
            widget.Object.Position = widget.Object.Position with { X = x + widget.Width / 2 };
            x += widget.Width + space;
        }
    }
}

/// <summary>Sizes a background by the number of entries that are switched on.</summary>
public class UIBackgroundVariableSize : Component
{
    public Sprite background = null!;
    public bool isVertical = true;
    public int default_size, interval_size;
    public List<SceneObject> list = [];

    public int GetActiveCount() => list.Count(entry => entry.Active);

    public void Refresh()
    {
        int size = default_size + interval_size * GetActiveCount();
        if (isVertical) background.Height = size;
        else background.Width = size;
    }
}

/// <summary>
/// Makes its widget, or else its object, as large as the screen. A window has no unsafe edges to keep off.
/// </summary>
public class UIWidgetScale : Component
{
    public Vector2 extend;

    protected override void OnEnable()
    {
        if (Object.GetInParents<Canvas>() == null) return;
        var scale = UITools.Size + extend;
        if (Get<Widget>() is { } sprite) sprite.Size = new((int)scale.X, (int)scale.Y);
        else Object.Scale = new(scale, Object.Scale.Z);
    }
}

/// <summary>Enlarges a picture, in its own proportions, when the screen is wider than it.</summary>
public class UIWidgetRatioScale : Component
{
    protected override void OnEnable()
    {
        if (Get<Widget>() is not { Width: > 0 } widget || UITools.Width <= widget.Width) return;
        widget.Size = new(UITools.Width, (int)(UITools.Width * widget.Height / widget.Width));
    }
}
