using System.Numerics;

namespace Engine;

public enum ColliderRole
{
    /// <summary>The searches of <see cref="Physics"/> find it, and no body minds it.</summary>
    Target,
    /// <summary>Bodies bounce off it, and triggers notice it.</summary>
    Solid,
    /// <summary>A ball that tells its object of everything solid that comes into it.</summary>
    Trigger,
}

/// <summary>
/// The shape by which rays and spheres find an object. It counts while it is enabled on an active object, on the object's layer, and is
/// where the object is at that moment.
/// </summary>
public abstract class Collider : Component
{
    internal int Slot = -1;
    internal bool Moved;

    /// <summary>Set before it is enabled.</summary>
    public ColliderRole Role { get; set; }

    List<Collider>? Peers => Role switch
    {
        ColliderRole.Solid => Dynamics.Solids,
        ColliderRole.Trigger => Dynamics.Triggers,
        _ => null,
    };

    /// <summary>The point itself when it lies inside, or when the collider is off.</summary>
    public Vector3 ClosestPoint(Vector3 point) => Physics.Nearest(this, point, float.PositiveInfinity) ?? point;

    protected override void OnEnable()
    {
        Physics.Add(this);
        Peers?.Add(this);
    }

    protected override void OnDisable()
    {
        Physics.Remove(this);
        Peers?.Remove(this);
    }

    protected internal override void OnMoved() => Reshape();

    /// <summary>The shape or its place has changed.</summary>
    protected void Reshape() => Physics.Moves(this);

    /// <summary>Takes the object's new place over, and tells the box around the shape in the world.</summary>
    protected internal abstract (Vector3 Low, Vector3 High) Place();

    /// <summary>The distance to the shape along a ray (its direction has length 1), and the normal there; the reach when it is missed.</summary>
    protected internal abstract float Cast(in Ray ray, float reach, out Vector3 normal);

    /// <summary>The nearest point of the shape, the point itself when it lies inside; null when all lie beyond the reach.</summary>
    protected internal abstract Vector3? Nearest(Vector3 point, float reach);

    /// <summary>Casts a ray at this collider alone.</summary>
    public bool Cast(Ray ray, out RayHit hit, float length = float.PositiveInfinity)
    {
        hit = default;
        return Slot >= 0 && Physics.Hit(this, new(ray.Origin, Vector3.Normalize(ray.Direction)), length, out hit);
    }
}

/// <summary>A box that turns and stretches with its object. Rays that begin inside do not see it.</summary>
public sealed class BoxCollider : Collider
{
    Vector3 _middle, _half;
    Quaternion _turn, _back;

    public Vector3 Centre { get; set { field = value; Reshape(); } }
    public Vector3 Size { get; set { field = value; Reshape(); } } = Vector3.One;

    protected internal override (Vector3, Vector3) Place()
    {
        _middle = Object.ToWorld(Centre);
        _half = Vector3.Abs(Size * Object.WorldScale) / 2;
        _turn = Object.WorldRotation;
        _back = Quaternion.Conjugate(_turn);
        var turned = Matrix4x4.CreateFromQuaternion(_turn);
        turned.Translation = _middle;
        return Boxes.Moved(-_half, _half, turned);
    }

    protected internal override float Cast(in Ray ray, float reach, out Vector3 normal)
    {
        normal = default;
        Vector3 from = Vector3.Transform(ray.Origin - _middle, _back), inverse = Boxes.Inverse(Vector3.Transform(ray.Direction, _back));
        Vector3 a = (-_half - from) * inverse, b = (_half - from) * inverse, near = Vector3.Min(a, b), far = Vector3.Max(a, b);
        float enters = MathF.Max(near.X, MathF.Max(near.Y, near.Z));
        if (enters < 0 || enters >= reach || enters > MathF.Min(far.X, MathF.Min(far.Y, far.Z))) return reach;
        var side = enters == near.X ? Vector3.UnitX : enters == near.Y ? Vector3.UnitY : Vector3.UnitZ;
        normal = Vector3.Transform(side, _turn);
        return enters;
    }

    protected internal override Vector3? Nearest(Vector3 point, float reach)
    {
        var near = _middle + Vector3.Transform(Vector3.Clamp(Vector3.Transform(point - _middle, _back), -_half, _half), _turn);
        return Vector3.Distance(point, near) <= reach ? near : null;
    }
}

/// <summary>A ball, as large as the object's greatest stretch makes it. Rays that begin inside do not see it.</summary>
public sealed class SphereCollider : Collider
{
    Vector3 _middle;
    float _radius;

    public Vector3 Centre { get; set { field = value; Reshape(); } }
    public float Radius { get; set { field = value; Reshape(); } } = .5f;

    internal Vector3 WorldCentre
    {
        get
        {
            Physics.Refresh();
            return _middle;
        }
    }

    internal float WorldRadius
    {
        get
        {
            Physics.Refresh();
            return _radius;
        }
    }

    protected internal override (Vector3, Vector3) Place()
    {
        var scale = Vector3.Abs(Object.WorldScale);
        _middle = Object.ToWorld(Centre);
        _radius = Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        return (_middle - new Vector3(_radius), _middle + new Vector3(_radius));
    }

    protected internal override float Cast(in Ray ray, float reach, out Vector3 normal)
    {
        normal = default;
        var from = ray.Origin - _middle;
        float along = Vector3.Dot(from, ray.Direction);
        float inside = _radius * _radius - (from - along * ray.Direction).LengthSquared();
        float enters = inside < 0 ? -1 : -along - MathF.Sqrt(inside);
        if (enters < 0 || enters >= reach) return reach;
        normal = from + enters * ray.Direction;
        return enters;
    }

    protected internal override Vector3? Nearest(Vector3 point, float reach)
    {
        var (way, far) = (point - _middle, Vector3.Distance(point, _middle));
        if (far <= _radius) return point;
        return far - _radius <= reach ? _middle + way * (_radius / far) : null;
    }
}

/// <summary>A surface of triangles: the ground, or a building with all its corners. It has two sides and no inside.</summary>
public sealed class MeshCollider : Collider
{
    Matrix4x4 _world, _back;

    public TriangleTree? Shape { get; set { field = value; Reshape(); } }

    protected internal override (Vector3, Vector3) Place()
    {
        _world = Object.WorldMatrix;
        if (Shape == null || !Matrix4x4.Invert(_world, out _back)) return (new(float.NaN), new(float.NaN));
        return Boxes.Moved(Shape.Low, Shape.High, _world);
    }

    protected internal override float Cast(in Ray ray, float reach, out Vector3 normal)
    {
        normal = default;
        if (Shape == null) return reach;
        // Lengths along the ray stay the same when its direction is stretched with everything else.
        reach = Shape.Cast(Vector3.Transform(ray.Origin, _back), Vector3.TransformNormal(ray.Direction, _back), reach, out normal);
        normal = Vector3.TransformNormal(normal, Matrix4x4.Transpose(_back));
        return reach;
    }

    protected internal override Vector3? Nearest(Vector3 point, float reach) => Shape?.Nearest(point, reach, _world);
}
