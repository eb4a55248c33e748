using Engine;

/// <summary>
/// Finds templates by name: those registered at the start come first, then those of the downloaded building bundle, then the game's own
/// files. What has been read from a file stays in <see cref="Resources"/>, so asking again costs nothing.
/// </summary>
public class ResourceManager : Singleton<ResourceManager>
{
    readonly Dictionary<string, AssetBundle> assetBundles = [];
    readonly Dictionary<string, SceneObject?> loaded_objects = [];

    /// <summary>The downloaded design tables and building models, when there are any.</summary>
    AssetBundle? game_database_bundle, building_event_bundle;

    // A player who is back needs none of the reminders that were set on leaving.
    protected override void OnPause(bool paused)
    {
        if (!paused && World.Focused) NativeManager.Instance.ClearLocalPush();
    }

    protected override void OnFocus(bool focused) => OnPause(!focused);

    /// <summary>Forgets all that was registered, but for the two bundles that came as a download.</summary>
    public void Clear()
    {
        loaded_objects.Clear();
        assetBundles.Clear();
    }

    public void Register(string key, AssetBundle bundle) => assetBundles[key] = bundle;
    public bool Contains(string key) => assetBundles.ContainsKey(key);

    /// <summary>Keeps a template under a name; the first one stays.</summary>
    public void Register(string key, SceneObject? @object) => loaded_objects.TryAdd(key, @object);

    public void RegisterGamedatabaseBundle(AssetBundle? bundle) => game_database_bundle = bundle;
    public void RegisterBuildingEventBundle(AssetBundle? bundle) => building_event_bundle = bundle;
    public bool IsBuildingEventBundleNull() => building_event_bundle == null;
    public T? LoadFromGamedatabaseBundle<T>(string file) where T : class => game_database_bundle?.Load<T>(file);
    public T? LoadFromBuildingEventBundle<T>(string file) where T : class => building_event_bundle?.Load<T>(file);

    /// <summary>The template registered under a name.</summary>
    public SceneObject? Load(string file) => loaded_objects.GetValueOrDefault(file);

    /// <summary>The template of a name, in a folder such as "building", "character" or "lobby".</summary>
    public SceneObject? Load(string? file, string path)
    {
        if (string.IsNullOrWhiteSpace(file)) return null;
        return loaded_objects.TryGetValue(file, out var registered) ? registered
            : LoadFromBuildingEventBundle<SceneObject>(file + ".prefab") ?? Resources.Load<SceneObject>(path + "/" + file);
    }

    /// <summary>A new object made from the template of a name.</summary>
    public SceneObject? LoadGameObject(string? file, string path) => Load(file, path)?.Copy();

    /// <summary>The same with a second name, for when there is no template of the first.</summary>
    public SceneObject? LoadGameObject(string? file, string fallback, string path) => LoadGameObject(file, path) ?? LoadGameObject(fallback, path);
    public SceneObject? LoadFromCacheGameObject(string? file, string fallback, string path) => LoadGameObject(file, fallback, path);
}

/// <summary>The version of the building bundle that this program understands; the download asks for it.</summary>
public static class BuildingAssetBundleVersion
{
    public static int Ver => 1;
}
