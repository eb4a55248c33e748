using System.Numerics;

public static class MathUtility
{
    public static readonly Vector3 forward = Vector3.UnitZ;

    // Whole degrees looked up, not computed. A negative angle counts as its positive: the sine of -90 is that of 90.
    public static readonly float[] cos = Table(MathF.Cos), sin = Table(MathF.Sin), tan = Table(MathF.Tan);

    static float[] Table(Func<float, float> of) => [.. Enumerable.Range(0, 360).Select(degree => of(degree * .017453292f))];

    public static float Cos(int degree) => At(cos, degree);
    public static float Sin(int degree) => At(sin, degree);
    public static float Tan(int degree) => At(tan, degree);
    public static float Cos(float degree) => At(cos, degree);
    public static float Sin(float degree) => At(sin, degree);
    public static float Tan(float degree) => At(tan, degree);

    static float At(float[] table, int degree) => table[Math.Abs(degree % 360)];
    static float At(float[] table, float degree)
    {
        int at = Math.Abs((int)MathF.Floor(degree) % 360);
        return table[at] + (table[(at + 1) % 360] - table[at]) * Modf(degree);
    }

    /// <summary>The turn about the forward axis from one vector to the other, 0 to 360 degrees.</summary>
    public static float GetAngle(Vector3 v1, Vector3 v2)
    {
        float lengths = MathF.Sqrt(v1.LengthSquared() * v2.LengthSquared());
        float angle = lengths == 0 ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(v1, v2) / lengths, -1, 1)) * 180 / MathF.PI;
        if (AngleDir(v1, v2, forward) == -1) angle = 360 - angle;
        return angle > 359.9999f ? angle - 360 : angle;
    }

    /// <summary>1 or -1: the side of the first vector on which the second lies; 0 when they lie on one line.</summary>
    public static float AngleDir(Vector3 v1, Vector3 v2, Vector3 up) => MathF.Sign(Vector3.Dot(up, Vector3.Cross(v1, v2)));

    public static Vector3 Bezier(Vector3 v1, Vector3 v2, Vector3 v3, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return Vector3.Lerp(Vector3.Lerp(v1, v2, t), Vector3.Lerp(v2, v3, t), t);
    }

    /// <summary>The curve's length, measured in straight steps of t; <paramref name="resolution"/> must be above 0.</summary>
    public static float BezierLenth(Vector3 v1, Vector3 v2, Vector3 v3, float resolution)
    {
        float length = 0;
        var last = v1;
        for (float t = 0; t < 1;)
        {
            var next = Bezier(v1, v2, v3, t += resolution);
            length += Vector3.Distance(last, next);
            last = next;
        }
        return length;
    }

    public static bool Point3Rect(Vector3 point, Vector3 min, Vector3 max) =>
        Point2Rect(new(point.X, point.Z), min, max) && min.Y <= point.Y && point.Y <= max.Y;

    /// <summary>Whether a point of the ground lies between two corners: its y is compared with their z.</summary>
    public static bool Point2Rect(Vector2 point, Vector3 min, Vector3 max) =>
        min.X <= point.X && point.X <= max.X && min.Z <= point.Y && point.Y <= max.Z;

    /// <summary>This many percent of a value, rounded down.</summary>
    public static int Bonus(int value, int rate) => (int)MathF.Floor((float)value * rate / 100);

    /// <summary>What stands behind the decimal point, counted upwards from the next lower whole number.</summary>
    public static float Modf(float value) => value - MathF.Floor(value);

    // Rounding to count - 1 decimals; a count below 2 means whole numbers.
    public static float Ceil(float value, int count) => MathF.Ceiling(value * Decimals(count)) / Decimals(count);
    public static float Floor(float value, int count) => MathF.Floor(value * Decimals(count)) / Decimals(count);
    public static float Round(float value, int count) => MathF.Round(value * Decimals(count)) / Decimals(count);
    static float Decimals(int count) => count < 2 ? 1 : MathF.Pow(10, count - 1);

    public static bool HasFlag(long v1, long v2) => (v1 & v2) != 0;

    /// <summary>A quotient that is 0 when either number is below 1.</summary>
    public static float Dive(int v1, int v2) => v1 < 1 || v2 < 1 ? 0 : v1 / (float)v2;
}
