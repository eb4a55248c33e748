namespace Engine;

/// <summary>Last step of every sound: glue, level and a rounded ceiling.</summary>
public static class Mastering
{
    const float Knee = 0.6f, Top = 0.89f; // -1 dBFS

    /// <summary>Raises what lies above 2 kHz, gently sloped.</summary>
    public static void Air(Samples clip, double db)
    {
        if (db == 0) return;
        var amount = Gain(db) - 1;
        var pace = (float)(1 - Math.Exp(-2 * Math.PI * 2000 / Samples.Rate));
        foreach (var side in new[] { clip.Left, clip.Right })
        {
            var low = side[^1]; // as if the piece had just gone round
            for (var i = 0; i < side.Length; i++)
            {
                low += pace * (side[i] - low);
                side[i] += amount * (side[i] - low);
            }
        }
    }

    /// <summary>Gentle 2:1 compression. For loops the detector first hears the end of the piece.</summary>
    public static void Compress(Samples clip, double thresholdDb, bool loop)
    {
        var attack = 1 - Math.Exp(-1 / (0.02 * Samples.Rate));
        var release = 1 - Math.Exp(-1 / (0.25 * Samples.Rate));
        var threshold = Math.Pow(10, thresholdDb / 10);
        double level = 0;
        float gain = 1, step = 0;
        for (var i = loop ? -Math.Min(clip.Length, 2 * Samples.Rate) : 0; i < clip.Length; i++)
        {
            var n = i < 0 ? i + clip.Length : i;
            double l = clip.Left[n], r = clip.Right[n];
            var energy = (l * l + r * r) * 0.5;
            level += (energy > level ? attack : release) * (energy - level);
            if ((i & 15) == 0)
            {
                var next = level > threshold ? (float)Math.Pow(threshold / level, 0.25) : 1f;
                step = (next - gain) / 16; // slides there, a jump would buzz
            }
            gain += step;
            if (i < 0) continue;
            clip.Left[n] *= gain;
            clip.Right[n] *= gain;
        }
    }

    /// <summary>Bends what rises above the knee, so that nothing clips.</summary>
    public static void Ceiling(Samples clip)
    {
        foreach (var side in new[] { clip.Left, clip.Right })
            for (var i = 0; i < side.Length; i++)
            {
                var x = Math.Abs(side[i]);
                if (x <= Knee) continue;
                var over = (x - Knee) / (Top - Knee);
                side[i] = Math.Sign(side[i]) * (Knee + (Top - Knee) * MathF.Tanh(over));
            }
    }

    public static float Gain(double db) => (float)Math.Pow(10, db / 20);
}
