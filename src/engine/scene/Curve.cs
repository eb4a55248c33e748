namespace Engine;

/// <summary>A point of a curve; the slopes are those of the curve just before and just after it. An endless slope makes a step.</summary>
public readonly record struct CurveKey(float Time, float Value, float In = 0, float Out = 0);

/// <summary>A value over time, drawn smoothly through its keys and level before the first and after the last.</summary>
public sealed class Curve(params CurveKey[] keys)
{
    public static readonly Curve Line = Through((0, 0), (1, 1));

    /// <summary>A curve through points; each slope is that between the neighbours, so that two points make a straight line.</summary>
    public static Curve Through(params (float Time, float Value)[] points)
    {
        var keys = new CurveKey[points.Length];
        for (int i = 0; i < points.Length; i++)
        {
            var (before, after) = (points[Math.Max(0, i - 1)], points[Math.Min(points.Length - 1, i + 1)]);
            float slope = after.Time > before.Time ? (after.Value - before.Value) / (after.Time - before.Time) : 0;
            keys[i] = new(points[i].Time, points[i].Value, slope, slope);
        }
        return new(keys);
    }

    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;
        int i = 1;
        while (keys[i].Time < time) i++;
        var (a, b) = (keys[i - 1], keys[i]);
        if (float.IsInfinity(a.Out) || float.IsInfinity(b.In)) return a.Value;
        float span = b.Time - a.Time, t = (time - a.Time) / span, t2 = t * t, t3 = t2 * t;
        return a.Value * (2 * t3 - 3 * t2 + 1) + b.Value * (3 * t2 - 2 * t3) + a.Out * span * (t3 - 2 * t2 + t) + b.In * span * (t3 - t2);
    }
}

/// <summary>A colour over time, blended between its keys.</summary>
public sealed class Gradient(params (float Time, Color Color)[] keys)
{
    public Color At(float time)
    {
        if (keys.Length == 0) return Color.White;
        int i = 0;
        while (i < keys.Length && keys[i].Time < time) i++;
        if (i == 0) return keys[0].Color;
        if (i == keys.Length) return keys[^1].Color;
        var (a, b) = (keys[i - 1], keys[i]);
        return Color.Lerp(a.Color, b.Color, (time - a.Time) / (b.Time - a.Time));
    }
}

/// <summary>A lowest and a highest number.</summary>
public readonly record struct FloatRange(float Min, float Max)
{
    public float At(float t) => Min + (Max - Min) * t;
}
