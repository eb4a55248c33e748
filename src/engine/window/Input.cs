using System.Numerics;

namespace Engine;

public enum InputKind { Move, Down, Up, Wheel, KeyDown, KeyUp, KeyHeld, LetGo, Text, Compose, TouchDown, TouchMove, TouchUp, TouchCancel }

public enum Key
{
    None, Escape, Enter, Space, Minus, Plus, Back, Delete, Left, Right, Up, Down, Home, End, Tab, PageUp, PageDown, F1, F5, F11, F12, BackQuote,
    A, C, V, X, Z,
}

/// <summary>One thing the player did. Positions are pixels of the window, counted from its lower left corner.</summary>
/// <param name="Code">The mouse button (0 left, 1 right, 2 middle), the <see cref="Engine.Key"/> or the finger.</param>
/// <param name="Amount">Wheel steps.</param>
/// <param name="Across">Steps to the right, by a trackpad or a wheel that can be tilted.</param>
/// <param name="Text">Typed text, or what an input method is composing.</param>
/// <param name="Control">Whether Ctrl (or Cmd) was held with the key.</param>
/// <param name="Shift">Whether Shift was held with the key.</param>
public readonly record struct InputEvent(InputKind Kind, Vector2 At = default, int Code = 0, float Amount = 0, string Text = "",
    bool Control = false, bool Shift = false, float Across = 0);

public enum TouchPhase { Began, Moved, Stationary, Ended }

public readonly record struct Touch(int Finger, TouchPhase Phase, Vector2 Position, Vector2 Delta);

/// <summary>
/// The player's input as a snapshot a frame, fed by the window or by a script. The left mouse button counts as touch 0.
/// A press and a release that come between two frames still show up in two of them.
/// </summary>
public static class Input
{
    static readonly Queue<InputEvent> Waiting = new();
    static readonly List<InputEvent> Now = [];
    static readonly List<Touch> Fingers = [];
    static readonly HashSet<int> HeldKeys = [], DownKeys = [], UpKeys = [], ClaimedKeys = [];
    static uint _held, _down, _up;

    /// <summary>What happened since the frame before, in order.</summary>
    public static IReadOnlyList<InputEvent> Events => Now;
    public static IReadOnlyList<Touch> Touches => Fingers;
    public static Vector2 Mouse { get; private set; }
    public static float Wheel { get; private set; }

    /// <summary>Pixels by which two fingers have moved apart (or together) since the frame before; the wheel counts too.</summary>
    public static float Pinch { get; private set; }

    /// <summary>How many pixels of pinching one step of the wheel stands for.</summary>
    public const float PinchPerStep = 60;

    public static bool Held(Key key) => HeldKeys.Contains((int)key) && !ClaimedKeys.Contains((int)key);
    public static bool WentDown(Key key) => DownKeys.Contains((int)key);
    public static bool WentUp(Key key) => UpKeys.Contains((int)key);

    /// <summary>Mouse buttons: 0 left, 1 right, 2 middle.</summary>
    public static bool ButtonHeld(int button) => (_held >> button & 1) != 0;
    public static bool ButtonDown(int button) => (_down >> button & 1) != 0;
    public static bool ButtonUp(int button) => (_up >> button & 1) != 0;

    public static bool AnyHeld => _held != 0 || HeldKeys.Count > 0 || Fingers.Count > 0;
    public static bool AnyDown => _down != 0 || DownKeys.Count > 0 || Fingers.Exists(static t => t.Phase == TouchPhase.Began);

    /// <summary>The frames to come before the next picture: several on a slow machine.</summary>
    internal static int FramesLeft { get; set; }

    public static void Feed(InputEvent happened) => Waiting.Enqueue(happened);

    internal static void Start() => World.On(Phase.Input, Step);

    static void Step()
    {
        Now.Clear(); DownKeys.Clear(); UpKeys.Clear();
        _down = 0;
        _up = 0;
        Wheel = 0;
        Pinch = 0;
        Fingers.RemoveAll(static t => t.Phase == TouchPhase.Ended);
        for (int i = 0; i < Fingers.Count; i++) Fingers[i] = Fingers[i] with { Phase = TouchPhase.Stationary, Delta = default };
        float apart = Apart();
        // Of a drag, each frame that makes up for a slow picture reads its part, as if there had been a picture for it.
        int frames = Math.Max(1, FramesLeft--);
        int part = frames > 1 && (_held != 0 || Fingers.Count > 0) ? (Waiting.Count + frames - 1) / frames : int.MaxValue;
        for (; part > 0 && Waiting.TryPeek(out var next) && !Repeats(next); part--)
        {
            Waiting.Dequeue();
            if (next.Kind == InputKind.KeyDown && ClaimedKeys.Contains(next.Code)) continue;
            Now.Add(next);
            Take(next);
            if (frames > 1 && next.Kind is InputKind.Down or InputKind.TouchDown) break;
        }
        if (apart > 0 && Apart() is > 0 and var now) Pinch += now - apart;
        Pinch += Wheel * PinchPerStep;
    }

    static float Apart() => Fingers.Count == 2 ? Vector2.Distance(Fingers[0].Position, Fingers[1].Position) : 0;

    // A key, button or finger changes at most once a frame; what comes after that waits, so that the order stays.
    static bool Repeats(InputEvent e) => e.Kind switch
    {
        InputKind.Down or InputKind.Up => ((_down | _up) >> e.Code & 1) != 0,
        InputKind.KeyUp => DownKeys.Contains(e.Code),
        InputKind.TouchUp or InputKind.TouchCancel => Fingers.Exists(t => t.Finger == e.Code && t.Phase == TouchPhase.Began),
        InputKind.TouchDown => Fingers.Exists(t => t.Finger == e.Code),
        _ => false,
    };

    static void Take(InputEvent e)
    {
        switch (e.Kind)
        {
            case InputKind.Move:
                Mouse = e.At;
                if (ButtonHeld(0)) Move(0, e.At);
                break;
            case InputKind.Down:
                Mouse = e.At;
                _held |= 1u << e.Code;
                _down |= 1u << e.Code;
                if (e.Code == 0) Begin(0, e.At);
                break;
            case InputKind.Up:
                Mouse = e.At;
                _held &= ~(1u << e.Code);
                _up |= 1u << e.Code;
                if (e.Code == 0) End(0, e.At);
                break;
            case InputKind.Wheel: Wheel += e.Amount; break;
            case InputKind.KeyDown:
                if (HeldKeys.Add(e.Code)) DownKeys.Add(e.Code);
                break;
            case InputKind.KeyUp:
                if (HeldKeys.Remove(e.Code) && !ClaimedKeys.Remove(e.Code)) UpKeys.Add(e.Code);
                break;
            // It went down while another window had the focus: that is no press here.
            case InputKind.KeyHeld:
                HeldKeys.Add(e.Code);
                ClaimedKeys.Add(e.Code);
                break;
            case InputKind.LetGo:
                HeldKeys.Clear();
                ClaimedKeys.Clear();
                Fingers.Clear();
                _held = 0;
                break;
            case InputKind.TouchDown: Begin(e.Code, e.At); break;
            case InputKind.TouchMove: Move(e.Code, e.At); break;
            case InputKind.TouchUp: End(e.Code, e.At); break;
            // The system has taken it over, for a gesture of its own: that is no tap.
            case InputKind.TouchCancel: Fingers.RemoveAll(t => t.Finger == e.Code); break;
        }
    }

    static void Begin(int finger, Vector2 at)
    {
        Fingers.RemoveAll(t => t.Finger == finger);
        Fingers.Add(new(finger, TouchPhase.Began, at, default));
    }

    static void Move(int finger, Vector2 at)
    {
        int i = Fingers.FindIndex(t => t.Finger == finger);
        if (i < 0) return;
        var t = Fingers[i];
        Fingers[i] = new(finger, t.Phase == TouchPhase.Began ? t.Phase : TouchPhase.Moved, at, t.Delta + at - t.Position);
    }

    static void End(int finger, Vector2 at)
    {
        int i = Fingers.FindIndex(t => t.Finger == finger);
        if (i >= 0) Fingers[i] = new(finger, TouchPhase.Ended, at, Fingers[i].Delta + at - Fingers[i].Position);
    }

    /// <summary>
    /// Lets go of everything without doing anything: another window has taken the focus. The releases that the system has just made up
    /// for it do not count.
    /// </summary>
    public static void Release()
    {
        for (int left = Waiting.Count; left > 0; left--)
            if (Waiting.Dequeue() is { Kind: not (InputKind.Up or InputKind.KeyUp) } kept) Waiting.Enqueue(kept);
        Feed(new(InputKind.LetGo));
    }

    /// <summary>
    /// Keeps a key from everybody else until it is let go, after the input of this frame has been read. True when it went down just now.
    /// </summary>
    internal static bool Claim(Key key)
    {
        int code = (int)key;
        bool down = DownKeys.Remove(code);
        UpKeys.Remove(code);
        if (HeldKeys.Contains(code)) ClaimedKeys.Add(code);
        for (int i = Now.Count - 1; i >= 0; i--) if (Now[i].Kind == InputKind.KeyDown && Now[i].Code == code) Now.RemoveAt(i);
        return down;
    }

    internal static void Reset()
    {
        Waiting.Clear(); Now.Clear(); Fingers.Clear(); HeldKeys.Clear(); DownKeys.Clear(); UpKeys.Clear(); ClaimedKeys.Clear();
        FramesLeft = 0;
        _held = 0;
        _down = 0;
        _up = 0;
        Wheel = 0;
        Pinch = 0;
        Mouse = default;
    }
}
