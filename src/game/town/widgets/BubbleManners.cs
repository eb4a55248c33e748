using Engine;

namespace TOWN;

/// <summary>
/// Who gives way among the bubbles. One that asks for a tap does not lie under the HUD: it fades until there is room. What characters only say
/// covers no such bubble, no other line and no button: where it would, it stays unsaid. A building and its guests hold their bubbles side by side.
/// </summary>
sealed class BubbleManners(SceneObject bubbles)
{
    /// <summary>A corner behind a button does no harm.</summary>
    const float CoreShare = .7f;
    const float FadesPerSecond = 6;
    /// <summary>Pixels between a line and what it must not cover, so that it has gone before they meet.</summary>
    const float Distance = 6;
    /// <summary>Between two bubbles side by side, and the way that one steps aside in a second, in units of a bubble.</summary>
    const float Gap = 8, Pace = 240;

    readonly List<Rect> _taken = [];
    readonly List<(NPCWidget Bubble, Widget Widget, BuildingWorkServiceBase Host)> _seated = [];
    readonly List<(NPCScript Line, Widget Widget)> _lines = [];

    /// <summary>Runs when all bubbles of the frame have their places.</summary>
    public void Keep()
    {
        _taken.Clear();
        _lines.Clear();
        _seated.Clear();
        for (int i = 0; i < bubbles.Children.Count; i++)
        {
            var child = bubbles.Children[i];
            if (!child.Active || child.Get<Widget>() is not { } widget) continue;
            if (child.Get<NPCScript>() is { } line) _lines.Add((line, widget));
            else if (child.Get<HitArea>() is { Running: true })
            {
                Uncover(widget);
                if (child.Get<NPCWidget>() is { } bubble && bubble.target != null && HostOf(bubble.target) is { } host)
                    _seated.Add((bubble, widget, host));
            }
        }
        for (int i = 0; i < _seated.Count; i++) StepAside(i);
        foreach (var (line, widget) in _lines) Hear(line, widget);
    }

    static BuildingWorkServiceBase? HostOf(SceneObject target) =>
        target.Get<ServiceSlotBase>() is { } seat ? seat.work : target.Get<BuildingWorkServiceBase>();

    void Uncover(Widget bubble)
    {
        var place = bubble.Canvas!.PixelsOf(bubble);
        bool free = HudSpace.IsFree(Rect.Around(place.Center, place.Size * CoreShare));
        float alpha = Math.Clamp(bubble.Alpha + (free ? 1 : -1) * FadesPerSecond * Time.Delta, 0, 1);
        if (alpha != bubble.Alpha) bubble.Alpha = alpha;
        if (alpha > 0) _taken.Add(place.Grow(Distance));
    }

    void StepAside(int index)
    {
        var (bubble, widget, host) = _seated[index];
        float wanted = 0;
        for (int i = 0; i < _seated.Count; i++)
            if (i != index && ReferenceEquals(_seated[i].Host, host)) wanted += RoomFor(index, i);
        float step = Pace * Time.Delta;
        bubble.aside += Math.Clamp(wanted - bubble.aside, -step, step);
    }

    /// <summary>How far a bubble has to move for another one: half of what they would share if each stood over its own guest.</summary>
    float RoomFor(int index, int neighbour)
    {
        Rect own = PlaceOverGuest(_seated[index]), other = PlaceOverGuest(_seated[neighbour]);
        if (!own.Meets(other)) return 0;
        float apart = own.Center.X - other.Center.X;
        bool toTheRight = apart == 0 ? index > neighbour : apart > 0;
        float room = ((1 - Math.Abs(apart) / own.Width) * _seated[index].Widget.Width + Gap) / 2;
        return toTheRight ? room : -room;
    }

    static Rect PlaceOverGuest((NPCWidget Bubble, Widget Widget, BuildingWorkServiceBase Host) seated)
    {
        var place = seated.Widget.Canvas!.PixelsOf(seated.Widget);
        return place.Move(new(-seated.Bubble.aside * place.Width / seated.Widget.Width, 0));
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
