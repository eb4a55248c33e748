using System.Numerics;
using Engine;

/// <summary>
/// A scroll bar of two sprites that shows while its list moves. The thumb hangs by its left or upper end.
/// </summary>
public class UICustomScrollBar : Component
{
    public enum DIRECTION { VERTICAL, HORIZONTAL }

    const float FadeIn = .2f, FadeOut = .5f, Moved = .1f;
    const long Rest = 200 * TimeSpan.TicksPerMillisecond;

    public Panel scroll_panel = null!;
    public Widget main = null!;
    public Sprite background = null!, foreground = null!;
    public DIRECTION direction;
    /// <summary>The length of the content.</summary>
    public float FullSize;

    Action? FullSizeSettingEvent;
    Tweener? sequence_tween;
    long last_update;
    bool isClosing;

    bool Horizontal => direction == DIRECTION.HORIZONTAL;
    int Track => Horizontal ? background.Width : background.Height;
    int FullThumb => (int)(Track / FullSize * Track);

    public void Init()
    {
        main.Alpha = 0;
        foreground.Object.Position = default;
    }

    /// <param name="callback">Sets <see cref="FullSize"/>, before each look at it.</param>
    public void SetSizeSettingEvent(Action? callback) => FullSizeSettingEvent = callback ?? FullSizeSettingEvent;

    protected override void LateUpdate()
    {
        BarUpdate();
        BarTweenUpdate();
    }

    public void BarSetting()
    {
        FullSizeSettingEvent?.Invoke();
        main.Object.Active = FullSize > Track;
    }

    /// <summary>Pulled past an end of the list, the thumb shortens.</summary>
    public void BarUpdate()
    {
        BarSetting();
        if (!main.Object.Active) return;
        float along = (Horizontal ? scroll_panel.ClipOffset.X : -scroll_panel.ClipOffset.Y) / FullSize * Track;
        float start = MathF.Max(0, along);
        int cut = (int)(start + FullThumb > Track ? start + FullThumb - Track : start - along);
        start = MathF.Min(start, Track - (Horizontal ? foreground.MinWidth : foreground.MinHeight));

        var place = Horizontal ? new Vector3(start, 0, 0) : new Vector3(0, -start, 0);
        var sizeBefore = foreground.Size;
        bool moved = Vector3.Distance(foreground.Object.Position, place) > Moved;
        if (Horizontal) foreground.Width = FullThumb - cut;
        else foreground.Height = FullThumb - cut;
        foreground.Object.Position = place;
        if (moved || foreground.Size != sizeBefore) Show();
    }

    public void BarTweenUpdate()
    {
        if (isClosing || main.Alpha < 1 || TimeControl.Now - last_update < Rest) return;
        Fade(0, FadeOut);
    }

    void Show()
    {
        last_update = TimeControl.Now;
        if (isClosing || main.Alpha < 1 && sequence_tween is not { Playing: true }) Fade(1, FadeIn);
    }

    void Fade(float alpha, float seconds)
    {
        isClosing = alpha == 0;
        sequence_tween?.Kill();
        sequence_tween = main.FadeTo(alpha, seconds);
    }
}

/// <summary>
/// A scroll view that makes room for its hidden children too, and measures them once until told to forget.
/// </summary>
public class UIScrollViewBound : ScrollView
{
    const float Seed = .1f;

    protected override Rect MeasureContent()
    {
        var all = Rect.Around(Vector2.Zero, new(Seed));
        foreach (var child in Object.Children)
            if (child.Get<Widget>() is { } widget) all = all.Join(widget.Rect.Move(child.Position.AsVector2()));
        return Bounds = all;
    }
}

public class UIScrollViewCustomBound : UIScrollViewBound;

/// <summary>Marks a widget that is there only to give a scroll view its extent.</summary>
public class UIScrollBounds : Component;

/// <summary>A wrapping list whose rows count 0, 1, 2 downwards. Its owner sorts it.</summary>
public class UIAchievementWrapContent : WrapContent
{
    /// <summary>Is left as it is, once, when the list switches its items on and off.</summary>
    public static SceneObject? ignore_active_item;

    protected override void Start() => Follow();

    public void SetMaxIndex(int value)
    {
        if (value < MaxIndex) Scroll.MoveRelative(new(ItemSize * (MaxIndex - value), 0));
        MaxIndex = value;
        OnMove(Scroll.Panel);
    }

    protected override int IndexAt(float along) => base.IndexAt(Horizontal ? along : -along);

    protected override void SetVisible(SceneObject item, bool visible)
    {
        if (item == ignore_active_item) ignore_active_item = null;
        else base.SetVisible(item, visible);
    }
}
