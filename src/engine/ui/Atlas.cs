using SkiaSharp;

namespace Engine;

/// <summary>Pictures by name. <see cref="Main"/> holds all SVG and PNG files of content/icons and content/frames.</summary>
public sealed class Atlas
{
    static readonly string[] Folders = ["icons", "frames"], Extensions = [".svg", ".png"];
    static Atlas? _main;
    static string _root = "";
    static Region _white;
    static int _whiteGeneration = -1;

    readonly Dictionary<string, string> _files = [];
    /// <summary>The models whose pictures have further names, by those names.</summary>
    readonly Dictionary<string, string> _modelAliases = [];
    readonly Dictionary<string, Icon?> _icons = [];

    /// <summary>What the drawn pictures take here. They fill their pages up to a limit and then start anew.</summary>
    public static int BytesOfPages => AtlasPages.Bytes;

    public static Atlas Main
    {
        get
        {
            if (_main != null && _root == Resources.Root) return _main;
            (_main, _root) = (new(), Resources.Root);
            foreach (var folder in Folders)
                foreach (var extension in Extensions)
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
    bool HasModel(string icon) => ModelShape.Exists(ModelIcon.ModelOf(_modelAliases.GetValueOrDefault(icon, icon)));

    /// <summary>The picture of this name; null when there is none, or its file cannot be read.</summary>
    public Icon? Find(string? icon)
    {
        if (string.IsNullOrEmpty(icon)) return null;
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

    /// <summary>Whether a file belongs to the pictures of <see cref="Main"/>.</summary>
    internal static bool Holds(string file) =>
        Array.Exists(Extensions, file.EndsWith) && Array.Exists(Folders, folder => Resources.NameOf(file).StartsWith(folder + "/"));

    /// <summary>Adds the picture of a file, or puts it in the place of an older one, whose further names it takes over.</summary>
    public void Add(string icon, string file)
    {
        bool replaces = _files.TryGetValue(icon, out var older) && Path.GetFileNameWithoutExtension(older) == icon;
        string[] names = replaces ? [.. _files.Keys.Where(name => _files[name] == older)] : [icon];
        foreach (var name in names)
        {
            _files[name] = file;
            _icons.Remove(name);
        }
    }

    /// <summary>Has the pictures of models drawn again.</summary>
    internal void ForgetModels()
    {
        foreach (var icon in _icons.Keys.Where(icon => !_files.ContainsKey(icon) && HasModel(icon)).ToArray()) _icons.Remove(icon);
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
