using System.Globalization;
using System.Numerics;
using System.Xml;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A picture of the interface, drawn once at every pixel size that it is shown at. Slice: what of its left, top, right and bottom
/// keeps its size when the picture is stretched; Tile: the middle is then repeated, or all of a picture without a slice
/// meets its like, edge to edge.
/// </summary>
public sealed class Icon
{
    readonly string? _file;
    readonly ModelIcon? _model;
    readonly Prints<(int Width, int Height)> _prints = new();
    SKPicture? _picture;
    SKImage? _image;
    (bool Wide, bool Tall)? _opaque;

    internal Icon(string name, string file)
    {
        (Name, _file) = (name, file);
        if (file.EndsWith(".svg", StringComparison.OrdinalIgnoreCase)) ReadHead(file);
        else
        {
            using var codec = SKCodec.Create(file) ?? throw new InvalidDataException("not a picture");
            Size = new(codec.Info.Width, codec.Info.Height);
        }
    }

    internal Icon(string name, ModelIcon model) => (Name, _model, Size) = (name, model, new(model.Size));

    public string Name { get; }
    public Vector2 Size { get; private set; }
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Slice { get; private set; }
    public bool Tile { get; private set; }

    /// <summary>It is about to be drawn: what can be done for that in the background begins.</summary>
    internal void Prepare()
    {
        if (!_prints.Any) _model?.Prepare();
    }

    void ReadHead(string file)
    {
        using var xml = XmlReader.Create(file, new() { DtdProcessing = DtdProcessing.Ignore });
        xml.MoveToContent();
        if (Numbers(xml["viewBox"]) is not [_, _, var width, var height]) throw new InvalidDataException("the svg element needs a viewBox");
        Size = new(width, height);
        Slice = Numbers(xml["data-slice"]) switch
        {
            [var all] => new(all),
            [var left, var top, var right, var bottom] => new(left, top, right, bottom),
            _ => default,
        };
        Tile = xml["data-tile"] == "true";
    }

    static float[] Numbers(string? text) =>
        [.. (text ?? "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(n => float.Parse(n, CultureInfo.InvariantCulture))];

    /// <summary>The picture at a size in pixels, however long that takes.</summary>
    public Region At(int width, int height)
    {
        TryAt(width, height, out var region, wait: true);
        return region;
    }

    /// <summary>
    /// The same without holding up the player's screen: false while the picture is still being made. Its region then shows it at another size,
    /// or is empty.
    /// </summary>
    internal bool TryAt(int width, int height, out Region region, bool wait = false)
    {
        var size = (Math.Clamp(width, 1, AtlasPages.Size - 2), Math.Clamp(height, 1, AtlasPages.Size - 2));
        bool there = _prints.TryGet(size, out var print) || TryDraw(size, wait || Screen.Photographed, out print);
        if (!there) _prints.TryGetAny(out print);
        region = Tile && Slice == default ? print.Region.Inner : print.Region;
        return there;
    }

    bool TryDraw((int Width, int Height) size, bool wait, out Print print)
    {
        if (_model == null) Read();
        // Hundreds of them would fill the memory, and few are shown at a second size.
        using var ofModel = _model?.Take(wait);
        bool there = _model == null || ofModel != null;
        print = there ? new(Draw(size, ofModel ?? _image)) : default;
        if (there) _prints.Add(size, print);
        return there;
    }

    void Read()
    {
        if (_picture != null || _image != null) return;
        if (_file!.EndsWith(".svg", StringComparison.OrdinalIgnoreCase)) _picture = ReadDrawing(_file);
        else _image = SKImage.FromEncodedData(_file);
    }

    // A broken one is told and stays empty.
    SKPicture ReadDrawing(string file)
    {
        try { return Drawings.Read(Name, file); }
        catch (XmlException e) { Log.Error(new Fault(Markup.Short(file), e.LineNumber, "", e.Message).ToString()); }
        using var nothing = new SKPictureRecorder();
        nothing.BeginRecording(SKRect.Empty);
        return nothing.EndRecording();
    }

    Region Draw((int Width, int Height) size, SKImage? image) => AtlasPages.Add(size.Width, size.Height, canvas =>
    {
        canvas.Scale(size.Width / Size.X, size.Height / Size.Y);
        if (image == null) canvas.DrawPicture(_picture);
        else if (size.Width < Size.X * .7f) canvas.DrawImage(image, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        else canvas.DrawImage(image, 0, 0, new SKSamplingOptions(SKCubicResampler.Mitchell));
    });

    /// <summary>Whether the stretched middle, as a row and as a column, has no transparency.</summary>
    internal (bool Wide, bool Tall) Opaque(in Region region)
    {
        if (_opaque is { } known) return known;
        float kx = region.Width / Size.X, ky = region.Height / Size.Y;
        int top = (int)MathF.Ceiling(Slice.Y * ky), bottom = (int)(region.Height - Slice.W * ky);
        int left = (int)MathF.Ceiling(Slice.X * kx), right = (int)(region.Width - Slice.Z * kx);
        var opaque = (AtlasPages.IsOpaque(region, 0, top, region.Width, bottom), AtlasPages.IsOpaque(region, left, 0, right, region.Height));
        _opaque = opaque;
        return opaque;
    }
}
