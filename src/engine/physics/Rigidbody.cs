using System.Numerics;

namespace Engine;

/// <summary>
/// Lets its object slide and spin on a level floor. With a solid <see cref="SphereCollider"/> on the same object it
/// bounces off all that is solid. All bodies weigh the same, and none falls or tips over.
/// </summary>
public sealed class Rigidbody : Component
{
    /// <summary>Slower than this it falls asleep, and costs nothing until it is pushed.</summary>
    const float Standstill = .01f;

    Vector3 _velocity;
    float _spin;

    /// <summary>The part of its speed, and of its spin, that it loses in a second.</summary>
    public float Drag { get; set; } = 1;
    public float AngularDrag { get; set; } = 2;
    /// <summary>The part of the speed of a blow with which it comes back.</summary>
    public float Bounce { get; set; } = .8f;
    /// <summary>How much a glancing blow spins it.</summary>
    public float Grip { get; set; } = .5f;
    /// <summary>Only code moves it; to other bodies it is a wall.</summary>
    public bool Kinematic { get; set; }

    public bool Sleeping { get; private set; } = true;

    [Runtime]
    public Vector3 Velocity
    {
        get => _velocity;
        set
        {
            _velocity = value with { Y = 0 };
            WakeUp();
        }
    }

    /// <summary>Radians a second about the upright axis.</summary>
    [Runtime]
    public float Spin
    {
        get => _spin;
        set
        {
            _spin = value;
            WakeUp();
        }
    }

    public void WakeUp() => Sleeping = false;

    public void Sleep()
    {
        _velocity = default;
        _spin = 0;
        Sleeping = true;
    }

    protected override void OnEnable() => Dynamics.Bodies.Add(this);
    protected override void OnDisable() => Dynamics.Bodies.Remove(this);

    internal void Advance(float seconds)
    {
        Dynamics.Shift(Object, _velocity * seconds);
        Object.Rotation = Quaternion.Normalize(
            Object.Rotation * Quaternion.CreateFromAxisAngle(Vector3.UnitY, _spin * seconds));
        _velocity /= 1 + Drag * seconds;
        _spin /= 1 + AngularDrag * seconds;
        if (_velocity.Length() < Standstill && MathF.Abs(_spin) < Standstill) Sleep();
    }

    /// <summary>Parts it from what it has run into, and shares the blow with that if it is a free body.</summary>
    internal void Rebound(Overlap overlap, Rigidbody? other, float radius)
    {
        float share = other != null ? .5f : 1;
        var parting = overlap.Normal * (MathF.Max(overlap.Depth, 0) * share);
        Dynamics.Shift(Object, parting);
        if (other != null) Dynamics.Shift(other.Object, -parting);

        var approach = _velocity - (other != null ? other._velocity : default);
        float closing = -Vector3.Dot(approach, overlap.Normal);
        if (closing <= 0 || overlap.Depth <= 0) return;
        var blow = overlap.Normal * (closing * (1 + Bounce) * share);
        float twist = Vector3.Cross(approach, overlap.Normal).Y * Grip / radius;
        Velocity += blow;
        Spin += twist;
        if (other == null) return;
        other.Velocity -= blow;
        other.Spin += twist;
    }
}

/// <summary>Moves its object only when told to, and slides it along whatever is solid.</summary>
public sealed class CharacterController : Component
{
    public float Radius { get; set; } = .25f;

    /// <summary>True when something was in the way.</summary>
    public bool Move(Vector3 way)
    {
        bool met = false;
        // In strides shorter than itself, so that it cannot pass through a wall.
        int strides = (int)(2 * way.Length() / Radius) + 1;
        for (int i = 0; i < strides; i++)
        {
            Object.WorldPosition += way / strides;
            foreach (var solid in Dynamics.Solids)
            {
                if (solid.Object == Object) continue;
                if (Dynamics.Overlap(Object.WorldPosition, Radius, solid) is not { Depth: > 0 } overlap) continue;
                Dynamics.Shift(Object, overlap.Normal * overlap.Depth);
                met = true;
            }
        }
        return met;
    }
}
