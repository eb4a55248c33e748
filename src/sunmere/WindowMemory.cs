using Engine;

namespace Sunmere;

/// <summary>The window opens as the player has left it, unless a size is typed.</summary>
static class WindowMemory
{
    const string WidthKey = "window.width", HeightKey = "window.height", FullKey = "window.full", MaximisedKey = "window.maximised";

    public static (int Width, int Height) SizeFor(Arguments arguments)
    {
        var (width, height) = (Preferences.Int(WidthKey), Preferences.Int(HeightKey));
        return arguments.Has("size") || width <= 0 || height <= 0 ? arguments.Size : (width, height);
    }

    /// <summary>For a window that has just been opened.</summary>
    public static void Follow(Arguments arguments)
    {
        var (width, height) = Window.Size;
        bool remembered = Preferences.Int(WidthKey) > 0 && Device.Displays.Exists(display => display.Width >= width && display.Height >= height);
        if (!remembered && !arguments.Has("size")) Window.Fit(arguments.Size.Width, arguments.Size.Height);
        Window.Maximised = !arguments.Has("size") && Preferences.Int(MaximisedKey) == 1;
        Window.Fullscreen = !arguments.Has("size") && Preferences.Int(FullKey) == 1;
        Screen.Resized += Note;
    }

    public static void Note()
    {
        Preferences.Set(FullKey, Window.Fullscreen ? 1 : 0);
        if (Window.Fullscreen) return;
        Preferences.Set(MaximisedKey, Window.Maximised ? 1 : 0);
        if (Window.Maximised) return;       // it shrinks to the size that it had before
        Preferences.Set(WidthKey, Window.Size.Width);
        Preferences.Set(HeightKey, Window.Size.Height);
    }
}
