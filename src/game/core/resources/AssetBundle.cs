using Engine;

/// <summary>
/// Assets that came as a download, by file name with its extension ("GameDatabase.asset"): those that code has added, and the templates among
/// its content files ("building_52094.prefab").
/// </summary>
/// <param name="files">By their names within the content, over which they lie.</param>
public sealed class AssetBundle(params List<string> files)
{
    readonly Dictionary<string, object> _assets = new(StringComparer.OrdinalIgnoreCase);

    public void Add(string name, object asset) => _assets[name] = asset;
    public bool HasFilesIn(string folder) => files.Exists(file => file.StartsWith(folder + "/"));

    /// <summary>The asset of this name, when it is of this kind.</summary>
    public T? Load<T>(string name) where T : class => _assets.GetValueOrDefault(name) as T ?? FromFile<T>(Path.GetFileNameWithoutExtension(name));

    T? FromFile<T>(string name) where T : class =>
        files.Find(file => Path.GetFileNameWithoutExtension(file).Equals(name, StringComparison.OrdinalIgnoreCase)) is { } found
            ? Resources.Load<T>(Path.ChangeExtension(found, null)) : null;
}
