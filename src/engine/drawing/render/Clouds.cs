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
        for (int y = 0; y < Side * 2; y++)
            for (int x = 0; x < Side * 2; x++)
            {
                int cloud = x / Side + y / Side * 2;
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

    // How far the cloud swells towards the eye: one great lump, and small ones around it.
    static float Swell(int cloud, Vector2 at)
    {
        float sum = Lump(at, default, .62f);
        for (int i = 0; i < Lumps; i++)
        {
            var (sine, cosine) = MathF.SinCos((i + Scatter.Of(cloud, i, 1) * .7f) * MathF.Tau / Lumps);
            float far = .36f + .16f * Scatter.Of(cloud, i, 2), size = .26f + .16f * Scatter.Of(cloud, i, 3);
            sum += Lump(at, new(cosine * far, sine * far), size) * .7f;
        }
        return MathF.Sqrt(sum);
    }

    static float Lump(Vector2 at, Vector2 middle, float radius)
    {
        float inside = MathF.Max(0, 1 - Vector2.DistanceSquared(at, middle) / (radius * radius));
        return inside * inside;
    }
}
