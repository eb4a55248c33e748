using System.Collections.Concurrent;

namespace Engine;

/// <summary>Something that plays single notes.</summary>
public interface IInstrument
{
    /// <summary>Seconds from the attack to silence when the note is held for some.</summary>
    double Length(double hertz, double held);

    /// <summary>Fills the buffer, which is as long as the note sounds.</summary>
    void Play(float[] data, double hertz, double velocity, int seed);
}

/// <summary>The instruments by name. Music and effects share them, which keeps the family together.</summary>
public static class Instruments
{
    public static readonly IReadOnlyDictionary<string, IInstrument> All = new Dictionary<string, IInstrument>
    {
        ["nylon"] = new Pluck { Ring = 3.6, Damping = 0.36, Position = 0.17, Bright = 3800, Body = [(110, 0.35), (215, 0.35), (420, 0.2), (2100, 0.5)] },
        ["uke"] = new Pluck { Ring = 1.6, Damping = 0.5, Position = 0.24, Bright = 5200, Body = [(260, 0.3), (520, 0.3), (2600, 0.7)], Finger = 0.08 },
        ["marimba"] = new Mallet { Partials = [(1, 1, 1.3, 0.002), (4, 0.34, 0.4, 0.001), (9.8, 0.12, 0.12, 0.0005)], Knock = 0.22, KnockHertz = 900 },
        ["kalimba"] = new Mallet
        {
            Partials = [(1, 1, 1.9, 0.001), (2, 0.16, 0.8, 0.002), (5.6, 0.24, 0.22, 0.0005)],
            Knock = 0.14,
            KnockHertz = 1700,
            Slope = 0.5,
        },
        ["vibes"] = new Mallet
        {
            Partials = [(1, 1, 3.6, 0.003), (4, 0.2, 1.0, 0.002), (10, 0.05, 0.2, 0.001)],
            Knock = 0.05,
            Slope = 0.5,
            Tremolo = (4.6, 0.28),
            Release = 0.5,
        },
        ["glock"] = new Mallet
        {
            Partials = [(1, 1, 2.2, 0.0015), (2.76, 0.24, 0.7, 0.001), (5.4, 0.08, 0.25, 0.0005)],
            Knock = 0.05,
            KnockHertz = 2200,
            Slope = 0.45,
            Release = 0.5,
        },
        ["steel"] = new Mallet
        {
            Partials = [(1, 1, 1.5, 0.004), (1.0035, 0.25, 1.1, 0.004), (2, 0.8, 1.0, 0.012), (2.996, 0.36, 0.6, 0.008),
                (4.01, 0.2, 0.4, 0.004), (5.03, 0.1, 0.25, 0.002), (6.9, 0.05, 0.12, 0.001)],
            Knock = 0.10,
            KnockHertz = 1600,
            Slope = 0.55,
        },
        ["bass"] = new HeldTone
        {
            Bright = [1, 0.55, 0.3, 0.16, 0.08, 0.04],
            Dark = [1, 0.22, 0.06, 0.02],
            Mellow = 0.12,
            Attack = 0.006,
            Fade = 2.4,
            Release = 0.08,
        },
        ["flute"] = new HeldTone
        {
            Bright = [1, 0.6, 0.28, 0.12, 0.05, 0.02],
            Dark = [1, 0.42, 0.17, 0.06, 0.02],
            Mellow = 0.2,
            Attack = 0.05,
            Release = 0.12,
            Vibrato = (5, 11, 0.25),
            Breath = 0.08,
        },
        ["pad"] = new HeldTone
        {
            Bright = [1, 0.45, 0.28, 0.16, 0.1, 0.06, 0.04],
            Dark = [1, 0.4, 0.22, 0.1, 0.05],
            Mellow = 1,
            Attack = 0.45,
            Release = 0.9,
            Detune = 5,
        },
    };

    /// <summary>LUFS of a single note at middle force.</summary>
    public const double NoteLoudness = -10;

    static readonly ConcurrentDictionary<string, float> Levels = new();

    /// <summary>Plays a note. All instruments are levelled to the same loudness, so that gains compare.</summary>
    public static float[] Play(string name, double hertz, double velocity, double held, int seed)
    {
        var data = Raw(name, hertz, velocity, held, seed);
        float level = Levels.GetOrAdd(name, Level);
        for (int i = 0; i < data.Length; i++) data[i] *= level;
        return data;
    }

    static float[] Raw(string name, double hertz, double velocity, double held, int seed)
    {
        var data = new float[(int)(All[name].Length(hertz, held) * Samples.Rate)];
        All[name].Play(data, hertz, velocity, seed);
        return data;
    }

    static float Level(string name)
    {
        var data = Raw(name, Pitch.Frequency(name == "bass" ? 40 : 67), 0.7, 0.5, 1);
        return Mastering.Gain(NoteLoudness - Loudness.Momentary(new Samples(data, data)));
    }

    /// <summary>Rounds the beginning and the end with half a cosine.</summary>
    public static void Soften(float[] data, double attack, double release)
    {
        int a = Math.Min(data.Length / 2, (int)(attack * Samples.Rate));
        int r = Math.Min(data.Length - a, (int)(release * Samples.Rate));
        for (int i = 0; i < a; i++) data[i] *= (float)(0.5 - 0.5 * Math.Cos(Math.PI * i / a));
        for (int i = 0; i < r; i++) data[data.Length - 1 - i] *= (float)(0.5 - 0.5 * Math.Cos(Math.PI * i / r));
    }
}
