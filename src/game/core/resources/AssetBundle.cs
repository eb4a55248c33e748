/// <summary>Assets that came as a download, by file name with its extension ("GameDatabase.asset").</summary>
public sealed class AssetBundle
{
    readonly Dictionary<string, object> _assets = new(StringComparer.OrdinalIgnoreCase);

    public void Add(string name, object asset) => _assets[name] = asset;

    /// <summary>The asset of this name, when it is of this kind.</summary>
    public T? Load<T>(string name) where T : class => _assets.GetValueOrDefault(name) as T;
}
