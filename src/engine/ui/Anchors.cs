using System.Numerics;

namespace Engine;

/// <summary>A point between two opposite edges of a widget (0 to 1, from the left or from below), and units on from there.</summary>
[Record]
public sealed class Anchor
{
    /// <summary>The parent if there is none.</summary>
    public SceneObject? Target;
    public float Relative, Offset;
}

/// <summary>
/// Ties edges of a widget to any other widgets, wherever those stand in the tree. An edge alone moves it, two opposite ones stretch
/// it. It is in place at the end of the frame in which it appears.
/// </summary>
public sealed class Anchors : Component
{
    static readonly List<Anchors> Living = [];

    public Anchor? Left { get; set; }
    public Anchor? Right { get; set; }
    public Anchor? Bottom { get; set; }
    public Anchor? Top { get; set; }

    protected override void OnEnable() => Living.Add(this);
    protected override void OnDisable() => Living.Remove(this);

    internal static void ApplyAll()
    {
        for (int i = 0; i < Living.Count; i++) Guard.Run(Living[i], static a => a.Apply());
    }

    internal static void Reset() => Living.Clear();

    public void Apply()
    {
        if (Get<Widget>() is not { } widget || Object.Parent is null) return;
        var (x, width) = Span(Where(Left, 0), Where(Right, 0), widget.Width, widget.Pivot.X, Object.Position.X);
        var (y, height) = Span(Where(Bottom, 1), Where(Top, 1), widget.Height, widget.Pivot.Y, Object.Position.Y);
        widget.Size = new(width, height);
        Object.Position = new(x, y, Object.Position.Z);
    }

    static (float At, float Size) Span(float? from, float? to, float size, float pivot, float at)
    {
        if (from is { } a && to is { } b) size = MathF.Round(b - a);
        if (from is { } low) return (low + pivot * size, size);
        return to is { } high ? (high - (1 - pivot) * size, size) : (at, size);
    }

    // In the space of the widget's parent.
    float? Where(Anchor? anchor, int axis)
    {
        if (anchor == null) return null;
        var target = anchor.Target ?? Object.Parent!;
        if (target == null || target.Get<Widget>() is not { } widget) return null;
        var area = widget.Area;
        var point = axis == 0
            ? new Vector3(area.X0 + area.Width * anchor.Relative, area.Center.Y, 0) : new(area.Center.X, area.Y0 + area.Height * anchor.Relative, 0);
        if (!ReferenceEquals(target, Object.Parent)) point = Object.Parent!.ToLocal(target.ToWorld(point));
        return MathF.Round(point[axis], 3) + anchor.Offset;
    }
}
