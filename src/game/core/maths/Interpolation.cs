using static System.MathF;

/// <summary>
/// Easing curves from start to end, value running from 0 to 1. Only <see cref="linear"/> and <see cref="spring"/> stop at the ends; the
/// others go on beyond them.
/// </summary>
public static class Interpolation
{
    // How far the curves of the "back" family swing over, and the swings of the elastic ones: length and shift by a quarter.
    const float Over = 1.70158f, Period = .3f, Quarter = Period / 4;

    public static float linear(float start, float end, float value) => start + (end - start) * Math.Clamp(value, 0, 1);

    /// <summary>Between two angles in degrees, along the shorter arc.</summary>
    public static float clerp(float start, float end, float value) => (end - start) switch
    {
        < -180 => start + (360 - start + end) * value,
        > 180 => start - (360 - end + start) * value,
        var way => start + way * value,
    };

    public static float spring(float start, float end, float value)
    {
        float t = Math.Clamp(value, 0, 1);
        return start + (end - start) * (Sin(t * PI * (.2f + 2.5f * t * t * t)) * Pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
    }

    public static float easeInQuad(float start, float end, float value) => (end - start) * value * value + start;
    public static float easeOutQuad(float start, float end, float value) => -(end - start) * value * (value - 2) + start;
    public static float easeInOutQuad(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value, w = u - 1;
        return u < 1 ? half * u * u + start : -half * (w * (w - 2) - 1) + start;
    }

    public static float easeInCubic(float start, float end, float value) => (end - start) * value * value * value + start;
    public static float easeOutCubic(float start, float end, float value)
    {
        float u = value - 1;
        return (end - start) * (u * u * u + 1) + start;
    }
    public static float easeInOutCubic(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value, w = u - 2;
        return u < 1 ? half * u * u * u + start : half * (w * w * w + 2) + start;
    }

    public static float easeInQuart(float start, float end, float value) => (end - start) * value * value * value * value + start;
    public static float easeOutQuart(float start, float end, float value)
    {
        float u = value - 1;
        return -(end - start) * (u * u * u * u - 1) + start;
    }
    public static float easeInOutQuart(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value, w = u - 2;
        return u < 1 ? half * u * u * u * u + start : -half * (w * w * w * w - 2) + start;
    }

    public static float easeInQuint(float start, float end, float value) => (end - start) * value * value * value * value * value + start;
    public static float easeOutQuint(float start, float end, float value)
    {
        float u = value - 1;
        return (end - start) * (u * u * u * u * u + 1) + start;
    }
    public static float easeInOutQuint(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value, w = u - 2;
        return u < 1 ? half * u * u * u * u * u + start : half * (w * w * w * w * w + 2) + start;
    }

    public static float easeInSine(float start, float end, float value) => -(end - start) * Cos(value * PI / 2) + end;
    public static float easeOutSine(float start, float end, float value) => (end - start) * Sin(value * PI / 2) + start;
    public static float easeInOutSine(float start, float end, float value) => -(end - start) / 2 * (Cos(PI * value) - 1) + start;

    public static float easeInExpo(float start, float end, float value) => (end - start) * Pow(2, 10 * (value - 1)) + start;
    public static float easeOutExpo(float start, float end, float value) => (end - start) * (1 - Pow(2, -10 * value)) + start;
    public static float easeInOutExpo(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value - 1;
        return u < 0 ? half * Pow(2, 10 * u) + start : half * (2 - Pow(2, -10 * u)) + start;
    }

    public static float easeInCirc(float start, float end, float value) => -(end - start) * (Sqrt(1 - value * value) - 1) + start;
    public static float easeOutCirc(float start, float end, float value)
    {
        float u = value - 1;
        return (end - start) * Sqrt(1 - u * u) + start;
    }
    public static float easeInOutCirc(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value, w = u - 2;
        return u < 1 ? -half * (Sqrt(1 - u * u) - 1) + start : half * (Sqrt(1 - w * w) + 1) + start;
    }

    public static float easeInBounce(float start, float end, float value)
    {
        float way = end - start;
        return way - easeOutBounce(0, way, 1 - value) + start;
    }
    public static float easeOutBounce(float start, float end, float value)
    {
        const float steep = 7.5625f;
        float t = value;
        float height = t < 1 / 2.75f ? steep * t * t
            : t < 2 / 2.75f ? steep * (t -= 1.5f / 2.75f) * t + .75f
            : t < 2.5 / 2.75 ? steep * (t -= 2.25f / 2.75f) * t + .9375f
            : steep * (t -= 2.625f / 2.75f) * t + .984375f;
        return (end - start) * height + start;
    }
    public static float easeInOutBounce(float start, float end, float value)
    {
        float way = end - start;
        return value < .5f ? easeInBounce(0, way, 2 * value) / 2 + start : easeOutBounce(0, way, 2 * value - 1) / 2 + way / 2 + start;
    }

    public static float easeInBack(float start, float end, float value) => (end - start) * value * value * ((Over + 1) * value - Over) + start;
    public static float easeOutBack(float start, float end, float value)
    {
        float u = value - 1;
        return (end - start) * (u * u * ((Over + 1) * u + Over) + 1) + start;
    }
    public static float easeInOutBack(float start, float end, float value)
    {
        const float over = Over * 1.525f;
        float half = (end - start) / 2, u = 2 * value, w = u - 2;
        return u < 1 ? half * (u * u * ((over + 1) * u - over)) + start : half * (w * w * ((over + 1) * w + over) + 2) + start;
    }

    /// <summary>A blow: swings about 0 and comes to rest there.</summary>
    public static float punch(float amplitude, float value) => value is 0 or 1 ? 0 : amplitude * Pow(2, -10 * value) * Sin(value * Tau / Period);

    public static float easeInElastic(float start, float end, float value) => value switch
    {
        0 => start,
        1 => end,
        _ => -(end - start) * Pow(2, 10 * (value - 1)) * Swing(value - 1) + start,
    };
    public static float easeOutElastic(float start, float end, float value) => value switch
    {
        0 => start,
        1 => end,
        _ => (end - start) * Pow(2, -10 * value) * Swing(value) + end,
    };
    public static float easeInOutElastic(float start, float end, float value)
    {
        float half = (end - start) / 2, u = 2 * value - 1;
        return value switch
        {
            0 => start,
            1 => end,
            < .5f => -half * Pow(2, 10 * u) * Swing(u) + start,
            _ => half * Pow(2, -10 * u) * Swing(u) + end,
        };
    }

    static float Swing(float value) => Sin((value - Quarter) * Tau / Period);
}
