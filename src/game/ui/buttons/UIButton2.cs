using Engine;

/// <summary>A button that repeats while it is held, and whose label may change its outline with its state.</summary>
public class UIButton2 : Button
{
    public Color? effect_1_hover, effect_1_pressed, effect_1_disable;
    /// <summary>The same for a <see cref="UILabelEffect"/> on that label.</summary>
    public Color? effect_2_hover, effect_2_pressed, effect_2_disable;
    /// <summary>Seconds from one repeat to the next, by the seconds that it has been held.</summary>
    public Curve pressUpdate = Curve.Through((0, .2f), (1, .2f));
    public Callbacks onPress = new();

    Color effect_1_default, effect_2_default;
    float onPressTime, onPressUpdate;
    bool isPressed, hasRepeated;

    UILabelEffect? LabelEffect => Target != null ? Target.Get<UILabelEffect>() : null;

    public void Init() => (isPressed, onPressTime, onPressUpdate) = (false, 0, 0);

    protected override void OnInit()
    {
        if (Target is Label label) effect_1_default = label.EffectColor;
        if (LabelEffect != null) effect_2_default = LabelEffect.mEffectColor;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Init();
    }

    protected override void OnPress(bool down)
    {
        isPressed = down;
        if (down) hasRepeated = false;
        base.OnPress(down);
    }

    /// <summary>A button that has repeated has done what it was held for, and does not count the release as one more.</summary>
    protected override void OnClick()
    {
        if (!hasRepeated) base.OnClick();
    }

    protected override void SetState(ButtonState state)
    {
        base.SetState(state);
        var (first, second) = state switch
        {
            ButtonState.Hover => (effect_1_hover, effect_2_hover),
            ButtonState.Pressed => (effect_1_pressed, effect_2_pressed),
            ButtonState.Disabled => (effect_1_disable, effect_2_disable),
            _ => default,
        };
        if (Target is Label { HasEffect: true } label) label.EffectColor = first ?? effect_1_default;
        if (LabelEffect != null) LabelEffect.mEffectColor = second ?? effect_2_default;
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
        hasRepeated = true;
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
