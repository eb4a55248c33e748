namespace Engine;

/// <summary>How much effort goes into the picture. The window and the interface are never touched by it.</summary>
public static class Quality
{
    static Quality() => World.Emptied += static () =>
    {
        MostRows = int.MaxValue;
        FrameRate = 0;
        Shadows = Waves = true;
    };

    /// <summary>In a higher window the world is drawn with this many rows, and stretched.</summary>
    public static int MostRows { get; set; } = int.MaxValue;
    public static bool Shadows { get; set; } = true;
    /// <summary>Whether the sea moves.</summary>
    public static bool Waves { get; set; } = true;
    /// <summary>Pictures a second; below 1, one for each step of the game. The game keeps its pace either way.</summary>
    public static int FrameRate { get; set; }

    /// <summary>With how many the graphics card keeps up.</summary>
    internal static int RowsOfCard { get; set; } = int.MaxValue;

    internal static double FrameSeconds => FrameRate < 1 ? Time.Step : Math.Max(Time.Step, 1.0 / FrameRate);
}
