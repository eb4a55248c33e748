namespace Engine;

/// <summary>One period of a wave built from harmonics, so that nothing folds back.</summary>
public static class WaveTable
{
    public const int Size = 2048;
    static readonly Dictionary<string, float[][]> Shapes = [];

    /// <summary>Sums harmonics (amplitudes from the fundamental up).</summary>
    public static float[] Build(ReadOnlySpan<double> amplitudes)
    {
        var table = new float[Size + 1];
        for (var h = 0; h < amplitudes.Length; h++)
        {
            if (amplitudes[h] == 0) continue;
            var (step, cos, sin) = (2 * Math.PI * (h + 1) / Size, 1.0, 0.0);
            var (c, s) = (Math.Cos(step), Math.Sin(step));
            for (var i = 0; i <= Size; i++)
            {
                table[i] += (float)(amplitudes[h] * sin);
                (cos, sin) = (cos * c - sin * s, sin * c + cos * s);
            }
        }
        return table;
    }

    /// <summary>Tables of a classic shape, one an octave; entry n serves up to 40 * 2^n Hz.</summary>
    public static float[][] Octaves(string shape)
    {
        lock (Shapes)
        {
            if (Shapes.TryGetValue(shape, out var ready)) return ready;
            var tables = new float[10][];
            for (var n = 0; n < tables.Length; n++)
            {
                var count = shape == "sine" ? 1 : Math.Clamp((int)(14000 / (40 * Math.Pow(2, n))), 1, 300);
                var amps = new double[count];
                for (var h = 1; h <= count; h++)
                {
                    var odd = h % 2 == 1;
                    amps[h - 1] = shape switch
                    {
                        "tri" => odd ? 0.81 / (h * h) * (h % 4 == 1 ? 1 : -1) : 0,
                        "square" => odd ? 1.0 / h : 0,
                        "saw" => 0.6 / h,
                        _ => h == 1 ? 1 : 0,
                    };
                }
                tables[n] = Build(amps);
            }
            return Shapes[shape] = tables;
        }
    }

    public static int OctaveFor(double hertz) => Math.Clamp((int)Math.Ceiling(Math.Log2(hertz / 40)), 0, 9);

    /// <summary>Reads a table at a phase from 0 to 1.</summary>
    public static double Read(float[] table, double phase)
    {
        var x = phase * Size;
        var i = (int)x;
        return table[i] + (table[i + 1] - table[i]) * (x - i);
    }
}
