using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>A picture that widgets and materials show. It exists blind too: then it only has its size.</summary>
public sealed class Texture(string name, int width, int height) : IDisposable
{
    public string Name { get; set; } = name;
    public int Width { get; private set; } = width;
    public int Height { get; private set; } = height;

    /// <summary>The card's name for it; 0 while there is nothing to show.</summary>
    public uint Id { get; private set; }

    /// <summary>Raised when the pixels have changed, so that what shows them is drawn again.</summary>
    public event Action? Changed;

    internal static void Start() => Resources.Teach<Texture>([".png", ".jpg", ".webp", ".svg"], static file =>
    {
        var name = Path.GetFileNameWithoutExtension(file);
        return file.EndsWith(".svg", StringComparison.OrdinalIgnoreCase) ? FromDrawing(name, file) : FromBytes(name, File.ReadAllBytes(file));
    });

    /// <summary>Reads a PNG, JPEG or WebP picture; null when it is none, or too large for one.</summary>
    public static Texture? FromBytes(string name, ReadOnlySpan<byte> encoded)
    {
        using var bitmap = PictureFile.Decode(encoded);
        if (bitmap == null) return null;
        using var rgba = bitmap.Copy(SKColorType.Rgba8888);
        return FromBitmap(name, rgba);
    }

    // A drawing has strokes and no pixels: a small one gets enough of them to stay sharp where it stands large.
    static Texture FromDrawing(string name, string file)
    {
        const float leastSide = 256;
        using var picture = Drawings.Read(name, file);
        var size = picture.CullRect.Size;
        float scale = Math.Max(1, leastSide / Math.Max(size.Width, size.Height));
        using var bitmap = new SKBitmap(new SKImageInfo((int)(size.Width * scale), (int)(size.Height * scale), SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Scale(scale);
            canvas.DrawPicture(picture);
        }
        var texture = FromBitmap(name, bitmap);
        if (texture.Id != 0) Gpu.AddSmallerSizes(texture.Id);
        (texture.Width, texture.Height) = ((int)size.Width, (int)size.Height);      // widgets take the size that was drawn
        return texture;
    }

    static Texture FromBitmap(string name, SKBitmap rgba)
    {
        var texture = new Texture(name, rgba.Width, rgba.Height);
        texture.Write(rgba.GetPixelSpan());
        return texture;
    }

    /// <summary>Replaces all pixels: RGBA, colours multiplied by alpha, top row first.</summary>
    public void Write(ReadOnlySpan<byte> pixels)
    {
        if (Gpu.Ready)
        {
            if (Id != 0) Gpu.Gl.DeleteTexture(Id);
            Id = Gpu.Texture(InternalFormat.Rgba8, PixelFormat.Rgba, Width, Height, pixels);
        }
        Changed?.Invoke();
    }

    /// <summary>Takes over a texture that a renderer has drawn into. Its bottom row comes first.</summary>
    public void Take(uint id, int width, int height)
    {
        (Id, Width, Height, IsDrawn) = (id, width, height, true);
        Changed?.Invoke();
    }

    /// <summary>Drawn by a camera: the bottom row comes first.</summary>
    public bool IsDrawn { get; private set; }

    public void Dispose()
    {
        if (Id != 0 && Gpu.Ready) Gpu.Gl.DeleteTexture(Id);
        Id = 0;
    }
}
