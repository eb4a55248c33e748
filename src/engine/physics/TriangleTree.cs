using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The surface of a thing as triangles in a tree of boxes, so that a ray meets few of them.</summary>
public sealed class TriangleTree
{
    const int Leaf = 6;

    /// <summary>A leaf holds Count triangles from First on; a branch has Count 0 and two boxes from First on.</summary>
    struct Box
    {
        public Vector3 Low, High;
        public int First, Count;
    }

    readonly List<Box> _boxes = [default];
    readonly Vector3[] _corners;

    /// <param name="corners">Three for each triangle.</param>
    public TriangleTree(ReadOnlySpan<Vector3> corners)
    {
        _corners = corners.ToArray();
        var middles = new Vector3[corners.Length / 3];
        for (int i = 0; i < middles.Length; i++) middles[i] = (corners[3 * i] + corners[3 * i + 1] + corners[3 * i + 2]) / 3;
        var order = Enumerable.Range(0, middles.Length).ToArray();
        Split(0, 0, order.Length, order, corners, middles);
        for (int i = 0; i < order.Length; i++) corners.Slice(3 * order[i], 3).CopyTo(_corners.AsSpan(3 * i));
    }

    public Vector3 Low => _boxes[0].Low;
    public Vector3 High => _boxes[0].High;

    void Split(int at, int from, int to, int[] order, ReadOnlySpan<Vector3> corners, Vector3[] middles)
    {
        var box = new Box { Low = new(float.PositiveInfinity), High = new(float.NegativeInfinity), First = from, Count = to - from };
        var (low, high) = (box.Low, box.High);
        foreach (int t in order.AsSpan(from, to - from))
        {
            for (int k = 0; k < 3; k++) (box.Low, box.High) = (Vector3.Min(box.Low, corners[3 * t + k]), Vector3.Max(box.High, corners[3 * t + k]));
            low = Vector3.Min(low, middles[t]);
            high = Vector3.Max(high, middles[t]);
        }
        if (box.Count > Leaf)
        {
            var size = high - low;
            int axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
            var along = new float[to - from];
            for (int i = 0; i < along.Length; i++) along[i] = middles[order[from + i]][axis];
            along.AsSpan().Sort(order.AsSpan(from, to - from));
            (box.First, box.Count) = (_boxes.Count, 0);
            _boxes.AddRange([default, default]);
            int half = (from + to) / 2;
            Split(box.First, from, half, order, corners, middles);
            Split(box.First + 1, half, to, order, corners, middles);
        }
        _boxes[at] = box;
    }

    /// <summary>
    /// The distance to the first triangle nearer than the reach, from either side, in lengths of the direction; the reach when there is none.
    /// </summary>
    /// <param name="any">Any triangle will do, which is quicker.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]      // most of the first start is spent here
    public float Cast(Vector3 origin, Vector3 direction, float reach, out Vector3 normal, bool any = false)
    {
        normal = default;
        var inverse = Boxes.Inverse(direction);
        Span<int> waiting = stackalloc int[64];
        for (int depth = 1; depth > 0;)
        {
            var box = _boxes[waiting[--depth]];
            if (!Boxes.Meet(box.Low, box.High, origin, inverse, reach)) continue;
            if (box.Count == 0)
            {
                (waiting[depth], waiting[depth + 1]) = (box.First, box.First + 1);
                depth += 2;
                continue;
            }
            for (int i = 3 * box.First; i < 3 * (box.First + box.Count); i += 3)
            {
                Vector3 a = _corners[i], second = _corners[i + 1] - a, third = _corners[i + 2] - a, p = Vector3.Cross(direction, third);
                float area = Vector3.Dot(second, p);
                if (area == 0) continue;
                var s = (origin - a) / area;
                var q = Vector3.Cross(s, second);
                float u = Vector3.Dot(s, p), v = Vector3.Dot(direction, q), far = Vector3.Dot(third, q);
                if (u < 0 || v < 0 || u + v > 1 || far < 0 || far >= reach) continue;
                reach = far;
                normal = Vector3.Cross(second, third);
                if (any) return reach;
            }
        }
        return reach;
    }

    /// <summary>The point of the surface that is nearest in the world, where the tree stands as the matrix says; none beyond the reach.</summary>
    public Vector3? Nearest(Vector3 point, float reach, in Matrix4x4 world)
    {
        Vector3? best = null;
        Span<int> waiting = stackalloc int[64];
        for (int depth = 1; depth > 0;)
        {
            var box = _boxes[waiting[--depth]];
            var (low, high) = Boxes.Moved(box.Low, box.High, world);
            if (Vector3.Distance(point, Vector3.Clamp(point, low, high)) > reach) continue;
            if (box.Count == 0)
            {
                (waiting[depth], waiting[depth + 1]) = (box.First, box.First + 1);
                depth += 2;
                continue;
            }
            for (int i = 3 * box.First; i < 3 * (box.First + box.Count); i += 3)
            {
                var near = OnTriangle(point, Vector3.Transform(_corners[i], world), Vector3.Transform(_corners[i + 1], world),
                    Vector3.Transform(_corners[i + 2], world));
                if (Vector3.Distance(point, near) is var far && far <= reach) (reach, best) = (far, near);
            }
        }
        return best;
    }

    // Over the face when the point stands over it, else on the nearest edge.
    static Vector3 OnTriangle(Vector3 point, Vector3 a, Vector3 b, Vector3 c)
    {
        var normal = Vector3.Cross(b - a, c - a);
        if (Inside(a, b) && Inside(b, c) && Inside(c, a) && normal.LengthSquared() > 0)
            return point - normal * (Vector3.Dot(point - a, normal) / normal.LengthSquared());
        Vector3 ab = OnEdge(a, b), bc = OnEdge(b, c), ca = OnEdge(c, a), best = ab;
        if (Vector3.DistanceSquared(point, bc) < Vector3.DistanceSquared(point, best)) best = bc;
        return Vector3.DistanceSquared(point, ca) < Vector3.DistanceSquared(point, best) ? ca : best;

        bool Inside(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, point - from), normal) >= 0;

        Vector3 OnEdge(Vector3 from, Vector3 to)
        {
            var way = to - from;
            return from + way * Math.Clamp(Vector3.Dot(point - from, way) / MathF.Max(way.LengthSquared(), 1e-12f), 0, 1);
        }
    }
}

/// <summary>Boxes that stand along the axes, given by their two outmost corners.</summary>
static class Boxes
{
    /// <summary>One over a direction, large where that would be infinite: infinite times nothing is not a number.</summary>
    public static Vector3 Inverse(Vector3 direction)
    {
        return new(Over(direction.X), Over(direction.Y), Over(direction.Z));
        static float Over(float x) => MathF.Abs(x) < 1e-20f ? 1e20f : 1 / x;
    }

    /// <summary>Whether a ray meets a box within its reach; it may begin inside. A box that is not a number is never met.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool Meet(Vector3 low, Vector3 high, Vector3 origin, Vector3 inverse, float reach)
    {
        Vector3 a = (low - origin) * inverse, b = (high - origin) * inverse;
        Vector3 near = Vector3.MinNative(a, b), far = Vector3.MaxNative(a, b);
        return float.MaxNative(float.MaxNative(near.X, near.Y), float.MaxNative(near.Z, 0))
            <= float.MinNative(float.MinNative(far.X, far.Y), float.MinNative(far.Z, reach)) && !float.IsNaN(low.X);
    }

    /// <summary>The box around a box that was moved.</summary>
    public static (Vector3 Low, Vector3 High) Moved(Vector3 low, Vector3 high, in Matrix4x4 to)
    {
        Vector3 middle = Vector3.Transform((low + high) / 2, to), half = (high - low) / 2;
        var size = Vector3.Abs(new Vector3(to.M11, to.M12, to.M13)) * half.X + Vector3.Abs(new Vector3(to.M21, to.M22, to.M23)) * half.Y
            + Vector3.Abs(new Vector3(to.M31, to.M32, to.M33)) * half.Z;
        return (middle - size, middle + size);
    }
}
