using SDL;
using SkiaSharp;
using Svg.Skia;
using static SDL.SDL3;

namespace Engine;

// What a desktop expects of a window: an icon, a full screen, a pointer that shows what can be pressed.
public static unsafe partial class Window
{
    const int IconSide = 128;

    static readonly SDL_Cursor*[] Cursors = new SDL_Cursor*[(int)SDL_SystemCursor.SDL_SYSTEM_CURSOR_COUNT];
    static SDL_SystemCursor _shown;

    public static bool Fullscreen
    {
        get => _window != null && Is(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
        set
        {
            if (_window == null || value == Fullscreen) return;
            NotePlace();
            if (value && !Maximised && !IsVisible(Place)) Return(Place);    // SDL could wait for ever for it to fill a display that is off
            SDL_SetWindowFullscreen(_window, value);
        }
    }

    /// <summary>It fills the desktop beside its bars.</summary>
    public static bool Maximised
    {
        get => _window != null && Is(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED);
        set
        {
            if (_window == null || value == Maximised) return;
            NotePlace();
            if (value) SDL_MaximizeWindow(_window);
            else SDL_RestoreWindow(_window);
        }
    }

    /// <summary>It has forgotten then whether it is <see cref="Maximised"/>.</summary>
    public static bool Minimised => _window != null && Is(SDL_WindowFlags.SDL_WINDOW_MINIMIZED);

    /// <summary>
    /// Where the window lies while it fills neither the screen nor the desktop, and will lie again after that. In the desktop's units, without
    /// its title and borders. Wayland tells no place.
    /// </summary>
    public static (int X, int Y, int Width, int Height) Place { get; private set; }

    static void NotePlace()
    {
        if (Fullscreen || Maximised || Minimised || CoversDisplay) return;
        int x, y;
        SDL_GetWindowPosition(_window, &x, &y);
        var (width, height) = Size;
        Place = (x, y, width, height);
    }

    /// <summary>Some window managers leave a window that was full as large as the screen, with its title above it.</summary>
    static void ReturnToPlace()
    {
        if (Fullscreen || Maximised || Place.Width == 0) return;
        var (x, y, width, height) = Place;
        if (!IsVisible(Place))
        {
            Return(Place);      // its display has been unplugged or switched off meanwhile
            return;
        }
        if (!CoversDisplay) return;
        SDL_SetWindowSize(_window, width, height);
        SDL_SetWindowPosition(_window, x, y);
    }

    /// <summary>Some of it, at least. X11 goes on listing a display that is switched off and still plugged in, but it has no room.</summary>
    static bool IsVisible((int X, int Y, int Width, int Height) place)
    {
        SDL_Rect whole = new() { x = place.X, y = place.Y, w = place.Width, h = place.Height }, room;
        return !SDL_GetDisplayUsableBounds(SDL_GetDisplayForRect(&whole), &room) || SDL_HasRectIntersection(&whole, &room);
    }

    /// <summary>
    /// Gives the window a former <see cref="Place"/> again, or the next one where all of it can be seen beside the desktop's bars. It is smaller
    /// where there is no room for its size. False if there was none.
    /// </summary>
    public static bool Return((int X, int Y, int Width, int Height) place)
    {
        if (place.Width <= 0 || place.Height <= 0) return false;
        Settle();
        int title, left, bottom, right;
        SDL_GetWindowBordersSize(_window, &title, &left, &bottom, &right);
        SDL_Rect whole = new() { x = place.X, y = place.Y - title, w = place.Width, h = place.Height + title }, room;
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForRect(&whole), &room)) return false;
        if (room.w == 0) SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room);        // that display is off
        if (room.w == 0) return false;
        (whole.w, whole.h) = (Math.Min(whole.w, room.w), Math.Min(whole.h, room.h));
        SDL_SetWindowSize(_window, whole.w, whole.h - title);
        int x = Math.Clamp(whole.x, room.x, room.x + room.w - whole.w), y = Math.Clamp(whole.y, room.y, room.y + room.h - whole.h);
        SDL_SetWindowPosition(_window, x, y + title);
        SDL_SyncWindow(_window);
        return true;
    }

    /// <summary>Window managers tell only by and by how high the title is, and open a window as a maximised one if there is no room for it.</summary>
    static void Settle()
    {
        SDL_SyncWindow(_window);
        SDL_RestoreWindow(_window);
        SDL_SyncWindow(_window);
    }

    static bool CoversDisplay
    {
        get
        {
            SDL_Rect display;
            return SDL_GetDisplayBounds(SDL_GetDisplayForWindow(_window), &display) && Size.Width >= display.w && Size.Height >= display.h;
        }
    }

    /// <summary>In the desktop's units, as <see cref="Open"/> takes it; a dense display has more pixels.</summary>
    public static (int Width, int Height) Size
    {
        get
        {
            int width = Screen.Width, height = Screen.Height;
            if (_window != null) SDL_GetWindowSize(_window, &width, &height);
            return (width, height);
        }
    }

    /// <summary>
    /// Gives the window a size of the desktop's usual units, as large as the display's scale asks for and as the desktop has room beside its
    /// bars, and puts it in the middle. A size that the window has had is scaled already.
    /// </summary>
    public static void Fit(int width, int height, bool isScaled = false)
    {
        Settle();
        SDL_Rect room;
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(_window), &room)) return;
        int top = 0, left = 0, bottom = 0, right = 0;
        SDL_GetWindowBordersSize(_window, &top, &left, &bottom, &right);
        room = new() { x = room.x + left, y = room.y + top, w = room.w - left - right, h = room.h - top - bottom };
        float scale = isScaled ? 1 : MathF.Max(1, SDL_GetWindowDisplayScale(_window) / SDL_GetWindowPixelDensity(_window));
        scale = MathF.Min(scale, MathF.Min(room.w / (float)width, room.h / (float)height));
        (width, height) = ((int)(width * scale), (int)(height * scale));
        bool fits = (width, height) == Size;
        // Asked for in any case: KWin takes a window as wide as the desktop for half a maximised one, and may shrink it only now, after Settle.
        Resize(width, height);
        if (!fits) SDL_SetWindowPosition(_window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
    }

    /// <summary>Says something to a player who sees no window of the game.</summary>
    public static void Alert(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, OperatingSystem.IsLinux() ? Wrapped(text) : text, null);

    /// <summary>The plain box of X11 is as wide as its longest line, however narrow the screen.</summary>
    static string Wrapped(string text)
    {
        const int Widest = 80;
        var wrapped = new System.Text.StringBuilder();
        int width = 0;
        foreach (string word in text.Replace("\n", " \n ").Split(' '))
        {
            if (width + word.Length > Widest)
            {
                wrapped.Append('\n');
                width = 0;
            }
            wrapped.Append(word).Append(word == "\n" ? "" : " ");
            width = word == "\n" ? 0 : width + word.Length + 1;
        }
        return wrapped.ToString();
    }

    static void ShowIcon()
    {
        if (Resources.File("icons/app", ".svg") is not { } file) return;
        using var drawing = new SKSvg();
        var picture = drawing.Load(file)!;
        using var bitmap = new SKBitmap(IconSide, IconSide, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear();
            canvas.Scale(IconSide / picture.CullRect.Width);
            canvas.DrawPicture(picture);
        }
        var icon = SDL_CreateSurfaceFrom(IconSide, IconSide, SDL_PIXELFORMAT_RGBA32, bitmap.GetPixels(), bitmap.RowBytes);
        SDL_SetWindowIcon(_window, icon);
        SDL_DestroySurface(icon);
    }

    /// <summary>Off while the game draws a pointer of its own.</summary>
    public static bool ShowsCursor
    {
        get;
        set
        {
            field = value;
            if (_window == null) return;
            if (value) SDL_ShowCursor();
            else SDL_HideCursor();
        }
    } = true;

    static void ShowPointer()
    {
        var wanted = Pointer.OverPressable ? SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER
            : Pointer.OverText ? SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT : SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT;
        if (_shown == wanted) return;
        _shown = wanted;
        ref var cursor = ref Cursors[(int)wanted];
        if (cursor == null) cursor = SDL_CreateSystemCursor(wanted);
        SDL_SetCursor(cursor);
    }
}
