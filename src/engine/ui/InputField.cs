using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// Typed text, shown by a label: one line that scrolls, or several where the label wraps. Takes part in input methods: what is still
/// being composed stands in the text, but does not belong to it yet.
/// </summary>
public partial class InputField : Component
{
    [Authored] string _text = "";
    string _composing = "";
    int _caret, _anchor, _first;
    float _blink;
    bool _selecting;
    Sprite? _line, _mark;

    public Label? Label { get; set; }
    /// <summary>Shown while there is no text.</summary>
    public SceneObject? Hint { get; set; }
    /// <summary>The most characters, in units of 16 bits.</summary>
    public int MaxLength { get; set; } = 100;
    /// <summary>Shows dots, and lets nothing be copied.</summary>
    public bool Secret { get; set; }
    /// <summary>For searches: the back key empties it before it leaves the window.</summary>
    public bool Clearable { get; set; }
    /// <summary>Also hears of what is being composed.</summary>
    public Callbacks Change { get; set; } = new();
    public Callbacks Submit { get; set; } = new();

    public bool Focused => Pointer.Selected == Object;

    /// <summary>What was typed. Handlers also hear of changes that code makes.</summary>
    public string Text
    {
        get => _text;
        set => Write(value ?? "", (value ?? "").Length);
    }

    /// <summary>With what is still being composed: in Korean the last syllable always is.</summary>
    public string Seen => _text[.._caret] + _composing + _text[_caret..];
    public bool IsComposing => _composing != "";
    /// <summary>For counters: the length of what is seen, as far as there is room for it.</summary>
    public int Length => Math.Min(_text.Length + _composing.Length, MaxLength);

    public void Focus() => Pointer.Select(Object);

    /// <summary>What is typed next replaces the whole text.</summary>
    public void MarkAll()
    {
        (_anchor, _caret) = (0, _text.Length);
        Show();
    }

    /// <summary>False when there is nothing that it may empty.</summary>
    public bool Clear()
    {
        if (!Clearable) return false;
        Commit();       // in Korean the last syllable is always still being composed
        if (_text == "") return false;
        Text = "";
        Submit.Run();
        return true;
    }

    void Write(string text, int caret)
    {
        if (text.Length > MaxLength) text = text[..(char.IsHighSurrogate(text[MaxLength - 1]) ? MaxLength - 1 : MaxLength)];
        bool changed = _text != text;
        _text = text;
        _caret = _anchor = Math.Clamp(caret, 0, text.Length);
        Show();
        if (changed && Object.ActiveInTree) Change.Run();
    }

    (int From, int To) Marked => (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));

    void Insert(string text)
    {
        var (from, to) = Marked;
        // Whoever copies a line or a cell has its end with it, and a phrase would be another one.
        if (!Wraps) text = text.Trim('\r', '\n');
        text = string.Concat(text.ReplaceLineEndings(Wraps ? "\n" : " ").Select(static c => char.IsControl(c) && c != '\n' ? ' ' : c));
        text = LettersApart().Replace(text, Join);
        // What does not fit is cut from the new text, not from the end of the old one.
        int room = Math.Max(0, MaxLength - _text.Length + to - from);
        if (text.Length > room) text = text[..LetterAt(text, room).Start];
        Write(_text[..from] + text + _text[to..], from + text.Length);
    }

    // A Mac copies the name of a file with the letters of each Korean syllable apart, and no font shows them together: a first consonant,
    // one of 21 vowels, and perhaps one of 27 endings.
    [GeneratedRegex("[\u1100-\u1112][\u1161-\u1175][\u11a8-\u11c2]?")]
    private static partial Regex LettersApart();

    static string Join(Match syllable)
    {
        string letters = syllable.Value;
        int ending = letters.Length > 2 ? letters[2] - '\u11a7' : 0;
        return $"{(char)('가' + ((letters[0] - '\u1100') * 21 + letters[1] - '\u1161') * 28 + ending)}";
    }

    bool Wraps => Label is { Fit: Fit.Wrap or Fit.Grow };

    protected override void Awake() => _caret = _anchor = _text.Length;

    void Prepare()
    {
        Label!.Markup = false;
        if (!Wraps) Label.Fit = Fit.Over;
        (_mark, _line) = (Solid("mark", .3f), Solid("caret", 1));
    }

    // The caret and the veil over marked text belong to every field; no file needs to draw them.
    Sprite Solid(string name, float alpha)
    {
        var sprite = (Label!.Object.Find(name) ?? new SceneObject(name, Label.Object)).GetOrAdd<Sprite>();
        sprite.Solid = true;
        sprite.Color = Label.Color with { A = alpha };
        sprite.Depth = Label.Depth;
        sprite.Enabled = false;
        return sprite;
    }

    protected internal override void Start() => Show();

    protected override void OnDisable()
    {
        if (Focused) Pointer.Select(null);
    }

    // ------- what is seen

    string Shown => Secret ? new('•', _text.Length + _composing.Length) : Seen;
    int ShownCaret => _caret + _composing.Length;

    void Show()
    {
        _blink = 0;
        if (Hint != null) Hint.Active = _text.Length + _composing.Length == 0;
        if (Label == null) return;
        if (_line == null || _mark == null) Prepare();
        Label.Text = Shown;
        if (!Wraps) Scroll();
        var (from, to) = Marked;
        var caret = PlaceOf(ShownCaret);
        var height = (int)MathF.Ceiling(Label.PrintedFontSize * 1.25f);
        _line!.Enabled = Focused;
        _mark!.Enabled = Focused && to > from && _composing == "";
        _line.Size = new(2, height);
        _line.Object.Position = new(caret, 0);
        if (_mark.Enabled)
        {
            var (a, b) = (PlaceOf(from), PlaceOf(to));
            if (b.Y < a.Y) b = a with { X = Label.Rect.X1 };        // of several lines, the rest of the first
            _mark.Size = new(b.X - a.X, height);
            _mark.Object.Position = new((a + b) / 2, 0);
        }
        if (Focused) PlaceInputMethod(caret, height);
    }

    // A long line shows the part around the caret.
    void Scroll()
    {
        int caret = ShownCaret;
        float room = Label!.Width;
        _first = LetterAt(Shown, Math.Min(_first, caret)).Start;
        if (Label.PrintedSize.X <= room) _first = 0;
        float end = Label.PlaceOf(caret).X;
        while (_first < caret && end - Label.PlaceOf(_first).X > room) _first = LetterAt(Shown, _first).End;
        float start = Label.PlaceOf(_first).X;
        int last = Shown.Length;
        while (last > caret && Label.PlaceOf(last).X - start > room) last--;
        Label.Text = Shown[_first..last];
    }

    Vector2 PlaceOf(int index) => Label!.PlaceOf(Math.Max(0, index - (Wraps ? 0 : _first)));

    void PlaceInputMethod(Vector2 caret, int height)
    {
        if (Label!.Canvas is not { } canvas) return;
        var size = new Vector2(2, height) * canvas.Scale;
        Window.Typing(true, canvas.ToScreen(Label.Object.ToWorld(new(caret, 0))) - size / 2, size);
    }

    protected internal override void Update()
    {
        if (!Focused || _line == null) return;
        _blink += Time.Step;
        _line.Enabled = _blink % 1 < .55f;
        if (_selecting && Pointer.Ui.Mouse is { Down: true } mouse) MoveTo(IndexUnder(mouse), mark: true);
    }

    // ------- what is done

    protected virtual void OnSelect(bool selected)
    {
        if (!selected)
        {
            Commit();
            Window.Typing(false);
            _anchor = _caret;
        }
        Show();
    }

    protected virtual void OnPress(bool down)
    {
        _selecting = down;
        if (!down || !Focused || Pointer.Ui.Current is not { } contact) return;
        Commit();
        MoveTo(IndexUnder(contact), mark: false);
    }

    // Whoever clicks and then drags marks letters.
    protected virtual void OnClick()
    {
        if (Focused && Pointer.IsDoubleClick) MarkWord(_anchor);
    }

    void MarkWord(int at)
    {
        (_anchor, _caret) = (at, at);
        while (_anchor > 0 && IsOfWord(_text[_anchor - 1])) _anchor--;
        while (_caret < _text.Length && IsOfWord(_text[_caret])) _caret++;
        Show();
    }

    // What is secret does not tell where its words end.
    bool IsOfWord(char c) => Secret || c is '\'' or '’' || !char.IsWhiteSpace(c) && !char.IsPunctuation(c);

    int IndexUnder(Contact contact) =>
        Label == null ? _text.Length : Math.Clamp(Label.IndexAt(contact.In(Label)) + (Wraps ? 0 : _first), 0, _text.Length);

    void MoveTo(int index, bool mark)
    {
        index = Math.Clamp(index, 0, _text.Length);
        if (LetterAt(_text, index) is var (start, end) && start < index) index = index > _caret ? end : start;
        if (_caret == index && (mark || _anchor == index)) return;
        _caret = index;
        if (!mark) _anchor = index;
        Show();
    }

    protected virtual void OnText(string text)
    {
        _composing = "";
        Insert(text);
    }

    protected virtual void OnCompose(string text)
    {
        if (text == _composing) return;
        if (text != "" && _caret != _anchor) Insert("");
        _composing = text;
        Show();
        Change.Run();
    }

    // Clicked elsewhere in the middle of a syllable, it stays as it is.
    void Commit()
    {
        if (_composing == "") return;
        Window.TakeOverComposing();
        OnText(_composing);
    }

    protected virtual void OnKey(InputEvent e)
    {
        if (_composing != "") return;       // the input method's business
        var (from, to) = Marked;
        switch ((Key)e.Code)
        {
            case Key.Left: MoveTo(e.Shift || from == to ? _caret - 1 : from, e.Shift); break;
            case Key.Right: MoveTo(e.Shift || from == to ? _caret + 1 : to, e.Shift); break;
            case Key.Home: MoveTo(0, e.Shift); break;
            case Key.End: MoveTo(_text.Length, e.Shift); break;
            case Key.Back or Key.Delete when to > from: Insert(""); break;
            case Key.Back when from > 0 && LetterAt(_text, from - 1) is var (start, _): Write(_text.Remove(start, from - start), start); break;
            case Key.Delete when from < _text.Length: Write(_text.Remove(from, LetterAt(_text, from).End - from), from); break;
            case Key.Enter when Wraps && e.Shift: Insert("\n"); break;
            case Key.Enter: Submit.Run(); break;
            case Key.A when e.Control:
                MarkAll();
                break;
            case Key.C or Key.X when e.Control && to > from && !Secret:
                Window.Clipboard = _text[from..to];
                if ((Key)e.Code == Key.X) Insert("");
                break;
            case Key.V when e.Control: Insert(Window.Clipboard); break;
            case Key.Tab: GoOn(e.Shift ? -1 : 1); break;
        }
    }

    // To the next field that a click could reach: those of a window underneath are not meant.
    void GoOn(int direction)
    {
        var fields = Object.TreeRoot!.Object.GetAllBelow<InputField>()
            .FindAll(static field => field.Get<Widget>() is { } widget && Pointer.Reaches(widget));
        int next = fields.IndexOf(this) + direction;
        if (fields.Count < 2) return;
        var field = fields[(next + fields.Count) % fields.Count];
        field.Focus();
        field.MarkAll();
    }

    // What the player takes for one letter can have many characters: an emoji, or a letter with its marks.
    static (int Start, int End) LetterAt(string text, int index)
    {
        int start = 0, end = 0;
        while (end <= index && end < text.Length) (start, end) = (end, end + StringInfo.GetNextTextElementLength(text, end));
        return end <= index ? (end, end) : (start, end);
    }
}
