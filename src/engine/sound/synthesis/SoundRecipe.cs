namespace Engine;

/// <summary>One line of an effect: a source, its pitches and its settings by name.</summary>
public sealed record SoundLayer(string Source, string Pitches, Dictionary<string, string> Settings)
{
    public bool IsInstrument => Instruments.All.ContainsKey(Source);

    public double Get(string key, double fallback) =>
        Settings.TryGetValue(key, out var text) ? Pitch.Number(text) : fallback;

    public string? Text(string key) => Settings.GetValueOrDefault(key);
}

/// <summary>An effect as written in a recipe file.</summary>
/// <param name="Source">The lines it was read from, those of its model included.</param>
public sealed record SoundRecipe(string Name, string Kind, List<SoundLayer> Layers, Dictionary<string, string> Settings, string Source)
{
    /// <summary>Loudness of the loudest 0.4 s by kind, in LUFS.</summary>
    public static readonly IReadOnlyDictionary<string, double> Kinds = new Dictionary<string, double>
    {
        ["tap"] = -29,      // buttons, text: heard hundreds of times
        ["move"] = -27,     // paper, cloth, water
        ["collect"] = -25,
        ["work"] = -24,     // building, digging
        ["voice"] = -23,    // bells and calls of characters
        ["reward"] = -21,
        ["stinger"] = -19,
        ["scene"] = -30,    // shore, birds, engines
        ["kit"] = -24,      // percussion for the music
    };

    static readonly HashSet<string> Waves = ["sine", "tri", "saw", "square", "noise", "fm"];
    static readonly HashSet<string> HeadNumbers = ["room", "tail", "level", "up", "seed", "top", "loop"];
    static readonly HashSet<string> LayerNumbers =
        ["at", "a", "h", "d", "gain", "vel", "pan", "q", "ratio", "index", "step", "x", "every", "scatter", "over", "vary", "wide"];
    static readonly HashSet<string> LayerGlides = ["lp", "hp", "bp", "swell"];

    public double Get(string key, double fallback) =>
        Settings.TryGetValue(key, out var text) ? Pitch.Number(text) : fallback;

    /// <summary>Reads a recipe file. An effect with a fault is logged with its line and left out.</summary>
    public static List<SoundRecipe> Read(string file)
    {
        var all = new List<SoundRecipe>();
        SoundRecipe? open = null;
        foreach (var (number, line) in RecipeText.Lines(File.ReadAllText(file)))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            try
            {
                if (!char.IsWhiteSpace(line[0])) all.Add(open = Head(words, all));
                else if (open != null)
                {
                    open.Layers.Add(Layer(words));
                    all[^1] = open = open with { Source = open.Source + line };
                }
            }
            catch (Exception e) when (e is FormatException or ArgumentException or IndexOutOfRangeException or OverflowException)
            {
                Log.Error($"{Path.GetFileName(file)}({number}): {e.Message}: {line.Trim()}");
                if (open != null && char.IsWhiteSpace(line[0])) all.RemoveAt(all.Count - 1);
                open = null;
            }
        }
        return all;
    }

    static SoundRecipe Head(string[] words, List<SoundRecipe> known)
    {
        var source = string.Join(' ', words);
        if (words.Length > 2 && words[1] == "like")
        {
            var model = known.Find(r => r.Name == words[2]) ?? throw new FormatException($"unknown effect {words[2]}");
            var settings = new Dictionary<string, string>(model.Settings);
            foreach (var (key, value) in Pairs(words, 3)) settings[key] = value;
            Check(settings, HeadNumbers, []);
            return model with { Name = words[0], Layers = [.. model.Layers], Settings = settings, Source = model.Source + source };
        }
        if (!Kinds.ContainsKey(words[1])) throw new FormatException($"unknown kind {words[1]}");
        var own = Pairs(words, 2).ToDictionary();
        Check(own, HeadNumbers, []);
        return new(words[0], words[1], [], own, source);
    }

    static SoundLayer Layer(string[] words)
    {
        if (!Waves.Contains(words[0]) && !Instruments.All.ContainsKey(words[0])) throw new FormatException($"unknown source {words[0]}");
        bool pitched = words[0] != "noise";
        if (pitched) foreach (var note in words[1].Split(',', '+')) Glide.Parse(note, 1);
        var settings = Pairs(words, pitched ? 2 : 1).ToDictionary();
        Check(settings, LayerNumbers, LayerGlides);
        return new(words[0], pitched ? words[1] : "0", settings);
    }

    // Everything is read once here, so that a slip shows its line and not a silent game.
    static void Check(Dictionary<string, string> settings, HashSet<string> numbers, HashSet<string> glides)
    {
        foreach (var (key, value) in settings)
        {
            if (numbers.Contains(key)) Pitch.Number(value);
            else if (glides.Contains(key)) Glide.Parse(value, 1);
            else if (key == "vib" && glides.Count > 0)
                _ = value.Split('/') is [var hertz, var depth]
                    ? Pitch.Number(hertz) + Pitch.Number(depth) : throw new FormatException("vib wants hertz/semitones");
            else throw new FormatException($"unknown setting {key}");
        }
    }

    static IEnumerable<KeyValuePair<string, string>> Pairs(string[] words, int from)
    {
        if ((words.Length - from) % 2 != 0) throw new FormatException("a setting lacks its value");
        for (int i = from; i < words.Length; i += 2) yield return new(words[i], words[i + 1]);
    }
}
