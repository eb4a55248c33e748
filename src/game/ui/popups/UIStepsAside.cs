using System.Numerics;
using Engine;

/// <summary>
/// A window or card that brings none of its buttons under the pointer that has opened it, or closed what lay over it: whoever goes on clicking
/// there would pay or answer unread. It stands aside by as little as that takes, up or down if it can.
/// </summary>
public class UIStepsAside : Component
{
    /// <summary>Of a hand that does not hold quite still.</summary>
    const float Tremble = 4;
    /// <summary>How far awning and close button stand out.</summary>
    const float Overhang = 20;
    /// <summary>Farther off it would look lost. Only the wide rows of a list ask for more.</summary>
    const float Farthest = 60;

    static readonly List<Button> Buttons = [];
    static readonly List<Rect> Taken = [];

    int _shown;
    Vector2 _aside;

    protected override void OnEnable() => _shown = Time.Frame;

    protected override void OnDisable()
    {
        Object.Position -= new Vector3(_aside, 0);
        _aside = default;
    }

    protected override void LateUpdate()
    {
        if (!ClickingHand.IsThereSince(Time.Frame) || Get<Widget>() is not { Canvas: { } canvas } window) return;
        // What lay over it has gone with the last click: its buttons are as new there as those of a window that opens.
        if (ClickingHand.On != this && canvas.Hit(ClickingHand.At) is { } hit && hit.GetInParents<UIStepsAside>() == this) _shown = Time.Frame;
        if (!ClickingHand.IsThereSince(_shown)) return;
        canvas.LayoutNow();
        FindButtons();
        float scale = Get<TweenScale>()?.To.X ?? 1;     // it may still grow
        var place = Object.Position.AsVector2();
        var hand = (OnParent(canvas, ClickingHand.At) - place) / scale;
        if (!IsTaken(hand)) return;

        var (corner, opposite) = (OnParent(canvas, default), OnParent(canvas, Screen.Size));
        var room = new Rect(corner.X, corner.Y, opposite.X, opposite.Y).Join(Outline(place - _aside));
        var purse = PurseArea();
        var least = Taken.SelectMany(area => WaysOut(area, hand)).Where(way => way.Length() <= Farthest && !IsTaken(hand - way) && IsFree(way * scale))
            .OrderBy(way => way.X != 0).ThenBy(way => way.Length()).FirstOrDefault() * scale;
        _aside += least;
        Object.Position += new Vector3(least, 0);

        Rect Outline(Vector2 at) => Rect.Around(at + window.Rect.Center * scale, (window.Size + new Vector2(2 * Overhang)) * scale);
        bool IsFree(Vector2 way) => room.Contains(Outline(place + way)) && (way.Y < 0 || !purse.Meets(Outline(place + way)));
    }

    /// <summary>The player's money stands over some windows, in the corner of the screen.</summary>
    Rect PurseArea() => Object.Parent!.Find("@purse") is { Active: true } purse && purse.Get<Widget>() is { } widget
        ? widget.Rect.Move(purse.Position.AsVector2()) : Rect.Nothing;

    Vector2 OnParent(Canvas canvas, Vector2 pixel) => Object.Parent!.ToLocal(canvas.ToWorld(pixel)).AsVector2();

    static bool IsTaken(Vector2 at) => Taken.Exists(area => area.Contains(at));

    static Vector2[] WaysOut(Rect area, Vector2 from) =>
        [new(0, from.Y - area.Y0 + 1), new(0, from.Y - area.Y1 - 1), new(from.X - area.X0 + 1, 0), new(from.X - area.X1 - 1, 0)];

    void FindButtons()
    {
        Buttons.Clear();
        Taken.Clear();
        Object.GetAllBelow(Buttons);
        foreach (var button in Buttons)
        {
            if (button.Get<Sprite>() is not { Image: { } image } sprite || !image.StartsWith("btn_")) continue;
            if (button.Object.GetInParents<UIStepsAside>() != this) continue;
            var (area, list) = (AreaOf(sprite, sprite.Rect), sprite.Panel);
            if (list != null && list.Clip && list.Object.GetInParents<UIStepsAside>() == this) area = area.Cut(AreaOf(list, list.ClipRect));
            if (!area.Empty) Taken.Add(area.Grow(Tremble));
        }
    }

    /// <summary>In the window's own units, and as large as it will be: a button may still grow, too.</summary>
    Rect AreaOf(Widget part, Rect area)
    {
        for (var at = part.Object; at != Object; at = at.Parent!) area = area.Move(at.Position.AsVector2());
        return area;
    }
}
