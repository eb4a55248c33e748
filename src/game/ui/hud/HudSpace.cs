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
