using Engine;

/// <summary>
/// Assets that came as a download, by file name with its extension ("GameDatabase.asset"): those that code has added, and the templates of
/// its folder ("building_52094.prefab").
/// </summary>
public sealed class AssetBundle(string folder = "")
{
    readonly Dictionary<string, object> _assets = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Where its content files lie.</summary>
    public string Folder => folder;

    public void Add(string name, object asset) => _assets[name] = asset;

    /// <summary>The asset of this name, when it is of this kind.</summary>
    public T? Load<T>(string name) where T : class => _assets.GetValueOrDefault(name) as T ?? FromFile<T>(name);

    // Its files lie over the game's own, where everything is loaded from.
    T? FromFile<T>(string name) where T : class
    {
        if (folder == "") return null;
        string wanted = Path.GetFileNameWithoutExtension(name);
        var file = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .FirstOrDefault(one => Path.GetFileNameWithoutExtension(one).Equals(wanted, StringComparison.OrdinalIgnoreCase));
        return file == null ? null : Resources.Load<T>(Path.ChangeExtension(Path.GetRelativePath(folder, file), null));
    }
}
