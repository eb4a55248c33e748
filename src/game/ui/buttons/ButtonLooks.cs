using Engine;

/// <summary>Two looks of a button that code switches between.</summary>
public abstract class ButtonLook : Component
{
    [Record]
    public class STATE
    {
        public Color label = Color.White, color = Color.White;
        /// <summary>The background's picture; without one it stays as it is.</summary>
        public string background = "";
        public bool collider;
        public int depth;
    }

    public Label? label;
    public Sprite? background;
    public STATE on = new() { collider = true }, off = new();

    public void On() => Apply(on);
    public void Off() => Apply(off);
    public void Switch(bool enable) => Apply(enable ? on : off);

    public virtual void Apply(STATE state)
    {
        if (label != null) label.Color = state.label;
        if (background != null) background.Color = state.color;
        if (background != null && state.background != "") background.Image = state.background;
        if (Get<HitArea>() is { } area) area.Enabled = state.collider;
    }
}

/// <summary>Usable or not; the <see cref="childs"/> take the same look.</summary>
public class UIButtonEnable : ButtonLook
{
    public UIButtonEnable[] childs = [];

    public override void Apply(STATE state)
    {
        base.Apply(state);
        foreach (var child in childs) child.Apply(state);
    }
}

/// <summary>Selected or not.</summary>
public class UIButtonTab : ButtonLook
{
    public Sprite? mark;

    /// <summary>Selected when its name ends in this number.</summary>
    public void Switch(int index) => Switch(index == StringUtility.GetIndex(Name));

    public override void Apply(STATE state)
    {
        base.Apply(state);
        if (background != null) background.Depth = state.depth;
    }
}

/// <summary>Lights all pictures of a button, not only its frame, while it is held.</summary>
public class UIButtonBright : Component
{
    protected Sprite[]? list;
    bool isLight;

    public void SetList(IEnumerable<Sprite> sprites) => list = [.. sprites];
    protected virtual void OnMakeList() => SetList(Object.GetAllBelow<Sprite>());

    public void On() => Light(true);
    public void Off() => Light(false);

    void Light(bool on)
    {
        if (on && list == null) OnMakeList();
        isLight = on;
        foreach (var sprite in list ?? []) sprite.Bright = on;
    }

    void OnPress(bool down)
    {
        if (Enabled) Light(down);
    }

    protected override void OnDisable() => Off();

    protected override void Update()
    {
        if (isLight && !Input.AnyHeld) Off();
    }
}

public class UIButtonBrightModifiable : UIButtonBright
{
    public enum MODE { ALL, MAKE_TARGET_LIST, MAKE_NONE_TARGET_LIST }

    public MODE mode;
    public List<Sprite> target_list = [];

    public void Refresh() => OnMakeList();

    protected override void OnMakeList() => SetList(mode switch
    {
        MODE.MAKE_TARGET_LIST => target_list,
        MODE.MAKE_NONE_TARGET_LIST => Object.GetAllBelow<Sprite>().Except(target_list),
        _ => Object.GetAllBelow<Sprite>(),
    });
}

/// <summary>Tells another object that its own is pressed and let go, for a tooltip.</summary>
public class UIButtonTooltip : Component
{
    public SceneObject? target;
    public string pressFunc = "", leaveFunc = "";

    void OnPress(bool down)
    {
        if (Enabled && target != null) target.Send(down ? pressFunc : leaveFunc, Object);
    }
}
