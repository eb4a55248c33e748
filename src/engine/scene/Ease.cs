namespace Engine;

/// <summary>How a movement from 0 to 1 is spread over its time. "In" starts slowly, "Out" ends slowly.</summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
}

public static class Easing
{
    /// <summary>The eased value at a time from 0 to 1; back and elastic kinds leave that range on their way.</summary>
    public static float At(this Ease ease, float t)
    {
        t = Math.Clamp(t, 0, 1);
        if (ease == Ease.Linear) return t;
        int kind = ((int)ease - 1) / 3;
        // Out is In run backwards, InOut is both at half size.
        return (((int)ease - 1) % 3) switch
        {
            0 => In(kind, t),
            1 => 1 - In(kind, 1 - t),
            _ => t < .5f ? In(kind, t * 2) / 2 : 1 - In(kind, 2 - t * 2) / 2,
        };
    }

    static float In(int kind, float t) => kind switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => t == 0 ? 0 : MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => t * t * (2.70158f * t - 1.70158f),
        8 => t is 0 or 1 ? t : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / .3f),
        _ => 1 - Bounce(1 - t),
    };

    static float Bounce(float t)
    {
        const float size = 7.5625f, part = 1 / 2.75f;
        if (t < part) return size * t * t;
        if (t < 2 * part) return size * (t -= 1.5f * part) * t + .75f;
        if (t < 2.5f * part) return size * (t -= 2.25f * part) * t + .9375f;
        return size * (t -= 2.625f * part) * t + .984375f;
    }
}
