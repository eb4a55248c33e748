using SkiaSharp;

namespace Engine;

/// <summary>Pictures as bytes, which may have come from anybody.</summary>
static class PictureFile
{
    const int LargestSide = 8192, MostPixels = 4096 * 4096;

    /// <summary>
    /// Null for what is no picture, or too large for one. A few bytes can claim any size, so the decoder says it before anything is decoded.
    /// </summary>
    public static SKBitmap? Decode(ReadOnlySpan<byte> encoded)
    {
        using var data = SKData.CreateCopy(encoded);
        using var codec = SKCodec.Create(data);
        bool isSound = codec?.Info is { Width: <= LargestSide, Height: <= LargestSide } size && size.Width * size.Height <= MostPixels;
        return isSound ? SKBitmap.Decode(codec) : null;
    }
}
