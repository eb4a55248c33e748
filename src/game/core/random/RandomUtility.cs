using System.Numerics;
using Engine;

/// <summary>Draws of the slot machines, from a generator of their own, and coin flips for effects.</summary>
public static class RandomUtility
{
    static MersenneTwister random = Unseeded();

    static RandomUtility() => World.Emptied += static () => random = Unseeded();

    // Until a seed is set, every run draws the same sequence.
    static MersenneTwister Unseeded() => new([0x123, 0x234, 0x345, 0x456]);

    public static void SetSeed(ulong seed) => random = new((uint)seed);
    public static float GetValue(float from, float to) => (float)(from + ((double)to - from) * random.NextReal());

    /// <summary>Wins in this many of a hundred cases.</summary>
    public static bool IsWin(ulong value) => random.Next() % 100 < value;

    public static bool IsCheck() => Dice.Value < .5f;
    public static int GetSignInt() => IsCheck() ? 1 : -1;
    public static float GetSignFloat() => GetSignInt();
    public static float Range(Vector2 v) => Dice.Range(v.X, v.Y);

    /// <summary>The same number for the same seed, max excluded; what others draw is not disturbed.</summary>
    public static int Range(int seed, int min, int max)
    {
        var before = Dice.State;
        Dice.Seed(seed);
        int drawn = Dice.Range(min, max);
        Dice.State = before;
        return drawn;
    }
}
