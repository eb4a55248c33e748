using SkiaSharp;

namespace Engine;

/// <summary>Pictures by name: all SVG and PNG files of content/icons and content/frames, and the models.</summary>
public sealed class Atlas
{
    static readonly string[] Folders = ["icons", "frames"], Extensions = [".svg", ".png"];
    static Region _white;
    static int _whiteGeneration = -1;

    readonly Dictionary<string, string> _files = [];
    /// <summary>The models whose pictures have further names, by those names.</summary>
    readonly Dictionary<string, string> _modelAliases = [];
    readonly Dictionary<string, Icon?> _icons = [];
    int _edition = -1;

    Atlas() { }

    /// <summary>What the drawn pictures take here. They fill their pages up to a limit and then start anew.</summary>
    public static int BytesOfPages => AtlasPages.Bytes;

    public static Atlas Main
    {
        get
        {
            field.Read();
            return field;
        }
    } = new();

    void Read()
    {
        if (_edition == Resources.Edition) return;
        _edition = Resources.Edition;
        _files.Clear();
        _modelAliases.Clear();
        _icons.Clear();
        foreach (var file in Folders.SelectMany(static folder => Resources.FilesIn(folder, "")))
            if (Array.Exists(Extensions, file.EndsWith)) _files[Path.GetFileNameWithoutExtension(file)] = file;
        if (Resources.File("icons/aliases", ".tsv") is not { } aliases) return;
        foreach (var list in Resources.WithOwn(aliases).Reverse()) ReadAliases(list);
    }

    // Lines of a picture and further names for it. A file of such a name wins, then the first line.
    void ReadAliases(string list)
    {
        foreach (var names in Resources.LinesOf(list).Where(line => line != "" && line[0] != '#').Select(line => line.Split('\t')))
        {
            if (_files.TryGetValue(names[0], out var file)) foreach (var alias in names[1..]) _files.TryAdd(alias, file);
            else if (ModelShape.Exists(names[0])) foreach (var alias in names[1..]) _modelAliases.TryAdd(alias, names[0]);
            else Log.Warning($"icons/aliases.tsv: no picture '{names[0]}'");
        }
    }

    public IEnumerable<string> Names => _files.Keys.Concat(_icons.Keys).Distinct();
    public bool Has(string icon) => _files.ContainsKey(icon) || _icons.ContainsKey(icon) || HasModel(icon);

    // What has no picture of its own is shown as the model of its name.
    bool HasModel(string icon) => ModelShape.Exists(ModelIcon.ModelOf(_modelAliases.GetValueOrDefault(icon, icon)));

    /// <summary>The picture of this name; null when there is none, or its file cannot be read.</summary>
    public Icon? Find(string? icon)
    {
        if (string.IsNullOrEmpty(icon)) return null;
        Read();
        if (_icons.TryGetValue(icon, out var known)) return known;
        if (!_files.TryGetValue(icon, out var file))
        {
            if (_modelAliases.TryGetValue(icon, out var model)) return Find(model);
            return HasModel(icon) ? _icons[icon] = new(icon, new ModelIcon(icon)) : null;
        }
        try { known = new(icon, file); }
        catch (Exception e) { Log.Error(e, Path.GetRelativePath(Resources.Root, file)); }
        return _icons[icon] = known;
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
