namespace Engine;

/// <summary>A plucked string: one shaped period circulates in a delay line and loses its highs first.</summary>
public sealed record Pluck : IInstrument
{
    /// <summary>Seconds until A3 is silent; higher notes fade sooner.</summary>
    public double Ring { get; init; } = 3.5;
    /// <summary>How much sooner 2 kHz fades.</summary>
    public double Damping { get; init; } = 0.25;
    /// <summary>Where the finger plucks, as a share of the string.</summary>
    public double Position { get; init; } = 0.2;
    /// <summary>Hertz above which the pluck gets soft.</summary>
    public double Bright { get; init; } = 2200;
    /// <summary>Resonances of the wooden body: hertz and strength.</summary>
    public (double Hertz, double Gain)[] Body { get; init; } = [];
    public double Finger { get; init; } = 0.03;

    const double Release = 0.09;

    public double Length(double hertz, double held) => held + Release;

    public void Play(float[] data, double hertz, double velocity, int seed)
    {
        String(data, hertz, velocity, Ring, 0.75);
        String(data, hertz * 1.0005 + 0.15, velocity, Ring * 0.55, 0.35);
        AddFinger(data, velocity, seed);
        AddBody(data);
        Instruments.Soften(data, 0.0015, Release);
    }

    void String(float[] data, double hertz, double velocity, double ring, double gain)
    {
        var period = Samples.Rate / hertz;
        var w = 2 * Math.PI * hertz / Samples.Rate;
        var fade = ring * Math.Sqrt(220 / hertz);
        var loop = Math.Pow(10, -3 * period / (fade * Samples.Rate));
        // A two-tap average takes the highs; its weight is found from the wanted fade at 2 kHz.
        var high = Math.Pow(10, -3 * period / (fade * Damping * Samples.Rate)) / loop;
        var k = Math.Min(0.499, (1 - high * high) / (1 - Math.Cos(2 * Math.PI * 2000 / Samples.Rate)));
        var b = (1 - Math.Sqrt(1 - 2 * k)) / 2;
        var re = 1 - b + b * Math.Cos(w);
        var im = b * Math.Sin(w);
        loop = Math.Min(0.99995, loop / Math.Sqrt(re * re + im * im));
        var rest = period - Math.Atan2(im, re) / w;
        var size = (int)(rest - 0.3);
        var part = rest - size;
        var all = Math.Sin((1 - part) * w / 2) / Math.Sin((1 + part) * w / 2);

        var wave = FirstPeriod(size + Before, period, hertz, velocity);
        var line = wave[Before..];
        double last = 0, x1 = 0, y1 = 0;
        // The filters first hear what came before, as if the string had always moved; else each pluck clicks.
        for (var i = 0; i < Before; i++)
        {
            var soft = loop * ((1 - b) * wave[i] + b * last);
            last = wave[i];
            (y1, x1) = (all * (soft - y1) + x1, soft);
        }
        var at = 0;
        for (var i = 0; i < data.Length; i++)
        {
            double x = line[at];
            data[i] += (float)(x * gain);
            var soft = loop * ((1 - b) * x + b * last);
            last = x;
            var y = all * (soft - y1) + x1; // all-pass: the fraction of a sample
            x1 = soft;
            y1 = y;
            line[at] = (float)y;
            if (++at == size) at = 0;
        }
    }

    const int Before = 48;

    /// <summary>One period, with some samples of the one before.</summary>
    float[] FirstPeriod(int size, double period, double hertz, double velocity)
    {
        var line = new float[size];
        var cut = Bright * (0.45 + velocity);
        for (var h = 1; h * hertz < 9000 && h < 80; h++)
        {
            var soft = h * hertz / cut;
            var amp = Math.Sin(h * Math.PI * Position) / (h * (1 + soft * soft)) * velocity;
            var step = 2 * Math.PI * h / period;
            var turn = 0.35 * h * h - Before * step; // spreads the harmonics in time, which keeps the peak low
            var (c, s, cos, sin) = (Math.Cos(step), Math.Sin(step), Math.Cos(turn), Math.Sin(turn));
            for (var i = 0; i < size; i++)
            {
                line[i] += (float)(amp * sin);
                (cos, sin) = (cos * c - sin * s, sin * c + cos * s);
            }
        }
        return line;
    }

    void AddFinger(float[] data, double velocity, int seed)
    {
        var noise = new WhiteNoise(seed);
        var low = new WaveFilter(FilterPass.Band, 0.8);
        low.Tune(900);
        var count = Math.Min(data.Length, Samples.Rate / 50);
        for (var i = 0; i < count; i++)
            data[i] += (float)(low.Next(noise.Next()) * Finger * velocity * Math.Exp(-i / 200.0));
    }

    void AddBody(float[] data)
    {
        if (Body.Length == 0) return;
        var filters = new WaveFilter[Body.Length];
        for (var b = 0; b < Body.Length; b++)
        {
            filters[b] = new WaveFilter(FilterPass.Band, 4);
            filters[b].Tune(Body[b].Hertz);
        }
        for (var i = 0; i < data.Length; i++)
        {
            double x = data[i], sum = x;
            for (var b = 0; b < filters.Length; b++) sum += Body[b].Gain * filters[b].Next(x);
            data[i] = (float)sum;
        }
    }
}
