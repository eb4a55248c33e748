using Common;
using Engine;

/// <summary>
/// Settings that designers tune, one record for the whole game: content/system/TownMap.json for the class TownMap. A value that the file
/// does not mention keeps the default of its field.
/// </summary>
public abstract class DesignAsset<T> where T : DesignAsset<T>
{
    static T? _instance;
    static bool _loaded;

    static DesignAsset() => World.Emptied += static () => _loaded = false;

    /// <summary>Read at first need; null when there is no such file.</summary>
    public static T? Instance
    {
        get
        {
            if (!_loaded) Load();
            return _instance;
        }
    }

    /// <summary>Reads the file anew.</summary>
    public static void Load()
    {
        _loaded = true;
        _instance = null;
        if (Resources.File("system/" + typeof(T).Name, ".json") is not { } file) return;
        try { _instance = (T?)JsonRecord.Load(file, typeof(T)); }
        catch (ContentException e) { Log.Error(e.Message); }
    }
}
