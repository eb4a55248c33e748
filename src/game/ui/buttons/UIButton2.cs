using Engine;

/// <summary>A button that repeats while it is held, and whose label may change its outline with its state.</summary>
public class UIButton2 : Button
{
    public Color? effect_1_hover, effect_1_pressed, effect_1_disable;
    /// <summary>Seconds from one repeat to the next, by the seconds that it has been held.</summary>
    public Curve pressUpdate = Curve.Through((0, .2f), (1, .2f));
    public Callbacks onPress = new();

    Color effect_1_default;
    float onPressTime, onPressUpdate;
    bool isPressed;

    public void Init() => (isPressed, onPressTime, onPressUpdate) = (false, 0, 0);

    protected override void OnInit()
    {
        if (Target is Label label) effect_1_default = label.EffectColor;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Init();
    }

    protected override void OnPress(bool down)
    {
        isPressed = down;
        base.OnPress(down);
    }

    protected override void SetState(ButtonState state)
    {
        base.SetState(state);
        if (Target is not Label { HasEffect: true } label) return;
        label.EffectColor = state switch
        {
            ButtonState.Hover => effect_1_hover,
            ButtonState.Pressed => effect_1_pressed,
            ButtonState.Disabled => effect_1_disable,
            _ => null,
        } ?? effect_1_default;
    }

    protected override void Update()
    {
        base.Update();
        if (!Interactive || !isPressed)
        {
            Init();
            return;
        }
        onPressUpdate += Time.Delta;
        onPressTime += Time.Delta;
        if (onPressTime < pressUpdate.At(onPressUpdate)) return;
        onPressTime = 0;
        onPress.Run();
    }
}

public static class ButtonExtension
{
    /// <summary>Makes all buttons of the object usable, or grey and deaf.</summary>
    public static void ButtonEnable(this Button button, bool enable)
    {
        foreach (var component in button.Object.Components) if (component is Button one) one.Interactive = enable;
    }
}
