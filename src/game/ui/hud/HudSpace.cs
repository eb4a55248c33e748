using Engine;

namespace TOWN;

/// <summary>Where the buttons and plates of the HUD lie in the window, in pixels, for whatever should keep clear of them.</summary>
public static class HudSpace
{
    const int FramesKept = 10;
    /// <summary>What is wider than this share of the window only catches taps.</summary>
    const float WidestShare = .9f;

    static readonly List<Rect> Taken = [];
    static readonly List<HitArea> Areas = [];
    static int _lookedAt = -FramesKept;

    static HudSpace() => World.Emptied += static () => _lookedAt = -FramesKept;

    public static bool IsFree(Rect pixels)
    {
        if (Time.Frame - _lookedAt >= FramesKept) Look();
        foreach (var taken in Taken) if (taken.Meets(pixels)) return false;
        return true;
    }

    /// <summary>How far something has to go to the side to be free, if no further than it reaches; else 0.</summary>
    public static float WayOut(Rect pixels, float reach)
    {
        if (IsFree(pixels)) return 0;
        float right = 0, left = 0;
        foreach (var taken in Taken)
            if (taken.Meets(pixels)) (right, left) = (MathF.Max(right, taken.X1 - pixels.X0), MathF.Max(left, pixels.X1 - taken.X0));
        float way = right < left ? right + 1 : -left - 1;
        return MathF.Abs(way) <= reach && IsFree(pixels.Move(new(way, 0))) ? way : 0;
    }

    static void Look()
    {
        _lookedAt = Time.Frame;
        Taken.Clear();
        if (UIPageManager.Instance == null) return;
        Add(UIPageManager.Instance.CurrentPage);
        Add(UIPageManager.Instance.top);
        Add(UIPageManager.Instance.chat);
    }

    static void Add(SceneObject? page)
    {
        if (page == null || !page.ActiveInTree) return;
        Areas.Clear();
        page.GetAllBelow(Areas);
        foreach (var area in Areas)
        {
            if (!area.Running || area.Get<Widget>() is not { FinalAlpha: > .5f } widget) continue;
            var place = widget.Canvas!.PixelsOf(widget);
            // Its name stands below it.
            if (area.Object.Find("txt_label") is { Active: true } name && name.Get<Label>() is { } label) place = place.Join(label.Canvas!.PixelsOf(label));
            if (place.Width < Screen.Width * WidestShare) Taken.Add(place);
        }
    }
}
