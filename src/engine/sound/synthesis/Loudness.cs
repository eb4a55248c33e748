namespace Engine;

/// <summary>Loudness as in ITU-R BS.1770: K-weighted energy in LUFS.</summary>
public static class Loudness
{
    const int Hop = Samples.Rate / 10;

    /// <summary>Gated loudness of a whole piece.</summary>
    public static double Integrated(Samples clip)
    {
        var blocks = Blocks(clip);
        var gate = Mean(blocks, Energy(-70)) * 0.1;
        return Lufs(Mean(blocks, Math.Max(gate, Energy(-70))));
    }

    /// <summary>Loudest 0.4 s; short sounds count with the silence around them.</summary>
    public static double Momentary(Samples clip) => Lufs(Blocks(clip).Max());

    static double Lufs(double energy) => -0.691 + 10 * Math.Log10(energy + 1e-12);
    static double Energy(double lufs) => Math.Pow(10, (lufs + 0.691) / 10);

    static double Mean(List<double> blocks, double above)
    {
        double sum = 0;
        var count = 0;
        foreach (var b in blocks)
        {
            if (b < above) continue;
            sum += b;
            count++;
        }
        return count == 0 ? 0 : sum / count;
    }

    static List<double> Blocks(Samples clip)
    {
        var hops = new double[clip.Length / Hop + 7];
        Weigh(clip.Left, hops);
        Weigh(clip.Right, hops);
        var blocks = new List<double>();
        for (var i = 0; i + 3 < hops.Length; i++)
            blocks.Add((hops[i] + hops[i + 1] + hops[i + 2] + hops[i + 3]) / (4 * Hop));
        return blocks;
    }

    static void Weigh(float[] data, double[] hops)
    {
        double a1 = 0, a2 = 0, b1 = 0, b2 = 0;
        for (var i = 0; i < data.Length; i++)
        {
            var x = data[i] + 1.69065929318241 * a1 - 0.73248077421585 * a2;
            var y = 1.53512485958697 * x - 2.69169618940638 * a1 + 1.19839281085285 * a2;
            (a2, a1) = (a1, x);
            var u = y + 1.99004745483398 * b1 - 0.99007225036621 * b2;
            var z = u - 2 * b1 + b2;
            (b2, b1) = (b1, u);
            hops[i / Hop + 3] += z * z;
        }
    }
}
