namespace Engine;

/// <summary>A struck bar, tine or drum note: a few partials that each fade at their own pace.</summary>
public sealed record Mallet : IInstrument
{
    /// <summary>Ratio to the note, strength, seconds until silent at C5, attack in seconds.</summary>
    public (double Ratio, double Gain, double Fade, double Attack)[] Partials { get; init; } = [];
    /// <summary>How much sooner high notes fade (0: not at all).</summary>
    public double Slope { get; init; } = 0.6;
    public double Knock { get; init; } = 0.05;
    public double KnockHertz { get; init; } = 900;
    /// <summary>Slow beating of the level: hertz and depth.</summary>
    public (double Hertz, double Depth) Tremolo { get; init; }
    /// <summary>Seconds over which a held note is stopped after its end; long lets it ring.</summary>
    public double Release { get; init; } = 0.25;

    double Pace(double hertz) => Math.Pow(523.25 / hertz, Slope);

    public double Length(double hertz, double held) => Math.Min(held + Release, Partials.Max(p => p.Fade) * Pace(hertz));

    public void Play(float[] data, double hertz, double velocity, int seed)
    {
        var pace = Pace(hertz);
        for (var n = 0; n < Partials.Length; n++) Partial(data, Partials[n], n, hertz, velocity, pace);
        if (Knock > 0)
        {
            var noise = new WhiteNoise(seed);
            var band = new WaveFilter(FilterPass.Band, 0.9);
            band.Tune(KnockHertz);
            var count = Math.Min(data.Length, Samples.Rate / 30);
            for (var i = 0; i < count; i++)
                data[i] += (float)(band.Next(noise.Next()) * Knock * velocity * Math.Exp(-i / 260.0));
        }
        if (Tremolo.Depth > 0)
            for (var i = 0; i < data.Length; i++)
                data[i] *= (float)(1 - Tremolo.Depth * (0.5 - 0.5 * Math.Cos(2 * Math.PI * Tremolo.Hertz * i / Samples.Rate)));
        Instruments.Soften(data, 0.001, Math.Min(Release, 0.5 * data.Length / Samples.Rate));
    }

    static void Partial(float[] data, (double Ratio, double Gain, double Fade, double Attack) p, int n, double hertz, double velocity, double pace)
    {
        var f = hertz * p.Ratio;
        if (f > 9000) return;
        // Soft hits wake fewer overtones; very high partials are taken back.
        var gain = p.Gain * velocity * (n == 0 ? 1 : 0.35 + 0.65 * velocity) / (1 + Math.Pow(f / 5500, 4));
        var fade = Math.Pow(10, -3 / (p.Fade * pace * Samples.Rate));
        var w = 2 * Math.PI * f / Samples.Rate;
        var (c, s, re, im) = (Math.Cos(w) * fade, Math.Sin(w) * fade, gain, 0.0);
        var attack = Math.Max(1, (int)(p.Attack * Samples.Rate));
        for (var i = 0; i < data.Length; i++)
        {
            data[i] += (float)(i < attack ? im * i / attack : im);
            (re, im) = (re * c - im * s, im * c + re * s);
        }
    }
}
