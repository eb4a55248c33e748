using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The square pages that hold every picture and letter of the interface at the size it is shown, filled shelf by shelf. All pages
/// are layers of one texture, so that the whole interface is one draw call.
/// </summary>
static class AtlasPages
{
    public const int Size = 1024;

    /// <summary>Each costs its memory twice, here and on the card. In a larger window the same pictures take more of them.</summary>
    public static int Most { get; private set; } = MostFor(Screen.Size);

    sealed class Page
    {
        public readonly byte[] Pixels = new byte[Size * Size * 4];
        public readonly List<(int Y, int Height, int Used)> Shelves = [];
        public int End;                         // rows taken by shelves
        public int Top = Size, Bottom;          // rows that the card has not seen yet
    }

    static readonly List<Page> Pages = [], Former = [];

    public static int Count => Pages.Count;
    public static int Bytes => Pages.Count * Size * Size * 4;

    /// <summary>Changes when the pages start anew; regions and geometry made before are then worthless.</summary>
    public static int Generation { get; private set; }

    /// <summary>Starts the pages anew: the window's size has changed, or a long game has filled them with sizes of the past.</summary>
    public static void Clear()
    {
        if (Pages.Count == 0) return;
        Generation++;
        Former.Clear();
        Former.AddRange(Pages);
        Pages.Clear();
        Most = MostFor(Screen.Size);
    }

    static int MostFor(Vector2 window) => Math.Max(8, 6 * (int)(window.X * window.Y) / (Size * Size));

    /// <summary>All that is shown has been drawn on the new pages, or taken over from the former ones.</summary>
    public static void ForgetFormer() => Former.Clear();

    public static void ClearIfFull()
    {
        if (Pages.Count >= Most) Clear();
    }

    public static Region Add(int width, int height, Action<SKCanvas> draw)
    {
        var (page, x, y) = Place(width + 2, height + 2);        // a clear pixel on every side
        unsafe
        {
            fixed (byte* pixels = Pages[page].Pixels)
            {
                var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
                using var surface = SKSurface.Create(info, (nint)(pixels + ((y + 1) * Size + x + 1) * 4), Size * 4);
                surface.Canvas.Clear();
                draw(surface.Canvas);
                surface.Flush();
            }
        }
        return Taken(page, x, y, width, height);
    }

    /// <summary>Copies a region of the pages before they started anew; false when those are gone.</summary>
    public static bool TryTakeOver(in Region before, out Region region)
    {
        region = before;
        if (before.Width == 0) return true;
        if (Former.Count == 0) return false;
        int width = before.Width + 2, height = before.Height + 2;
        int left = (int)MathF.Round(before.U0 * Size) - 1, top = (int)MathF.Round(before.V0 * Size) - 1;
        var (page, x, y) = Place(width, height);
        for (int row = 0; row < height; row++)
            Former[before.Page].Pixels.AsSpan(((top + row) * Size + left) * 4, width * 4).CopyTo(Pages[page].Pixels.AsSpan(((y + row) * Size + x) * 4));
        region = Taken(page, x, y, before.Width, before.Height);
        return true;
    }

    static Region Taken(int index, int x, int y, int width, int height)
    {
        var page = Pages[index];
        page.Top = Math.Min(page.Top, y);
        page.Bottom = Math.Max(page.Bottom, y + height + 2);
        const float one = 1f / Size;
        return new(index, (x + 1) * one, (y + 1) * one, (x + 1 + width) * one, (y + 1 + height) * one, width, height);
    }

    static (int Page, int X, int Y) Place(int width, int height)
    {
        if (width > Size || height > Size)
            throw new InvalidOperationException($"A picture of {width} x {height} pixels is too large for the interface; show it as a texture");
        for (int i = 0; ; i++)
        {
            if (i == Pages.Count) Pages.Add(new());
            var page = Pages[i];
            int best = -1;
            for (int s = 0; s < page.Shelves.Count; s++)
            {
                var shelf = page.Shelves[s];
                bool fits = shelf.Height >= height && shelf.Height <= height * 1.3f + 4 && shelf.Used + width <= Size;
                if (fits && (best < 0 || shelf.Height < page.Shelves[best].Height)) best = s;
            }
            if (best < 0)
            {
                if (page.End + height > Size) continue;
                best = page.Shelves.Count;
                page.Shelves.Add((page.End, height, 0));
                page.End += height;
            }
            var (y, tall, x) = page.Shelves[best];
            page.Shelves[best] = (y, tall, x + width);
            return (i, x, y);
        }
    }

    /// <summary>Whether a part of a region, in its own pixels from the top left, has no transparency at all.</summary>
    public static bool IsOpaque(in Region region, int left, int top, int right, int bottom)
    {
        if (right <= left || bottom <= top) return false;
        int x = (int)MathF.Round(region.U0 * Size), y = (int)MathF.Round(region.V0 * Size);
        var pixels = Pages[region.Page].Pixels;
        for (int row = y + top; row < y + bottom; row++)
            for (int at = x + left; at < x + right; at++)
                if (pixels[(row * Size + at) * 4 + 3] != 255) return false;
        return true;
    }

    /// <summary>All pages must be sent again: the card has a new texture.</summary>
    public static void SendAll()
    {
        foreach (var page in Pages) (page.Top, page.Bottom) = (0, Size);
    }

    /// <summary>Takes the rows of a page that the card has not seen yet, from <paramref name="top"/> on; none when it knows them all.</summary>
    public static ReadOnlySpan<byte> TakeChanged(int index, out int top)
    {
        var page = Pages[index];
        top = page.Top;
        if (page.Bottom <= top) return default;
        var rows = page.Pixels.AsSpan(top * Size * 4, (page.Bottom - top) * Size * 4);
        (page.Top, page.Bottom) = (Size, 0);
        return rows;
    }
}
