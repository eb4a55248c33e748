using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The land of a map between its tiles: smooth coasts and terraces with round corners. Places count in tiles from the origin.</summary>
sealed class Relief(Map map)
{
    /// <summary>The share of the tiles around a place that reach a terrace: a smooth field whose middle line rounds the corners.</summary>
    public float Share(int terrace, Vector2 at)
    {
        Span<float> shares = stackalloc float[Map.Terraces];
        Survey(at, shares);
        return shares[terrace];
    }

    /// <summary>Above 0 on a terrace or a higher one. Each begins a little further in, so that the walls of a cliff stand on each other.</summary>
    public float Inside(int terrace, Vector2 at) => Share(terrace, at) - Edge(terrace);

    static float Edge(int terrace) => .48f + .02f * terrace;

    /// <summary>The height of the lowest terrace, which slopes into the sea.</summary>
    public float Beach(Vector2 at) => Slope(Share(0, at));

    float Slope(float land)
    {
        float t = Math.Clamp((land - .12f) / .62f, 0, 1);
        return float.Lerp(-.55f, map.TerraceHeight(0), t * t * (3 - 2 * t));
    }

    /// <summary>Land and lawn: the share of them around the place.</summary>
    public (int Terrace, float Height, float Land, float Lawn) At(Vector2 at)
    {
        Span<float> shares = stackalloc float[Map.Terraces];
        float lawn = Survey(at, shares);
        int terrace = 0;
        while (terrace + 1 < Map.Terraces && shares[terrace + 1] > Edge(terrace + 1)) terrace++;
        return (terrace, terrace == 0 ? Slope(shares[0]) : map.TerraceHeight(terrace), shares[0], lawn);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]      // called a million times, and only while the game starts
    float Survey(Vector2 at, Span<float> shares)
    {
        at -= new Vector2(.5f);
        int x = (int)MathF.Floor(at.X), z = (int)MathF.Floor(at.Y);
        Vector4 across = Weights(at.X - x), along = Weights(at.Y - z);
        float lawn = 0;
        for (int i = 0; i < 16; i++)
        {
            var (tile, weight) = (map[x + i % 4 - 1, z + i / 4 - 1], across[i % 4] * along[i / 4]);
            if (!tile.Water) shares[tile.Terrace] += weight;
            if (tile.Lawn) lawn += weight;
        }
        for (int terrace = shares.Length - 2; terrace >= 0; terrace--) shares[terrace] += shares[terrace + 1];
        return lawn;
    }

    static Vector4 Weights(float f) =>
        new Vector4((1 - f) * (1 - f) * (1 - f), (3 * f - 6) * f * f + 4, ((3 - 3 * f) * f + 3) * f + 1, f * f * f) / 6;

    /// <summary>Whether all tiles that shape this one are on its terrace, and perhaps of its ground too.</summary>
    public bool IsEven(int x, int z, bool sameGround = false)
    {
        var own = map[x, z];
        for (int i = 0; i < 25; i++)
            if (map[x + i % 5 - 2, z + i / 5 - 2] is var other && (other.Terrace != own.Terrace || sameGround && other.Lawn != own.Lawn))
                return false;
        return true;
    }
}
