using System.Numerics;

namespace Engine;

/// <summary>
/// The model of its object as a pointer means it: its tiles, and a slightly larger box around each of its parts in rest pose. A ray past the
/// trunk of a palm finds what stands behind it.
/// </summary>
public sealed class ModelCollider : Collider
{
    const float Slack = .06f;

    ModelShape? _shape;
    Matrix4x4 _back;

    Bounds Floor => new(new(-_shape!.Tiles.X / 2, 0, -_shape.Tiles.Y / 2), new(_shape.Tiles.X / 2, 0, _shape.Tiles.Y / 2));

    protected internal override (Vector3, Vector3) Place()
    {
        _shape = Get<Model>()?.Shape;
        if (_shape == null || !Matrix4x4.Invert(Object.WorldMatrix, out _back)) return (new(float.NaN), new(float.NaN));
        var (low, high) = _shape.Bounds.Join(Floor).Grow(Slack).Moved(Object.WorldMatrix);
        return (low, high);
    }

    protected internal override float Cast(in Ray ray, float reach, out Vector3 normal)
    {
        normal = -ray.Direction;
        if (_shape == null) return reach;
        Vector3 from = Vector3.Transform(ray.Origin, _back), inverse = Boxes.Inverse(Vector3.TransformNormal(ray.Direction, _back));
        Enter(Floor with { High = Floor.High with { Y = Slack } });
        foreach (var part in _shape.Parts) Enter(part.Grow(Slack));
        return reach;

        void Enter(Bounds box)
        {
            Vector3 a = (box.Low - from) * inverse, b = (box.High - from) * inverse, near = Vector3.Min(a, b), far = Vector3.Max(a, b);
            float enters = MathF.Max(near.X, MathF.Max(near.Y, near.Z));
            if (enters >= 0 && enters < reach && enters <= MathF.Min(far.X, MathF.Min(far.Y, far.Z))) reach = enters;
        }
    }

    protected internal override Vector3? Nearest(Vector3 point, float reach)
    {
        if (_shape == null) return null;
        var near = Object.ToWorld(Vector3.Clamp(Vector3.Transform(point, _back), _shape.Bounds.Low, _shape.Bounds.High));
        return Vector3.Distance(point, near) <= reach ? near : null;
    }
}
