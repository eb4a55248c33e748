using System.Numerics;
using Engine;

/// <summary>Short forms for vectors. They are plain values: each may be kept for as long as it is needed.</summary>
public static class VectorPool
{
    public static Vector2 Zero2 => default;
    public static Vector3 Zero3 => default;
    public static Vector4 Zero4 => default;
    public static Vector3 Up => Vector3.UnitY;

    public static Vector2 Set2(float x, float y) => new(x, y);
    public static Vector3 Set3(float x, float y, float z) => new(x, y, z);
    public static Vector4 Set4(float x, float y, float z, float w) => new(x, y, z, w);

    // A single number means a scale, which is three-dimensional whatever the kind.
    public static Vector3 Set2(float v) => new(v, v, 0);
    public static Vector3 Set3(float v) => new(v);
    public static Vector3 Set4(float v) => new(v);

    public static Vector3 Range3(float min, float max) => new(Dice.Range(min, max), Dice.Range(min, max), Dice.Range(min, max));

    /// <summary>A vector as three whole numbers, in steps of 1/65535.</summary>
    public static void Compress3(Vector3 value, out int x, out int y, out int z) => (x, y, z) = (Step(value.X), Step(value.Y), Step(value.Z));
    public static Vector3 Decompress3(int x, int y, int z) => new Vector3(x, y, z) / 65535;

    static int Step(float value) => (int)MathF.Floor(value * 65535);
}
