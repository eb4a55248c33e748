using System.Numerics;

namespace Engine;

/// <summary>Where a window of <see cref="DebugGui"/> lies, in units from the upper left corner of the screen.</summary>
public readonly record struct DebugArea(float Left, float Top, float Width, float Height);

/// <summary>
/// Screens for developers, without a layout: whoever wants a window calls <see cref="Window"/> in every frame, from its own
/// <c>Update</c>, and says inside what stands there, from top to bottom. A window that nobody calls for any more is gone.
/// <code>
/// protected override void Update() => DebugGui.Window(1, "Clan", new(20, 20, 300, 200), () =>
/// {
///     _code = DebugGui.TextField(_code);
///     if (DebugGui.Button("Send")) Send(_code);
/// });
/// </code>
/// The parts are ordinary widgets, kept from frame to frame, so that journeys find and press them as players do.
/// Their looks are the templates of content/scenes/debug.xml.
/// </summary>
public static class DebugGui
{
    const int UsualFontSize = 16;

    sealed class Open(SceneObject window)
    {
        public readonly SceneObject Window = window;
        public int Asked;
    }

    static readonly Dictionary<(int Id, string Title), Open> Windows = [];
    static SceneObject? _canvas;

    // What is being filled at this moment, and how many parts it has had so far.
    static SceneObject _group = null!;
    static int _count;
    static bool _isNew;

    /// <summary>The size of the screen in units.</summary>
    public static Vector2 Screen => Canvas.Get<Canvas>()!.Panel.Size;

    /// <summary>The colour and size of the texts that follow; each window begins with the usual ones.</summary>
    public static Color Color { get; set; } = Color.White;
    public static int FontSize { get; set; } = UsualFontSize;
    /// <summary>What the part under the pointer does, of those that the present window has shown so far.</summary>
    public static string Tip { get; private set; } = "";

    static SceneObject Canvas
    {
        get
        {
            if (_canvas != null) return _canvas;
            Windows.Clear();
            SceneFiles.Place("scenes/debug", Scene.Lasting);
            return _canvas = Scene.Lasting.Roots[^1];
        }
    }

    static SceneObject Template(string kind) => Canvas.Find("templates/" + kind)!;

    internal static void Start() => World.On(Phase.Late, Sweep);

    static void Sweep()
    {
        foreach (var (key, open) in Windows)
        {
            if (open.Asked == Time.Frame) continue;
            open.Window.Destroy();
            Windows.Remove(key);
        }
    }

    /// <summary>Shows a window in this frame; without a title it is a plain box. Several may have the same number if their titles differ.</summary>
    public static DebugArea Window(int id, string title, DebugArea area, Action content)
    {
        var canvas = Canvas;
        if (!Windows.TryGetValue((id, title), out var open))
        {
            Windows[(id, title)] = open = new(Widget.AddChild(canvas, Template("window")));
            // A plain box may be as large as the screen, and lies behind the others.
            if (title == "") open.Window.SiblingIndex = 0;
        }
        open.Asked = Time.Frame;
        var window = open.Window;
        window.Get<Widget>()!.Size = new(area.Width, area.Height);
        window.Position = new(area.Left - Screen.X / 2, Screen.Y / 2 - area.Top, 0);
        var head = window.Find("txt_title")!;
        head.Active = title != "";
        head.Get<Label>()!.Text = title;
        Color = Color.White;
        FontSize = UsualFontSize;
        Tip = "";
        Fill(window.Find("content")!, content);
        return area;
    }

    public static void Label(string text) => Write(Next("label").Get<Label>()!, text);

    /// <summary>True in the frame after it was pressed.</summary>
    public static bool Button(string text, string tip = "")
    {
        var button = Next("button");
        if (button.Get<DebugControl>()!.Hovered) Tip = tip;
        Write(button.Find("txt_label")!.Get<Label>()!, text);
        return WasUsed(button);
    }

    /// <summary>The value that is to be kept: the given one, or what it was switched to.</summary>
    public static bool Toggle(bool value, string text, string tip = "")
    {
        var at = Next("toggle");
        if (at.Get<DebugControl>()!.Hovered) Tip = tip;
        Write(at.Find("txt_label")!.Get<Label>()!, text);
        var toggle = at.Get<Toggle>()!;
        if (!WasUsed(at)) toggle.Set(value, notify: false);
        return toggle.Value;
    }

    public static float Slider(float value, float from, float to)
    {
        var at = Next("slider");
        var slider = at.GetBelow<Slider>()!;
        if (WasUsed(at)) return from + (to - from) * slider.Value;
        slider.Set((value - from) / (to - from), notify: false);
        return value;
    }

    public static string TextField(string text)
    {
        var at = Next("input");
        var field = at.Get<InputField>()!;
        if (WasUsed(at) || field.Text == text) return field.Text;
        field.Text = text;
        WasUsed(at);        // a field also tells of what code writes
        return text;
    }

    /// <summary>Parts side by side.</summary>
    public static void Row(Action content) => Fill(Next("row"), content);

    /// <summary>A list that takes the rest of the window. The answer is how far it has been scrolled down, to be given back in the next frame.</summary>
    public static float Scroll(float position, Action content)
    {
        var view = Next("scroll").GetBelow<ScrollView>()!;
        view.ForgetBounds();
        if (_isNew) view.MoveRelative(new(0, position));
        // What stands in it changes without notice, and an empty list lies nowhere.
        else if (view.Object.Find("content")!.Children.Count > 0) view.RestrictWithinBounds(instant: true);
        Fill(view.Object.Find("content")!, content);
        return -view.Panel.ClipOffset.Y;
    }

    static void Write(Label label, string text)
    {
        label.Text = text;
        label.Color = Color;
        label.FontSize = FontSize;
    }

    static bool WasUsed(SceneObject at)
    {
        var control = at.Get<DebugControl>()!;
        bool used = control.Used;
        control.Used = false;
        return used;
    }

    static void Fill(SceneObject group, Action content)
    {
        var (outer, count) = (_group, _count);
        _group = group;
        _count = 0;
        try { content(); }
        finally
        {
            Shorten();
            _group = outer;
            _count = count;
        }
    }

    // A part of the same kind at the same place is taken for the same one.
    static SceneObject Next(string kind)
    {
        _isNew = _count >= _group.Children.Count || _group.Children[_count].Name != kind;
        if (!_isNew) return _group.Children[_count++];
        Shorten();
        _count++;
        return Widget.AddChild(_group, Template(kind));
    }

    static void Shorten()
    {
        while (_group.Children.Count > _count) _group.Children[^1].DestroyNow();
    }
}

/// <summary>Remembers that the player has used a part of a <see cref="DebugGui"/> window until the window is filled next.</summary>
public class DebugControl : Component
{
    [Runtime] public bool Used, Hovered;

    void Use() => Used = true;
    void OnHover(bool over) => Hovered = over;
}
