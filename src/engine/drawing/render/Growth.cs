using System.Numerics;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What covers the ground of 8 x 8 tiles, drawn once and repeated: red the blades, tufts and daisies of a lawn, green the ripples, pebbles
/// and shells of sand. Half is plain ground, so that from afar, where a texel holds many of them, nothing is left to flicker.
/// </summary>
static class Growth
{
    const int Tiles = 8, PerTile = 64, Size = Tiles * PerTile;
    const float Longest = 60;
    const byte Plain = 128, Flower = 255;

    // Up in the pictures of a camera that looks north-west.
    static readonly Vector2 Upwards = Vector2.Normalize(new(-1, 1));

    /// <summary>Both channels; asking starts to draw them in the background.</summary>
    public static Task<byte[]> Drawn => field ??= Task.Run(static () =>
    {
        byte[] lawn = Draw(DrawLawn), sand = Draw(DrawSand), both = new byte[lawn.Length * 2];
        for (int i = 0; i < lawn.Length; i++) (both[i * 2], both[i * 2 + 1]) = (lawn[i], sand[i]);
        return both;
    });

    public static uint MakeTexture()
    {
        uint texture = Gpu.Texture(InternalFormat.RG8, PixelFormat.RG, Size, Size, Drawn.GetAwaiter().GetResult(), wrap: GLEnum.Repeat);
        Gpu.Gl.GenerateMipmap(TextureTarget.Texture2D);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)GLEnum.LinearMipmapNearest);
        return texture;
    }

    static byte[] Draw(Action<SKCanvas, SKPaint> draw)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(Size, Size, SKColorType.Gray8, SKAlphaType.Opaque));
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
        canvas.Clear(Grey(Plain));
        draw(canvas, paint);
        return bitmap.Bytes;
    }

    static SKColor Grey(float value) => new((byte)value, (byte)value, (byte)value);

    // Places spread evenly, each in a cell of its own. What reaches over an edge comes in again at the other, so that the picture joins with itself.
    static IEnumerable<(SKPoint At, Func<int, float> Chance)> Spread(int cells, int seed)
    {
        for (int z = 0; z < cells; z++)
            for (int x = 0; x < cells; x++)
            {
                var (cellX, cellZ) = (x, z);
                float Chance(int what) => Scatter.Of(cellX, cellZ, seed + what);
                var at = new Vector2(x + Chance(0), z + Chance(1)) * Size / cells;
                for (int right = -1; right <= 1; right++)
                    for (int up = -1; up <= 1; up++)
                        if (at + new Vector2(right, up) * Size is var place && new Rect(0, 0, Size, Size).Grow(Longest).Contains(place))
                            yield return (new(place.X, place.Y), Chance);
            }
    }

    static void Blade(SKCanvas canvas, SKPaint paint, SKPoint foot, float lean, float length, float width, float value)
    {
        var way = Vector2.Transform(Upwards, Matrix3x2.CreateRotation(lean)) * length;
        paint.Color = Grey(value);
        paint.StrokeWidth = width;
        canvas.DrawLine(foot, new(foot.X + way.X, foot.Y + way.Y), paint);
    }

    static void DrawLawn(SKCanvas canvas, SKPaint paint)
    {
        foreach (var (at, chance) in Spread(72, 10))
            Blade(canvas, paint, at, chance(2) - .5f, 6 + 8 * chance(3), 2.2f, 104 + 48 * chance(4));
        foreach (var (at, chance) in Spread(11, 20))
            for (int blade = 0; blade < 7; blade++)
            {
                float lean = (blade * 3 % 7 - 3) * .3f;
                Blade(canvas, paint, at, lean, (18 - 6 * MathF.Abs(lean)) * (.7f + .6f * chance(2)), 3, blade < 3 ? 84 : 182 + 12 * (blade % 3));
            }
        foreach (var (at, chance) in Spread(9, 40))
        {
            if (chance(2) > .45f) continue;
            paint.Color = Grey(Flower);
            for (int petal = 0; petal < 5; petal++)
            {
                var (sine, cosine) = MathF.SinCos(petal * MathF.Tau / 5 + chance(3));
                canvas.DrawCircle(at.X + 2.6f * cosine, at.Y + 2.6f * sine, 1.8f, paint);
            }
        }
    }

    static void DrawSand(SKCanvas canvas, SKPaint paint)
    {
        foreach (var (at, chance) in Spread(13, 60))
            for (int line = 0; line < 3; line++)
                Blade(canvas, paint, new(at.X + line * 7, at.Y + line * 7), MathF.PI / 2 + chance(line) * .4f, 16 + 26 * chance(3 + line), 3, 121 + line % 2 * 13);
        foreach (var (at, chance) in Spread(12, 80))
        {
            if (chance(2) > .6f) continue;
            float radius = 1.8f + 3.2f * chance(3) * chance(4);
            paint.Color = Grey(20);
            canvas.DrawCircle(at.X + radius * .5f, at.Y + radius * .5f, radius, paint);
            paint.Color = Grey(chance(5) > .5f ? 250 : 90);
            canvas.DrawCircle(at, radius, paint);
        }
    }
}
