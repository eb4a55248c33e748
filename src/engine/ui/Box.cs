using System.Numerics;

namespace Engine;

public enum Unit { Auto, Units, Percent, Fill }

/// <summary>A width or height: a number of units, a share of the parent, all there is, or what the content needs.</summary>
public readonly record struct Length(Unit Unit, float Value = 0)
{
    /// <summary>The length in units; no number while the content decides.</summary>
    public float In(float room) => Unit switch { Unit.Units => Value, Unit.Percent => room * Value / 100, Unit.Fill => room, _ => float.NaN };
}

public readonly record struct Edges(float Top, float Right, float Bottom, float Left)
{
    public float Across => Left + Right;
    public float Along => Top + Bottom;
}

/// <summary>
/// Where a file wants a widget in its parent. The rules are applied when the file is loaded and when the parent changes size.
/// What code has moved or resized since then stays as it is; only the children of a <see cref="Flow"/> are always placed again.
/// </summary>
[Record]
public sealed class Box
{
    public Length Width, Height;
    /// <summary>Distances from the parent's edges.</summary>
    public float? Left, Right, Top, Bottom;
    /// <summary>A shift as code sees it: right and up.</summary>
    public float? X, Y;
    /// <summary>The same point of parent and widget; 0, 0 is the lower left corner.</summary>
    public Vector2? At;
    /// <summary>Share of the room that is left in a row or column.</summary>
    public float Grow;
    /// <summary>Not part of the parent's flow.</summary>
    public bool Free;
    /// <summary>Room around the content.</summary>
    public Edges Pad;

    // As the rules last set them; a difference means that code has taken over.
    [Authored] internal Vector2? GivenPlace;
    [Authored] internal Vector2 GivenSize;

    public bool IsAuto => Width.Unit == Unit.Auto || Height.Unit == Unit.Auto;
    internal bool Placed => Free || Left != null || Right != null || Top != null || Bottom != null || At != null || X != null || Y != null;
}

public enum FlowWay { Row, Column, Grid }
public enum Place { Start, Center, End, Fill, Between }

/// <summary>
/// Lays out the widgets below its object in a row, a column or a grid. Inactive ones take no room, transparent ones do. Switched
/// off, it leaves them where code puts them.
/// </summary>
public sealed class Flow : Component
{
    public FlowWay Way { get; set; }
    public Vector2 Gap { get; set; }
    /// <summary>Across a row or column.</summary>
    public Place Align { get; set; } = Place.Center;
    /// <summary>Along it; in a grid, "Fill" stretches the cells.</summary>
    public Place Justify { get; set; }
    /// <summary>Cells a line of a grid; 0 takes as many as fit.</summary>
    public int Columns { get; set; }
    /// <summary>The size of a grid's cell; zero takes that of the first child.</summary>
    public Vector2 Cell { get; set; }

    internal bool IsRow => Way == FlowWay.Row;

    /// <summary>The part of a size along the row or column, and the part across it.</summary>
    internal float Along(Vector2 size) => IsRow ? size.X : size.Y;
    internal float Across(Vector2 size) => IsRow ? size.Y : size.X;
    internal Length Along(Box box) => IsRow ? box.Width : box.Height;
    internal Length Across(Box box) => IsRow ? box.Height : box.Width;
    internal Vector2 Size(float along, float across) => IsRow ? new(along, across) : new(across, along);

    /// <summary>Places the children before this returns.</summary>
    public void LayoutNow()
    {
        if (Get<Widget>() is { } widget) Layout.Refresh(widget);
    }

    internal void Touch()
    {
        if (Enabled) Get<Widget>()?.TouchLayout();
    }

    protected internal override void OnChildrenChanged() => Touch();
}
