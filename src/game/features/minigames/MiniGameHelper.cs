using System.Numerics;
using Engine;

namespace MiniGame;

/// <summary>The sums of the action games. Angles are degrees.</summary>
public static class MiniGameHelper
{
    const float Half = 180, Full = 360;

    /// <summary>Beyond half a turn it counts back from the full one: 270 gives 90.</summary>
    public static float ConvertAngle180(float _angle) => (_angle % Full) switch
    {
        > Half and var angle => Full - angle,
        < -Half and var angle => angle + Full,
        var angle => angle,
    };

    public static float ConvertAngle360(float _angle) => _angle % Full < 0 ? _angle % Full + Full : _angle % Full;

    /// <summary>For limits on both sides of 0; the answer lies from 0 to 360.</summary>
    public static float ClampAngle(float _angle, float _min, float _max)
    {
        if (_angle < 0) _angle += Full;
        return _angle > Half ? Math.Max(_angle, _min + Full) : Math.Min(_angle, _max);
    }

    public static float ClampAngle(float _angle, RangeSingle _range) => ClampAngle(_angle, _range.min, _range.max);

    public static T Clamp<T>(T _value, T _min, T _max) where T : INumber<T> => Max(Min(_value, _min), _max);
    /// <summary>The value, but at least the minimum.</summary>
    public static T Min<T>(T _value, T _min) where T : INumber<T> => T.Max(_value, _min);
    /// <summary>The value, but at most the maximum.</summary>
    public static T Max<T>(T _value, T _max) where T : INumber<T> => T.Min(_value, _max);

    public static Vector3 RotatePointAroundPivot(Vector3 point, Vector3 pivot, Vector3 angles) =>
        RotatePointAroundPivot(point, pivot, Turn.FromAngles(angles));

    public static Vector3 RotatePointAroundPivot(Vector3 point, Vector3 pivot, Quaternion rotation) =>
        pivot + Vector3.Transform(point - pivot, rotation);

    public static Vector3 CalculateCubicBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3)
    {
        float u = 1 - t;
        return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
    }

    public static Vector3 Random(Vector3 _vector) =>
        new(Dice.Range(-_vector.X, _vector.X), Dice.Range(-_vector.Y, _vector.Y), Dice.Range(-_vector.Z, _vector.Z));
}

[Record]
public class RangeVector3
{
    public FloatRange x, y, z;

    public Vector3 Shuffle() => new(x.At(Dice.Value), y.At(Dice.Value), z.At(Dice.Value));
}

/// <summary>A strip of scenery that repeats itself after its size, and so seems to pass without end.</summary>
public class BackgroundLoop : Component
{
    public float speed = -5, size = 20;

    Vector3 start_position;

    protected override void Awake() => start_position = Object.Position;

    public void Show(float seconds)
    {
        float way = speed * seconds;
        Object.Position = start_position + Vector3.UnitX * (way - MathF.Floor(way / size) * size);
    }
}
