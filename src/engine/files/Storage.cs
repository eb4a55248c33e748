namespace Engine;

/// <summary>
/// The folder in which the game keeps what belongs to this machine's player. Until the program names one, nothing is kept: tests leave no
/// traces.
/// </summary>
public static class Storage
{
    public static string Root { get; private set; } = "";

    public static void Use(string folder)
    {
        Preferences.Reset();
        Root = folder == "" ? "" : Path.GetFullPath(folder);
    }

    /// <summary>Where a file lies; null when nothing is kept or the name would lead out of the folder.</summary>
    static string? Find(string name)
    {
        if (Root == "") return null;
        var path = Path.GetFullPath(Path.Combine(Root, name));
        return path.StartsWith(Root + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path : null;
    }

    /// <summary>A file's content; null when there is none, or none young enough.</summary>
    public static byte[]? Read(string name, TimeSpan? notOlderThan = null)
    {
        if (Find(name) is not { } path || !File.Exists(path)) return null;
        return notOlderThan is { } limit && Time.UtcNow - File.GetLastWriteTimeUtc(path) >= limit ? null : File.ReadAllBytes(path);
    }

    /// <summary>
    /// Replaces a file, whole or not at all. Only the player's own account can read it. A disk that is full or locked is no reason to stop a
    /// game: that is logged, and the file stays as it was.
    /// </summary>
    public static void Write(string name, ReadOnlySpan<byte> content)
    {
        if (Find(name) is not { } path) return;
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            using (var file = new FileStream(path + ".new", options)) file.Write(content);
            File.SetLastWriteTimeUtc(path + ".new", Time.UtcNow);
            File.Move(path + ".new", path, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Error(e, name); }
    }
}
