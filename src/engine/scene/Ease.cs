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
        return t is 0 or 1 ? t : ease.Beyond(t);
    }

    /// <summary>The curve itself, which goes on before 0 and after 1.</summary>
    public static float Beyond(this Ease ease, float t)
    {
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
        5 => MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => t * t * (2.70158f * t - 1.70158f),
        8 => t is 0 or 1 ? t : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / .3f),
        _ => 1 - Bounce(1 - t),
    };

    static float Bounce(float t) => (t * 2.75f) switch
    {
        < 1 => Hop(t, 0, 0),
        < 2 => Hop(t, 1.5f, .75f),
        < 2.5f => Hop(t, 2.25f, .9375f),
        _ => Hop(t, 2.625f, .984375f),
    };

    // One arc, by its lowest point.
    static float Hop(float t, float middle, float height)
    {
        float away = t - middle / 2.75f;
        return 7.5625f * away * away + height;
    }
}
