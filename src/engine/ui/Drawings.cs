using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>SVG files as strokes. These are kept on the disk: working them out of the text would hold up each screen's first opening.</summary>
static class Drawings
{
    /// <exception cref="System.Xml.XmlException">The file is broken.</exception>
    public static SKPicture Read(string name, string file)
    {
        string kept = DiskCache.FileOf("drawings", name, DiskCache.KeyOf(File.ReadAllText(file)));
        if (DiskCache.Read<byte>(kept) is { } strokes && SKPicture.Deserialize(strokes) is { } known) return known;
        var picture = new SKSvg().Load(file) ?? throw new InvalidDataException($"{file} is no drawing");
        using var data = picture.Serialize();
        DiskCache.Keep(kept, data.AsSpan());
        return picture;
    }
}
