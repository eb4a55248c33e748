using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>The pixels of a picture, to be scaled, encoded and sent away. A game that draws nothing takes empty ones of the same size.</summary>
public sealed class Snapshot : IDisposable
{
    readonly SKImage _image;

    Snapshot(SKImage image) => _image = image;

    public int Width => _image.Width;
    public int Height => _image.Height;

    static SKImage Empty(int width, int height)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        return SKImage.FromBitmap(bitmap);
    }

    /// <summary>A part of the window, in pixels from its lower left corner.</summary>
    /// <param name="below">Leaves out what has this depth or more, such as the interface.</param>
    /// <param name="quick">For a film: a small graphics card draws the town as coarsely as in the window, not with all rows for each picture.</param>
    public static Snapshot OfScreen(int left, int bottom, int width, int height, float below = float.PositiveInfinity, bool quick = false)
    {
        if (!Screen.Visible) return new(Empty(width, height));
        if (!quick) Quality.RowsOfCard = int.MaxValue;      // until the window's next picture: this one is kept
        Screen.Draw(below);
        return new(Gpu.Read(width, height, left, bottom));
    }

    public static unsafe Snapshot Of(Texture texture)
    {
        if (texture.Id == 0) return new(Empty(texture.Width, texture.Height));
        // A drawing has more pixels than the size that it tells.
        Gpu.Gl.BindTexture(TextureTarget.Texture2D, texture.Id);
        Gpu.Gl.GetTexLevelParameter(TextureTarget.Texture2D, 0, GetTextureParameter.TextureWidth, out int width);
        Gpu.Gl.GetTexLevelParameter(TextureTarget.Texture2D, 0, GetTextureParameter.TextureHeight, out int height);
        using var pixels = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        Gpu.Gl.GetTexImage(TextureTarget.Texture2D, 0, PixelFormat.Rgba, PixelType.UnsignedByte, (void*)pixels.GetPixels());
        if (texture.IsDrawn) Overturn(pixels);
        pixels.SetImmutable();
        return new(SKImage.FromBitmap(pixels));
    }

    /// <summary>Puts the lowest row first.</summary>
    internal static void Overturn(SKBitmap picture)
    {
        var pixels = picture.GetPixelSpan();
        int row = picture.RowBytes;
        var kept = new byte[row];
        for (int top = 0, bottom = pixels.Length - row; top < bottom; top += row, bottom -= row)
        {
            pixels.Slice(top, row).CopyTo(kept);
            pixels.Slice(bottom, row).CopyTo(pixels[top..]);
            kept.CopyTo(pixels[bottom..]);
        }
    }

    /// <summary>The same picture in another size, smoothly.</summary>
    public Snapshot Scaled(int width, int height)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        _image.ScalePixels(bitmap.PeekPixels(), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return new(SKImage.FromBitmap(bitmap));
    }

    public Texture ToTexture(string name)
    {
        var texture = new Texture(name, Width, Height);
        using var pixels = _image.PeekPixels();
        texture.Write(pixels.GetPixelSpan());
        return texture;
    }

    /// <summary>RGBA, the top row first.</summary>
    public unsafe byte[] Pixels()
    {
        var pixels = new byte[Width * Height * 4];
        fixed (byte* p = pixels) _image.ReadPixels(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)p);
        return pixels;
    }

    public byte[] ToPng() => Encode(SKEncodedImageFormat.Png, 100);
    /// <param name="quality">1 to 100.</param>
    public byte[] ToJpeg(int quality) => Encode(SKEncodedImageFormat.Jpeg, quality);
    /// <param name="quality">1 to 100.</param>
    public byte[] ToWebp(int quality) => Encode(SKEncodedImageFormat.Webp, quality);

    byte[] Encode(SKEncodedImageFormat format, int quality)
    {
        using var data = _image.Encode(format, quality);
        return data.ToArray();
    }

    public void Dispose() => _image.Dispose();
}
