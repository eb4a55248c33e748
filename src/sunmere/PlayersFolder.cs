using Engine;

namespace Sunmere;

/// <summary>
/// The folder of the player's files must take them, and belong to one game: two would sign each other out and write over
/// each other's files.
/// </summary>
static class PlayersFolder
{
    /// <summary>Bytes that a first start needs.</summary>
    const int LeastRoom = 256 << 10;

    /// <summary>Open for as long as the process lives; however that ends, the system lets go of it.</summary>
    static FileStream? _held;

    /// <param name="whenTaken">Said instead of the sentence for players.</param>
    public static void Claim(string? whenTaken = null)
    {
        if (Storage.Root == "" || _held != null) return;
        try
        {
            ProveRoom();
            _held = Hold() ?? throw TurnAway(whenTaken ?? Localization.Get("boot.twice"));
            Preferences.Load();
            Secrets.Load();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Info(e.Message);
            throw TurnAway(Localization.Format("boot.no_folder", Storage.Root));
        }
        // Another program may hold the last log, such as the one in which the player reads it. That is no reason not to play.
        try { LogFile.Open(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Warning($"There is no log of this run: {e.Message}"); }
    }

    static void ProveRoom()
    {
        Directory.CreateDirectory(Storage.Root);
        using var probe = File.Create(Path.Combine(Storage.Root, Path.GetRandomFileName()), 1, FileOptions.DeleteOnClose);
        probe.Write(new byte[LeastRoom]);
    }

    /// <summary>Null when another game has it.</summary>
    static FileStream? Hold()
    {
        string file = Storage.PathOf("running.lock");
        try { return Storage.Patiently(() => new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None)); }
        catch (IOException) { return null; }
    }

    static Refusal TurnAway(string why)
    {
        if (Window.Mode != WindowMode.Shown) return new(why);
        // Whoever has clicked an icon sees no console.
        Storage.Root = "";
        Alerts.Show(Localization.Get("common.notice"), why, _ => Window.Close(), Localization.Get("common.ok"));
        Window.Run();
        return new(why);
    }
}
