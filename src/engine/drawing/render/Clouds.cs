using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Four small clouds side by side for smoke, steam and dust: red is the light that each place gets from above, green how dense it is.</summary>
static class Clouds
{
    const int Side = 64, Lumps = 9;

    static readonly Vector3 ToLight = Vector3.Normalize(new(-.35f, .8f, .5f));

    public static uint MakeTexture()
    {
        var data = new byte[Side * Side * 4 * 2];
        var clouds = Enumerable.Range(0, 4).Select(LumpsOf).ToArray();
        for (int y = 0; y < Side * 2; y++)
            for (int x = 0; x < Side * 2; x++)
            {
                var cloud = clouds[x / Side + y / Side * 2];
                var at = new Vector2(x % Side + .5f, y % Side + .5f) / Side * 2 - Vector2.One;
                const float step = .04f;
                float swell = Swell(cloud, at);
                var slope = new Vector3(swell - Swell(cloud, at + new Vector2(step, 0)), swell - Swell(cloud, at + new Vector2(0, step)), step * 1.5f);
                float dense = Math.Clamp((swell - .12f) / .5f, 0, 1), lit = Vector3.Dot(Vector3.Normalize(slope), ToLight);
                int pixel = (y * Side * 2 + x) * 2;
                data[pixel] = (byte)(255 * Math.Clamp(lit * .8f + .38f, 0, 1));
                data[pixel + 1] = (byte)(255 * dense * dense * (3 - 2 * dense));
            }
        return Gpu.Texture(InternalFormat.RG8, PixelFormat.RG, Side * 2, Side * 2, data);
    }

    // One great lump, and small ones around it.
    static (Vector2 Middle, float Radius, float Height)[] LumpsOf(int cloud)
    {
        var lumps = new (Vector2, float, float)[Lumps + 1];
        lumps[Lumps] = (default, .62f, 1);
        for (int i = 0; i < Lumps; i++)
        {
            var (sine, cosine) = MathF.SinCos((i + Scatter.Of(cloud, i, 1) * .7f) * MathF.Tau / Lumps);
            lumps[i] = (new Vector2(cosine, sine) * (.36f + .16f * Scatter.Of(cloud, i, 2)), .26f + .16f * Scatter.Of(cloud, i, 3), .7f);
        }
        return lumps;
    }

    // How far the cloud swells towards the eye.
    static float Swell((Vector2 Middle, float Radius, float Height)[] lumps, Vector2 at)
    {
        float sum = 0;
        foreach (var (middle, radius, height) in lumps) sum += Lump(at, middle, radius) * height;
        return MathF.Sqrt(sum);
    }

    static float Lump(Vector2 at, Vector2 middle, float radius)
    {
        float inside = MathF.Max(0, 1 - Vector2.DistanceSquared(at, middle) / (radius * radius));
        return inside * inside;
    }
}
