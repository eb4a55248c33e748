using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A marker in the town. While it is out of sight, an indicator near the screen's edge points its way.
/// </summary>
public abstract class NudgeMarker : NPCWidget
{
    /// <summary>Rounding must not let a crossing miss a level or upright side.</summary>
    const double Tolerance = .001;

    /// <summary>The name of its indicator in <see cref="UIWidgetNudges"/>.</summary>
    public string key = "";
    /// <summary>How far from the screen's edges the indicator runs.</summary>
    public float offset = 160;
    /// <summary>Its looks: for a mission, and for anything else.</summary>
    public SceneObject[] buttons = [];

    [Runtime] public long id;
    [Runtime] public bool complete;

    SceneObject? widget, _arrow;

    // Its indicator is part of the HUD.
    protected override void Start() => IsCheckOverUI = false;

    protected override void OnDisable()
    {
        if (widget != null) widget.Active = false;
    }

    protected void Bind(long id, string? icon)
    {
        this.id = id;
        if (!FindIndicator()) return;
        widget!.Get<Button>()!.Click.Set(OnClick);
        if (icon != null) widget.GetWidgetHelper().SetAtlasImage("img_cha", icon);
    }

    bool FindIndicator()
    {
        if (widget == null && UIWidgetNudges.Instance != null) widget = UIWidgetNudges.Instance.Find(key);
        if (_arrow == null && widget != null) _arrow = widget.Find("indicate");
        return widget != null;
    }

    public void OnSelect() => OnClick();

    public void OnComplete()
    {
        complete = true;
        SceneTown.Instance.camera.control_update = true;
    }

    /// <summary>The look for missions is out of use.</summary>
    public void ButtonSetting(bool isMission)
    {
        buttons[0].Active = false;
        buttons[1].Active = true;
    }

    protected override void LateUpdate()
    {
        base.LateUpdate();
        if (!Object.Active || !FindIndicator()) return;
        var camera = SceneTown.Instance.camera.Value;
        var seenAt = UITools.GetPosition(Object, camera).AsVector2();
        bool behind = Vector3.Dot(Object.WorldPosition - camera.Object.WorldPosition, camera.Object.Forward) < 0;
        bool hudShown = UIPageManager.Instance.Current == SceneTown.default_page && !SceneTown.Instance.EditMode;
        widget!.Active = hudShown && !behind && !UITools.Bounce.Contains(seenAt);
        if (!widget.Active) return;
        var free = OnTrack(seenAt, UITools.Size, offset) is { } place ? ClearOfHud(place, Vector2.Normalize(seenAt - UITools.Half)) : null;
        widget.Get<Widget>()!.Alpha = free != null ? 1 : 0;
        if (free is { } at) widget.Position = new(at, 0);
        var inwards = UITools.Half - seenAt;
        _arrow!.Angles = Vector3.UnitZ * float.RadiansToDegrees(MathF.Atan2(-inwards.X, inwards.Y));
    }

    // Back towards the middle of the screen, until it lies on no button. Beside an unfolded group there may be no room at all.
    Vector2? ClearOfHud(Vector2 place, Vector2 outwards)
    {
        const int Steps = 40;
        const float ArrowAway = 50, ArrowSize = 34;
        var size = widget!.Get<Widget>()!.Size;
        for (int i = Steps; i > Steps / 4; i--)
        {
            var at = Vector2.Lerp(UITools.Half, place, i / (float)Steps);
            var arrow = PixelsAround(at + outwards * ArrowAway, new(ArrowSize));
            if (HudSpace.IsFree(PixelsAround(at, size).Join(arrow))) return at;
        }
        return null;
    }

    static Rect PixelsAround(Vector2 middle, Vector2 size)
    {
        float pixels = Screen.Height / UITools.Height;
        return Rect.Around(middle * pixels, size * pixels);
    }

    /// <summary>
    /// Where the line from the middle of the screen to a point leaves the rectangle of the indicators.
    /// </summary>
    public static Vector2? OnTrack(Vector2 point, Vector2 screen, float inset)
    {
        Vector2 middle = screen / 2, low = new(inset), high = screen - low;
        Vector2 lowRight = new(high.X, low.Y), highLeft = new(low.X, high.Y);
        bool crosses = LineIntersection(middle, point, low, lowRight, out var hit)
            || LineIntersection(middle, point, highLeft, high, out hit)
            || LineIntersection(middle, point, low, highLeft, out hit)
            || LineIntersection(middle, point, lowRight, high, out hit);
        return crosses ? hit : null;
    }

    public static bool LineIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, out Vector2 hit)
    {
        hit = default;
        Vector2 first = p2 - p1, second = p4 - p3;
        double crossing = Cross(first, second);
        if (crossing == 0) return false;
        double alongFirst = Cross(p3 - p1, second) / crossing, alongSecond = Cross(p3 - p1, first) / crossing;
        hit = p1 + first * (float)alongFirst;
        return IsWithin(alongFirst) && IsWithin(alongSecond);

        static double Cross(Vector2 a, Vector2 b) => (double)a.X * b.Y - (double)a.Y * b.X;
        static bool IsWithin(double share) => share is >= -Tolerance and <= 1 + Tolerance;
    }
}

public class NPCWidgetNudge : NudgeMarker
{
    public void Set(int id) =>
        Bind(id, GameDatabase.Instance.npcs.Find(row => row.id == id) is { } npc ? $"icon_cha_{npc.resource}" : null);
}

public class NPCWidgetBuildingNudge : NudgeMarker
{
    public void Set(long id, string icon) => Bind(id, icon);
}
