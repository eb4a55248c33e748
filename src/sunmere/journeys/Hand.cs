using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>The player's hand on mouse, screen and keys. Places are pixels of the window, from its lower left corner.</summary>
static class Hand
{
    const double ClickSeconds = .08;

    /// <summary>Where the hand is, which the game may hear only with the next picture.</summary>
    static Vector2 _place;
    static bool _touches, _isDown;

    /// <summary>Where a widget can be touched, once it can and has come to rest.</summary>
    public static Vector2 Aim(Token what)
    {
        Vector2? before = null, now = null;
        Journey.Until(() =>
        {
            (before, now) = (now, Sight.Reach(what));
            if (now == null) Unfold(what);
            return now is { } place && before is { } last && Vector2.Distance(place, last) < 1;
        }, () => Sight.Find(what).FirstOrDefault() is { } seen
            ? $"{what} is out of reach: a touch there goes to {Sight.HitAt(seen.Canvas!.MiddleOf(seen))?.Path ?? "nothing"}"
            : $"{what} is not on the screen");
        return now!.Value;
    }

    /// <summary>Taps the button of the HUD behind which a widget is folded.</summary>
    public static void Unfold(Token what)
    {
        if (Sight.WayTo(what) is { } button) Tap(button);
    }

    static void Do(InputEvent happened)
    {
        Input.Feed(happened);
        Journey.Frames(1);
    }

    /// <summary>Two fingers in the middle of the window move apart; together with a negative number.</summary>
    [Step("pinch by _")]
    static void Pinch(float pixels)
    {
        const int Steps = 10;
        Both(InputKind.TouchDown, 0);
        for (int i = 1; i <= Steps; i++) Both(InputKind.TouchMove, pixels * i / Steps);
        Both(InputKind.TouchUp, pixels);

        static void Both(InputKind kind, float apart)
        {
            Input.Feed(new(kind, Screen.Size / 2 - new Vector2(150 + apart / 2, 0), 1));
            Do(new(kind, Screen.Size / 2 + new Vector2(150 + apart / 2, 0), 2));
        }
    }

    /// <summary>On a touch screen: whatever the left button of the mouse does, a finger does from now on.</summary>
    [Step("use a finger")]
    static void UseFinger() => _touches = true;

    [Step("use the mouse")]
    static void UseMouse() => _touches = false;

    [Step("point at _")]
    public static void Move(Vector2 to)
    {
        _place = to;
        if (!_touches) Do(new(InputKind.Move, to));
        else if (_isDown) Do(new(InputKind.TouchMove, to, 1));
    }

    [Step("press at _")]
    public static void Press(Vector2 at, int button = 0)
    {
        Move(at);
        PressAtOnce(button);
    }

    /// <summary>Where the hand is already.</summary>
    public static void PressAtOnce(int button = 0)
    {
        _isDown = true;
        Do(_touches && button == 0 ? new(InputKind.TouchDown, _place, 1) : new(InputKind.Down, _place, button));
    }

    [Step("press")]
    static void PressHere() => Press(_place);

    [Step("release")]
    public static void Release(int button = 0)
    {
        _isDown = false;
        Do(_touches && button == 0 ? new(InputKind.TouchUp, _place, 1) : new(InputKind.Up, _place, button));
    }

    /// <summary>He means it: what has just come up there under his last click gets a moment.</summary>
    [Step("tap at _")]
    public static void Tap(Vector2 at)
    {
        while (!Pointer.Hears(at)) Journey.Frames(1);
        Press(at);
        Release();
    }

    /// <summary>Clicks on, wherever that goes.</summary>
    [Step("click at _ _ times _ apart")]
    public static void Click(Vector2 at, int times, TimeSpan pause)
    {
        for (int i = 0; i < times; i++)
        {
            if (i > 0) Journey.Seconds(pause.TotalSeconds);
            Press(at);
            Journey.Seconds(ClickSeconds);
            Release();
        }
    }

    [Step("click _ _ times _ apart")]
    static void Click(Token what, int times, TimeSpan pause) => Click(Aim(what), times, pause);

    /// <summary>The picture after the first click takes long. The second click comes meanwhile, and is read after it.</summary>
    [Step("click _ _ times _ apart, with a hitch of _")]
    static void ClickThroughHitch(Token what, int times, TimeSpan pause, TimeSpan hitch)
    {
        var at = Aim(what);
        Click(at, 1, pause);
        Input.Feed(new(InputKind.Down, at));
        Input.Feed(new(InputKind.Up, at));
        Window.CatchUp(hitch.TotalSeconds);
        Journey.Seconds(pause.TotalSeconds);
        Click(at, times - 2, pause);
    }

    /// <summary>Moves there in a third of a second, with whatever is held.</summary>
    [Step("slide to _")]
    public static void Slide(Vector2 to)
    {
        var from = _place;
        for (int i = 1; i <= 20; i++) Move(Vector2.Lerp(from, to, i / 20f));
    }

    [Step("drag from _ by _")]
    public static void Drag(Vector2 from, Vector2 by, int button = 0)
    {
        Press(from, button);
        Slide(from + by);
        Release(button);
    }

    [Step("tap _")]
    static void Tap(Token what) => Tap(Aim(what));

    /// <summary>Of several that look alike, the one on the same line.</summary>
    [Step("tap _ beside _")]
    static void TapBeside(Token what, Token neighbour)
    {
        float line = Aim(neighbour).Y;
        Tap(Sight.Find(what).Select(widget => widget.Canvas!.MiddleOf(widget)).MinBy(middle => Math.Abs(middle.Y - line)));
    }

    [Step("tap _ _ times")]
    static void TapOften(Token what, int times) => TapOften(Aim(what), times);

    /// <summary>As fast as it goes.</summary>
    public static void TapOften(Vector2 at, int times)
    {
        Tap(at);
        while (--times > 0)
        {
            Press(at);
            Release();
        }
    }

    [Step("press _")]
    static void Press(Token what) => Press(Aim(what));

    [Step("drag _ by _")]
    static void Drag(Token what, Vector2 by) => Drag(Aim(what), by);

    [Step("drag _ onto _")]
    static void DragOnto(Token what, Token target)
    {
        var from = Aim(what);
        Drag(from, Aim(target) - from);
    }

    [Step("turn by _")]
    static void Turn(float pixels) => Drag(Screen.Size / 2, new(pixels, 0), button: 1);

    [Step("wheel _")]
    static void Wheel(int steps)
    {
        for (int i = 0; i < Math.Abs(steps); i++) Do(new(InputKind.Wheel, Input.Mouse, Amount: Math.Sign(steps)));
    }

    [Step("wheel _ over _")]
    static void WheelOver(int steps, Token what)
    {
        Move(Aim(what));
        Wheel(steps);
    }

    [Step("key _")]
    public static void Strike(Key key, bool control = false)
    {
        Do(new(InputKind.KeyDown, Code: (int)key, Control: control));
        Do(new(InputKind.KeyUp, Code: (int)key));
    }

    [Step("hold key _ for _")]
    static void HoldKey(Key key, TimeSpan time)
    {
        Do(new(InputKind.KeyDown, Code: (int)key));
        Journey.Seconds(time.TotalSeconds);
        Do(new(InputKind.KeyUp, Code: (int)key));
    }

    /// <summary>Replaces what stands in the field that has the keys.</summary>
    [Step("type _")]
    static void Type(string text)
    {
        if (Pointer.Selected == null) throw new Refusal("no field has the keys");
        Strike(Key.A, control: true);
        Do(new(InputKind.Text, Text: Pointer.Selected.Name == "input_search" ? Wording.InTheGame(text) : text));
    }

    /// <summary>A syllable that an input method has not handed over yet.</summary>
    [Step("compose _")]
    static void Compose(string text) => Do(new(InputKind.Compose, Text: text));
}
