using System.Numerics;

namespace Engine.Tests;

/// <summary>Figures that stand in for ears.</summary>
static class Measure
{
    public static double Db(double x) => 20 * Math.Log10(x + 1e-9);

    /// <summary>Shares of the energy below 200 Hz and above 6 kHz.</summary>
    public static (double Low, double High) Balance(Samples clip)
    {
        const int size = 8192;
        var power = new double[size / 2];
        for (int at = -size / 4, hop = Math.Max(size / 2, clip.Length / 400); at < clip.Length; at += hop)
        {
            var data = new Complex[size];
            for (int i = Math.Max(0, -at); i < Math.Min(size, clip.Length - at); i++)
                data[i] = (clip.Left[at + i] + clip.Right[at + i]) * (0.5 - 0.5 * Math.Cos(2 * Math.PI * i / size));
            Transform(data);
            for (int i = 1; i < power.Length; i++) power[i] += data[i].Magnitude * data[i].Magnitude;
        }
        int low = 200 * size / Samples.Rate, high = 6000 * size / Samples.Rate;
        return (power[..low].Sum() / power.Sum(), power[high..].Sum() / power.Sum());
    }

    /// <summary>Nothing here reaches 14 kHz on purpose; what does is a jump in the wave.</summary>
    public static double Click(Samples clip)
    {
        var (first, second) = (new WaveFilter(FilterPass.High, 0.54), new WaveFilter(FilterPass.High, 1.3));
        first.Tune(14000);
        second.Tune(14000);
        double top = 0;
        foreach (float x in clip.Left) top = Math.Max(top, Math.Abs(second.Next(first.Next(x))));
        return Db(top);
    }

    static void Transform(Complex[] a)
    {
        for (int i = 1, j = 0; i < a.Length; i++)
        {
            int bit = a.Length >> 1;
            for (; (j & bit) != 0; bit >>= 1) j ^= bit;
            j ^= bit;
            if (i < j) (a[i], a[j]) = (a[j], a[i]);
        }
        for (int size = 2; size <= a.Length; size <<= 1)
        {
            var step = Complex.FromPolarCoordinates(1, -2 * Math.PI / size);
            for (int i = 0; i < a.Length; i += size)
            {
                var turn = Complex.One;
                for (int k = 0; k < size / 2; k++, turn *= step)
                {
                    var (u, v) = (a[i + k], a[i + k + size / 2] * turn);
                    (a[i + k], a[i + k + size / 2]) = (u + v, u - v);
                }
            }
        }
    }
}
