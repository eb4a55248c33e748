using System.Numerics;

namespace Engine;

/// <summary>Chance that changes smoothly from place to place, and is the same in every run.</summary>
public static class Noise
{
    /// <summary>Gradient noise from 0 to 1. It has about one hill in a unit, and is a half at whole numbers.</summary>
    public static float Perlin(double x, double y)
    {
        int left = (int)Math.Floor(x), below = (int)Math.Floor(y);
        float across = Smooth((float)(x - left)), up = Smooth((float)(y - below));
        float lower = float.Lerp(Slope(left, below), Slope(left + 1, below), across);
        float upper = float.Lerp(Slope(left, below + 1), Slope(left + 1, below + 1), across);
        // Slopes of length 1 reach half a diagonal at most.
        return .5f + float.Lerp(lower, upper, up) / MathF.Sqrt(2);

        float Slope(int cornerX, int cornerY)
        {
            var (sine, cosine) = MathF.SinCos(Scatter.Of(cornerX, cornerY, 1) * MathF.Tau);
            return Vector2.Dot(new(cosine, sine), new((float)(x - cornerX), (float)(y - cornerY)));
        }
    }

    static float Smooth(float part) => part * part * part * (part * (part * 6 - 15) + 10);
}
