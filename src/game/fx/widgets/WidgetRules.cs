using Engine;

/// <summary>Holds the alpha of its widget.</summary>
public class UIWidgetAlpha : Component
{
    public float alpha = 1;

    protected override void Update() => Get<Widget>()!.Alpha = alpha;
}

/// <summary>A dimming background. Of several that are open only the newest darkens the screen.</summary>
public class UIWidgetBlack : Component
{
    static readonly List<UIWidgetBlack> Open = [];

    public static UIWidgetBlack? current => Open.LastOrDefault();

    protected override void OnEnable()
    {
        Open.Add(this);
        ShowTopmost();
    }

    protected override void OnDisable()
    {
        Open.Remove(this);
        ShowTopmost();
    }

    static void ShowTopmost()
    {
        foreach (var dimmer in Open) dimmer.Get<Sprite>()!.Enabled = dimmer == current;
    }
}

/// <summary>Sets the trigger "pressed" when its widget is pressed.</summary>
public class UIPlayAnimator : Component
{
    public Animator animator = null!;

    void OnPress(bool pressed)
    {
        if (pressed) animator.SetTrigger("pressed");
    }
}

/// <summary>Makes a corner of the HUD smaller on a tablet, and in a window that is nearly square.</summary>
public class AnchorScale : Component
{
    protected override void OnEnable()
    {
        Screen.Resized += Fit;
        Fit();
    }

    protected override void OnDisable() => Screen.Resized -= Fit;

    public bool IsTablet() => USER.Option.Instance.is_tablet;

    void Fit() => Object.Scale = IsTablet() || Screen.Aspect <= 1.35f ? new(.8f, .8f, 1) : new(1);
}
