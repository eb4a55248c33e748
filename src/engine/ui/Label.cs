using System.Numerics;

namespace Engine;

public enum Align { Left, Center, Right }

/// <summary>What happens to a text that finds too little room.</summary>
public enum Fit
{
    /// <summary>It is drawn smaller.</summary>
    Shrink,
    /// <summary>It breaks into lines, and is drawn smaller when they are too many.</summary>
    Wrap,
    /// <summary>It runs on beyond the widget.</summary>
    Over,
    /// <summary>It breaks into lines and the widget grows downwards.</summary>
    Grow,
    /// <summary>The widget takes the size of the text.</summary>
    Resize,
}

/// <summary>
/// A text with outline and shadow. Markup: [FF4800]colour[-], [s]struck out[/s], [i:coin] a picture; other brackets are letters.
/// Texts that players write are shown without markup.
/// </summary>
public partial class Label : Widget
{
    const float Smallest = 9;

    [Authored] string _text = "", _font = "text";
    [Authored] float _fontSize = 18, _spacing = 1.22f, _outline, _shadow;
    [Authored] Color _outlineColor = Color.Black, _shadowColor = new(0, 0, 0, .27f);
    [Authored] Color? _lowerColor;
    [Authored] Align _align;
    [Authored] Place _vertical = Place.Center;
    [Authored] Fit _fit;
    [Authored] int _maxLines;
    [Authored] bool _markup = true, _symbols = true;

    readonly Paragraph _paragraph = new();
    Vector2 _fittedFor = new(-1);
    float _fitted;

    public string Text { get => _text; set { value ??= ""; if (_text != value) { _text = value; Renew(); } } }
    /// <summary>A name of content/fonts/fonts.tsv.</summary>
    public string Font { get => _font; set { if (_font != value) { _font = value; Renew(); } } }
    public float FontSize { get => _fontSize; set { if (_fontSize != value) { _fontSize = value; Renew(); } } }
    /// <summary>Height of a line as a multiple of the font size.</summary>
    public float Spacing { get => _spacing; set { if (_spacing != value) { _spacing = value; Renew(); } } }
    public Fit Fit { get => _fit; set { if (_fit != value) { _fit = value; Renew(); } } }
    /// <summary>More lines than this make the text smaller; 0 for any number.</summary>
    public int MaxLines { get => _maxLines; set { if (_maxLines != value) { _maxLines = value; Renew(); } } }
    public bool Markup { get => _markup; set { if (_markup != value) { _markup = value; Renew(); } } }
    /// <summary>Whether markup may show pictures.</summary>
    public bool Symbols { get => _symbols; set { if (_symbols != value) { _symbols = value; Renew(); } } }

    public Align Align { get => _align; set { if (_align != value) { _align = value; Changed(); } } }
    /// <summary>Where the lines stand in a higher widget.</summary>
    public Place Vertical { get => _vertical; set { if (_vertical != value) { _vertical = value; Changed(); } } }

    /// <summary>Width of the outline; the letters move apart by a third of it.</summary>
    public float Outline { get => _outline; set { if (_outline != value) { _outline = value; Renew(); } } }
    public Color OutlineColor { get => _outlineColor; set { if (_outlineColor != value) { _outlineColor = value; Changed(); } } }
    /// <summary>How far the shadow lies below the letters.</summary>
    public float Shadow { get => _shadow; set { if (_shadow != value) { _shadow = value; Changed(); } } }
    public Color ShadowColor { get => _shadowColor; set { if (_shadowColor != value) { _shadowColor = value; Changed(); } } }

    public bool HasEffect => _outline > 0 || _shadow > 0;
    /// <summary>The colour of the outline, or of the shadow of a text without outline.</summary>
    public Color EffectColor
    {
        get => _outline > 0 ? _outlineColor : _shadowColor;
        set
        {
            if (_outline > 0) OutlineColor = value;
            else ShadowColor = value;
        }
    }

    /// <summary>The lower colour of letters with a gradient.</summary>
    public Color? LowerColor { get => _lowerColor; set { if (_lowerColor != value) { _lowerColor = value; Changed(); } } }

    bool Wraps => _fit is Fit.Wrap or Fit.Grow;

    /// <summary>Size of the text as printed, right as soon as the text is set.</summary>
    public Vector2 PrintedSize
    {
        get
        {
            var text = Lay();
            return new(text.Width, text.FontSize * _spacing * text.Lines.Count);
        }
    }
    /// <summary>Font size after shrinking.</summary>
    public float PrintedFontSize => Lay().FontSize;
    public int Lines => Lay().Lines.Count;

    public override Vector2 NaturalSize(float limit)
    {
        _paragraph.Lay(this, _fontSize, Wraps && limit > 0 ? limit : float.MaxValue);
        return new(MathF.Ceiling(_paragraph.Width), MathF.Ceiling(_fontSize * _spacing * _paragraph.Lines.Count));
    }

    // A widget that follows its text has the new size at once, so that code can place others by it.
    void Renew()
    {
        _paragraph.Forget();
        _fittedFor = new(-1);
        if (Canvas != null && !Layout.Busy) TakeSize();
        ContentChanged();
    }

    void TakeSize()
    {
        bool ownWidth = _fit == Fit.Resize || Box is { Width.Unit: Unit.Auto, Grow: 0 } b && (b.Left == null || b.Right == null) && b.GivenSize.X == Width;
        bool ownHeight = _fit is Fit.Resize or Fit.Grow
            || Box is { Height.Unit: Unit.Auto, Grow: 0 } c && (c.Top == null || c.Bottom == null) && c.GivenSize.Y == Height;
        if (!ownWidth && !ownHeight) return;
        var size = NaturalSize(ownWidth && _fit != Fit.Grow ? float.MaxValue : Width);
        if (!ownWidth || _fit == Fit.Grow) size.X = Width;
        if (!ownHeight) size.Y = Height;
        Size = size;
        if (Box != null) Box.GivenSize = new(ownWidth ? Width : Box.GivenSize.X, ownHeight ? Height : Box.GivenSize.Y);
    }

    Paragraph Lay()
    {
        if (_fittedFor != Size) (_fittedFor, _fitted) = (Size, FindSize());
        _paragraph.Lay(this, _fitted, Wraps && Width > 0 ? Width : float.MaxValue);
        return _paragraph;
    }

    // The largest size at which the text fits.
    float FindSize()
    {
        float size = _fontSize;
        if (_fit is not (Fit.Shrink or Fit.Wrap) || Width <= 0) return size;
        for (int turn = 0; turn < 6 && size > Smallest; turn++)
        {
            _paragraph.Lay(this, size, Wraps ? Width : float.MaxValue);
            float over = _paragraph.Width / (Width + .5f);
            if (Wraps && Height > 0) over = MathF.Max(over, _paragraph.Lines.Count * size * _spacing / (Height + 2));
            if (_maxLines > 0 && _paragraph.Lines.Count > _maxLines) over = MathF.Max(over, 1.06f);
            if (over <= 1) break;
            size = MathF.Max(Smallest, MathF.Min(size - .5f, MathF.Floor(size / (Wraps ? MathF.Sqrt(over) : over) * 2) / 2));
        }
        return size;
    }

    void OnFonts() => Renew();

    /// <summary>Short forms: key="4 Cancel", font="title 22", outline="2 ink", shadow="1 ink".</summary>
    public override bool ReadAttribute(string name, string text, Values values)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        switch (name)
        {
            case "key" when words.Length == 0: return true;
            case "key":         // what follows the key is for whoever reads the file
                Object.GetOrAdd<Localize>().Key = words[0];
                if (!Texts.Has(words[0])) throw new FormatException($"no text with the key '{words[0]}'{Fault.Near(words[0], Texts.Keys)}");
                return true;
            case "font":
                foreach (var word in words)
                    if (Fonts.Exists(word)) Font = word;
                    else FontSize = values.Number(word);
                return true;
            case "outline":
                Outline = values.Number(words[0]);
                if (words.Length > 1) OutlineColor = values.Color(words[1]);
                return true;
            case "shadow":
                Shadow = values.Number(words[0]);
                if (words.Length > 1) ShadowColor = values.Color(words[1]);
                return true;
            default: return base.ReadAttribute(name, text, values);
        }
    }

    protected override void Fill(WidgetMesh mesh)
    {
        var text = Lay();
        if (text.Glyphs.Count == 0) return;
        if (_shadow > 0) Print(mesh, text, _outline, -MathF.Max(1, MathF.Round(_shadow * Grain)), _shadowColor);
        if (_outline > 0) Print(mesh, text, _outline, 0, _outlineColor);
        Print(mesh, text, 0, 0, null);
    }

    // All places are whole pixels from the object's position, so that the pictures of letters are never resampled.
    void Print(WidgetMesh mesh, Paragraph text, float stroke, float shift, Color? effect)
    {
        float scale = Grain, one = 1 / scale, size = text.FontSize, lineHeight = size * _spacing, top = Top(text);
        var rect = Rect;
        foreach (var glyph in text.Glyphs)
        {
            float left = Left(rect, text.Lines[glyph.Line]), middle = top - lineHeight * (glyph.Line + .5f), pen = (left + glyph.X) * scale;
            var color = glyph.Color ?? Tint;
            if (glyph.Icon != null && effect == null && Atlas.Main.Find(glyph.Icon) is { } icon)
            {
                int side = (int)MathF.Round(size * 1.2f * scale);
                float x = MathF.Round(pen) * one, y = MathF.Round(middle * scale - side / 2f) * one;
                if (!icon.TryAt(side, side, out var region)) World.Post(Changed);
                if (region.Width > 0) mesh.Quad(new(x, y, x + side * one, y + side * one), region, Rgba.White, Rgba.White);
            }
            if (glyph.Font == null) continue;
            float whole = MathF.Floor(pen), baseline = MathF.Round((middle - size * (.35f + glyph.Font.Drop)) * scale) + shift;
            var picture = Glyphs.Get(glyph.Font, glyph.Id, (int)MathF.Round(size * glyph.Font.Scale * scale * 4), pen - whole, stroke * scale);
            if (picture.Region.Width > 0)
            {
                float x = (whole + picture.X) * one, y = (baseline + picture.Y) * one;
                mesh.Quad(new(x, y - picture.Region.Height * one, x + picture.Region.Width * one, y), picture.Region,
                    effect ?? color, effect ?? (glyph.Color == null ? _lowerColor : null) ?? color);
            }
            if (glyph.Strike && effect == null)
                mesh.Quad(new(left + glyph.X, middle - 1, left + glyph.X + glyph.Advance, middle + 1), Atlas.White, color, color);
        }
    }

    float Left(Rect rect, Paragraph.Line line) => _align switch
    {
        Align.Left => rect.X0,
        Align.Right => rect.X1 - line.Width,
        _ => rect.Center.X - line.Width / 2,
    };

    float Top(Paragraph text) => _vertical switch
    {
        Place.Start => Rect.Y1,
        Place.End => Rect.Y0 + text.FontSize * _spacing * text.Lines.Count,
        _ => Rect.Center.Y + text.FontSize * _spacing * text.Lines.Count / 2,
    };

    /// <summary>Where the letter of an index stands: its left edge and the middle of its line, in the label's own units. For texts without markup.</summary>
    public Vector2 PlaceOf(int index)
    {
        var text = Lay();
        int line = text.Lines.Count - 1;
        float x = text.Lines[line].Width;
        foreach (var glyph in text.Glyphs)
        {
            if (glyph.At < index) continue;
            (line, x) = (glyph.Line, glyph.X);
            break;
        }
        return new(Left(Rect, text.Lines[line]) + x, Top(text) - text.FontSize * _spacing * (line + .5f));
    }

    /// <summary>The index of the letter whose left edge is nearest to a point.</summary>
    public int IndexAt(Vector2 point)
    {
        var text = Lay();
        int line = Math.Clamp((int)((Top(text) - point.Y) / (text.FontSize * _spacing)), 0, text.Lines.Count - 1);
        float x = point.X - Left(Rect, text.Lines[line]);
        var (_, first, end) = text.Lines[line];
        for (int i = first; i < end; i++) if (x < text.Glyphs[i].X + text.Glyphs[i].Advance / 2) return text.Glyphs[i].At;
        // Behind the end of a line is before the blank or the break that ends it.
        int next = end < text.Glyphs.Count ? text.Glyphs[end].At : _text.Length;
        return line < text.Lines.Count - 1 && _text[next - 1] is ' ' or '\n' ? next - 1 : next;
    }
}
