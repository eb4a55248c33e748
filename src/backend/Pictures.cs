using SkiaSharp;

namespace Backend;

/// <summary>Players' pictures, which other players' games will show.</summary>
static class Pictures
{
    /// <summary>Of a large window. Whoever looks at a picture waits while it is decoded.</summary>
    const int LargestSide = 2560;
    const int JpegQuality = 90;

    /// <summary>
    /// The same picture written anew, with nothing in it but its pixels; null for what is no PNG or JPEG, or too large. A few bytes can
    /// claim any size, so the decoder says it before anything is decoded.
    /// </summary>
    public static byte[]? Rewrite(byte[] data)
    {
        using var source = SKData.CreateCopy(data);
        using var codec = SKCodec.Create(source);
        if (codec?.EncodedFormat is not (SKEncodedImageFormat.Png or SKEncodedImageFormat.Jpeg)) return null;
        if (codec.Info is not { Width: <= LargestSide, Height: <= LargestSide }) return null;
        using var pixels = SKBitmap.Decode(codec);
        using var written = pixels?.Encode(codec.EncodedFormat, JpegQuality);
        return written?.ToArray();
    }
}
