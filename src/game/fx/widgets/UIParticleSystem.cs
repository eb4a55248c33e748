using System.Numerics;
using Engine;

public enum UIParticleSimulationSpace { Local, World }
public enum UIParticleMode { Gravity, Radius }

/// <summary>
/// Sparkles and confetti of the interface: a sprite that draws its picture once for each particle, so that they sort with the other widgets.
/// Every value is drawn anew for each particle, up to its variance above or below. Angles are degrees.
/// </summary>
public class UIParticleSystem : Sprite
{
    public readonly List<UIParticle> Particles = [];
    [Runtime] public bool IsPlaying;
    float EmitCounter, Elapsed;

    /// <summary>World: particles stay where they were born when the emitter moves.</summary>
    public UIParticleSimulationSpace SimulationSpace;
    public UIParticleMode EmitterType;
    public int MaxParticles = 20;
    /// <summary>Seconds of emission; -1 is for ever.</summary>
    public float Duration = -1;
    public float EmissionRate = 10, ParticleLifespan = 1, ParticleLifespanVariance;
    public float Angle, AngleVariance;
    public Color StartColor = Color.White, StartColorVariance, FinishColor = Color.White, FinishColorVariance;
    /// <summary>Factors of the sprite's size; a finish of -1 keeps the size.</summary>
    public float StartParticleSize = 1, StartParticleSizeVariance, FinishParticleSize = -1, FinishParticleSizeVariance;
    public Vector2 SourcePosition, SourcePositionVariance;
    public float RotationStart, RotationStartVariance, RotationEnd, RotationEndVariance;

    public Vector2 Gravity;
    public float Speed, SpeedVariance, RadialAcceleration, RadialAccelVariance, TangentialAcceleration, TangentialAccelVariance;
    public bool RotationIsDir;

    /// <summary>A finish of -1 keeps the radius.</summary>
    public float StartRadius, StartRadiusVariance, FinishRadius = -1, FinishRadiusVariance, RotatePerSecond, RotatePerSecondVariance;

    // Those who burst once are switched off and on to do it again.
    protected override void OnEnable()
    {
        base.OnEnable();
        ResetSystem();
    }

    public void ResetSystem()
    {
        Particles.Clear();
        EmitCounter = 0;
        Elapsed = 0;
        IsPlaying = true;
        Changed();
    }

    /// <summary>Those that live run out.</summary>
    public void StopSystem() => IsPlaying = false;

    public UIParticle? AddParticle()
    {
        if (Particles.Count >= MaxParticles) return null;
        Particles.Add(EmitterType == UIParticleMode.Radius ? new UIRadiusParticle(this) : new UIGravityParticle(this));
        return Particles[^1];
    }

    protected override void Update()
    {
        if (!IsPlaying && Particles.Count == 0 || FinalAlpha <= 0) return;
        if (IsPlaying && EmissionRate > 0) Emit();
        foreach (var particle in Particles) particle.Activate(Time.Delta);
        Particles.RemoveAll(static particle => particle.TimeToLive <= 0);
        Changed();
    }

    void Emit()
    {
        if (Particles.Count < MaxParticles) EmitCounter += Time.Delta;
        while (EmitCounter > 1 / EmissionRate)
        {
            EmitCounter -= 1 / EmissionRate;
            if (AddParticle() is null) break;
        }
        Elapsed += Time.Delta;
        if (Duration >= 0 && Elapsed > Duration) IsPlaying = false;
    }

    protected override void Fill(WidgetMesh mesh)
    {
        base.Fill(mesh);
        Span<WidgetVertex> shape = stackalloc WidgetVertex[4];
        bool known = mesh.Count >= 4;
        mesh.Vertices.AsSpan(0, 4).CopyTo(shape);
        mesh.Clear();
        if (!known) return;
        foreach (var particle in Particles)
        {
            var born = SimulationSpace == UIParticleSimulationSpace.World ? Object.ToLocal(particle.StartPos) : default;
            var place = Matrix3x2.CreateScale(particle.Size) * Matrix3x2.CreateRotation(float.DegreesToRadians(particle.Rotation))
                * Matrix3x2.CreateTranslation(born.AsVector2() + particle.Pos);
            var quad = mesh.Add();
            for (int i = 0; i < 4; i++) quad[i] = shape[i] with { Place = Vector2.Transform(shape[i].Place, place), Color = particle.Color };
        }
    }
}

public abstract class UIParticle
{
    readonly Color _born, _dying;
    readonly float _life, DeltaSize, DeltaRotation;

    /// <summary>Where the emitter stood in the world at its birth, and how far it has come from there.</summary>
    public readonly Vector3 StartPos;
    public Vector2 Pos;
    public float Size, Rotation, TimeToLive;

    public Color Color => Color.Lerp(_dying, _born, TimeToLive / _life);

    protected UIParticle(UIParticleSystem of)
    {
        _life = TimeToLive = Math.Max(1e-4f, Random(of.ParticleLifespan, of.ParticleLifespanVariance));
        StartPos = of.Object.WorldPosition;
        Pos = new(Random(of.SourcePosition.X, of.SourcePositionVariance.X), Random(of.SourcePosition.Y, of.SourcePositionVariance.Y));
        (_born, _dying) = (Random(of.StartColor, of.StartColorVariance), Random(of.FinishColor, of.FinishColorVariance));
        Size = Math.Max(0, Random(of.StartParticleSize, of.StartParticleSizeVariance));
        if (of.FinishParticleSize != -1) DeltaSize = (Math.Max(0, Random(of.FinishParticleSize, of.FinishParticleSizeVariance)) - Size) / _life;
        Rotation = Random(of.RotationStart, of.RotationStartVariance);
        DeltaRotation = (Random(of.RotationEnd, of.RotationEndVariance) - Rotation) / _life;
    }

    public static float Random(float value, float variance) => value + variance * Dice.Range(-1f, 1f);

    static Color Random(Color c, Color variance) =>
        new(Random(c.R, variance.R), Random(c.G, variance.G), Random(c.B, variance.B), Random(c.A, variance.A));

    protected static Vector2 Along(float radians) => new(MathF.Cos(radians), MathF.Sin(radians));

    public virtual void Activate(float seconds)
    {
        TimeToLive -= seconds;
        Size = Math.Max(0, Size + DeltaSize * seconds);
        Rotation += DeltaRotation * seconds;
    }
}

/// <summary>Thrown, and pulled by gravity, away from the emitter and around it.</summary>
public sealed class UIGravityParticle : UIParticle
{
    readonly Vector2 _gravity;
    readonly float RadialAccel, TangentialAccel;
    Vector2 Dir;

    public UIGravityParticle(UIParticleSystem of) : base(of)
    {
        _gravity = of.Gravity;
        Dir = Along(float.DegreesToRadians(Random(of.Angle, of.AngleVariance))) * Random(of.Speed, of.SpeedVariance);
        RadialAccel = Random(of.RadialAcceleration, of.RadialAccelVariance);
        TangentialAccel = Random(of.TangentialAcceleration, of.TangentialAccelVariance);
        if (of.RotationIsDir) Rotation = -float.RadiansToDegrees(MathF.Atan2(Dir.Y, Dir.X));
    }

    public override void Activate(float seconds)
    {
        base.Activate(seconds);
        var away = Pos == Vector2.Zero ? Pos : Vector2.Normalize(Pos);
        Dir += (away * RadialAccel + new Vector2(-away.Y, away.X) * TangentialAccel + _gravity) * seconds;
        Pos += Dir * seconds;
    }
}

/// <summary>Circles the emitter.</summary>
public sealed class UIRadiusParticle : UIParticle
{
    readonly float DeltaRadius, _radiansPerSecond;
    float Angle, Radius;

    public UIRadiusParticle(UIParticleSystem of) : base(of)
    {
        Radius = Random(of.StartRadius, of.StartRadiusVariance);
        if (of.FinishRadius != -1) DeltaRadius = (Random(of.FinishRadius, of.FinishRadiusVariance) - Radius) / TimeToLive;
        Angle = float.DegreesToRadians(Random(of.Angle, of.AngleVariance));
        _radiansPerSecond = float.DegreesToRadians(Random(of.RotatePerSecond, of.RotatePerSecondVariance));
    }

    public override void Activate(float seconds)
    {
        base.Activate(seconds);
        Angle += _radiansPerSecond * seconds;
        Radius += DeltaRadius * seconds;
        Pos = -Along(Angle) * Radius;
    }
}
