using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

// Text entry, also through an input method.
public static unsafe partial class Window
{
    // Nanoseconds that an input method of X11 may take to hand over what it was composing.
    const ulong HandingOver = 100_000_000;

    static bool _isTyping;
    static ulong _takenOver;

    /// <summary>Before SDL starts: has it tell what is being composed.</summary>
    static void PrepareTyping()
    {
        // X11 tells it in the letters of the machine's locale, which SDL takes for UTF-8. Where that locale is not even installed, SDL would crash.
        if (OperatingSystem.IsLinux() && !IsLocaleUtf8()) SDL_setenv_unsafe("LC_ALL", "C.UTF-8", 1);
        if (!OperatingSystem.IsLinux() || IsLocaleUtf8()) SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
    }

    static bool IsLocaleUtf8()
    {
        const int AllOfIt = 0x1fbf, ItsLetters = 14;
        nint locale = NewLocale(AllOfIt, "", 0);
        return locale != 0 && Marshal.PtrToStringUTF8(LanguageInfo(ItsLetters, locale)) == "UTF-8";
    }

    [LibraryImport("libc", EntryPoint = "newlocale", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint NewLocale(int categories, string name, nint old);

    [LibraryImport("libc", EntryPoint = "nl_langinfo_l")]
    private static partial nint LanguageInfo(int item, nint locale);

    /// <summary>
    /// Switches text entry with input methods on or off. The area is where the text stands, in pixels from the lower left, so that the
    /// list of an input method opens beside it.
    /// </summary>
    public static void Typing(bool on, Vector2 corner = default, Vector2 size = default)
    {
        _isTyping = on;
        if (_window == null || !on) return;
        float density = SDL_GetWindowPixelDensity(_window);
        var area = new SDL_Rect
        {
            x = (int)(corner.X / density),
            y = (int)((Screen.Height - corner.Y - size.Y) / density),
            w = (int)(size.X / density),
            h = (int)(size.Y / density),
        };
        SDL_SetTextInputArea(_window, &area, 0);
        if (!SDL_TextInputActive(_window)) SDL_StartTextInput(_window);
    }

    // After the events of a frame: what was being composed may be among them.
    static void StopTyping()
    {
        if (!_isTyping && SDL_TextInputActive(_window) && SDL_GetTicksNS() - _takenOver >= HandingOver) SDL_StopTextInput(_window);
    }

    /// <summary>The field keeps what an input method is still composing, which is to begin anew.</summary>
    public static void TakeOverComposing()
    {
        Composing.TakeOver();
        if (_window == null) return;
        SDL_StopTextInput(_window);
        // X11 takes the next key for what is handed over if nobody has listened: a new message would begin with a Latin letter.
        if (SDL_GetCurrentVideoDriver() != "x11") return;
        SDL_StartTextInput(_window);
        _takenOver = SDL_GetTicksNS();
    }
}
