using System.Numerics;
using Engine;

public static class ParticleSystemExtension
{
    /// <summary>Starts particles, but leaves running ones alone.</summary>
    public static void PlayOnce(this Particles particle)
    {
        if (!particle.Playing) particle.Play();
    }

    public static void StopOnce(this Particles particle)
    {
        if (particle.Playing) particle.Stop();
    }

    /// <summary>Begins anew, for an object that has particles.</summary>
    public static void RestartParticle(this SceneObject obj)
    {
        if (obj.Get<Particles>() is not { } particle) return;
        particle.Stop();
        particle.Play();
    }

    public static void Control(this Particles particle, bool play)
    {
        if (play) particle.PlayOnce();
        else particle.StopOnce();
    }
}

public static class AnimationExtension
{
    /// <summary>Whether a clip has played through once, or does not play at all.</summary>
    public static bool IsTerminate(this ClipPlayer animation, string clip) => animation[clip] is not { Enabled: true, NormalizedTime: < 1 };

    /// <summary>Plays a clip from its beginning, alone; an unknown one changes nothing.</summary>
    public static void Restart(this ClipPlayer animation, string clip)
    {
        if (!animation.Has(clip)) return;
        animation.Stop();
        animation.Play(clip);
    }

    public static void Restart(this ClipPlayer animation) => animation.Restart(animation.Clip);

    public static void PlayOnce(this ClipPlayer animation, string clip)
    {
        if (!animation.IsPlaying(clip)) animation.Play(clip);
    }
}

public static class RigidBodyExtension
{
    /// <summary>Slows a body down that is faster than this; its direction stays.</summary>
    public static void SetMaxVelocity(this Rigidbody rigidbody, float max)
    {
        if (rigidbody.Velocity.LengthSquared() > max * max) rigidbody.Velocity = Vector3.Normalize(rigidbody.Velocity) * max;
    }
}

public static class NavMeshHelper
{
    /// <summary>The nearest place to walk on; with none in reach, false and the position itself.</summary>
    public static bool GetPosition(out Vector3 point, Vector3 position, float maxDistance) => Navigation.Nearest(position, maxDistance, out point);
}
