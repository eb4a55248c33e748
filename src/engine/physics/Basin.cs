using System.Numerics;

namespace Engine;

/// <summary>
/// A flat container, open at the top, in which the <see cref="Disc"/>s among its children fall and pile up. The middle
/// of its floor is the object's origin. Every disc meets every other, so it is meant for a few dozen.
/// </summary>
public sealed class Basin : Component
{
    const float Gravity = 9.81f, Drag = .985f;
    const int Passes = 6;

    internal readonly List<Disc> Discs = [];

    public float Width { get; set; } = 200;
    /// <summary>So many of the object's units are a metre.</summary>
    public float Metre { get; set; } = 100;

    protected internal override void FixedUpdate()
    {
        foreach (var disc in Discs)
        {
            disc.Velocity = (disc.Velocity - Vector2.UnitY * Gravity * Time.Step) * Drag;
            disc.Next = disc.Object.Position.AsVector2() + disc.Velocity * Metre * Time.Step;
        }
        for (int pass = 0; pass < Passes; pass++) Separate();
        foreach (var disc in Discs) disc.Arrive(Metre);
    }

    void Separate()
    {
        for (int i = 0; i < Discs.Count; i++)
        {
            var disc = Discs[i];
            for (int j = i + 1; j < Discs.Count; j++) Separate(disc, Discs[j]);
            float room = MathF.Max(0, Width / 2 - disc.Radius);
            disc.Next = new(Math.Clamp(disc.Next.X, -room, room), MathF.Max(disc.Next.Y, disc.Radius));
        }
    }

    static void Separate(Disc one, Disc other)
    {
        var between = other.Next - one.Next;
        float distance = between.Length(), overlap = one.Radius + other.Radius - distance;
        if (overlap <= 0) return;
        var half = (distance > 0 ? between / distance : Vector2.UnitX) * overlap / 2;
        one.Next -= half;
        other.Next += half;
    }
}

/// <summary>
/// A round body of one kilogram in the <see cref="Basin"/> of its parent. It starts at rest whenever it appears.
/// </summary>
public sealed class Disc : Component
{
    /// <summary>It turns less than a wheel would, as things that are not quite round do.</summary>
    const float Roll = .5f;

    public enum Push { Force, Impulse }

    internal Vector2 Next;
    Basin? _basin;

    public float Radius { get; set; } = 10;
    /// <summary>Metres a second.</summary>
    [Runtime] public Vector2 Velocity { get; set; }

    /// <summary>A force acts for one step.</summary>
    public void AddForce(Vector2 force, Push mode) => Velocity += mode == Push.Impulse ? force : force * Time.Step;

    protected override void OnEnable()
    {
        Velocity = Vector2.Zero;
        _basin = Object.GetInParents<Basin>();
        if (_basin != null) _basin.Discs.Add(this);
    }

    protected override void OnDisable()
    {
        if (_basin != null) _basin.Discs.Remove(this);
    }

    internal void Arrive(float metre)
    {
        var moved = Next - Object.Position.AsVector2();
        Velocity = moved / metre / Time.Step;
        Object.Position = new(Next, Object.Position.Z);
        Object.Rotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -Roll * moved.X / Radius);
    }
}
