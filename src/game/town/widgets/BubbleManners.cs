using Engine;

namespace TOWN;

/// <summary>
/// Who gives way among the bubbles. One that asks for a tap does not lie under the HUD: it fades until there is room. What characters only say
/// covers no such bubble, no other line and no button: where it would, it stays unsaid.
/// </summary>
sealed class BubbleManners(SceneObject bubbles)
{
    /// <summary>A corner behind a button does no harm.</summary>
    const float CoreShare = .7f;
    const float FadesPerSecond = 6;
    /// <summary>Pixels between a line and what it must not cover, so that it has gone before they meet.</summary>
    const float Distance = 6;

    readonly List<Rect> _taken = [];
    readonly List<(NPCScript Line, Widget Widget)> _lines = [];

    /// <summary>Runs when all bubbles of the frame have their places.</summary>
    public void Keep()
    {
        _taken.Clear();
        _lines.Clear();
        for (int i = 0; i < bubbles.Children.Count; i++)
        {
            var child = bubbles.Children[i];
            if (!child.Active || child.Get<Widget>() is not { } widget) continue;
            if (child.Get<NPCScript>() is { } line) _lines.Add((line, widget));
            else if (child.Get<HitArea>() is { Running: true }) Uncover(widget);
        }
        foreach (var (line, widget) in _lines) Hear(line, widget);
    }

    void Uncover(Widget bubble)
    {
        var place = bubble.Canvas!.PixelsOf(bubble);
        bool free = HudSpace.IsFree(Rect.Around(place.Center, place.Size * CoreShare));
        float alpha = Math.Clamp(bubble.Alpha + (free ? 1 : -1) * FadesPerSecond * Time.Delta, 0, 1);
        if (alpha != bubble.Alpha) bubble.Alpha = alpha;
        if (alpha > 0) _taken.Add(place.Grow(Distance));
    }

    void Hear(NPCScript line, Widget widget)
    {
        if (line.IsHeard)
        {
            var place = widget.Canvas!.PixelsOf(widget);
            if (HudSpace.IsFree(place) && IsLeft(place)) _taken.Add(place.Grow(Distance));
            else line.IsHeard = false;
        }
        widget.Alpha = line.IsHeard ? 1 : 0;
    }

    bool IsLeft(Rect place)
    {
        foreach (var taken in _taken) if (taken.Meets(place)) return false;
        return true;
    }
}
