using System.Numerics;

namespace Engine;

public enum ShowCondition { Always, OnlyIfNeeded, WhenDragging }

/// <summary>
/// Scrolls the content of its own panel: the panel moves and its region moves back, so that position 0 with clip offset 0 is the
/// start. Drags and the wheel reach it from everything that lies on the list. What is pulled too far springs back.
/// </summary>
public class ScrollView : Component, ICarrier
{
    const float Elastic = .45f, Friction = 4.5f, WheelSpeed = 420;
    /// <summary>Units a second beyond the end, so that some of the content stays in sight.</summary>
    const float MostBeyond = 1500;

    Vector2 _speed, _room;
    Vector3 _left;
    Rect? _bounds;
    Panel? _panel;
    Contact? _held;
    bool _settling;

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>No dragging while everything can be seen.</summary>
    public bool DisableDragIfFits { get; set; } = true;
    /// <summary>Goes on moving when it is let go.</summary>
    public bool Momentum { get; set; } = true;
    /// <summary>Pulls the content back when it has been moved too far.</summary>
    public bool RestrictWithinPanel { get; set; } = true;

    public ScrollBar? HorizontalScrollBar { get; set; }
    public ScrollBar? VerticalScrollBar { get; set; }
    public ShowCondition ShowScrollBars { get; set; } = ShowCondition.OnlyIfNeeded;

    /// <summary>Seen while there is more before what is shown, and after it.</summary>
    public Widget? Before { get; set; }
    public Widget? After { get; set; }

    public Callbacks DragStarted { get; set; } = new();
    public Callbacks DragFinished { get; set; } = new();
    public Callbacks Stopped { get; set; } = new();

    /// <summary>The content has moved.</summary>
    public event Action? Moved;
    /// <summary>The panel has another size, as a column gives it one after the list was filled.</summary>
    public event Action? Resized;

    public Panel Panel => _panel ??= Get<Panel>() ?? throw new InvalidOperationException($"{Object.Path}: a ScrollView needs a Panel");

    /// <summary>The content's rectangle in the panel. It is measured from the children until somebody sets it.</summary>
    public virtual Rect Bounds { get => _bounds ?? MeasureContent(); set => _bounds = value; }

    /// <summary>Has the content measured again.</summary>
    public void ForgetBounds() => _bounds = null;

    protected virtual Rect MeasureContent()
    {
        var all = Rect.Nothing;
        for (int i = 0; i < Object.Children.Count; i++)
            if (Object.Children[i] is { Active: true } child && child.Get<Widget>() is { } widget)
                all = all.Join(widget.Rect.Move(new(child.Position.X, child.Position.Y)));
        return all.Empty ? default : all;
    }

    /// <summary>Units a second that the content moves by itself.</summary>
    public Vector2 CurrentMomentum => _speed;

    /// <summary>Whether there is anything to scroll to.</summary>
    protected virtual bool ShouldMove
    {
        get
        {
            if (!DisableDragIfFits) return true;
            Rect region = Panel.ClipRect, content = Bounds;
            return Horizontal && content.Width > region.Width + 1 || Vertical && content.Height > region.Height + 1;
        }
    }

    /// <summary>Moves the content by units.</summary>
    public virtual void MoveRelative(Vector2 by)
    {
        if (by == Vector2.Zero) return;
        Object.Position += new Vector3(by, 0);
        Panel.ClipOffset -= by;
        _left = Object.Position;
        Moved?.Invoke();
        UpdateScrollbars();
    }

    /// <summary>Moves the content by a way in the world.</summary>
    public void MoveAbsolute(Vector3 by)
    {
        var scale = Object.Parent?.WorldScale ?? Vector3.One;
        MoveRelative(new(by.X / scale.X, by.Y / scale.Y));
    }

    /// <summary>Ends all movement where it stands.</summary>
    public void StopScroll()
    {
        (_speed, _settling) = (default, false);
        DisableSpring();
    }

    /// <summary>Ends a pull towards a place; the momentum stays.</summary>
    public void DisableSpring()
    {
        if (Get<Spring>() is { } spring) spring.Enabled = false;
    }

    /// <summary>Back to the start at once.</summary>
    public void ResetPosition()
    {
        StopScroll();
        MoveRelative(Panel.ClipOffset);
        RestrictWithinBounds(instant: true);
        UpdateScrollbars();
    }

    /// <summary>Shows a part of the content: 0 is the start, 1 the end.</summary>
    public virtual void SetDragAmount(float x, float y, bool updateScrollbars = true)
    {
        StopScroll();
        Rect region = Panel.ClipRect, content = Bounds;
        var by = new Vector2(
            Horizontal && content.Width > region.Width ? region.X0 - content.X0 - x * (content.Width - region.Width) : 0,
            Vertical && content.Height > region.Height ? region.Y1 - content.Y1 + y * (content.Height - region.Height) : 0);
        MoveRelative(by);
        if (updateScrollbars) UpdateScrollbars();
    }

    /// <summary>Brings the content back into its limits; false when it is there.</summary>
    public bool RestrictWithinBounds(bool instant)
    {
        var excess = Excess;
        if (excess == Vector2.Zero) return false;
        if (instant) MoveRelative(excess);
        else Spring.Begin(Object, Object.Position + new Vector3(excess, 0)).Finished = Stopped.Run;
        return true;
    }

    Vector2 Excess => Panel.Constrain(Bounds, Horizontal, Vertical);

    /// <summary>Has the bars show what is seen.</summary>
    public virtual void UpdateScrollbars()
    {
        Rect region = Panel.ClipRect, content = Bounds;
        if (Before != null) Before.Alpha = Math.Clamp((Vertical ? content.Y1 - region.Y1 : region.X0 - content.X0) / 24, 0, 1);
        if (After != null) After.Alpha = Math.Clamp((Vertical ? region.Y0 - content.Y0 : content.X1 - region.X1) / 24, 0, 1);
        Update(HorizontalScrollBar, region.Width, content.Width, region.X0 - content.X0);
        Update(VerticalScrollBar, region.Height, content.Height, content.Y1 - region.Y1);

        void Update(ScrollBar? bar, float seen, float all, float before)
        {
            if (bar == null || Slider.Current == bar) return;
            bar.Part = all <= 0 ? 1 : seen / all;
            bar.Set(all <= seen ? 0 : before / (all - seen), notify: false);
            if (ShowScrollBars == ShowCondition.OnlyIfNeeded && bar.Get<Widget>() is { } look) look.Alpha = all > seen + 1 ? 1 : 0;
        }
    }

    protected override void Awake()
    {
        _left = Object.Position;
        // A bar that code or the player moves takes the list along.
        HorizontalScrollBar?.Change.Add(() => SetDragAmount(HorizontalScrollBar.Value, 0, updateScrollbars: false));
        VerticalScrollBar?.Change.Add(() => SetDragAmount(0, VerticalScrollBar.Value, updateScrollbars: false));
    }

    protected internal override void Start()
    {
        RestrictWithinBounds(instant: true);
        UpdateScrollbars();
    }

    void ICarrier.Touched(Contact contact) => StopScroll();

    bool ICarrier.Wants(Contact contact, Vector2 way)
    {
        if (!ShouldMove) return false;
        float along = MathF.Abs(Vertical ? way.Y : way.X), across = MathF.Abs(Vertical ? way.X : way.Y);
        return Horizontal && Vertical || along >= across * .7f;
    }

    void ICarrier.DragStart(Contact contact)
    {
        StopScroll();
        _held = contact;
        DragStarted.Run();
    }

    void ICarrier.Drag(Contact contact)
    {
        var by = contact.DeltaIn(Panel);
        by = new(Horizontal ? by.X : 0, Vertical ? by.Y : 0);
        var excess = Excess;
        if (excess.X != 0) by.X *= Elastic;
        if (excess.Y != 0) by.Y *= Elastic;
        MoveRelative(by);
        _speed = Vector2.Lerp(_speed, by / (contact.Frames * Time.Step), .4f);
    }

    void ICarrier.DragEnd(Contact contact)
    {
        (_held, _settling) = (null, true);
        if (!Momentum) _speed = default;
        DragFinished.Run();
    }

    bool ICarrier.Wheel(float steps, float across)
    {
        if (!Vertical) steps -= across;
        if (!ShouldMove || steps == 0) return false;
        var push = (Vertical ? -Vector2.UnitY : Vector2.UnitX) * steps * WheelSpeed;
        _settling = true;
        // A free wheel and a touchpad spin on for a while: beyond the end they push no further.
        if (RestrictWithinPanel && Vector2.Dot(push, Excess) < 0) return true;
        DisableSpring();
        _speed += push;
        return true;
    }

    protected internal override void Update()
    {
        // Code has put the content somewhere: it stays there.
        if (Object.Position != _left)
        {
            _speed = default;
            _settling = false;
            _left = Object.Position;
            Moved?.Invoke();
            UpdateScrollbars();
        }
        if (Panel.Size != _room)
        {
            bool first = _room == default;
            _room = Panel.Size;
            Resized?.Invoke();
            if (!first && RestrictWithinPanel) RestrictWithinBounds(instant: true);
            UpdateScrollbars();
        }
        if (ShowScrollBars == ShowCondition.WhenDragging)
        {
            Fade(HorizontalScrollBar);
            Fade(VerticalScrollBar);
        }
        if (_held != null) _speed *= MathF.Exp(-8 * Time.Step);
        else if (_settling) Settle();

        void Fade(ScrollBar? bar)
        {
            if (bar?.Get<Widget>() is { } look) look.Alpha = Math.Clamp(look.Alpha + (_held != null || _settling ? 5 : -2) * Time.Step, 0, 1);
        }
    }

    // After a drag or the wheel: on with the momentum, and back if that led too far.
    void Settle()
    {
        MoveRelative(_speed * Time.Step);
        bool outside = RestrictWithinPanel && Excess != Vector2.Zero;
        if (outside && _speed.Length() > MostBeyond) _speed *= MostBeyond / _speed.Length();
        _speed *= MathF.Exp(-(outside ? Friction + 14 : Friction) * Time.Step);
        if (_speed.Length() > (outside ? 90 : 2)) return;
        (_speed, _settling) = (default, false);
        if (outside) RestrictWithinBounds(instant: false);
        else Stopped.Run();
    }
}
