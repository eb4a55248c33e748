using SkiaSharp;

namespace Engine;

/// <summary>Pictures that are kept on the disk for later.</summary>
public static class Jpeg
{
    /// <summary>The same picture as a smaller file; null when the bytes are no picture.</summary>
    public static byte[]? Shrink(byte[] encoded, int quality)
    {
        using var picture = PictureFile.Decode(encoded);
        using var data = picture?.Encode(SKEncodedImageFormat.Jpeg, quality);
        return data?.ToArray();
    }
}
