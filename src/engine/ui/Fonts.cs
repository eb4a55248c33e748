using System.Globalization;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// <summary>One font file, for shaping text and for drawing its letters.</summary>
public sealed class FontFile
{
    static int _count;

    readonly Dictionary<int, SKFont> _sizes = [];
    readonly SKTypeface _face;
    readonly SKFont _probe;

    internal readonly int Id = _count++;
    internal readonly HarfBuzzSharp.Font Shaper;
    /// <summary>As in a font for emoji, where it takes the room of a picture.</summary>
    internal readonly bool HasWideBlank;

    /// <summary>Evens out scripts that are drawn smaller than the others.</summary>
    public float Scale { get; }

    /// <summary>How much lower its letters stand, as a share of the size: some scripts reach higher over the baseline than Latin capitals.</summary>
    public float Drop { get; }

    public FontFile(string path, int face = 0, float scale = 1, float drop = 0)
    {
        (Scale, Drop) = (scale, drop);
        _face = SKTypeface.FromFile(path, face) ?? throw new InvalidDataException($"{path} is no font");
        _probe = new(_face, 16);
        using var blob = Read(path);
        using var shapes = new Face(blob, face);
        Shaper = new(shapes);
        Shaper.SetFunctionsOpenType();
        Shaper.SetScale(1 << 16, 1 << 16);      // advances as fractions of the size
        HasWideBlank = Shaper.TryGetGlyph(' ', out uint blank) && Shaper.GetHorizontalGlyphAdvance(blank) > 1 << 16;
    }

    // By itself the library opens only paths that the system's code page can write.
    static unsafe Blob Read(string path)
    {
        fixed (byte* bytes = File.ReadAllBytes(path) is { Length: > 0 } read ? read : throw new InvalidDataException($"{path} is empty"))
            return new((nint)bytes, read.Length, MemoryMode.Duplicate);
    }

    public bool Has(int character) => _probe.ContainsGlyph(character);

    /// <summary>The font at a size in quarters of a pixel, so that 14 units on a screen of 1080 lines stay exact.</summary>
    internal SKFont At(int quarters)
    {
        if (_sizes.TryGetValue(quarters, out var font)) return font;
        return _sizes[quarters] =
            new(_face, quarters / 4f) { Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
    }
}

/// <summary>
/// Fonts by name, each a chain of files; the first that has a character draws it. content/fonts/fonts.tsv defines them, and its
/// line "system" names fonts of the machine that every chain ends with.
/// </summary>
public static class Fonts
{
    static readonly Dictionary<string, FontFile[]> Chains = [];
    static readonly Dictionary<string, string> Pointed = [];
    static readonly Dictionary<string, FontFile?> Files = [];
    static string _root = "";

    /// <summary>Whether the game's own fonts are there. With others no text has the size that it was meant to have.</summary>
    public static bool Complete
    {
        get
        {
            Read();
            return field;
        }
        private set;
    }

    public static bool Exists(string name)
    {
        Read();
        return Chains.ContainsKey(name);
    }

    /// <summary>Lets a name stand for what another one stands for, as a language wants it; its own name points it back.</summary>
    public static void Point(string name, string other)
    {
        Read();
        Pointed[name] = other;
        Canvas.TellAll("OnFonts");
    }

    /// <summary>Whether there is a letter for each character of a text, of the game or of the machine.</summary>
    public static bool CanWrite(string text) =>
        text.EnumerateRunes().All(rune => Array.Exists(Chain("text"), font => font.Has(rune.Value)));

    internal static FontFile[] Chain(string name)
    {
        Read();
        return Chains.TryGetValue(Pointed.GetValueOrDefault(name, name), out var chain) || Chains.TryGetValue("text", out chain) ? chain : [];
    }

    static void Read()
    {
        if (_root == Resources.Root) return;
        _root = Resources.Root;
        Chains.Clear();
        Pointed.Clear();
        if (Resources.File("fonts/fonts", ".tsv") is not { } list) return;
        var lines = File.ReadLines(list).Where(line => line != "" && line[0] != '#').Select(line => line.Split('\t')).ToArray();
        var system = lines.FirstOrDefault(line => line[0] == "system")?[1..] ?? [];
        Complete = true;
        foreach (var line in lines.Where(line => line[0] != "system"))
        {
            Set(line[0], [.. line[1..], .. system]);
            Complete &= Open(line[1]) != null;
        }
        if (!Complete) Log.Warning("The game's own fonts are missing: texts run out of their frames, or stay invisible.");
    }

    static void Set(string name, ReadOnlySpan<string> files)
    {
        var chain = new List<FontFile>();
        foreach (var file in files) if (Open(file) is { } font) chain.Add(font);
        Chains[name] = [.. chain];
    }

    static FontFile? Open(string text)
    {
        // A folder above the game may have these marks in its name, too: only what the list says is taken apart.
        string entry = Path.Combine(Resources.Root, "fonts", text);
        if (Files.TryGetValue(entry, out var known)) return known;
        var marks = text.Split('*');
        float scale = Number(1, 1), drop = Number(2, 0);
        var (name, face) = marks[0].Split('#') is [var p, var n] ? (p, int.Parse(n, CultureInfo.InvariantCulture)) : (marks[0], 0);
        string path = Path.Combine(Resources.Root, "fonts", name);
        try { known = File.Exists(path) ? new(path, face, scale, drop) : null; }
        catch (InvalidDataException e) { Log.Warning(e.Message); }      // the next one of the chain serves
        return Files[entry] = known;

        float Number(int mark, float otherwise) => mark < marks.Length ? float.Parse(marks[mark], CultureInfo.InvariantCulture) : otherwise;
    }
}

/// <summary>Pictures of letters, drawn when first needed: one a font, size, quarter of a pixel and width of outline.</summary>
static class Glyphs
{
    readonly record struct Key(int Font, ushort Glyph, int Size, int Shift, int Stroke);

    static readonly Prints<Key> Drawn = new();

    /// <summary>It is put where the pen is.</summary>
    public static Print Get(FontFile font, ushort glyph, int quarters, float penFraction, float strokePixels)
    {
        int shift = quarters > 26 * 4 ? 0 : (int)(penFraction * 4), stroke = (int)MathF.Round(strokePixels * 4);
        var key = new Key(font.Id, glyph, quarters, shift, stroke);
        if (Drawn.TryGet(key, out var print)) return print;
        print = Draw(font.At(quarters), glyph, shift / 4f, stroke / 4f);
        Drawn.Add(key, print);
        return print;
    }

    static Print Draw(SKFont font, ushort glyph, float shift, float stroke)
    {
        Span<float> widths = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        font.GetGlyphWidths([glyph], widths, bounds);
        var b = bounds[0];
        if (b.Width <= 0 || b.Height <= 0) return default;
        int x = (int)MathF.Floor(b.Left + shift - stroke) - 1, y = (int)MathF.Floor(b.Top - stroke) - 1;
        int width = (int)MathF.Ceiling(b.Right + shift + stroke) + 1 - x, height = (int)MathF.Ceiling(b.Bottom + stroke) + 1 - y;
        var region = AtlasPages.Add(width, height, canvas =>
        {
            using var path = font.GetGlyphPath(glyph);
            using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
            if (stroke > 0) (paint.Style, paint.StrokeWidth, paint.StrokeJoin) = (SKPaintStyle.StrokeAndFill, stroke * 2, SKStrokeJoin.Round);
            canvas.Translate(shift - x, -y);
            if (path != null) canvas.DrawPath(path, paint);
        });
        return new(region, x, -y);
    }
}
