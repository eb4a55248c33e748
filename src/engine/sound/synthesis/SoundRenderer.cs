namespace Engine;

/// <summary>Turns an effect recipe into samples.</summary>
public static class SoundRenderer
{
    /// <summary>One note or grain of an effect; what it sounds like is worked out when it is played.</summary>
    readonly record struct Grain(int At, SoundLayer Layer, string Note, double Ratio, double Seconds, int Seed, float Left, float Right);

    /// <summary>How long the effect takes, known without playing it.</summary>
    public static double Seconds(SoundRecipe recipe) =>
        recipe.Get("loop", 0) is > 0 and var loop ? loop / 1000 : Length(recipe, Lay(recipe)) / (double)Samples.Rate;

    public static Samples Render(SoundRecipe recipe)
    {
        var grains = Lay(recipe);
        var clip = new Samples(Length(recipe, grains));
        foreach (var grain in grains)
        {
            var data = Play(grain);
            Samples.Add(clip.Left, grain.At, data, grain.Left);
            Samples.Add(clip.Right, grain.At, data, grain.Right);
        }
        if (recipe.Get("room", Room) is > 0 and var room) AddRoom(clip, (float)room / 100, Tail(recipe));
        Warm(clip, recipe.Get("top", 8000));
        int loop = (int)(recipe.Get("loop", 0) / 1000 * Samples.Rate);
        if (loop > 0) clip = clip.Fold(loop);
        else clip.TrimEnd(-54, Samples.Rate / 100);

        clip.Scale(Mastering.Gain(SoundRecipe.Kinds[recipe.Kind] + recipe.Get("level", 0) - Loudness.Momentary(clip)));
        Mastering.Ceiling(clip);
        return clip;
    }

    const double Room = 12;

    static double Tail(SoundRecipe recipe) => recipe.Get("room", Room) > 0 ? recipe.Get("tail", 450) / 1000 : 0;

    static int Length(SoundRecipe recipe, List<Grain> grains) =>
        grains.Max(g => g.At + (int)(g.Seconds * Samples.Rate)) + (int)(Tail(recipe) * Samples.Rate);

    static List<Grain> Lay(SoundRecipe recipe)
    {
        int seed = (int)recipe.Get("seed", 1);
        var grains = new List<Grain>();
        foreach (var layer in recipe.Layers) Lay(layer, recipe.Get("up", 0), seed++ * 31, grains);
        return grains;
    }

    static void Lay(SoundLayer layer, double shift, int seed, List<Grain> grains)
    {
        var noise = new WhiteNoise(seed);
        var start = layer.Get("at", 0) / 1000;
        var gain = Mastering.Gain(layer.Get("gain", 0));
        var pan = layer.Get("pan", 0) / 100;
        var wide = layer.Get("wide", 0) / 100;
        var vary = layer.Get("vary", 0);
        var scatter = (int)layer.Get("scatter", 0);
        var over = layer.Get("over", 500) / 1000;
        var times = scatter > 0 ? scatter : (int)layer.Get("x", 1);
        var steps = layer.Pitches.Split(',');
        var swell = layer.Text("swell") is { } s ? Glide.Parse(s, over) : null;

        for (int n = 0; n < times; n++)
        {
            // Scattered grains fall at random, one to each slot of time.
            var t = scatter > 0 ? over * (n + 0.5 + 0.5 * noise.Next()) / scatter : n * layer.Get("every", 100) / 1000;
            var ratio = Math.Pow(2, (shift + vary * noise.Next()) / 12);
            var place = Math.Clamp(pan + wide * noise.Next(), -1, 1);
            var level = gain * (scatter > 0 ? 0.75 + 0.25 * noise.Next() : 1) * (swell?.At(t) ?? 1);
            var group = scatter > 0 ? [steps[(int)((noise.Next() * 0.5 + 0.5) * steps.Length * 0.9999)]] : steps;
            var angle = (place + 1) * Math.PI / 4;
            for (int i = 0; i < group.Length; i++)
                foreach (var note in group[i].Split('+'))
                    grains.Add(new((int)((start + t + i * layer.Get("step", 80) / 1000) * Samples.Rate), layer, note, ratio, Seconds(layer, note, ratio),
                        seed + n * 7 + i, (float)(level * Math.Cos(angle)), (float)(level * Math.Sin(angle))));
        }
    }

    static double Seconds(SoundLayer layer, string note, double ratio)
    {
        if (!layer.IsInstrument) return (layer.Get("a", 2) + layer.Get("h", 0) + layer.Get("d", 150)) / 1000;
        var rings = Instruments.All[layer.Source].Length(Pitch.Hertz(note) * ratio, Held(layer));
        return layer.Text("d") is null ? rings : Math.Min(rings, 1.2 * layer.Get("d", 0) / 1000);    // silent by then
    }

    static double Held(SoundLayer layer) => layer.Get("h", 1500) / 1000;

    static float[] Play(Grain grain)
    {
        var (layer, ratio) = (grain.Layer, grain.Ratio);
        float[] data;
        if (layer.IsInstrument)
        {
            data = Instruments.Play(layer.Source, Pitch.Hertz(grain.Note) * ratio, layer.Get("vel", 0.7), Held(layer), grain.Seed);
            if (layer.Text("d") is not null)
            {
                data = data[..Math.Min(data.Length, (int)(grain.Seconds * Samples.Rate))];
                Fade(data, 0, 0, layer.Get("d", 0) / 1000);
            }
            if (layer.Text("a") is not null) Instruments.Soften(data, layer.Get("a", 0) / 1000, 0);
        }
        else
        {
            data = new float[(int)(grain.Seconds * Samples.Rate)];
            Wave(layer, grain.Note, ratio, data, grain.Seed);
            Fade(data, layer.Get("a", 2) / 1000, layer.Get("h", 0) / 1000, layer.Get("d", 150) / 1000);
        }
        ApplyFilter(layer, "hp", FilterPass.High, data, ratio);
        ApplyFilter(layer, "bp", FilterPass.Band, data, ratio);
        ApplyFilter(layer, "lp", FilterPass.Low, data, ratio);
        Instruments.Soften(data, 0.0005, 0.004);
        return data;
    }

    static void Wave(SoundLayer layer, string note, double ratio, float[] data, int seed)
    {
        if (layer.Source == "noise")
        {
            var noise = new WhiteNoise(seed);
            for (var i = 0; i < data.Length; i++) data[i] = (float)noise.Next();
            return;
        }
        var seconds = (double)data.Length / Samples.Rate;
        var pitch = Glide.Parse(note, seconds);
        var tables = WaveTable.Octaves(layer.Source == "fm" ? "sine" : layer.Source);
        var vib = layer.Text("vib")?.Split('/'); // hertz/semitones
        var (vibHertz, vibDepth) = vib is null ? (0, 0) : (Pitch.Number(vib[0]), Pitch.Number(vib[1]));
        var (fmRatio, fmIndex) = (layer.Get("ratio", 3.5), layer.Source == "fm" ? layer.Get("index", 1) : 0);
        double phase = 0, phase2 = 0, hertz = 0;
        var table = tables[0];
        for (var i = 0; i < data.Length; i++)
        {
            if ((i & 15) == 0)
            {
                var t = (double)i / Samples.Rate;
                hertz = pitch.At(t) * ratio;
                if (vibDepth > 0) hertz *= Math.Pow(2, vibDepth * Math.Sin(2 * Math.PI * vibHertz * t) / 12);
                table = tables[WaveTable.OctaveFor(hertz)];
            }
            var x = phase;
            if (fmIndex > 0)
            {
                // The overtones of a struck bell fade before its note does.
                x += fmIndex * Math.Exp(-5.0 * i / data.Length) * Math.Sin(2 * Math.PI * phase2) / (2 * Math.PI);
                x -= Math.Floor(x);
                phase2 += hertz * fmRatio / Samples.Rate;
                phase2 -= Math.Floor(phase2);
            }
            data[i] = (float)WaveTable.Read(table, x);
            phase += hertz / Samples.Rate;
            if (phase >= 1) phase -= 1;
        }
    }

    /// <summary>Rounded attack, hold, then an exponential fade to silence.</summary>
    static void Fade(float[] data, double attack, double hold, double decay)
    {
        var a = (int)(attack * Samples.Rate);
        var h = a + (int)(hold * Samples.Rate);
        var fade = Math.Exp(-6.2 / Math.Max(1, decay * Samples.Rate));
        var level = 1.0;
        for (var i = 0; i < data.Length; i++)
        {
            if (i < a) data[i] *= (float)(0.5 - 0.5 * Math.Cos(Math.PI * i / a));
            else if (i >= h) data[i] *= (float)(level *= fade);
        }
    }

    static void ApplyFilter(SoundLayer layer, string key, FilterPass kind, float[] data, double ratio)
    {
        if (layer.Text(key) is not { } text) return;
        var curve = Glide.Parse(text, (double)data.Length / Samples.Rate);
        var filter = new WaveFilter(kind, layer.Get("q", 0.7));
        filter.Tune(curve.Start * ratio);
        for (var i = 0; i < data.Length; i++)
        {
            if (curve.Moves && (i & 15) == 0) filter.Tune(curve.At((double)i / Samples.Rate) * ratio);
            data[i] = (float)filter.Next(data[i]);
        }
    }

    static void AddRoom(Samples clip, float amount, double seconds)
    {
        var room = new Reverb(seconds, 0.45, 3500);
        for (var i = 0; i < clip.Length; i++)
        {
            room.Next((clip.Left[i] + clip.Right[i]) * amount, out var l, out var r);
            clip.Left[i] += l;
            clip.Right[i] += r;
        }
    }

    /// <summary>Takes rumble and the sharpest highs off.</summary>
    static void Warm(Samples clip, double top)
    {
        foreach (var side in new[] { clip.Left, clip.Right })
        {
            var low = new WaveFilter(FilterPass.Low, 0.6);
            var high = new WaveFilter(FilterPass.High, 0.7);
            low.Tune(top);
            high.Tune(45);
            for (var i = 0; i < side.Length; i++) side[i] = (float)high.Next(low.Next(side[i]));
        }
    }
}
