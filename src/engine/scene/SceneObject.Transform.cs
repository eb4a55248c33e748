using System.Numerics;

namespace Engine;

// The world is left-handed: x east, y up, z north. Positive yaw turns north to east.
public sealed partial class SceneObject
{
    Vector3 _position, _scale = Vector3.One;
    Quaternion _rotation = Quaternion.Identity;
    Matrix4x4 _world = Matrix4x4.Identity;
    bool _placed;

    public Vector3 Position { get => _position; set { if (_position != value) { _position = value; Moved(); } } }
    public Quaternion Rotation { get => _rotation; set { if (_rotation != value) { _rotation = value; Moved(); } } }
    public Vector3 Scale { get => _scale; set { if (_scale != value) { _scale = value; Moved(); } } }

    /// <summary>Degrees about x, y and z, applied z first, then x, then y; read back as 0 to 360.</summary>
    public Vector3 Angles { get => Turn.ToAngles(_rotation); set => Rotation = Turn.FromAngles(value); }

    public Matrix4x4 LocalMatrix
    {
        get
        {
            var m = _rotation.IsIdentity ? Matrix4x4.Identity : Matrix4x4.CreateFromQuaternion(_rotation);
            m.M11 = m.M11 * _scale.X;
            m.M12 = m.M12 * _scale.X;
            m.M13 = m.M13 * _scale.X;
            m.M21 = m.M21 * _scale.Y;
            m.M22 = m.M22 * _scale.Y;
            m.M23 = m.M23 * _scale.Y;
            m.M31 = m.M31 * _scale.Z;
            m.M32 = m.M32 * _scale.Z;
            m.M33 = m.M33 * _scale.Z;
            m.Translation = _position;
            return m;
        }
    }

    public Matrix4x4 WorldMatrix
    {
        get
        {
            if (_placed) return _world;
            _world = Parent is null ? LocalMatrix : LocalMatrix * Parent.WorldMatrix;
            _placed = true;
            return _world;
        }
    }

    public Vector3 WorldPosition
    {
        get => WorldMatrix.Translation;
        set => Position = Parent is null ? value : Parent.ToLocal(value);
    }

    public Quaternion WorldRotation
    {
        get => Parent is null ? _rotation : Parent.WorldRotation * _rotation;
        set => Rotation = Parent is null ? value : Quaternion.Inverse(Parent.WorldRotation) * value;
    }

    /// <summary>The scales of all parents multiplied; exact while nothing above is both turned and stretched.</summary>
    public Vector3 WorldScale => Parent is null ? _scale : Parent.WorldScale * _scale;

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, WorldRotation);
        set => WorldRotation = Turn.Look(value, Vector3.UnitY);
    }
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, WorldRotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, WorldRotation);

    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, WorldMatrix);
    public Vector3 ToLocal(Vector3 world) =>
        Matrix4x4.Invert(WorldMatrix, out var back) ? Vector3.Transform(world, back) : Vector3.Zero;

    public void LookAt(Vector3 point, Vector3? up = null) => WorldRotation = Turn.Look(point - WorldPosition, up ?? Vector3.UnitY);
    /// <summary>Turns by angles about the object's own axes.</summary>
    public void Rotate(Vector3 angles) => Rotation *= Turn.FromAngles(angles);

    /// <summary>Position 0, no rotation, scale 1.</summary>
    public void ResetLocal() => (Position, Rotation, Scale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);

    // An object without a valid matrix has no descendant with one, so the walk can stop there.
    void Moved()
    {
        bool known = _placed;
        _placed = false;
        foreach (var component in _components) if (component.Follows) component.OnMoved();
        if (!known) return;
        foreach (var child in _children) child.Moved();
    }

    static Vector3 Divide(Vector3 a, Vector3 b) => new(b.X == 0 ? 0 : a.X / b.X, b.Y == 0 ? 0 : a.Y / b.Y, b.Z == 0 ? 0 : a.Z / b.Z);
}

/// <summary>Quaternions from and to angles in degrees.</summary>
public static class Turn
{
    const float Radians = MathF.PI / 180;

    public static Quaternion FromAngles(Vector3 angles) =>
        Quaternion.CreateFromYawPitchRoll(angles.Y * Radians, angles.X * Radians, angles.Z * Radians);

    public static Vector3 ToAngles(Quaternion q)
    {
        var m = Matrix4x4.CreateFromQuaternion(q);
        float sine = Math.Clamp(-m.M32, -1, 1), x = MathF.Asin(sine), y, z;
        if (MathF.Abs(sine) < .99999f) (y, z) = (MathF.Atan2(m.M31, m.M33), MathF.Atan2(m.M12, m.M22));
        else (y, z) = (MathF.Atan2(-m.M13, m.M11), 0);
        return new(Degrees(x), Degrees(y), Degrees(z));
    }

    static float Degrees(float radians)
    {
        float d = radians / Radians;
        d = MathF.Abs(d) < 1e-4f ? 0 : d;
        return d < 0 ? d + 360 : d;
    }

    /// <summary>The rotation that points forward (z) along a direction and up (y) as near to <paramref name="up"/> as that allows.</summary>
    public static Quaternion Look(Vector3 direction, Vector3 up)
    {
        if (direction.LengthSquared() < 1e-12f) return Quaternion.Identity;
        var forward = Vector3.Normalize(direction);
        var right = Vector3.Cross(up, forward);
        if (right.LengthSquared() < 1e-10f) right = Vector3.Cross(Vector3.UnitZ, forward);
        right = right.LengthSquared() < 1e-10f ? Vector3.UnitX : Vector3.Normalize(right);
        var top = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new(
            right.X, right.Y, right.Z, 0, top.X, top.Y, top.Z, 0, forward.X, forward.Y, forward.Z, 0, 0, 0, 0, 1));
    }
}
