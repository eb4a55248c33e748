using System.Numerics;

namespace Engine;

/// <summary>Lists of handlers for what the pointer does with an object. They may be replaced at run time.</summary>
public class Trigger : Component
{
    public Callbacks Click { get; set; } = new();
    public Callbacks Press { get; set; } = new();
    public Callbacks Release { get; set; } = new();
    public Callbacks HoverOver { get; set; } = new();
    public Callbacks HoverOut { get; set; } = new();

    protected virtual void OnClick() => Run(Click);
    protected virtual void OnPress(bool down) => Run(down ? Press : Release);
    protected virtual void OnHover(bool over) => Run(over ? HoverOver : HoverOut);

    void Run(Callbacks handlers)
    {
        if (Enabled) handlers.Run();
    }
}

/// <summary>Calls a method by name on another object when its own is clicked, with its own object as the argument.</summary>
public class ButtonMessage : Component
{
    public SceneObject? Target { get; set; }
    public string Method { get; set; } = "";

    protected virtual void OnClick()
    {
        if (Enabled && Method != "") (Target ?? Object).Send(Method, Object);
    }
}

public enum ButtonState { Normal, Hover, Pressed, Disabled }

/// <summary>
/// A button: brighter under the pointer, smaller while it is held, grey when it cannot be used. A widget can be tinted as well.
/// Several may sit on one object.
/// </summary>
public class Button : Trigger
{
    [Authored] bool _interactive = true;
    Color _normal;
    bool _held, _over;
    float _size = 1, _from = 1, _to = 1, _time = 1;

    /// <summary>The button whose click is being handled at this moment.</summary>
    public static Button? Current { get; private set; }

    /// <summary>False makes it grey and deaf; it still covers what lies below.</summary>
    public bool Interactive
    {
        get => _interactive;
        set
        {
            if (_interactive == value) return;
            _interactive = value;
            if (Object.ActiveInTree) ShowState();
        }
    }

    public float PressedScale { get; set; } = .94f;

    /// <summary>The widget that the colours below tint; its own one if none is given.</summary>
    public Widget? Target { get; set; }
    public Color? HoverColor { get; set; }
    public Color? PressedColor { get; set; }
    public Color? DisabledColor { get; set; }

    public ButtonState State { get; private set; }

    protected sealed override void Awake()
    {
        if (Target == null) Target = Get<Widget>();
        if (Target != null) _normal = Target.Color;
        OnInit();
        ShowState();
    }

    /// <summary>Runs once, when the button first appears.</summary>
    protected virtual void OnInit() { }

    protected override void OnEnable() => ShowState();
    protected override void OnDisable()
    {
        _held = _over = false;
        ShowState();
    }

    bool Usable => Enabled && _interactive;

    void ShowState()
    {
        var state = !Usable ? ButtonState.Disabled : _held ? ButtonState.Pressed : _over ? ButtonState.Hover : ButtonState.Normal;
        SetState(state);
        State = state;
    }

    /// <summary>Shows a state; <see cref="State"/> is still the one before.</summary>
    protected virtual void SetState(ButtonState state)
    {
        if (Get<Widget>() is { } own)
        {
            if (state == ButtonState.Disabled || State == ButtonState.Disabled) own.Grey = state == ButtonState.Disabled;
            if (own is Sprite sprite) sprite.Bright = state is ButtonState.Hover or ButtonState.Pressed;
        }
        var tint = state switch { ButtonState.Hover => HoverColor, ButtonState.Pressed => PressedColor, ButtonState.Disabled => DisabledColor, _ => null };
        if (Target != null && (HoverColor ?? PressedColor ?? DisabledColor) != null) Target.Color = _normal * (tint ?? Color.White);
        float size = state == ButtonState.Pressed ? PressedScale : 1;
        if (size != _to) (_from, _to, _time) = (_size, size, 0);
    }

    // Multiplied in, so that a button which code has scaled keeps its size.
    protected internal override void Update()
    {
        if (_time >= 1) return;
        bool down = _to < 1;
        _time = MathF.Min(1, _time + Time.Step / (down ? .06f : .22f));
        float size = _from + (_to - _from) * (down ? Ease.OutQuad : Ease.OutBack).At(_time);
        Object.Scale *= new Vector3(size / _size, size / _size, 1);
        if (Get<HitArea>() is { } area) area.Shrunk *= size / _size;
        _size = size;
    }

    protected override void OnPress(bool down)
    {
        _held &= down;
        if (!Usable || Current != null) return;
        _held = down;
        ShowState();
        base.OnPress(down);
    }

    protected override void OnHover(bool over)
    {
        _over = over;
        if (!over) _held = false;
        if (!Usable) return;
        ShowState();
        base.OnHover(over);
    }

    protected override void OnClick()
    {
        if (!Usable || Current != null) return;
        Current = this;
        try { base.OnClick(); }
        finally { Current = null; }
    }
}
