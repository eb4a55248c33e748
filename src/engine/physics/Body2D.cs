using System.Numerics;

namespace Engine;

/// <summary>
/// A flat shape in the x and y of the world: an upright box with round corners, so also a circle or a capsule. It moves
/// and
/// scales with its object, but does not turn, and nothing pushes it.
/// </summary>
/// <remarks>The object of a <see cref="Sensor"/> hears "OnTriggerEnter" with the other body, once for each
/// meeting.</remarks>
public sealed class Body2D : Component
{
    static readonly List<Body2D> All = [], Met = [];

    readonly List<Body2D> _touching = [];

    public Vector2 Centre { get; set; }
    /// <summary>The box, without the radius that goes around it.</summary>
    public Vector2 Size { get; set; }
    public float Radius { get; set; }
    public bool Sensor { get; set; }

    protected override void OnEnable() => All.Add(this);

    protected override void OnDisable()
    {
        All.Remove(this);
        _touching.Clear();
        foreach (var other in All) other._touching.Remove(this);
    }

    public bool Touches(Body2D other)
    {
        var (one, two) = (Placed(), other.Placed());
        var gap = Vector2.Max(Vector2.Abs(one.Middle - two.Middle) - one.Half - two.Half, Vector2.Zero);
        return gap.Length() <= one.Radius + two.Radius;
    }

    (Vector2 Middle, Vector2 Half, float Radius) Placed()
    {
        var scale = Vector2.Abs(Object.WorldScale.AsVector2());
        return (Object.ToWorld(new(Centre, 0)).AsVector2(), Size * scale / 2, Radius * MathF.Max(scale.X, scale.Y));
    }

    // All meetings are found first, because a handler may move bodies or switch them off.
    protected internal override void FixedUpdate()
    {
        if (!Sensor) return;
        Met.Clear();
        foreach (var other in All)
        {
            if (other == this || !Touches(other)) _touching.Remove(other);
            else if (!_touching.Contains(other)) Met.Add(other);
        }
        _touching.AddRange(Met);
        foreach (var other in Met)
            if (Running && other.Running) Object.Send("OnTriggerEnter", other);
    }
}
