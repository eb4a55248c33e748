using System.Text;
using Buffer = HarfBuzzSharp.Buffer;

namespace Engine;

/// <summary>A text as letters on lines. Widths are in units, whatever the window's size.</summary>
sealed class Paragraph
{
    const char IconMark = '\uFFFC';
    /// <summary>A text of more lines is read as a page, which is as wide as it may be.</summary>
    const int Few = 4;

    readonly record struct Mark(int At, Color? Color, bool Strike, string? Icon);
    /// <param name="At">Index of its character in the text without markup.</param>
    public readonly record struct Glyph(FontFile? Font, ushort Id, float X, float Advance, int At, int Line, Color? Color, bool Strike, string? Icon);
    public readonly record struct Line(float Width, int First, int End);

    // Shared, since texts are laid out one after the other.
    static readonly StringBuilder Plain = new();
    static readonly List<Mark> Marks = [];
    static readonly Buffer Shaping = new();

    readonly List<Glyph> _glyphs = [];
    readonly List<Line> _lines = [];
    float _limit;
    bool _known;

    public IReadOnlyList<Glyph> Glyphs => _glyphs;
    public IReadOnlyList<Line> Lines => _lines;
    public float FontSize { get; private set; }
    public float Width { get; private set; }

    /// <summary>The text or its font has changed.</summary>
    public void Forget() => _known = false;

    public void Lay(Label label, float size, float limit)
    {
        if (_known && size == FontSize && limit == _limit) return;
        _known = true;
        FontSize = size;
        _limit = limit;
        _glyphs.Clear();
        Read(label.Text, label.Markup, label.Symbols);
        var fonts = Fonts.Chain(label.Font);
        for (int i = 0; i < Plain.Length;)
        {
            if (Plain[i] is '\n' or IconMark || fonts.Length == 0)
            {
                _glyphs.Add(new(null, 0, 0, Plain[i] == '\n' ? 0 : size * (Plain[i] == IconMark ? 1.25f : .55f), i++, 0, null, false, null));
                continue;
            }
            int end = i + 1;
            var font = Pick(fonts, i);
            while (end < Plain.Length && Plain[end] is not ('\n' or IconMark)
                && (Plain[end] == ' ' && !font.HasWideBlank || char.IsLowSurrogate(Plain[end]) || Pick(fonts, end) == font)) end++;
            Shape(font, i, end, size, label.Outline * .3f);
            i = end;
        }
        // What a player writes must not jump while it is typed.
        if (!Break(limit) || !label.Markup || _lines.Count is < 2 or > Few) return;
        if (_lines.Count == 2 && BetweenSentences(limit) is > 0 and var next) Break(limit, next);
        else Balance();
    }

    /// <summary>The first letter of a sentence with which the second line can begin, if both lines are of some length; 0 if there is none.</summary>
    int BetweenSentences(float limit)
    {
        const float Shortest = .3f;
        int found = 0;
        float x = 0, all = 0, widest = limit;
        foreach (var glyph in _glyphs) all += glyph.Advance;
        for (int i = 0; i < _glyphs.Count - 1; x += _glyphs[i++].Advance)
        {
            if (Plain[_glyphs[i].At] == '\n') return 0;
            if (Plain[_glyphs[i].At] != ' ' || i == 0 || Plain[_glyphs[i - 1].At] is not ('.' or '!' or '?')) continue;
            float rest = all - x - _glyphs[i].Advance, wide = MathF.Max(x, rest);
            if (wide <= widest && MathF.Min(x, rest) >= wide * Shortest) (found, widest) = (i + 1, wide);
        }
        return found;
    }

    // The narrowest lines that are no more: "uses this / server" becomes "on any computer / that uses this server".
    void Balance()
    {
        int count = _lines.Count;
        float wide = Width, narrow = wide / 2;
        for (int turn = 0; turn < 6; turn++)
        {
            float middle = (narrow + wide) / 2;
            if (Break(middle) && _lines.Count == count) wide = Width;
            else narrow = middle;
        }
        Break(wide);
    }

    static FontFile Pick(FontFile[] fonts, int at)
    {
        int code = char.IsHighSurrogate(Plain[at]) && at + 1 < Plain.Length && char.IsLowSurrogate(Plain[at + 1])
            ? char.ConvertToUtf32(Plain[at], Plain[at + 1]) : Plain[at];
        // A digit on a key is one picture.
        const char Key = '\u20e3';
        int next = at + 1 < Plain.Length && Plain[at + 1] == '\ufe0f' ? at + 2 : at + 1;
        if (next < Plain.Length && Plain[next] == Key) code = Key;
        // An arrow, a triangle or the plain heart is a letter like others, and a picture only where no font has it so.
        bool isSign = code is >= 0x2100 and < 0x2600 or '\u2764';
        foreach (var font in fonts) if (font.Has(code) && !(isSign && font.HasWideBlank)) return font;
        foreach (var font in fonts) if (font.Has(code)) return font;
        return fonts[0];
    }

    void Shape(FontFile font, int start, int end, float size, float apart)
    {
        Span<char> characters = end - start <= 256 ? stackalloc char[end - start] : new char[end - start];
        Plain.CopyTo(start, characters, end - start);
        Shaping.ClearContents();
        Shaping.AddUtf16(characters);
        Shaping.GuessSegmentProperties();
        font.Shaper.Shape(Shaping);
        var info = Shaping.GetGlyphInfoSpan();
        var places = Shaping.GetGlyphPositionSpan();
        for (int i = 0; i < info.Length; i++)
        {
            int at = (int)info[i].Cluster;
            // A blank keeps its own width: the titles' font would nearly close it before a V.
            int advance = characters[at] == ' ' ? font.Shaper.GetHorizontalGlyphAdvance(info[i].Codepoint) : places[i].XAdvance;
            _glyphs.Add(new(font, (ushort)info[i].Codepoint, 0, advance * size * font.Scale / 65536f + apart, start + at, 0, null, false, null));
        }
    }

    // Gives every letter its line, place and look. Lines end at blanks, and between letters of scripts that write without them.
    // False if a word was too long for a line. A line may be told to begin with a certain letter.
    bool Break(float limit, int begin = 0)
    {
        int mark = 0, first = 0, breakAt = -1;
        float x = 0, breakX = 0, breakWidth = 0;
        bool whole = true;
        limit += .05f;      // the same letters, added up in another order, may be a hair wider
        Width = 0;
        _lines.Clear();
        for (int i = 0; i < _glyphs.Count; i++)
        {
            if (i == begin && i > 0)
            {
                End(i, breakWidth);
                (x, breakAt) = (0, -1);
            }
            var glyph = _glyphs[i];
            char c = Plain[glyph.At];
            if (c == '\n')
            {
                _glyphs[i] = glyph with { X = x, Line = _lines.Count };
                End(i + 1, x);
                (x, breakAt) = (0, -1);
                continue;
            }
            while (mark + 1 < Marks.Count && Marks[mark + 1].At <= glyph.At) mark++;
            if (mark < Marks.Count && Marks[mark] is var look)
                glyph = glyph with { Color = look.Color, Strike = look.Strike, Icon = c == IconMark ? look.Icon : null };
            if (c == ' ') (breakAt, breakWidth, breakX) = (i + 1, x, x + glyph.Advance);
            else if (c is >= '\u2E80' and < '\uAC00' && i > first) (breakAt, breakWidth, breakX) = (i, x, x);
            if (x + glyph.Advance > limit && i > first && c != ' ')
            {
                if (breakAt > first)        // the word so far moves to the next line
                {
                    End(breakAt, breakWidth);
                    for (int k = breakAt; k < i; k++) _glyphs[k] = _glyphs[k] with { X = _glyphs[k].X - breakX, Line = _lines.Count };
                    x -= breakX;
                }
                else
                {
                    End(i, x);
                    x = 0;
                    whole = false;
                }
                breakAt = -1;
            }
            _glyphs[i] = glyph with { X = x, Line = _lines.Count };
            x += glyph.Advance;
        }
        End(_glyphs.Count, x);
        return whole;

        void End(int end, float width)
        {
            _lines.Add(new(width, first, end));
            Width = MathF.Max(Width, width);
            first = end;
        }
    }

    // Splits the text into plain characters and marks where a colour, a strike or a picture begins.
    static void Read(string text, bool markup, bool symbols)
    {
        Plain.Clear();
        Marks.Clear();
        if (!markup || !text.Contains('['))
        {
            Plain.Append(text);
            return;
        }
        Marks.Add(new(0, null, false, null));
        Span<Color> colors = stackalloc Color[8];
        int depth = 0;
        bool strike = false;
        for (int i = 0; i < text.Length; i++)
        {
            int end = text[i] == '[' ? text.IndexOf(']', i) : -1;
            var tag = end > 0 ? text.AsSpan(i + 1, end - i - 1) : default;
            string? icon = null;
            if (tag is "-") depth = Math.Max(0, depth - 1);
            else if (tag is "s") strike = true;
            else if (tag is "/s") strike = false;
            else if (symbols && tag.StartsWith("i:")) icon = tag[2..].ToString();
            else if (tag.Length == 6 && Color.TryParse(tag, out var color)) colors[Math.Min(depth++, 7)] = color;
            else
            {
                Plain.Append(text[i]);
                continue;
            }
            var shown = depth > 0 ? colors[Math.Min(depth, 8) - 1] : (Color?)null;
            if (icon != null)
            {
                Marks.Add(new(Plain.Length, shown, strike, icon));
                Plain.Append(IconMark);
            }
            Marks.Add(new(Plain.Length, shown, strike, null));
            i = end;
        }
    }
}
