using Engine;
using static System.MathF;

/// <summary>
/// Easing curves from start to end, value running from 0 to 1. Only <see cref="linear"/> and <see cref="spring"/> stop at the ends; the
/// others go on beyond them.
/// </summary>
public static class Interpolation
{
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

    static float Between(float start, float end, Ease curve, float value) => start + (end - start) * curve.Beyond(value);

    public static float easeInQuad(float start, float end, float value) => Between(start, end, Ease.InQuad, value);
    public static float easeOutQuad(float start, float end, float value) => Between(start, end, Ease.OutQuad, value);
    public static float easeInOutQuad(float start, float end, float value) => Between(start, end, Ease.InOutQuad, value);
    public static float easeInCubic(float start, float end, float value) => Between(start, end, Ease.InCubic, value);
    public static float easeOutCubic(float start, float end, float value) => Between(start, end, Ease.OutCubic, value);
    public static float easeInOutCubic(float start, float end, float value) => Between(start, end, Ease.InOutCubic, value);
    public static float easeInQuart(float start, float end, float value) => Between(start, end, Ease.InQuart, value);
    public static float easeOutQuart(float start, float end, float value) => Between(start, end, Ease.OutQuart, value);
    public static float easeInOutQuart(float start, float end, float value) => Between(start, end, Ease.InOutQuart, value);
    public static float easeInQuint(float start, float end, float value) => Between(start, end, Ease.InQuint, value);
    public static float easeOutQuint(float start, float end, float value) => Between(start, end, Ease.OutQuint, value);
    public static float easeInOutQuint(float start, float end, float value) => Between(start, end, Ease.InOutQuint, value);
    public static float easeInSine(float start, float end, float value) => Between(start, end, Ease.InSine, value);
    public static float easeOutSine(float start, float end, float value) => Between(start, end, Ease.OutSine, value);
    public static float easeInOutSine(float start, float end, float value) => Between(start, end, Ease.InOutSine, value);
    public static float easeInExpo(float start, float end, float value) => Between(start, end, Ease.InExpo, value);
    public static float easeOutExpo(float start, float end, float value) => Between(start, end, Ease.OutExpo, value);
    public static float easeInOutExpo(float start, float end, float value) => Between(start, end, Ease.InOutExpo, value);
    public static float easeInCirc(float start, float end, float value) => Between(start, end, Ease.InCirc, value);
    public static float easeOutCirc(float start, float end, float value) => Between(start, end, Ease.OutCirc, value);
    public static float easeInOutCirc(float start, float end, float value) => Between(start, end, Ease.InOutCirc, value);
    public static float easeInBounce(float start, float end, float value) => Between(start, end, Ease.InBounce, value);
    public static float easeOutBounce(float start, float end, float value) => Between(start, end, Ease.OutBounce, value);
    public static float easeInOutBounce(float start, float end, float value) => Between(start, end, Ease.InOutBounce, value);
    public static float easeInBack(float start, float end, float value) => Between(start, end, Ease.InBack, value);
    public static float easeOutBack(float start, float end, float value) => Between(start, end, Ease.OutBack, value);
    public static float easeInElastic(float start, float end, float value) => Between(start, end, Ease.InElastic, value);
    public static float easeOutElastic(float start, float end, float value) => Between(start, end, Ease.OutElastic, value);
    public static float easeInOutElastic(float start, float end, float value) => Between(start, end, Ease.InOutElastic, value);

    /// <summary>Swings over by half as much again as the others of its family.</summary>
    public static float easeInOutBack(float start, float end, float value)
    {
        const float over = 1.70158f * 1.525f;
        float half = (end - start) / 2, u = 2 * value, w = u - 2;
        return u < 1 ? half * (u * u * ((over + 1) * u - over)) + start : half * (w * w * ((over + 1) * w + over) + 2) + start;
    }

    /// <summary>A blow: swings about 0 and comes to rest there.</summary>
    public static float punch(float amplitude, float value) => value is 0 or 1 ? 0 : amplitude * Pow(2, -10 * value) * Sin(value * Tau / .3f);
}
