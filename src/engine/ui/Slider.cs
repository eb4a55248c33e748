using System.Numerics;

namespace Engine;

/// <summary>
/// A value from 0 to 1, shown by a bar that fills and a thumb that moves. With a hit area it can be dragged, unless it is a progress bar.
/// </summary>
public class Slider : Component, ICarrier
{
    [Authored] float _value = 1;

    /// <summary>The slider whose handlers are running at this moment.</summary>
    public static Slider? Current { get; private set; }

    public Sprite? Bar { get; set; }
    public SceneObject? Thumb { get; set; }
    /// <summary>How many values there are; 0 for any.</summary>
    public int Steps { get; set; }
    /// <summary>Upright: 0 is at the top.</summary>
    public bool Vertical { get; set; }
    /// <summary>A progress bar: where it hears clicks, it still keeps its value.</summary>
    public bool OnlyShows { get; set; }
    public Callbacks Change { get; set; } = new();

    public float Value { get => _value; set => Set(value, notify: true); }

    public void Set(float value, bool notify)
    {
        value = Math.Clamp(value, 0, 1);
        if (Steps > 1) value = MathF.Round(value * (Steps - 1)) / (Steps - 1);
        if (_value == value) return;
        _value = value;
        Show();
        if (!notify || !Object.ActiveInTree) return;
        var before = Current;
        Current = this;
        try { Change.Run(); }
        finally { Current = before; }
    }

    protected internal virtual void Show()
    {
        if (Bar != null) Bar.Amount = _value;
        if (Thumb == null || Get<Widget>()?.Rect is not { } r) return;
        Thumb.Position = Vertical ? Thumb.Position with { Y = r.Y1 - r.Height * _value } : Thumb.Position with { X = r.X0 + r.Width * _value };
    }

    protected override void Awake() => Show();
    protected internal override void Start() => Show();         // now laid out

    protected virtual void Seek(Contact contact)
    {
        // The second half of a double click on something else.
        if (contact.IsEcho && !contact.Dragged || Get<Widget>() is not { } widget) return;
        var (at, r) = (contact.In(widget), widget.Rect);
        Value = Vertical ? (r.Y1 - at.Y) / MathF.Max(1, r.Height) : (at.X - r.X0) / MathF.Max(1, r.Width);
    }

    bool CanDrag => Enabled && !OnlyShows && Get<HitArea>() is { Enabled: true };

    void ICarrier.Touched(Contact contact)
    {
        if (CanDrag) Seek(contact);
    }
    bool ICarrier.Wants(Contact contact, Vector2 way) => CanDrag;
    void ICarrier.DragStart(Contact contact) => Seek(contact);
    void ICarrier.Drag(Contact contact) => Seek(contact);
}

/// <summary>A slider whose thumb is as long as the part of a list that can be seen.</summary>
public class ScrollBar : Slider
{
    [Authored] float _part = 1;
    float _grip;

    /// <summary>The part that can be seen, 0 to 1.</summary>
    public float Part
    {
        get => _part;
        set
        {
            value = Math.Clamp(value, .05f, 1);
            if (_part == value) return;
            _part = value;
            Show();
        }
    }

    protected internal override void Show()
    {
        if (Thumb?.Get<Widget>() is not { } thumb || Get<Widget>()?.Rect is not { } r) return;
        float length = MathF.Round((Vertical ? r.Height : r.Width) * _part), rest = (Vertical ? r.Height : r.Width) - length;
        if (Vertical) thumb.Height = (int)length;
        else thumb.Width = (int)length;
        var area = thumb.Rect;
        Thumb.Position = Vertical ? Thumb.Position with { Y = r.Y1 - rest * Value - area.Y1 } : Thumb.Position with { X = r.X0 + rest * Value - area.X0 };
    }

    // The thumb stays under the pointer at the point where it was taken; pressed beside it, its middle comes there.
    protected override void Seek(Contact contact)
    {
        if (Thumb?.Get<Widget>() is not { } thumb || Get<Widget>() is not { } widget) return;
        var r = widget.Rect;
        float length = Vertical ? thumb.Height : thumb.Width, rest = (Vertical ? r.Height : r.Width) - length;
        if (rest < 1) return;
        float at = Vertical ? r.Y1 - contact.In(widget).Y : contact.In(widget).X - r.X0;
        if (!contact.Dragged)
        {
            float on = at - rest * Value;
            _grip = on > 0 && on < length ? on : length / 2;
        }
        Value = (at - _grip) / rest;
    }
}
