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
    readonly Func<bool, SKImage?>? _make;
    readonly Action? _prepare;
    readonly Dictionary<(int, int), Region> _drawn = [];
    SKPicture? _picture;
    SKImage? _image;
    int _generation;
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

    internal Icon(string name, SKImage image) => (Name, _image, Size) = (name, image, new(image.Width, image.Height));

    /// <summary>A picture that is only made when it is first drawn. Unless it is told to wait, the maker may answer null for "later".</summary>
    internal Icon(string name, Vector2 size, Func<bool, SKImage?> make, Action prepare)
    {
        Name = name;
        Size = size;
        _make = make;
        _prepare = prepare;
    }

    public string Name { get; }
    public Vector2 Size { get; private set; }
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Slice { get; private set; }
    public bool Tile { get; private set; }

    /// <summary>False while drawing it would hold up the player's screen. Elsewhere every picture is waited for.</summary>
    internal bool Ready => _make == null || Window.Mode != WindowMode.Shown || IsDrawn || (_image ??= _make(false)) != null;

    bool IsDrawn => _generation == AtlasPages.Generation && _drawn.Count > 0;

    /// <summary>It is about to be drawn: what can be done for that in the background begins.</summary>
    internal void Prepare()
    {
        if (!IsDrawn) _prepare?.Invoke();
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

    /// <summary>The picture at a size in pixels.</summary>
    public Region At(int width, int height)
    {
        width = Math.Clamp(width, 1, AtlasPages.Size - 2);
        height = Math.Clamp(height, 1, AtlasPages.Size - 2);
        if (_generation != AtlasPages.Generation)
        {
            _generation = AtlasPages.Generation;
            _drawn.Clear();
        }
        return _drawn.TryGetValue((width, height), out var region) ? region : _drawn[(width, height)] = Draw(width, height);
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

    Region Draw(int width, int height)
    {
        if (_picture == null && _image == null)
        {
            if (_make != null) _image = _make(true);
            else if (_file!.EndsWith(".svg", StringComparison.OrdinalIgnoreCase))
                _picture = ReadDrawing(_file);
            else _image = SKImage.FromEncodedData(_file);
        }
        var region = AtlasPages.Add(width, height, canvas =>
        {
            canvas.Scale(width / Size.X, height / Size.Y);
            if (_picture != null) canvas.DrawPicture(_picture);
            else if (width < Size.X * .7f) canvas.DrawImage(_image, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            else canvas.DrawImage(_image, 0, 0, new SKSamplingOptions(SKCubicResampler.Mitchell));
        });
        if (Tile && Slice == default) region = region.Inner;
        if (_make == null) return region;
        // Hundreds of them would fill the memory, and few are shown at a second size.
        _image!.Dispose();
        _image = null;
        return region;
    }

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

/// <summary>Pictures by name. <see cref="Main"/> holds all SVG and PNG files of content/icons and content/frames; code may make and fill others.</summary>
public sealed class Atlas(string name)
{
    static readonly string[] Folders = ["icons", "frames"];
    static Atlas? _main;
    static string _root = "";
    static Region _white;
    static int _whiteGeneration = -1;

    readonly Dictionary<string, string> _files = [];
    /// <summary>The models whose pictures have further names, by those names.</summary>
    readonly Dictionary<string, string> _modelAliases = [];
    readonly Dictionary<string, Icon?> _icons = [];

    public string Name => name;

    public static Atlas Main
    {
        get
        {
            if (_main != null && _root == Resources.Root) return _main;
            (_main, _root) = (new("main"), Resources.Root);
            foreach (var folder in Folders)
                foreach (var extension in new[] { ".svg", ".png" })
                    foreach (var file in Resources.FilesIn(folder, extension)) _main.Add(Path.GetFileNameWithoutExtension(file), file);
            if (Resources.File("icons/aliases", ".tsv") is { } aliases) _main.ReadAliases(aliases);
            return _main;
        }
    }

    // Lines of a picture and further names for it. A file of such a name wins.
    void ReadAliases(string list)
    {
        foreach (var names in File.ReadLines(list).Where(line => line != "" && line[0] != '#').Select(line => line.Split('\t')))
        {
            if (_files.TryGetValue(names[0], out var file)) foreach (var alias in names[1..]) _files.TryAdd(alias, file);
            else if (ModelShape.Exists(names[0])) foreach (var alias in names[1..]) _modelAliases[alias] = names[0];
            else Log.Warning($"icons/aliases.tsv: no picture '{names[0]}'");
        }
    }

    public IEnumerable<string> Names => _files.Keys.Concat(_icons.Keys).Distinct();
    public bool Has(string icon) => _files.ContainsKey(icon) || _icons.ContainsKey(icon) || HasModel(icon);

    // What has no picture of its own is shown as the model of its name.
    bool HasModel(string icon) => this == _main && ModelShape.Exists(ModelIcons.ModelOf(_modelAliases.GetValueOrDefault(icon, icon)));

    /// <summary>The picture of this name; null when there is none, or its file cannot be read.</summary>
    public Icon? Find(string? icon)
    {
        if (string.IsNullOrEmpty(icon)) return null;
        if (_icons.TryGetValue(icon, out var known)) return known;
        if (!_files.TryGetValue(icon, out var file))
        {
            if (_modelAliases.TryGetValue(icon, out var model)) return Find(model);
            return HasModel(icon) ? _icons[icon] = ModelIcons.Of(icon) : null;
        }
        try { known = new(icon, file); }
        catch (Exception e) { Log.Error(e, Path.GetRelativePath(Resources.Root, file)); }
        return _icons[icon] = known;
    }

    /// <summary>Adds the picture of a file, or puts it in the place of an older one.</summary>
    public void Add(string icon, string file)
    {
        _files[icon] = file;
        _icons.Remove(icon);
    }

    /// <summary>Adds a picture from pixels: RGBA, colours multiplied by alpha, top row first.</summary>
    public unsafe void Add(string icon, int width, int height, ReadOnlySpan<byte> pixels)
    {
        fixed (byte* p = pixels)
            _icons[icon] = new(icon, SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)p, width * 4));
    }

    /// <summary>Has the pictures of models drawn again.</summary>
    internal void ForgetModels()
    {
        foreach (var icon in _icons.Keys.Where(icon => !_files.ContainsKey(icon) && HasModel(icon)).ToArray()) _icons.Remove(icon);
    }

    public void Remove(string icon)
    {
        _files.Remove(icon);
        _icons.Remove(icon);
    }

    /// <summary>A white spot of the pages, for plain areas.</summary>
    internal static Region White
    {
        get
        {
            if (_whiteGeneration == AtlasPages.Generation) return _white;
            var area = AtlasPages.Add(8, 8, canvas => canvas.Clear(SKColors.White));
            float u = (area.U0 + area.U1) / 2, v = (area.V0 + area.V1) / 2;
            _white = new(area.Page, u, v, u, v, 1, 1);
            _whiteGeneration = AtlasPages.Generation;
            return _white;
        }
    }
}
