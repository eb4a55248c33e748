using System.Collections.Concurrent;
using System.Numerics;

namespace Engine;

/// <summary>The texts of content/models, each read once: models, the palette, the pictures on signs. Any thread may ask.</summary>
sealed class ModelFiles
{
    readonly ConcurrentDictionary<string, (string Text, TextLine Lines)?> _models = [];
    readonly Dictionary<string, Ink> _palette = [];
    readonly Dictionary<string, TextLine> _signs = [];
    /// <summary>Of the palette and the signs.</summary>
    readonly string _commonKey;

    /// <summary>To be fetched on the game's thread.</summary>
    public static ModelFiles Shared => Resources.Load<ModelFiles>("models")!;

    /// <summary>What is wrong in the palette.</summary>
    public List<Fault> Faults { get; } = [];

    public ModelFiles()
    {
        var (signs, palette) = (ReadList("icons"), ReadList("palette"));
        _commonKey = DiskCache.KeyOf(string.Concat(signs.Concat(palette).Select(list => list.Text)));
        foreach (var sign in signs.SelectMany(list => list.Lines.Children)) _signs[sign.Word] = sign;
        foreach (var line in palette.SelectMany(list => list.Lines.Children))
        {
            try
            {
                if (!Color.TryParse(line.Arg(0), out var color)) throw new FormatException($"'{line.Arg(0)}' is not a colour (#RRGGBB)");
                _palette[line.Word] = new(color, (byte)(255 * TextLine.Parse(line.Options.GetValueOrDefault("glow", "0"))),
                    line.Args.Contains("warm"));
            }
            catch (FormatException e)
            {
                Faults.Add(line.Fault(e.Message));
                Log.Warning(Faults[^1].ToString());
            }
        }
    }

    static List<(string Text, TextLine Lines)> ReadList(string name) => Resources.File("models/" + name, ".txt") is { } file
        ? [.. Resources.WithOwn(file).Select(Read)] : [];

    static (string Text, TextLine Lines) Read(string file)
    {
        var text = File.ReadAllText(file);
        return (text, TextLine.Read(Markup.Short(file), text));
    }

    (string Text, TextLine Lines)? Find(string name) =>
        _models.GetOrAdd(name, static name => Resources.File("models/" + name, ".model") is { } file ? Read(file) : null);

    public (string Text, TextLine Lines) Model(string name) =>
        Find(name) ?? throw new FormatException($"no model '{name}'{Fault.Near(name, ModelShape.Names)}");

    /// <summary>Changes with a model's text, with those that it uses, and with the palette and the signs.</summary>
    public string Fingerprint(string name)
    {
        List<string> texts = [_commonKey];
        HashSet<string> taken = [];
        Take(name);
        return DiskCache.KeyOf(string.Join('\n', texts));

        void Take(string model)
        {
            if (!taken.Add(model) || Find(model) is not { } file) return;
            texts.Add(file.Text);
            TakeUsed(file.Lines);
        }

        void TakeUsed(TextLine line)
        {
            if (line is { Word: "use", Args: [var used, ..] }) Take(used);
            line.Children.ForEach(TakeUsed);
        }
    }

    public TextLine Sign(string name) =>
        _signs.GetValueOrDefault(name) ?? throw new FormatException($"no picture '{name}' in icons.txt{Fault.Near(name, _signs.Keys)}");

    /// <summary>A '+' or '-' behind a name makes it lighter or darker; "a/b" are two colours for stripes.</summary>
    public Coat Coat(string names, float sway = 0)
    {
        var both = names.Split('/');
        return new(Ink(both[0]), Ink(both[^1]), (byte)(Math.Clamp(sway, 0, 1) * 255));
    }

    Ink Ink(string name)
    {
        var plain = name.TrimEnd('+', '-');
        if (!_palette.TryGetValue(plain, out var ink)) throw new FormatException($"no colour '{plain}'{Fault.Near(plain, _palette.Keys)}");
        var rgb = new Vector3(ink.Color.R, ink.Color.G, ink.Color.B) / 255;
        foreach (char step in name[plain.Length..])
            rgb = step == '+' ? Vector3.Lerp(rgb, new(1, .98f, .92f), .28f) : rgb * new Vector3(.82f, .80f, .84f);
        return ink with { Color = new Color(rgb.X, rgb.Y, rgb.Z) };
    }
}
