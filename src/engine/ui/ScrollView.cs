using System.Numerics;

namespace Engine;

public enum ShowBars { Always, IfNeeded, WhileMoving }

/// <summary>
/// Scrolls the content of its own panel: the panel moves and its region moves back, so that position 0 with clip offset 0 is the
/// start. Drags and the wheel reach it from everything that lies on the list. What is pulled too far springs back.
/// </summary>
public class ScrollView : Component, ICarrier
{
    const float Elastic = .45f, Friction = 4.5f, WheelSpeed = 420;

    Vector2 _speed;
    Vector3 _left;
    Rect? _bounds;
    Panel? _panel;
    Contact? _held;
    bool _settling;

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>No dragging while everything can be seen.</summary>
    public bool StopIfFits { get; set; } = true;
    /// <summary>Goes on moving when it is let go.</summary>
    public bool Momentum { get; set; } = true;
    /// <summary>Pulls the content back when it has been moved too far.</summary>
    public bool Restrict { get; set; } = true;

    public ScrollBar? HorizontalBar { get; set; }
    public ScrollBar? VerticalBar { get; set; }
    public ShowBars ShowBars { get; set; } = ShowBars.IfNeeded;

    /// <summary>Seen while there is more before what is shown, and after it.</summary>
    public Widget? Before { get; set; }
    public Widget? After { get; set; }

    public Callbacks DragStarted { get; set; } = new();
    public Callbacks DragFinished { get; set; } = new();
    public Callbacks Stopped { get; set; } = new();

    /// <summary>The content has moved.</summary>
    public event Action? Moved;

    public Panel Panel => _panel ??= Get<Panel>() ?? throw new InvalidOperationException($"{Object.Path}: a ScrollView needs a Panel");

    /// <summary>The content's rectangle in the panel. It is measured from the children until somebody sets it.</summary>
    public virtual Rect Bounds { get => _bounds ?? MeasureContent(); set => _bounds = value; }

    /// <summary>Has the content measured again.</summary>
    public void ForgetBounds() => _bounds = null;

    Rect MeasureContent()
    {
        var all = Rect.Nothing;
        for (int i = 0; i < Object.Children.Count; i++)
            if (Object.Children[i] is { Active: true } child && child.Get<Widget>() is { } widget)
                all = all.Join(widget.Rect.Move(new(child.Position.X, child.Position.Y)));
        return all.Empty ? default : all;
    }

    /// <summary>Units a second that the content moves by itself.</summary>
    public Vector2 Speed => _speed;

    /// <summary>Whether there is anything to scroll to.</summary>
    protected virtual bool ShouldMove
    {
        get
        {
            if (!StopIfFits) return true;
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
        UpdateBars();
    }

    /// <summary>Moves the content by a way in the world.</summary>
    public void MoveAbsolute(Vector3 by)
    {
        var scale = Object.Parent?.WorldScale ?? Vector3.One;
        MoveRelative(new(by.X / scale.X, by.Y / scale.Y));
    }

    /// <summary>Ends all movement where it stands.</summary>
    public void Stop()
    {
        (_speed, _settling) = (default, false);
        if (Get<Spring>() is { } spring) spring.Enabled = false;
    }

    /// <summary>Back to the start at once.</summary>
    public void ResetPosition()
    {
        Stop();
        MoveRelative(Panel.ClipOffset);
        RestrictWithinBounds(instant: true);
        UpdateBars();
    }

    /// <summary>Shows a part of the content: 0 is the start, 1 the end.</summary>
    public virtual void SetDragAmount(float x, float y, bool updateBars = true)
    {
        Stop();
        Rect region = Panel.ClipRect, content = Bounds;
        var by = new Vector2(
            Horizontal && content.Width > region.Width ? region.X0 - content.X0 - x * (content.Width - region.Width) : 0,
            Vertical && content.Height > region.Height ? region.Y1 - content.Y1 + y * (content.Height - region.Height) : 0);
        MoveRelative(by);
        if (updateBars) UpdateBars();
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
    public virtual void UpdateBars()
    {
        Rect region = Panel.ClipRect, content = Bounds;
        if (Before != null) Before.Alpha = Math.Clamp((Vertical ? content.Y1 - region.Y1 : region.X0 - content.X0) / 24, 0, 1);
        if (After != null) After.Alpha = Math.Clamp((Vertical ? region.Y0 - content.Y0 : content.X1 - region.X1) / 24, 0, 1);
        Update(HorizontalBar, region.Width, content.Width, region.X0 - content.X0);
        Update(VerticalBar, region.Height, content.Height, content.Y1 - region.Y1);

        void Update(ScrollBar? bar, float seen, float all, float before)
        {
            if (bar == null || Slider.Current == bar) return;
            bar.Part = all <= 0 ? 1 : seen / all;
            bar.Set(all <= seen ? 0 : before / (all - seen), notify: false);
            if (ShowBars == ShowBars.IfNeeded && bar.Get<Widget>() is { } look) look.Alpha = all > seen + 1 ? 1 : 0;
        }
    }

    protected override void Awake()
    {
        _left = Object.Position;
        // A bar that code or the player moves takes the list along.
        HorizontalBar?.Change.Add(() => SetDragAmount(HorizontalBar.Value, 0, updateBars: false));
        VerticalBar?.Change.Add(() => SetDragAmount(0, VerticalBar.Value, updateBars: false));
    }

    protected internal override void Start()
    {
        RestrictWithinBounds(instant: true);
        UpdateBars();
    }

    void ICarrier.Touched(Contact contact) => Stop();

    bool ICarrier.Wants(Contact contact, Vector2 way)
    {
        if (!ShouldMove) return false;
        float along = MathF.Abs(Vertical ? way.Y : way.X), across = MathF.Abs(Vertical ? way.X : way.Y);
        return Horizontal && Vertical || along >= across * .7f;
    }

    void ICarrier.DragStart(Contact contact)
    {
        Stop();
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
        _speed = Vector2.Lerp(_speed, by / Time.Step, .4f);
    }

    void ICarrier.DragEnd(Contact contact)
    {
        (_held, _settling) = (null, true);
        if (!Momentum) _speed = default;
        DragFinished.Run();
    }

    bool ICarrier.Wheel(float steps)
    {
        if (!ShouldMove) return false;
        if (Get<Spring>() is { } spring) spring.Enabled = false;
        _settling = true;
        _speed += (Vertical ? -Vector2.UnitY : Vector2.UnitX) * steps * WheelSpeed;
        return true;
    }

    protected internal override void Update()
    {
        // Code has put the content somewhere: it stays there.
        if (Object.Position != _left)
        {
            (_speed, _settling, _left) = (default, false, Object.Position);
            Moved?.Invoke();
            UpdateBars();
        }
        if (ShowBars == ShowBars.WhileMoving)
        {
            Fade(HorizontalBar);
            Fade(VerticalBar);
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
        bool outside = Restrict && Excess != Vector2.Zero;
        _speed *= MathF.Exp(-(outside ? Friction + 14 : Friction) * Time.Step);
        if (_speed.Length() > (outside ? 90 : 2)) return;
        (_speed, _settling) = (default, false);
        if (outside) RestrictWithinBounds(instant: false);
        else Stopped.Run();
    }
}
