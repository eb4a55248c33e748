using Engine;

namespace TOWN;

/// <summary>
/// Who gives way among the bubbles. One that asks for a tap does not lie under the HUD: it steps aside, or fades until there is room.
/// What characters only say covers no such bubble, no other line and no button, and is never cut off: else it stays unsaid. Guests,
/// islanders, workshops and building sites that crowd together hold their bubbles side by side.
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
    /// <summary>Of its height a bubble may lie behind another: the one above ends in a tail.</summary>
    const float TailShare = .25f;
    /// <summary>In widths of a bubble. One that went further would seem to be somebody else's.</summary>
    const float Farthest = 1.25f;
    /// <summary>So much further one stays that has stepped aside, or it would come and go with every nod of its guest.</summary>
    const float Patience = 1.4f;
    /// <summary>Of parting the pairs of a crowd, unless all have room before.</summary>
    const int MostRounds = 40;
    /// <summary>Pixels that nobody sees.</summary>
    const float Trifle = .5f;

    readonly List<Rect> _taken = [];
    readonly List<(NPCWidget Bubble, Widget Widget)> _seated = [];
    readonly List<Rect> _places = [];
    readonly List<float> _ways = [];
    /// <summary>Side: 1 where the one stands to the right of the other, else -1.</summary>
    readonly List<(int One, int Other, int Side)> _crowded = [];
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
            // Goods are tapped on their balloon; the object that holds it is only a point.
            var face = child.Get<GoodsBalloon>() is { } goods ? goods.panel : child;
            if (!child.Active || face.Get<Widget>() is not { } widget) continue;
            if (child.Get<NPCScript>() is { } line) _lines.Add((line, widget));
            else if (face.Get<HitArea>() is { Running: true })
            {
                var place = widget.Canvas!.PixelsOf(widget);
                Uncover(widget, place);
                if (child.Get<NPCWidget>() is not { } bubble || bubble.target == null) continue;
                if (place.Width <= 0) continue;       // behind the camera, where it has no place to leave
                if (bubble is NPCServiceRequest or NudgeMarker or NPCServiceComplete or NPCWidgetTimer or GoodsBalloon || IsAtService(bubble.target))
                    _seated.Add((bubble, widget));
            }
        }
        StepAside();
        foreach (var (line, widget) in _lines) Hear(line, widget);
    }

    static bool IsAtService(SceneObject target) => target.Get<ServiceSlotBase>() != null || target.Get<BuildingWorkServiceBase>() != null;

    void Uncover(Widget bubble, Rect place)
    {
        bool free = HudSpace.IsFree(CoreOf(place));
        float alpha = Math.Clamp(bubble.Alpha + (free ? 1 : -1) * FadesPerSecond * Time.Delta, 0, 1);
        if (alpha != bubble.Alpha) bubble.Alpha = alpha;
        if (alpha > 0) _taken.Add(place.Grow(Distance));
    }

    static Rect CoreOf(Rect place) => Rect.Around(place.Center, place.Size * CoreShare);

    // Where each would stand over its own guest, and how far it has to move from there, in pixels.
    void StepAside()
    {
        _places.Clear();
        _ways.Clear();
        _crowded.Clear();
        foreach (var (bubble, widget) in _seated)
        {
            var place = widget.Canvas!.PixelsOf(widget);
            _places.Add(place.Move(new(-bubble.aside * place.Width / widget.Width, 0)));
            _ways.Add(0);
        }
        for (int i = 0; i < _seated.Count; i++)
            for (int j = 0; j < i; j++)
                if (MayCrowd(i, j)) _crowded.Add((i, j, SideOf(i, j)));
        for (int round = 0; round < MostRounds; round++)
            if (!MakeRoom()) break;

        float step = Pace * Time.Delta;
        for (int i = 0; i < _seated.Count; i++)
        {
            var (bubble, widget) = _seated[i];
            float way = Math.Clamp(_ways[i] / _places[i].Width, -ReachOf(i), ReachOf(i)) * widget.Width;
            bubble.aside += Math.Clamp(way - bubble.aside, -step, step);
        }
    }

    // False once nobody has to move any more.
    bool MakeRoom()
    {
        float moved = 0;
        foreach (var (one, other, side) in _crowded) moved += Part(one, other, side);
        for (int i = 0; i < _seated.Count; i++)
        {
            float way = HudSpace.WayOut(CoreOf(_places[i]).Move(new(_ways[i], 0)), ReachOf(i) * _places[i].Width);
            _ways[i] += way;
            moved += MathF.Abs(way);
        }
        return moved > Trifle;
    }

    float ReachOf(int bubble) => _seated[bubble].Bubble.aside == 0 ? Farthest : Farthest * Patience;

    bool MayCrowd(int one, int other) => _places[one].Grow(_places[one].Width).Meets(_places[other]);

    // Two over one head would change places with its every nod, so they keep the sides on which they stand already.
    int SideOf(int one, int other)
    {
        float apart = _places[one].Center.X - _places[other].Center.X;
        if (Math.Abs(apart) < _places[one].Width / 2) apart += AsideInPixels(one) - AsideInPixels(other);
        return apart < 0 ? -1 : 1;
    }

    float AsideInPixels(int bubble) => _seated[bubble].Bubble.aside * _places[bubble].Width / _seated[bubble].Widget.Width;

    // Each goes half of the way, which it gives.
    float Part(int one, int other, int side)
    {
        Rect own = _places[one].Move(new(_ways[one], 0)), neighbour = _places[other].Move(new(_ways[other], 0));
        float gap = Gap * own.Width / _seated[one].Widget.Width, tail = TailShare * own.Height;
        if (!new Rect(own.X0 - gap, own.Y0 + tail, own.X1 + gap, own.Y1 - tail).Meets(neighbour)) return 0;
        float apart = own.Center.X - neighbour.Center.X;
        float missing = side * ((own.Width + neighbour.Width) / 2 + gap - side * apart) / 2;
        _ways[one] += missing;
        _ways[other] -= missing;
        return MathF.Abs(missing);
    }

    void Hear(NPCScript line, Widget widget)
    {
        if (line.IsHeard)
        {
            var place = widget.Canvas!.PixelsOf(widget);
            if (new Rect(0, 0, Screen.Width, Screen.Height).Contains(place) && HudSpace.IsFree(place) && IsLeft(place)) _taken.Add(place.Grow(Distance));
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
