using System.Diagnostics;
using System.Numerics;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Engine;

public enum WindowMode
{
    /// <summary>On the player's screen.</summary>
    Shown,
    /// <summary>Drawn, but nowhere to be seen; needs no display.</summary>
    Offscreen,
    /// <summary>Nothing is drawn; frames run as fast as they can.</summary>
    Blind,
}

/// <summary>The one window of the game: its picture, its events, the pace of its frames.</summary>
public static unsafe partial class Window
{
    const double ShortestSleep = 10;
    internal const int MostSteps = 5;
    /// <summary>So long after the player's last sign, with another window in front, the game makes fewer pictures.</summary>
    const double Patience = 20;
    /// <summary>Between those pictures. Fewer than the most, so that the game keeps its pace.</summary>
    const int StepsAside = MostSteps - 1;
    const double SecondsCovered = 1;
    /// <summary>Nanoseconds. A key that is down when the focus comes repeats itself sooner than anybody could press one.</summary>
    const ulong SoonestKey = 100_000_000;
    /// <summary>Notches of the wheel for fingers that spread to twice their distance, as on a touch screen.</summary>
    const float NotchesOfPinch = 5;
    const string FunctionOfVersion33 = "glGenSamplers";

    static readonly Trackpad? Fingers = OperatingSystem.IsWindows() ? null
        : new(OperatingSystem.IsMacOS() ? Trackpad.PartsOnMac : Trackpad.PartsOnLinux);

    static SDL_Window* _window;
    static Frame? _stage;
    static bool _minimised, _isAside;
    static double _stepsOwed;
    static float _spread = 1;
    static long _attended, _drawn;
    static ulong _focused;
    static string _title = "";

    public static WindowMode Mode { get; private set; } = WindowMode.Blind;
    public static bool Closed { get; set; }
    /// <summary>The graphics driver has started anew and forgotten every picture. The game runs on, but nothing can be drawn.</summary>
    public static bool IsPictureLost { get; private set; }
    /// <summary>Hears of that, once.</summary>
    public static Action? PictureLost { get; set; }

    /// <summary>Asked once, when the player closes the window; false keeps it open that time.</summary>
    public static Func<bool>? Closing { get; set; }

    /// <summary>Words for a player who is elsewhere: they stand before the title, and the window asks for attention. Null takes them back.</summary>
    public static string? Call
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (_window == null) return;
            SDL_SetWindowTitle(_window, value == null ? _title : $"{value} - {_title}");
            SDL_FlashWindow(_window, value == null ? SDL_FlashOperation.SDL_FLASH_CANCEL : SDL_FlashOperation.SDL_FLASH_UNTIL_FOCUSED);
        }
    }

    public static void Open(WindowMode mode, string title, int width, int height)
    {
        Mode = mode;
        Closed = false;
        _title = title;
        Screen.Resize(width, height);
        World.OwnThread();
        if (mode == WindowMode.Blind) return;
        if (mode == WindowMode.Offscreen && !IsHidden) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");                // a pen is a mouse; as a finger as well it could tap no building
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");        // the click that brings the window forward counts
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");         // who leaves the game open may find his machine asleep and locked
        PrepareTyping();
        // A French minus shares its key with the 6. The keypad has arrows without Num Lock, which a Mac does not know.
        SDL_SetHint(SDL_HINT_KEYCODE_OPTIONS, OperatingSystem.IsMacOS() ? "latin_letters" : "latin_letters,hide_numpad");
        SDL_SetAppMetadata(title, Device.Version, Device.Package);
        ClickEcho.Silence();
        Check(SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO));
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        Create(title, width, height);
        // The driver may start anew under the game. Asked for this, it says so instead of ending the program.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, (int)SDL_GLContextResetNotification.SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
        if (SDL_GL_CreateContext(_window) == null)
        {
            // Some drivers refuse what they cannot tell.
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, (int)SDL_GLContextResetNotification.SDL_GL_CONTEXT_RESET_NO_NOTIFICATION);
            Check(SDL_GL_CreateContext(_window) != null);
        }
        // Without a driver, Windows gives OpenGL 1.1, whatever it is asked for.
        if (SDL_GL_GetProcAddress(FunctionOfVersion33) == 0)
            throw new InvalidOperationException("The window could not be opened: there is no OpenGL 3.3");
        SDL_GL_SetSwapInterval(mode == WindowMode.Shown ? 1 : 0);
        if (mode == WindowMode.Shown) ShowIcon();
        Gpu.Start(GL.GetApi(name => SDL_GL_GetProcAddress(name)));
        if (IsHidden) Stage(width, height);
        else Measure();
    }

    // A driver may give the window several samples or other depths than were asked for, and refuse to copy into it what does not match. A frame
    // of our own is the same on every card. In software the window is as asked for, and a copy would cost time.
    static void Stage(int width, int height)
    {
        Screen.Resize(width, height);
        Gpu.Window = (_stage ??= new(0)).Sized(Screen.Size).Id;
    }

    // Only Linux can draw without any window. Elsewhere there is a hidden one, of which the system keeps no picture: a frame of our own does.
    static bool IsHidden => Mode == WindowMode.Offscreen && !OperatingSystem.IsLinux();

    static void Create(string title, int width, int height)
    {
        const SDL_WindowFlags Usual =
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        _window = SDL_CreateWindow(title, width, height, IsHidden ? Usual | SDL_WindowFlags.SDL_WINDOW_HIDDEN : Usual);
        Check(_window != null);
        SDL_SetWindowMinimumSize(_window, 640, 320);        // half of a small laptop's screen, beside or below the other half
    }

    /// <summary>Whether this machine has a screen to show a window on.</summary>
    public static bool HasDisplay => !OperatingSystem.IsLinux()
        || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY") + Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"));

    /// <summary>What dragging the window's corner does.</summary>
    public static void Resize(int width, int height)
    {
        if (Mode == WindowMode.Blind)
        {
            Screen.Resize(width, height);
            return;
        }
        if (IsHidden)
        {
            Stage(width, height);
            return;
        }
        if (Mode == WindowMode.Shown)
        {
            SDL_SetWindowSize(_window, width, height);
            SDL_SyncWindow(_window);
        }
        else
        {
            // An off-screen picture keeps the size it was made with.
            var old = _window;
            var context = SDL_GL_GetCurrentContext();
            Create("", width, height);
            Check(SDL_GL_MakeCurrent(_window, context));
            SDL_DestroyWindow(old);
        }
        Measure();
    }

    /// <summary>Whether a picture waits for the display.</summary>
    public static void SyncWithDisplay(bool on)
    {
        if (_window != null && Mode == WindowMode.Shown) SDL_GL_SetSwapInterval(on ? 1 : 0);
    }

    static void Check(bool done)
    {
        if (!done) throw new InvalidOperationException($"The window could not be opened: {SDL_GetError()}");
    }

    static void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        if (Gpu.Software) Screen.Resize(width, height);
        else Stage(width, height);
        _cardPace = new(Screen.Height);
        Quality.RowsOfCard = _cardPace.Rows;
    }

    /// <summary>Plays 60 steps a second until the window is closed; off-screen and blind, without a pause.</summary>
    public static void Run()
    {
        // The first steps read all tables: a slow machine would show a black window meanwhile.
        if (Mode == WindowMode.Shown) Frame(0, steps: 0);
        var (last, date) = (Stopwatch.GetTimestamp(), DateTime.UtcNow);
        _attended = last;
        while (!Closed)
        {
            long now = Stopwatch.GetTimestamp();
            // On some systems the stopwatch sleeps with the machine; then only the date tells how long that was.
            double measured = Stopwatch.GetElapsedTime(last, now).TotalSeconds, dated = (DateTime.UtcNow - date).TotalSeconds;
            (last, date) = (now, DateTime.UtcNow);
            CatchUp(Mode != WindowMode.Shown ? Time.Step : dated > measured + ShortestSleep ? dated : measured);
            if (HasCardToFollow) FollowCard(measured);
            if (Mode == WindowMode.Shown) Pace(now);
        }
    }

    /// <summary>One frame: events, the world, the picture.</summary>
    public static void Frame(double realSeconds = Time.Step) => Frame(realSeconds, steps: 1);

    /// <summary>
    /// One picture after as many steps as the time since the last one is worth, so that a slower machine plays at the same
    /// pace. What is beyond a few steps is given up: after a hitch nothing should race.
    /// </summary>
    public static void CatchUp(double realSeconds)
    {
        if (realSeconds >= ShortestSleep)
        {
            World.Sleep(realSeconds - Time.Step);
            realSeconds = Time.Step;
        }
        _stepsOwed = Math.Clamp(_stepsOwed + realSeconds / Time.Step, 0, MostSteps);
        int steps = Math.Max(1, (int)_stepsOwed);
        _stepsOwed -= steps;
        Frame(realSeconds, steps);
    }

    static void Frame(double realSeconds, int steps)
    {
        double worked = HasCardToFollow ? ThreadSeconds : 0;
        if (_window != null) Poll();
        Input.FramesLeft = steps;
        if (steps > 0) World.Step(realSeconds / steps, sinceInput: realSeconds);
        for (int i = 1; i < steps && !Closed; i++) World.Step(realSeconds / steps, sinceInput: 0);
        if (_window == null || _minimised || IsPictureLost || IsCovered && SecondsSince(_drawn) < SecondsCovered) return;
        _drawn = Stopwatch.GetTimestamp();
        if (Mode == WindowMode.Shown) ShowPointer();
        if (HasCardToFollow) Gpu.StartClock();
        Screen.Draw();
        if (!Gpu.Software && !IsHidden) _stage!.Show();
        Gpu.StopClock();
        if (HasCardToFollow) _worked = ThreadSeconds - worked;
        SDL_GL_SwapWindow(_window);
        if (!Gpu.IsLost) return;
        IsPictureLost = true;
        PictureLost?.Invoke();
    }

    static bool IsCovered => Mode == WindowMode.Shown && Is(SDL_WindowFlags.SDL_WINDOW_OCCLUDED);
    static bool Is(SDL_WindowFlags state) => (SDL_GetWindowFlags(_window) & state) != 0;

    static double SecondsSince(long moment) => Stopwatch.GetElapsedTime(moment).TotalSeconds;

    // Displays faster than 60 Hz would otherwise speed the game up, as it advances by steps.
    static void Pace(long began)
    {
        if (Is(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS)) _attended = began;
        bool aside = _minimised || IsCovered || SecondsSince(_attended) > Patience;
        if (aside && !_isAside) Gpu.ReturnFreedMemory();                // others may need it now
        _isAside = aside;
        double frame = aside ? Math.Max(Quality.FrameSeconds, StepsAside * Time.Step) : Quality.FrameSeconds;
        double left = frame - SecondsSince(began) - .0002;
        if (left <= 0) return;
        if (aside) SDL_WaitEventTimeout(null, (int)(left * 1000));      // a player who returns is not kept waiting
        else SDL_DelayPrecise((ulong)(left * 1e9));
    }

    static void Poll()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            if (e.Type is >= SDL_EventType.SDL_EVENT_KEY_DOWN and < SDL_EventType.SDL_EVENT_CLIPBOARD_UPDATE) _attended = Stopwatch.GetTimestamp();
            Take(e);
        }
        StopTyping();
    }

    static void Take(in SDL_Event e)
    {
        if (e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN && (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_ALT)) != 0)
            Composing.Command(SDL_GetTicksNS());
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT: Close(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED: Measure(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOVED or SDL_EventType.SDL_EVENT_WINDOW_RESIZED: NotePlace(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN: ReturnToPlace(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED: Minimise(true); break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                if (!_minimised) ReturnToPlace();
                Minimise(false);
                break;
            // Wayland tells no program that it is minimised, only that nobody sees it. It may say so before the first picture: that must be drawn.
            case SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED or SDL_EventType.SDL_EVENT_WINDOW_EXPOSED when SDL_GetCurrentVideoDriver() == "wayland":
                World.Pause(e.Type == SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                _focused = e.window.timestamp;
                World.Focus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                Input.Release();
                Composing.Leave();
                World.Focus(false);
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when !e.adevice.recording: SoundDevice.Add(e.adevice.which); break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED: SoundDevice.Remove(e.adevice.which); break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION: Input.Feed(new(InputKind.Move, At(e.motion.x, e.motion.y))); break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP: Take(e.button); break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL: Take(e.wheel); break;
            case SDL_EventType.SDL_EVENT_PINCH_BEGIN: _spread = 1; break;
            case SDL_EventType.SDL_EVENT_PINCH_UPDATE: Pinch(e.pinch.scale); break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT: Composing.Write(e.text.GetText() ?? ""); break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING: Composing.Show(e.edit.GetText() ?? "", e.edit.timestamp); break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when e.key.timestamp - _focused < SoonestKey:
                if (Of(e.key) is var held and not Key.None) Input.Feed(new(InputKind.KeyHeld, Code: (int)held));
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when TurnsFull(e.key):
                if (!e.key.repeat) Fullscreen = !Fullscreen;
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when Of(e.key) is var key and not Key.None:
                Input.Feed(new(InputKind.KeyDown, Code: (int)key, Control: (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0,
                    Shift: (e.key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP when Of(e.key) is var key and not Key.None: Input.Feed(new(InputKind.KeyUp, Code: (int)key)); break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN: Finger(InputKind.TouchDown, e.tfinger); break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION: Finger(InputKind.TouchMove, e.tfinger); break;
            case SDL_EventType.SDL_EVENT_FINGER_UP: Finger(InputKind.TouchUp, e.tfinger); break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED: Finger(InputKind.TouchCancel, e.tfinger); break;
        }
    }

    static void Take(SDL_MouseButtonEvent e)
    {
        var kind = e.type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN ? InputKind.Down : InputKind.Up;
        Input.Feed(new(kind, At(e.x, e.y), Button(e.button)));
    }

    static void Take(SDL_MouseWheelEvent e)
    {
        var notches = new Vector2(e.x, e.y);
        if (Fingers != null) notches = Fingers.Notches(notches, e.timestamp);
        Input.Feed(new(InputKind.Wheel, Input.Mouse, Amount: notches.Y, Across: notches.X));
    }

    // Of two fingers on a trackpad. Windows turns the wheel for them by itself. Linux counts from where they came down, a Mac from what it last told.
    static void Pinch(float spread)
    {
        Input.Feed(new(InputKind.Wheel, Input.Mouse, Amount: (spread / _spread - 1) * NotchesOfPinch));
        if (!OperatingSystem.IsMacOS()) _spread = spread;
    }

    static void Minimise(bool minimised)
    {
        _minimised = minimised;
        World.Pause(minimised);
    }

    /// <summary>What the player's close button does; code may ask for the same.</summary>
    public static void Close()
    {
        if (Closed) return;
        var ask = Closing;
        Closing = null;
        if (ask?.Invoke() == false) return;
        Closed = true;
        World.Quit();
    }

    // Finger 0 is the mouse.
    static void Finger(InputKind kind, SDL_TouchFingerEvent e) =>
        Input.Feed(new(kind, new(e.x * Screen.Width, (1 - e.y) * Screen.Height), 1 + (int)((ulong)e.fingerID & 0xffff)));

    static Vector2 At(float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(_window);
        return new(x * density, Screen.Height - y * density);
    }

    static bool TurnsFull(SDL_KeyboardEvent e) =>
        Of(e) == Key.F11 || Of(e) == Key.Enter && (e.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;

    static int Button(int button) => button switch { 1 => 0, 3 => 1, _ => 2 };

    // In some countries the plus stands above something else: a 1, a 4 or a semicolon.
    static Key Of(SDL_KeyboardEvent e) => Of(e.key) is var key and not Key.None ? key
        : SDL_GetKeyFromScancode(e.scancode, SDL_Keymod.SDL_KMOD_SHIFT, false) == SDL_Keycode.SDLK_PLUS ? Key.Plus : Key.None;

    static Key Of(SDL_Keycode code) => code switch
    {
        SDL_Keycode.SDLK_ESCAPE => Key.Escape,
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_MINUS or SDL_Keycode.SDLK_KP_MINUS => Key.Minus,
        SDL_Keycode.SDLK_PLUS or SDL_Keycode.SDLK_KP_PLUS or SDL_Keycode.SDLK_EQUALS => Key.Plus,
        SDL_Keycode.SDLK_BACKSPACE => Key.Back,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_F1 => Key.F1,
        SDL_Keycode.SDLK_F5 => Key.F5,
        SDL_Keycode.SDLK_F11 => Key.F11,
        SDL_Keycode.SDLK_F12 => Key.F12,
        SDL_Keycode.SDLK_GRAVE => Key.BackQuote,
        SDL_Keycode.SDLK_A => Key.A,
        SDL_Keycode.SDLK_C => Key.C,
        SDL_Keycode.SDLK_V => Key.V,
        SDL_Keycode.SDLK_X => Key.X,
        SDL_Keycode.SDLK_Z => Key.Z,
        _ => Key.None,
    };

    static string _clipboard = "";

    /// <summary>The machine's clipboard; without a window, one of the game's own.</summary>
    public static string Clipboard
    {
        get => _window == null ? _clipboard : SDL_GetClipboardText() ?? "";
        set
        {
            _clipboard = value;
            if (_window != null) SDL_SetClipboardText(value);
        }
    }

    /// <summary>Opens a web or mail address outside the game; false when that is not possible or the address is of another kind.</summary>
    public static bool OpenAddress(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" or "mailto"
        && _window != null && Mode == WindowMode.Shown && SDL_OpenURL(uri.AbsoluteUri);
}
