using System.Numerics;

namespace Engine;

/// <summary>Something that draws into the window: a camera of the town, the interface. Lower depths are drawn first.</summary>
public interface IDrawn
{
    float Depth { get; }
    void Draw();
}

/// <summary>The window's picture: its size, and what draws into it.</summary>
public static class Screen
{
    static readonly List<IDrawn> Drawn = [];

    /// <summary>What draws into the window at present.</summary>
    internal static List<IDrawn> All => Drawn;

    public static int Width { get; private set; } = 1280;
    public static int Height { get; private set; } = 720;
    public static Vector2 Size => new(Width, Height);
    public static float Aspect => Width / (float)Height;

    /// <summary>False when the game runs blind: everything happens, nothing is drawn.</summary>
    public static bool Visible => Gpu.Ready;

    /// <summary>How many pictures have been drawn. A slow machine takes several steps between two.</summary>
    public static int Pictures { get; private set; }

    /// <summary>
    /// What is drawn will be kept: it waits for all that is still being made, and deserves the same care as a town that rests. On the screen
    /// that comes little by little, as it gets ready.
    /// </summary>
    internal static bool Photographed { get; private set; }

    public static event Action? Resized;

    public static void Resize(int width, int height)
    {
        if (width <= 0 || height <= 0 || (width, height) == (Width, Height)) return;
        (Width, Height) = (width, height);
        foreach (var handler in Delegate.EnumerateInvocationList(Resized)) Guard.Run(handler);
    }

    public static void Add(IDrawn drawn)
    {
        if (!Drawn.Contains(drawn)) Drawn.Add(drawn);
    }
    public static void Remove(IDrawn drawn) => Drawn.Remove(drawn);

    /// <summary>Draws everything once, lowest depth first.</summary>
    /// <param name="below">Leaves out what has this depth or more.</param>
    public static void Draw(float below = float.PositiveInfinity)
    {
        if (!Visible) return;
        AtlasPages.ClearIfFull();       // between two canvases, the first would come too late to take its pictures over
        for (int i = 1; i < Drawn.Count; i++)       // nearly always sorted already
            for (int k = i; k > 0 && Drawn[k - 1].Depth > Drawn[k].Depth; k--) (Drawn[k - 1], Drawn[k]) = (Drawn[k], Drawn[k - 1]);
        for (int i = 0; i < Drawn.Count && Drawn[i].Depth < below; i++) Guard.Run(Drawn[i], static d => d.Draw());
        if (float.IsPositiveInfinity(below)) AtlasPages.ForgetFormer();
        Pictures++;
    }

    /// <summary>Saves what the window shows as a PNG file; false where nothing is drawn.</summary>
    public static bool SavePicture(string file)
    {
        if (!Visible) return false;
        Photograph(static () => Draw());      // the frame before went to the window with the swap
        Gpu.SavePicture(file);
        return true;
    }

    /// <summary>Has something drawn whole at once, however long that takes.</summary>
    public static void Photograph(Action draw)
    {
        Photographed = true;
        try { draw(); }
        finally { Photographed = false; }
    }

    internal static void Reset()
    {
        Drawn.Clear();
        Resized = null;
    }
}
