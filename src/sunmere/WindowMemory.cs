using Engine;

namespace Sunmere;

/// <summary>The window opens as the player has left it, unless a size is typed.</summary>
static class WindowMemory
{
    const string LeftKey = "window.x", TopKey = "window.y", WidthKey = "window.width", HeightKey = "window.height";
    const string FullKey = "window.full", MaximisedKey = "window.maximised";

    public static (int Width, int Height) SizeFor(Arguments arguments)
    {
        var (width, height) = (Preferences.Int(WidthKey), Preferences.Int(HeightKey));
        return arguments.Has("size") || width <= 0 || height <= 0 ? arguments.Size : (width, height);
    }

    /// <summary>For a window that has just been opened.</summary>
    public static void Follow(Arguments arguments)
    {
        if (!arguments.Has("size"))
        {
            var (width, height) = SizeFor(arguments);
            // Earlier versions kept the size alone.
            if (!Preferences.Has(LeftKey) || !Window.Return((Preferences.Int(LeftKey), Preferences.Int(TopKey), width, height)))
                Window.Fit(width, height, isScaled: Preferences.Has(WidthKey));
            Window.Maximised = Preferences.Int(MaximisedKey) == 1;
            Window.Fullscreen = Preferences.Int(FullKey) == 1;
        }
        Screen.Resized += Note;
    }

    public static void Note()
    {
        Preferences.Set(FullKey, Window.Fullscreen ? 1 : 0);
        if (!Window.Fullscreen && !Window.Minimised) Preferences.Set(MaximisedKey, Window.Maximised ? 1 : 0);
        var (x, y, width, height) = Window.Place;
        if (width == 0) return;
        Preferences.Set(LeftKey, x);
        Preferences.Set(TopKey, y);
        Preferences.Set(WidthKey, width);
        Preferences.Set(HeightKey, height);
    }
}
