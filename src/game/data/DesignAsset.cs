using Engine;

/// <summary>Settings that designers tune, one file for the whole game: content/system/TownMap.xml for the class TownMap.</summary>
public abstract class DesignAsset<T> : Asset where T : DesignAsset<T>
{
    static readonly string File = "system/" + typeof(T).Name;

    /// <summary>Read at first need; null when there is no such file.</summary>
    public static T? Instance => Resources.Load<T>(File);

    /// <summary>Has the file read anew.</summary>
    public static void Load() => Resources.Forget<T>(File);
}
