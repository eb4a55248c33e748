using System.Numerics;

namespace Engine;

/// <summary>A box along the axes.</summary>
public readonly record struct Bounds(Vector3 Low, Vector3 High)
{
    public static readonly Bounds Nothing = new(new(1e6f), new(-1e6f));

    public bool Empty => High.X < Low.X;
    public Vector3 Center => (Low + High) / 2;
    public Vector3 Size => High - Low;
    /// <summary>The ground below it, as x and z.</summary>
    public Rect Floor => new(Low.X, Low.Z, High.X, High.Z);

    /// <summary>One of the eight corners.</summary>
    public Vector3 this[int corner] =>
        new((corner & 1) == 0 ? Low.X : High.X, (corner & 2) == 0 ? Low.Y : High.Y, (corner & 4) == 0 ? Low.Z : High.Z);

    public Bounds With(Vector3 point) => new(Vector3.Min(Low, point), Vector3.Max(High, point));
    public Bounds Join(Bounds other) => new(Vector3.Min(Low, other.Low), Vector3.Max(High, other.High));
    public Bounds Grow(float by) => new(Low - new Vector3(by), High + new Vector3(by));
    public bool Meets(Bounds other) => Vector3.LessThanOrEqualAll(Low, other.High) && Vector3.LessThanOrEqualAll(other.Low, High);

    /// <summary>The box around this one after it was moved, turned and stretched.</summary>
    public Bounds Moved(in Matrix4x4 to)
    {
        if (Empty) return this;
        var (low, high) = Boxes.Moved(Low, High, to);
        return new(low, high);
    }
}
