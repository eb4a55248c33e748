using System.Numerics;

namespace Engine;

/// <summary>
/// Puff: a small cloud, lit from above. Streak: a glow drawn out along its way. Gleam: lies flat, and lends its colour to all that stands there.
/// </summary>
public enum ParticleShape { Puff, Glow, Star, Flake, Streak, Gleam }

/// <summary>A particle as it is now. Before: where it was a moment ago. Angle: in radians.</summary>
readonly record struct Mote(Vector3 Place, Vector3 Before, float Size, float Angle, Color Color);

/// <summary>
/// Small things that fly from their object and fade: <c>&lt;particles count="20" life="0.4 0.8"/&gt;</c>. Where each one is follows
/// from the time alone, so nothing is simulated. When it and all particles below it are done, it switches its object off.
/// </summary>
public sealed class Particles : Component
{
    internal static readonly List<Particles> All = [];
    const float StreakSeconds = .4f;
    // After so many rounds of a loop its particles start in the same directions again.
    const int Rounds = 987;
    const uint Apart = 0x9E3779B9;

    static uint _started;

    uint _seed;
    float _stopped = float.PositiveInfinity;

    /// <summary>Starts a copy of an effect of content/effects at an object.</summary>
    public static Particles Make(string effect, SceneObject? at = null)
    {
        var template = Resources.Load<SceneObject>("effects/" + effect)
            ?? throw new FileNotFoundException($"no effect '{effect}' in content/effects");
        var copy = template.Copy(at, active: true);
        copy.SetLayerDeep(at?.Layer ?? Layers.Default);
        return copy.Get<Particles>() ?? throw new InvalidDataException($"the effect '{effect}' does not begin with <particles>");
    }

    public int Count { get; set; } = 12;
    /// <summary>Seconds before the first one, and over which the others follow; 0 is a burst.</summary>
    public float Delay { get; set; }
    public float Duration { get; set; }
    /// <summary>Goes on with <see cref="Count"/> in every <see cref="Duration"/> until it is stopped.</summary>
    public bool Loop { get; set; }
    public FloatRange Life { get; set; } = new(.6f, 1);
    public FloatRange Speed { get; set; } = new(1, 2);
    /// <summary>Degrees off the object's up axis in which they start: "0 20" a jet, "80 90" a ring, "0 180" a ball.</summary>
    public FloatRange Spread { get; set; } = new(0, 30);
    /// <summary>How far from the object they start, in their direction.</summary>
    public float Radius { get; set; }
    /// <summary>They start at the edge of a lying rectangle of this size, and not in a circle.</summary>
    public Vector2 Frame { get; set; }
    /// <summary>Gravity and wind, in the world.</summary>
    public Vector3 Pull { get; set; }
    /// <summary>How quickly the air takes their speed, a second.</summary>
    public float Drag { get; set; }
    public FloatRange Size { get; set; } = new(.1f, .2f);
    /// <summary>Size and opacity over a life, 0 to 1.</summary>
    public Curve? Grow { get; set; }
    public Curve? Fade { get; set; }
    /// <summary>Turns a second, at most.</summary>
    public float Spin { get; set; }
    /// <summary>The angle at which each starts, in radians.</summary>
    public float StartRotation { get; set; }
    public ParticleShape Shape { get; set; }
    /// <summary>Each takes one of them.</summary>
    public Color[] Colors { get; set; } = [Color.White];

    /// <summary>Seconds since it was started; setting it jumps there.</summary>
    [Runtime] public float Age { get; set; }

    public bool Playing => Running && Age < MathF.Min(_stopped, Loop ? float.PositiveInfinity : Delay + Duration) + Life.Max;

    /// <summary>Starts over, with all particles below it.</summary>
    public void Play()
    {
        foreach (var each in Object.GetAllBelow<Particles>(inactive: true)) each.Begin();
        Object.Active = true;
    }

    /// <summary>No more are sent out, here and below; those in the air fly to their end, unless they are cleared.</summary>
    public void Stop(bool clear = false)
    {
        foreach (var each in Object.GetAllBelow<Particles>()) each._stopped = clear ? float.NegativeInfinity : each.Age;
    }

    void Begin() => (Age, _stopped, _seed) = (0, float.PositiveInfinity, ++_started * 7919);

    protected override void OnEnable()
    {
        Begin();
        All.Add(this);
    }

    protected override void OnDisable() => All.Remove(this);

    protected internal override void Update()
    {
        Age += Time.Delta;
        if (Loop && Duration > 0 && Age > 2 * Rounds * Duration && float.IsPositiveInfinity(_stopped)) Rewind();
        // Parts of a larger effect stay active, so that they start again with it.
        if (!Playing && Object.Parent?.Get<Particles>() == null && !PlaysBelow(Object)) Object.Active = false;
    }

    // In a game that is open for days its seconds would be so many that a frame no longer counts among them.
    void Rewind()
    {
        Age -= Rounds * Duration;
        _seed += (uint)(Rounds * Count) * Apart;
    }

    static bool PlaysBelow(SceneObject at)
    {
        for (int i = 0; i < at.Children.Count; i++)
            if (at.Children[i].Get<Particles>() is { Playing: true } || PlaysBelow(at.Children[i])) return true;
        return false;
    }

    /// <summary>The numbers of those that may be in the air.</summary>
    internal (int First, int End) Flying => Loop && Duration > 0
        ? (Math.Max(0, (int)((Age - Delay - Life.Max) / Duration * Count)), (int)((Age - Delay) / Duration * Count) + 1)
        : (0, Count);

    /// <summary>One of them; null before and after its life.</summary>
    internal Mote? At(int number)
    {
        uint state = _seed + (uint)number * Apart;
        float born = Delay + Duration * number / Count, age = Age - born, life = Life.At(Draw());
        if (age < 0 || age >= life || born > _stopped) return null;
        float up = float.Lerp(MathF.Cos(float.DegreesToRadians(Spread.Min)), MathF.Cos(float.DegreesToRadians(Spread.Max)), Draw());
        float round = (number * .618034f % 1 + Draw() * .1f) * MathF.Tau, level = MathF.Sqrt(1 - up * up), part = age / life;
        var way = new Vector3(MathF.Cos(round) * level, up, MathF.Sin(round) * level);
        var start = way * Radius;
        if (Frame != default) start += new Vector3(way.X, 0, way.Z) / MathF.Max(MathF.Abs(way.X) / Frame.X, MathF.Abs(way.Z) / Frame.Y) / 2;
        float speed = Speed.At(Draw()), scale = MathF.Abs(Object.WorldScale.Y);
        var color = Colors[Math.Min(Colors.Length - 1, (int)(Draw() * Colors.Length))];
        float opacity = Math.Clamp(Fade?.At(part) ?? (1 - part) * 3, 0, 1);
        var place = PlaceAt(age);
        return new(place, Shape == ParticleShape.Streak ? PlaceAt(MathF.Max(0, age - StreakSeconds)) : place,
            Size.At(Draw()) * (Grow?.At(part) ?? 1) * scale, StartRotation + (Draw() * 2 - 1) * Spin * (age + 1) * MathF.Tau,
            color with { A = color.A * opacity });

        Vector3 PlaceAt(float age)
        {
            float flown = Drag > 0 ? (1 - MathF.Exp(-Drag * age)) / Drag : age, fallen = Drag > 0 ? (age - flown) / Drag : age * age / 2;
            return Object.ToWorld(start + way * (speed * flown)) + Pull * (fallen * scale);
        }
        float Draw() => Scatter.Of(state++);
    }
}

/// <summary>Chance that is only for the eye: the same for the same number, and it takes nothing from the game's dice.</summary>
public static class Scatter
{
    /// <summary>From 0 up to 1.</summary>
    public static float Of(uint number)
    {
        number = (number ^ number >> 16) * 0x7FEB352D;
        number = (number ^ number >> 15) * 0x846CA68B;
        return ((number ^ number >> 16) >> 8) / (float)(1 << 24);
    }

    public static float Of(int x, int z, int draw) => Of((uint)(x * 73856093 ^ z * 19349663 ^ draw * 83492791));

    /// <summary>Rises and falls softly over the plane, a unit from hill to dale.</summary>
    public static float Soft(float x, float z, int draw)
    {
        int left = (int)MathF.Floor(x), bottom = (int)MathF.Floor(z);
        float east = Eased(x - left), north = Eased(z - bottom);
        return float.Lerp(float.Lerp(Of(left, bottom, draw), Of(left + 1, bottom, draw), east),
            float.Lerp(Of(left, bottom + 1, draw), Of(left + 1, bottom + 1, draw), east), north);

        static float Eased(float t) => t * t * (3 - 2 * t);
    }
}
