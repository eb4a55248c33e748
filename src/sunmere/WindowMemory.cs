using Engine;

namespace Sunmere;

/// <summary>The window opens as the player has left it, unless a size is typed.</summary>
static class WindowMemory
{
    const string WidthKey = "window.width", HeightKey = "window.height", FullKey = "window.full";

    public static (int Width, int Height) SizeFor(Arguments arguments)
    {
        var (width, height) = (Preferences.Int(WidthKey), Preferences.Int(HeightKey));
        return arguments.Has("size") || width <= 0 || height <= 0 ? arguments.Size : (width, height);
    }

    /// <summary>For a window that has just been opened.</summary>
    public static void Follow(Arguments arguments)
    {
        if (!arguments.Has("size") && Preferences.Int(WidthKey) <= 0 && Window.Scale > 1)
            Window.Resize((int)(arguments.Size.Width * Window.Scale), (int)(arguments.Size.Height * Window.Scale));
        var (width, height) = Window.Size;
        bool fits = Device.Displays.Exists(display => display.Width >= width && display.Height >= height);
        if (!fits && !arguments.Has("size")) Window.Resize(arguments.Size.Width, arguments.Size.Height);
        Window.Fullscreen = !arguments.Has("size") && Preferences.Int(FullKey) == 1;
        Screen.Resized += Note;
    }

    public static void Note()
    {
        Preferences.Set(FullKey, Window.Fullscreen ? 1 : 0);
        if (Window.Fullscreen) return;
        Preferences.Set(WidthKey, Window.Size.Width);
        Preferences.Set(HeightKey, Window.Size.Height);
    }
}
