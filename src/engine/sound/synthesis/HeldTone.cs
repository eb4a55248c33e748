namespace Engine;

/// <summary>A sustained or softly plucked tone: two slightly detuned waves that move from bright to dark.</summary>
public sealed record HeldTone : IInstrument
{
    public double[] Bright { get; init; } = [1];
    public double[] Dark { get; init; } = [1];
    /// <summary>Seconds from bright to dark.</summary>
    public double Mellow { get; init; } = 0.3;
    public double Attack { get; init; } = 0.01;
    /// <summary>Seconds until silent while held; 0 sustains.</summary>
    public double Fade { get; init; }
    public double Release { get; init; } = 0.1;
    public double Detune { get; init; }
    public (double Hertz, double Cents, double Delay) Vibrato { get; init; }
    public double Breath { get; init; }

    public double Length(double hertz, double held) => held + Release;

    public void Play(float[] data, double hertz, double velocity, int seed)
    {
        var bright = WaveTable.Build(Limit(Bright, hertz));
        var dark = WaveTable.Build(Limit(Dark, hertz));
        var noise = new WhiteNoise(seed);
        var phase1 = noise.Next() * 0.5 + 0.5;
        var phase2 = Detune > 0 ? noise.Next() * 0.5 + 0.5 : phase1;
        if (Detune == 0) phase1 = phase2 = 0;
        var band = new WaveFilter(FilterPass.Band, 1.2);
        band.Tune(Math.Min(3500, hertz * 2));
        var up = Math.Pow(2, Detune / 1200);
        var fade = Fade > 0 ? Math.Pow(10, -3 / (Fade * Samples.Rate)) : 1;
        var mellow = Math.Exp(-1 / (Mellow * Samples.Rate));
        double level = 0.5 * velocity, mix = velocity, bend = 1;
        var step = hertz / Samples.Rate;
        for (var i = 0; i < data.Length; i++)
        {
            if (Vibrato.Cents > 0 && (i & 31) == 0)
            {
                var t = (double)i / Samples.Rate;
                var depth = Math.Clamp((t - Vibrato.Delay) / 0.4, 0, 1) * Vibrato.Cents;
                bend = Math.Pow(2, depth * Math.Sin(2 * Math.PI * Vibrato.Hertz * t) / 1200);
            }
            phase1 += step * bend * up;
            phase2 += step * bend / up;
            if (phase1 >= 1) phase1 -= 1;
            if (phase2 >= 1) phase2 -= 1;
            // Unequal parts: the two waves beat softly and never cancel.
            var x = 1.3 * WaveTable.Read(dark, phase1) + 0.6 * WaveTable.Read(dark, phase2);
            if (mix > 0.01)
                x += mix * (1.3 * WaveTable.Read(bright, phase1) + 0.6 * WaveTable.Read(bright, phase2) - x);
            if (Breath > 0) x += Breath * band.Next(noise.Next());
            // A held breath swells a little towards the middle of the note.
            var swell = Fade > 0 ? 1 : 0.8 + 0.2 * Math.Sin(Math.PI * i / data.Length);
            data[i] = (float)(x * level * swell);
            level *= fade;
            mix *= mellow;
        }
        Instruments.Soften(data, Attack, Release);
    }

    static ReadOnlySpan<double> Limit(double[] amps, double hertz) =>
        amps.AsSpan(0, Math.Clamp((int)(7000 / hertz), 1, amps.Length));
}
