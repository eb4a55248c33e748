namespace Engine;

/// <summary>The engine's one source of chance. Whoever seeds it gets the same draws again; an emptied world starts it over.</summary>
public static class Dice
{
    static Dice() => Seed((int)DateTime.UtcNow.Ticks);

    /// <summary>All that the next draws depend on; it can be kept and put back.</summary>
    public static (ulong, ulong) State { get; set; }

    /// <summary>A text that nobody can guess. It alone ignores the seed, so nothing in play may depend on it.</summary>
    public static string Secret() => Guid.NewGuid().ToString();

    public static void Seed(int seed)
    {
        ulong at = (ulong)seed;
        State = (Mix(), Mix());

        ulong Mix()
        {
            ulong z = at += 0x9E3779B97F4A7C15;
            z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
            z = (z ^ z >> 27) * 0x94D049BB133111EB;
            return z ^ z >> 31;
        }
    }

    static ulong Next()
    {
        var (a, b) = State;
        ulong drawn = a + b;
        b ^= a;
        State = (ulong.RotateLeft(a, 24) ^ b ^ b << 16, ulong.RotateLeft(b, 37));
        return drawn;
    }

    /// <summary>0 to 1, both ends included.</summary>
    public static float Value => (Next() >> 40) / (float)0xFFFFFF;

    /// <summary>Both ends included.</summary>
    public static float Range(float min, float max) => (float)(min + ((double)max - min) * Value);

    /// <summary>From <paramref name="min"/> up to, but not including, <paramref name="max"/>.</summary>
    public static int Range(int min, int max) => max <= min ? min : (int)(min + (long)((Next() >> 32) * (ulong)((long)max - min) >> 32));

    internal static void Reset() => Seed(0);
}
