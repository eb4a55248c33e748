using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// What a habit does on the screen. Where a journey would fail, these tell that it could not be done, and the player does something else.
/// </summary>
static class Try
{
    const double Patience = 1.5, Glance = .1, Pause = .3;
    const float Panning = 3;

    static SceneTown Town => SceneTown.Instance;

    public static bool Reaches(string path) => (Sight.Reach(new(path, false)) ?? Sight.WayTo(new(path, false))) != null;

    /// <summary>Taps a widget once it can be reached and rests.</summary>
    public static bool Tap(string path, double patience = Patience)
    {
        Vector2? before = null;
        for (double waited = 0; waited <= patience; waited += Glance)
        {
            var now = Sight.Reach(new(path, false));
            if (now == null) Hand.Unfold(new(path, false));
            if (now is { } place && before is { } last && Vector2.Distance(place, last) < 1)
            {
                Player.Tell($"  taps {path}");
                Hand.Tap(place);
                Journey.Seconds(Pause);
                Ledger.Look();
                return true;
            }
            before = now;
            Journey.Seconds(Glance);
        }
        return false;
    }

    /// <summary>The same for a card in a list, which is scrolled until it is in sight. Lists roll by frames, so this takes no coarse steps.</summary>
    public static bool TapInList(string path)
    {
        const int MostNotches = 40;
        bool tapped = false;
        Journey.Hurry(1, () =>
        {
            for (int notch = 0; notch < MostNotches && !Reaches(path) && Scroll(path); notch++) Journey.Seconds(Pause);
            tapped = Tap(path);
        });
        return tapped;
    }

    /// <summary>Turns the wheel over the card's list, towards the card; false when there is no such list.</summary>
    static bool Scroll(string path)
    {
        var card = World.FindAll<Widget>().Find(widget => Sight.IsAt(widget.Object, path.Split('/')));
        if (card == null || card.Object.GetInParents<ScrollView>() is not { } scroll) return false;
        var seen = Sight.WithinReach.FirstOrDefault(widget => widget.Object.GetInParents<ScrollView>() == scroll);
        if (seen == null) return false;
        var (at, pointer) = (card.Canvas!.MiddleOf(card), seen.Canvas!.MiddleOf(seen));
        Hand.Move(pointer);
        bool onward = scroll.Vertical ? at.Y < pointer.Y : at.X > pointer.X;
        Step.Play($"wheel {(onward ? -2 : 2)}");
        return true;
    }

    public static bool Type(string field, string text)
    {
        if (!Tap(field) || Pointer.Selected == null) return false;
        Step.Play($"type \"{text}\"");
        Hand.Strike(Key.Enter);
        Journey.Seconds(Pause);
        return true;
    }

    /// <summary>Holds the arrow keys until the point is well within the window, or the view has come to its border.</summary>
    public static void PanTo(Vector3 point) => Journey.Hurry(Panning, () =>
    {
        const float Near = .24f;
        foreach (var (axis, less, more) in ((int, Key, Key)[])[(1, Key.Down, Key.Up), (0, Key.Left, Key.Right)])
        {
            if (MathF.Abs(Off(axis)) < Near) continue;
            int key = (int)(Off(axis) < 0 ? less : more);
            Input.Feed(new(InputKind.KeyDown, Code: key));
            for (float before = 0; MathF.Abs(Off(axis)) >= Near && MathF.Abs(Off(axis) - before) > .003f;)
            {
                before = Off(axis);
                Journey.Frames(2);
            }
            Input.Feed(new(InputKind.KeyUp, Code: key));
            Journey.Seconds(.4);        // the view glides on
        }

        // As a share of the window.
        float Off(int axis) => Town.camera.Value.ToScreen(point)[axis] / Screen.Size[axis] - .5f;
    });

    /// <summary>Picks it up. The press is measured in frames, so this takes no coarse steps.</summary>
    public static bool Hold(BuildingBase building)
    {
        PanTo(building.Object.WorldPosition);
        if (TownSteps.Reach(building) is not { } place) return false;
        Player.Tell($"  holds {building.data?.name}");
        Hand.Press(place);
        Journey.Hurry(1, () => Journey.Seconds(TownSteps.LongPress));
        Hand.Release();
        Journey.Seconds(Pause);
        return true;
    }

    public static bool Tap(BuildingBase building)
    {
        PanTo(building.Object.WorldPosition);
        if (TownSteps.Reach(building) is not { } place) return false;
        Player.Tell($"  taps {building.data?.name}");
        Hand.Tap(place);
        Journey.Seconds(Pause);
        Ledger.Look();
        return true;
    }

    public static bool Tap(NPCWidget bubble)
    {
        PanTo(bubble.Object.WorldPosition);
        if (bubble == null || !bubble.Object.ActiveInTree || bubble.Get<Widget>() is not { } widget) return false;
        Player.Tell($"  taps the bubble {bubble.Name}");
        Hand.Tap(widget.Canvas!.MiddleOf(widget));
        Journey.Seconds(Pause);
        return true;
    }

    public static bool TapGround(Vector3 point)
    {
        PanTo(point);
        var place = TownSteps.Pixel(point);
        if (Sight.HitAt(place) != null) return false;
        Hand.Tap(place);
        Journey.Seconds(Pause);
        Ledger.Look();
        return true;
    }
}
