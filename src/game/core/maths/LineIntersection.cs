using System.Numerics;
using Engine;

/// <summary>Keeps an object where two segments cross.</summary>
public class LineIntersection : Component
{
    [Record]
    public class Line
    {
        public Vector3 start, end;
    }

    public Line lineRed = new(), lineBlue = new();
    public SceneObject? sphere;

    protected override void Update()
    {
        if (sphere != null) sphere.WorldPosition = segIntersection(lineRed.start, lineRed.end, lineBlue.start, lineBlue.end);
    }

    /// <summary>Over x and y; the ends belong to the segments. Without a crossing it is the origin.</summary>
    public static Vector3 segIntersection(Vector3 Line1Start, Vector3 Line1End, Vector3 Line2Start, Vector3 Line2End)
    {
        Vector3 one = Line1End - Line1Start, other = Line2End - Line2Start, apart = Line2Start - Line1Start;
        float den = one.X * other.Y - one.Y * other.X;
        if (den == 0) return default;
        float ua = (apart.X * other.Y - apart.Y * other.X) / den;
        float ub = (one.Y * apart.X - one.X * apart.Y) / den;
        return ua is < 0 or > 1 || ub is < 0 or > 1 ? default : new(Line1Start.X + one.X * ua, Line1Start.Y + one.Y * ua, 0);
    }
}
