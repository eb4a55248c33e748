using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A colour as the graphics card takes it.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct Rgba(byte R, byte G, byte B, byte A)
{
    public static readonly Rgba White = new(255, 255, 255, 255);

    public static implicit operator Rgba(Color c) => new(Byte(c.R), Byte(c.G), Byte(c.B), Byte(c.A));
    static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + .5f);

    public static Rgba Lerp(Rgba a, Rgba b, float t) => new(Mix(a.R, b.R, t), Mix(a.G, b.G, t), Mix(a.B, b.B, t), Mix(a.A, b.A, t));
    static byte Mix(byte a, byte b, float t) => (byte)(a + (b - a) * t + .5f);
}

[StructLayout(LayoutKind.Sequential)]
public struct WidgetVertex
{
    public Vector2 Place, Source;
    public Rgba Color;
    /// <summary>Page of the atlas; how grey and how much brighter the picture is drawn.</summary>
    public byte Page, Grey, Bright, Unused;
}

/// <summary>A part of an atlas page in texture coordinates; width and height in pixels.</summary>
public readonly record struct Region(int Page, float U0, float V0, float U1, float V1, int Width, int Height)
{
    /// <summary>Up to the middles of its outer pixels: drawn between the pixels of the screen, it mixes in nothing of what lies around it.</summary>
    internal Region Inner
    {
        get
        {
            float u = (U1 - U0) / Width / 2, v = (V1 - V0) / Height / 2;
            return this with { U0 = U0 + u, V0 = V0 + v, U1 = U1 - u, V1 = V1 - v };
        }
    }
}

/// <summary>What a widget draws, as quads in its own units. Corners: top left, bottom left, bottom right, top right.</summary>
public sealed class WidgetMesh
{
    public WidgetVertex[] Vertices = new WidgetVertex[4];
    public int Count { get; private set; }

    /// <summary>Two areas without any transparency; what lies behind them need not be drawn.</summary>
    public (Rect Wide, Rect Tall) Opaque;

    public void Clear() => (Count, Opaque) = (0, default);

    /// <summary>Room for one more quad.</summary>
    public Span<WidgetVertex> Add()
    {
        if (Count + 4 > Vertices.Length) Array.Resize(ref Vertices, Vertices.Length * 2);
        Count += 4;
        return Vertices.AsSpan(Count - 4, 4);
    }

    public void Quad(Rect at, in Region from, Rgba top, Rgba bottom)
    {
        var q = Add();
        byte page = (byte)from.Page;
        q[0] = new() { Place = new(at.X0, at.Y1), Source = new(from.U0, from.V0), Color = top, Page = page };
        q[1] = new() { Place = new(at.X0, at.Y0), Source = new(from.U0, from.V1), Color = bottom, Page = page };
        q[2] = new() { Place = new(at.X1, at.Y0), Source = new(from.U1, from.V1), Color = bottom, Page = page };
        q[3] = new() { Place = new(at.X1, at.Y1), Source = new(from.U1, from.V0), Color = top, Page = page };
    }
}
