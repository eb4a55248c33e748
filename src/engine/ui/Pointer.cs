using System.Numerics;

namespace Engine;

public enum InputScheme { Mouse, Touch, Controller }

/// <summary>
/// What the player does with mouse, fingers and keys, told to widgets before anything else runs in a frame. Those of the window come
/// first; those that hang in the town get what the window's leave over.
/// </summary>
public static class Pointer
{
    public static PointerFamily Ui { get; } = new(HitInWindow);

    internal static SceneObject? HitInWindow(Vector2 at)
    {
        for (int i = Canvas.All.Count - 1; i >= 0; i--)
            if (Canvas.All[i] is not WorldCanvas && Canvas.All[i].Hit(at) is { } hit) return hit;
        return null;
    }

    /// <summary>Bubbles over buildings and guests. They rest while the pointer is over the window's own widgets, and in the frame of a click there.</summary>
    public static PointerFamily Town { get; } = new(HitInTown);

    static SceneObject? HitInTown(Vector2 at)
    {
        for (int i = Canvas.All.Count - 1; i >= 0; i--)
            if (Canvas.All[i] is WorldCanvas world && world.Hit(at) is { } hit) return hit;
        return null;
    }

    static DoubleClick _clicks = new();
    static bool _ignored;
    static int _arranged;

    static Pointer() => Restore();

    static void Restore()
    {
        Ui.Touched = static pressed => Select(pressed != null && TakesKeys(pressed) ? pressed : null);
        Town.Blocked = static () => Ui.IsOverAny || Ui.ClickFrame == Time.Frame;
    }

    /// <summary>Stops all that widgets are told: while the game starts or loads. Touches can still be read.</summary>
    public static bool IgnoreAll { get; set; }

    /// <summary>What the player has used last.</summary>
    public static InputScheme Scheme { get; private set; }

    /// <summary>Where keys and typed text go.</summary>
    public static SceneObject? Selected { get; private set; }

    /// <summary>The object of the window's interface under the mouse.</summary>
    public static SceneObject? Hovered => Ui.Mouse.Over;

    /// <summary>
    /// Whether the pointer belongs to the window's interface rather than to the town: text is being entered, or the touch at hand,
    /// any finger or the mouse is over a widget.
    /// </summary>
    public static bool OverUi => Selected != null || OverWidget;

    /// <summary>The same, whether text is being entered or not: the wheel turns for what lies under the pointer.</summary>
    public static bool OverWidget => Ui.Current is { } current ? current.Over != null : Ui.IsOverAny;

    /// <summary>Whether a finger at this pixel would touch the town: nothing is typed, and no widget of the window covers it.</summary>
    public static bool ReachesTown(Vector2 at) => !IgnoreAll && Selected == null && HitInWindow(at) == null;

    /// <summary>Whether a click on a widget of the window would meet it.</summary>
    public static bool Reaches(Widget widget) =>
        !IgnoreAll && widget.Canvas is { } canvas && HitInWindow(canvas.MiddleOf(widget)) == widget.Object;

    /// <summary>A key that stands for a button of the window clicks it, if the mouse could.</summary>
    public static void Click(Widget button)
    {
        if (!Reaches(button)) return;
        var at = button.Canvas!.MiddleOf(button);
        _clicks.Take(new(InputKind.Down, at));
        _clicks.Take(new(InputKind.Up, at));
        if (!IsEcho) Ui.Click(button.Object);
    }

    /// <summary>What a press picks in the town where no widget lies, so that it is told apart as widgets are.</summary>
    public static Func<Vector2, object?>? PickedInTown { get; set; }

    /// <summary>The press at hand, or the last one, was the second half of a double click on something else: whoever reads touches takes it for no tap.</summary>
    public static bool IsEcho => _clicks.IsEcho;

    /// <summary>The press at hand, or the last one, was the second half of a double click on the same thing. What Enter does is no click.</summary>
    public static bool IsDoubleClick => _clicks.IsSecond && !Input.WentDown(Engine.Key.Enter);

    /// <summary>Whether what lies there would hear a click now, and not only the rest of a double click on something else.</summary>
    public static bool Hears(Vector2 at) => !_clicks.WouldEcho(at, finger: 0);

    /// <summary>
    /// The same widgets stand for something else from now on: the next row, another question. A press that is held there, or the rest of a double
    /// click, is not for that.
    /// </summary>
    public static void Renew(SceneObject widgets)
    {
        string path = widgets.Path;
        _clicks.Renew(path);
        Ui.Renew(path);
    }

    // By its path: a list that is filled anew may make its rows anew, and names them after what they show.
    internal static object? PickedAt(Vector2 at) => (HitInWindow(at) ?? HitInTown(at))?.Path ?? PickedInTown?.Invoke(at);

    /// <summary>Whether a click would press something, in the window or among the town's bubbles.</summary>
    public static bool OverPressable => !IgnoreAll && IsPressable(Hovered != null ? Hovered : Town.Mouse.Over);

    /// <summary>Whether a click would put the caret into a text.</summary>
    public static bool OverText => !IgnoreAll && Hovered != null && Hovered.Get<InputField>() is { Enabled: true };

    static bool IsPressable(SceneObject? over)
    {
        if (over == null) return false;
        if (over.Get<Button>() is { } button) return button.State != ButtonState.Disabled;
        return over.Get<Toggle>() != null || over.Get<Trigger>() is { Click.Count: > 0 };
    }

    internal static void Start() => World.On(Phase.Interface, Step);

    internal static void Reset()
    {
        Ui.Reset();
        Town.Reset();
        Restore();
        PickedInTown = null;
        _clicks = new();
        IgnoreAll = false;
        _ignored = false;
        Selected = null;
    }

    static void Step()
    {
        _clicks.Step();
        Ui.Begin();
        Town.Begin();
        if (IgnoreAll && !_ignored)
        {
            Ui.Release();
            Town.Release();
        }
        _ignored = IgnoreAll;
        if (Selected is not null && Selected is not { Destroyed: false, ActiveInTree: true }) Select(null);
        for (int i = 0; i < Input.Events.Count; i++)
        {
            var e = Input.Events[i];
            switch (e.Kind)
            {
                case InputKind.KeyDown: Key("OnKey", e); break;
                case InputKind.Text: Key("OnText", e.Text); break;
                case InputKind.Compose: Key("OnCompose", e.Text); break;
                case InputKind.Move or InputKind.TouchMove when MovesOn(e, i): break;
                default:
                    if (!IgnoreAll) _clicks.Take(e);
                    Scheme = e.Kind >= InputKind.TouchDown ? InputScheme.Touch : InputScheme.Mouse;
                    Ui.Take(e);
                    Town.Take(e);
                    break;
            }
        }
        if (_arranged == Canvas.Arranged) return;
        _arranged = Canvas.Arranged;
        Ui.Refresh();
        Town.Refresh();
    }

    // A mouse may report a thousand times a second. Widgets hear once a frame how far it has come.
    static bool MovesOn(InputEvent moved, int i)
    {
        bool finger = moved.Kind == InputKind.TouchMove;
        while (++i < Input.Events.Count)
        {
            var next = Input.Events[i];
            if (next.Kind == InputKind.LetGo || !finger && next.Kind == InputKind.Wheel) return false;
            if (next.Code == moved.Code && (finger ? next.Kind >= InputKind.TouchDown : next.Kind <= InputKind.Up)) return true;
        }
        return false;
    }

    static void Key(string message, object what)
    {
        if (!IgnoreAll && Selected != null) Selected.Send(message, what);
    }

    // Buttons do not hold on to the keys: otherwise the one pressed last would keep them from the town.
    static bool TakesKeys(SceneObject o) => o.Components.Any(static c => Messages.Answers(c.GetType(), "OnKey"));

    /// <summary>Whether anything on an object hears of clicks or presses. Otherwise it only keeps them from what lies under it.</summary>
    internal static bool IsTold(SceneObject o)
    {
        for (int i = 0; i < o.Components.Count; i++)
            if (o.Components[i].GetType() is var type && (Messages.Answers(type, "OnClick") || Messages.Answers(type, "OnPress"))) return true;
        return false;
    }

    /// <summary>Gives the keys to an object, which hears OnSelect(true); the one before hears OnSelect(false).</summary>
    public static void Select(SceneObject? to)
    {
        var before = Selected;
        if (ReferenceEquals(before, to)) return;
        Selected = to;
        if (before is not null) before.Send("OnSelect", false);
        if (to is not null) to.Send("OnSelect", true);
    }
}
