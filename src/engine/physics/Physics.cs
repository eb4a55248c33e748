using System.Numerics;

namespace Engine;

/// <summary>Where a ray meets a collider. The normal has length 1 and looks towards where the ray came from.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public SceneObject Object => Collider.Object;
}

/// <summary>Finds colliders by rays and spheres, as they stand at the moment of the question.</summary>
/// <remarks>A town has some hundred colliders: looking at all their boxes in a row takes microseconds and needs no care.</remarks>
public static class Physics
{
    static readonly List<Collider> All = [], Moving = [];
    static (Vector3 Low, Vector3 High)[] _boxes = new (Vector3, Vector3)[64];

    /// <summary>The first collider along a ray.</summary>
    /// <param name="mask">The layers that count, see <see cref="Layers.Mask"/>.</param>
    public static bool Cast(Ray ray, out RayHit hit, uint mask = ~0u, float length = float.PositiveInfinity)
    {
        hit = default;
        ray = new(ray.Origin, Vector3.Normalize(ray.Direction));
        var inverse = Boxes.Inverse(ray.Direction);
        bool any = false;
        Refresh();
        for (int i = 0; i < All.Count; i++)
        {
            if (!Boxes.Meet(_boxes[i].Low, _boxes[i].High, ray.Origin, inverse, length) || !Counts(All[i], mask)
                || !Hit(All[i], ray, length, out var found)) continue;
            hit = found;
            length = found.Distance;
            any = true;
        }
        return any;
    }

    /// <summary>Every collider along a ray, the nearest first, each with its first point. The list is emptied before.</summary>
    public static void CastAll(Ray ray, List<RayHit> hits, uint mask = ~0u, float length = float.PositiveInfinity)
    {
        hits.Clear();
        ray = new(ray.Origin, Vector3.Normalize(ray.Direction));
        var inverse = Boxes.Inverse(ray.Direction);
        Refresh();
        for (int i = 0; i < All.Count; i++)
            if (Boxes.Meet(_boxes[i].Low, _boxes[i].High, ray.Origin, inverse, length) && Counts(All[i], mask)
                && Hit(All[i], ray, length, out var found)) hits.Add(found);
        hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
    }

    /// <summary>The colliders that a sphere touches, as many as there is room for; tells how many.</summary>
    public static int Touching(Vector3 centre, float radius, Span<Collider> found, uint mask = ~0u)
    {
        int count = 0;
        Refresh();
        for (int i = 0; i < All.Count && count < found.Length; i++)
        {
            var (low, high) = _boxes[i];
            if (Vector3.Distance(centre, Vector3.Clamp(centre, low, high)) <= radius && Counts(All[i], mask) && All[i].Nearest(centre, radius) != null)
                found[count++] = All[i];
        }
        return count;
    }

    internal static Vector3? Nearest(Collider collider, Vector3 point, float reach)
    {
        if (collider.Slot < 0) return null;
        Refresh();
        var (low, high) = _boxes[collider.Slot];
        bool near = Vector3.Distance(point, Vector3.Clamp(point, low, high)) <= reach;
        return near ? collider.Nearest(point, reach) : null;
    }

    static bool Counts(Collider collider, uint mask) =>
        collider.Role == ColliderRole.Target && (mask >> collider.Object.Layer & 1) != 0;

    internal static bool Hit(Collider collider, in Ray ray, float length, out RayHit hit)
    {
        Refresh();
        float far = collider.Cast(ray, length, out var normal);
        hit = default;
        if (far >= length) return false;
        normal = Vector3.Normalize(normal);
        hit = new(collider, ray.At(far), Vector3.Dot(normal, ray.Direction) > 0 ? -normal : normal, far);
        return true;
    }

    internal static void Add(Collider collider)
    {
        collider.Slot = All.Count;
        All.Add(collider);
        if (All.Count > _boxes.Length) Array.Resize(ref _boxes, 2 * _boxes.Length);
        Moves(collider);
    }

    internal static void Remove(Collider collider)
    {
        if (collider.Slot < 0) return;
        var last = All[^1];
        (All[collider.Slot], _boxes[collider.Slot], last.Slot) = (last, _boxes[last.Slot], collider.Slot);
        All.RemoveAt(All.Count - 1);
        collider.Slot = -1;
    }

    internal static void Moves(Collider collider)
    {
        if (collider.Moved || collider.Slot < 0) return;
        collider.Moved = true;
        Moving.Add(collider);
    }

    internal static void Refresh()
    {
        if (Moving.Count == 0) return;
        foreach (var collider in Moving)
        {
            collider.Moved = false;
            if (collider.Slot >= 0) _boxes[collider.Slot] = collider.Place();
        }
        Moving.Clear();
    }
}
