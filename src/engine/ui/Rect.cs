using System.Numerics;

namespace Engine;

/// <summary>A rectangle; y points up.</summary>
public readonly record struct Rect(float X0, float Y0, float X1, float Y1)
{
    public static readonly Rect Everything = new(-1e6f, -1e6f, 1e6f, 1e6f);
    /// <summary>What joins with anything to give that.</summary>
    public static readonly Rect Nothing = new(1e6f, 1e6f, -1e6f, -1e6f);

    public float Width => X1 - X0;
    public float Height => Y1 - Y0;
    public bool Empty => X1 <= X0 || Y1 <= Y0;
    public Vector2 Size => new(X1 - X0, Y1 - Y0);
    public Vector2 Center => new((X0 + X1) / 2, (Y0 + Y1) / 2);

    public static Rect Around(Vector2 center, Vector2 size) =>
        new(center.X - size.X / 2, center.Y - size.Y / 2, center.X + size.X / 2, center.Y + size.Y / 2);

    public bool Contains(Vector2 p) => p.X >= X0 && p.X < X1 && p.Y >= Y0 && p.Y < Y1;
    public bool Contains(Rect r) => r.X0 >= X0 && r.X1 <= X1 && r.Y0 >= Y0 && r.Y1 <= Y1;
    public bool Meets(Rect r) => r.X0 < X1 && r.X1 > X0 && r.Y0 < Y1 && r.Y1 > Y0;
    public Rect Cut(Rect r) => new(MathF.Max(X0, r.X0), MathF.Max(Y0, r.Y0), MathF.Min(X1, r.X1), MathF.Min(Y1, r.Y1));
    public Rect Join(Rect r) => new(MathF.Min(X0, r.X0), MathF.Min(Y0, r.Y0), MathF.Max(X1, r.X1), MathF.Max(Y1, r.Y1));
    public Rect Move(Vector2 by) => new(X0 + by.X, Y0 + by.Y, X1 + by.X, Y1 + by.Y);
    public Rect Grow(float by) => new(X0 - by, Y0 - by, X1 + by, Y1 + by);

    /// <summary>The part that is filled one way, 0 to 1.</summary>
    public Rect Filled(FillWay way, float amount) => way switch
    {
        FillWay.Right => this with { X1 = X0 + Width * amount },
        FillWay.Left => this with { X0 = X1 - Width * amount },
        FillWay.Up => this with { Y1 = Y0 + Height * amount },
        FillWay.Down => this with { Y0 = Y1 - Height * amount },
        _ => this,
    };
}
