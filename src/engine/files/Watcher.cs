/*
 * Polls the content folders by comparing write times instead of waiting for messages from the
 * system. The constructor hooks Step into the Cleanup phase, and Dispose takes it out again. Step
 * compares a new snapshot with the last one and reloads what changed: models, then maps, then
 * layouts.
 */
namespace Engine;

/// <summary>While it lives, what is saved in <c>content/</c> shows in the running game: layouts, texts, pictures, models and maps.</summary>
public sealed class Watcher : IDisposable
{
    /// <summary>
    /// Look walks through all the folders, so it does not run at each Step.
    /// </summary>
    const double Pause = .15;

    static readonly string[] Folders = ["layouts", "scenes", "texts", "icons", "frames", "models", "maps"];
    static readonly string[] Extensions = [".xml", ".tsv", ".svg", ".model", ".txt", ".map"];

    /// <summary>
    /// Taken before Step is hooked in, so files already there do not count as changed.
    /// </summary>
    Dictionary<string, DateTime> _saved = Look();
    double _looked = Time.RealNow;

    public Watcher() => World.On(Phase.Cleanup, Step);

    public void Dispose() => World.Off(Phase.Cleanup, Step);

    static Dictionary<string, DateTime> Look() => Folders
        .Select(folder => new DirectoryInfo(Path.Combine(Resources.Root, folder))).Where(folder => folder.Exists)
        .SelectMany(folder => folder.EnumerateFiles("*", SearchOption.AllDirectories)).Where(file => Extensions.Contains(file.Extension))
        .ToDictionary(file => file.FullName, file => file.LastWriteTimeUtc);

    void Step()
    {
        if (Time.RealNow - _looked < Pause) return;
        // Replaced before anything is reloaded: if a reload throws, the same change is not tried
        // again until the file is saved once more.
        var (before, now) = (_saved, Look());
        (_saved, _looked) = (now, Time.RealNow);
        // A new file has no earlier time and counts as changed, and so does one whose time went
        // back. A deleted file is not noticed.
        string[] changed = [.. now.Keys.Where(file => before.GetValueOrDefault(file) != now[file])];
        if (changed.Length == 0) return;
        Resources.ListFiles();
        if (changed.Any(static file => Markup.Short(file).StartsWith("models/"))) ReloadModels();
        foreach (var file in changed.Where(static file => file.EndsWith(".map"))) ReloadMap(Path.GetFileNameWithoutExtension(file));
        Layouts.Reload(changed);
        Log.Info($"read again: {string.Join(", ", changed.Select(Markup.Short))}");
    }

    // Any model may use the one that was saved, or a colour of the palette.
    static void ReloadModels()
    {
        Resources.ForgetAll<ModelFiles>();
        Resources.ForgetAll<ModelShape>();
        foreach (var model in World.FindAll<Model>()) model.Renew();
    }

    static void ReloadMap(string name)
    {
        // Forgotten first, so that Find does not hand back the old map. A ground keeps its map
        // when the new one is missing or has no width.
        Resources.Forget<Map>("maps/" + name);
        foreach (var ground in World.FindAll<Ground>())
            if (ground.Map?.Name == name && Map.Find(name) is { Width: > 0 } map) ground.Map = map;
    }
}
