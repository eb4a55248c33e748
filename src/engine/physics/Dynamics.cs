using System.Numerics;

namespace Engine;

/// <summary>How deep a ball is in a collider, and the level direction that leads out.</summary>
readonly record struct Overlap(Vector3 Normal, float Depth);

/// <summary>
/// Moves the rigid bodies after the fixed hooks of a frame, and then tells what has begun to touch:
/// <see cref="Component.OnContact"/> on the object of a body, <see cref="Component.OnTrigger"/> on that of a trigger.
/// </summary>
static class Dynamics
{
    /// <summary>So near counts as touching, or a body that leans on a wall would meet it anew in every step.</summary>
    const float Skin = .02f;

    public static readonly List<Rigidbody> Bodies = [];
    public static readonly List<Collider> Solids = [], Triggers = [];

    static List<(Collider Own, Collider Other)> _touching = [], _touchedBefore = [];

    public static void Install() => World.On(Phase.Physics, Step);

    static void Step()
    {
        if (Time.Scale == 0) return;
        (_touchedBefore, _touching) = (_touching, _touchedBefore);
        _touching.Clear();
        // A game that runs fast must not carry a body through a wall.
        float seconds = MathF.Min(Time.Delta, Time.Step);
        foreach (var body in Bodies)
        {
            if (body.Sleeping || body.Kinematic) continue;
            body.Advance(seconds);
            if (body.Get<SphereCollider>() is { Running: true, Role: ColliderRole.Solid } ball) Collide(body, ball);
        }
        foreach (var trigger in Triggers)
            if (trigger is SphereCollider ball) Sense(ball);
        foreach (var pair in _touching)
            if (!WasTouching(pair.Own, pair.Other)) Tell(pair.Own, pair.Other);
    }

    static void Collide(Rigidbody body, SphereCollider ball)
    {
        foreach (var solid in Solids)
        {
            if (solid == ball || Overlap(ball.WorldCentre, ball.WorldRadius, solid) is not { } overlap) continue;
            var other = solid.Get<Rigidbody>() is { Running: true, Kinematic: false } free ? free : null;
            body.Rebound(overlap, other, ball.WorldRadius);
            Note(ball, solid);
            if (other != null) Note(solid, ball);
        }
    }

    static void Sense(SphereCollider trigger)
    {
        foreach (var solid in Solids)
            if (Physics.Nearest(solid, trigger.WorldCentre, trigger.WorldRadius) != null) Note(trigger, solid);
    }

    static void Note(Collider own, Collider other)
    {
        if (!Holds(_touching, own, other)) _touching.Add((own, other));
    }

    static bool WasTouching(Collider own, Collider other) => Holds(_touchedBefore, own, other);

    static bool Holds(List<(Collider Own, Collider Other)> pairs, Collider own, Collider other)
    {
        foreach (var pair in pairs)
            if (ReferenceEquals(pair.Own, own) && ReferenceEquals(pair.Other, other)) return true;
        return false;
    }

    static void Tell(Collider own, Collider other)
    {
        // Whoever was told before may have switched one of them off.
        if (!own.Running || !other.Running) return;
        var listeners = own.Object.Components;
        for (int i = 0; i < listeners.Count; i++)
        {
            var news = (listener: listeners[i], other);
            if (own.Role == ColliderRole.Trigger) Guard.Run(news, static news => news.listener.OnTrigger(news.other));
            else Guard.Run(news, static news => news.listener.OnContact(news.other));
        }
    }

    public static Overlap? Overlap(Vector3 centre, float radius, Collider solid)
    {
        if (Physics.Nearest(solid, centre, radius + Skin) is not { } nearest) return null;
        var away = (centre - nearest) with { Y = 0 };
        float distance = away.Length();
        // From the very inside, or from above, no level way leads out.
        return distance > 1e-5f ? new(away / distance, radius - distance) : null;
    }

    /// <summary>Moves an object through the world and leaves it at its height over its parent.</summary>
    public static void Shift(SceneObject moved, Vector3 way)
    {
        float height = moved.Position.Y;
        moved.WorldPosition += way;
        moved.Position = moved.Position with { Y = height };
    }
}
