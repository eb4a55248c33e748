using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// The folder in which the game keeps what must outlive it. Files have relative names ("save/profile/12.jpg") that cannot lead out of it.
/// </summary>
public static class Storage
{
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    static readonly ConcurrentDictionary<string, (byte[] Data, DateTime Written)> Memory = new();
    static string? _root;

    /// <summary>
    /// A game on the player's screen keeps its files with the player's own; one that nobody sees keeps them in memory ("") until it is
    /// given a folder.
    /// </summary>
    public static string Root
    {
        get => _root ?? (Window.Mode == WindowMode.Shown ? PlayersFolder : "");
        set => _root = value;
    }

    /// <summary>Also on a new account, where the folder above it does not exist yet.</summary>
    public static string PlayersFolder =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "sunmere");

    /// <summary>Told of each step on the disk before it is taken, so that a test can let the machine fail there.</summary>
    public static Action<string>? Steps { get; set; }

    /// <summary>
    /// Writes a whole file, readable by its owner only. Whenever the machine fails, the old or the new content is there, never a part.
    /// </summary>
    public static void Save(string name, ReadOnlySpan<byte> data)
    {
        var path = PathOf(name);
        if (Root == "")
        {
            Memory[path] = (data.ToArray(), Time.UtcNow);
            return;
        }
        Step("folder");
        // Made anew, it would hold the latest changes to an island that is not there.
        if (!Directory.Exists(Root)) throw new DirectoryNotFoundException($"{Root} is gone");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        Step("create");
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = OwnerOnly;
        try
        {
            using var file = new FileStream(path + Unfinished, options);
            Step("write");
            file.Write(data);
            Step("flush");
            file.Flush(flushToDisk: true);      // or the new name could reach the disk before the content does
        }
        catch (IOException)
        {
            // On a full disk it would hold the last room, which the player's progress needs.
            File.Delete(path + Unfinished);
            throw;
        }
        File.SetLastWriteTimeUtc(path + Unfinished, Time.UtcNow);
        Patiently(() =>
        {
            Step("rename");
            File.Move(path + Unfinished, path, overwrite: true);
        });
        Step("done");
    }

    const string Unfinished = ".new";

    static void Step(string what) => Steps?.Invoke(what);

    /// <summary>The content of a file; null when there is none, or none young enough.</summary>
    public static byte[]? Load(string name, TimeSpan? notOlderThan = null)
    {
        var path = PathOf(name);
        var (data, written) = Root == "" ? Memory.GetValueOrDefault(path)
            : File.Exists(path) ? (Patiently(() => File.ReadAllBytes(path)), File.GetLastWriteTimeUtc(path)) : default;
        return notOlderThan is { } limit && Time.UtcNow - written > limit ? null : data;
    }

    /// <summary>
    /// A backup or a virus scanner may hold a file for a moment: that is no reason to go on without it, and then to write over it. On Windows
    /// a held one cannot be replaced or deleted either.
    /// </summary>
    public static T Patiently<T>(Func<T> work)
    {
        for (int tries = 0; ; tries++)
        {
            try { return work(); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException && tries < 20) { Thread.Sleep(50); }
        }
    }

    internal static void Patiently(Action work) => Patiently(() =>
    {
        work();
        return 0;
    });

    public static void Delete(string name)
    {
        var path = PathOf(name);
        if (Root == "") Memory.TryRemove(path, out _);
        else if (File.Exists(path)) Patiently(() =>
        {
            Step("delete");
            File.Delete(path);
        });
    }

    /// <summary>Where a file lies. A name that is not safe on every system, or leads elsewhere, is refused.</summary>
    public static string PathOf(string name)
    {
        var parts = name.TrimStart('/', '\\').Split('/', '\\');
        return parts.All(IsSafe) ? Path.Combine([Root, .. parts]) : throw new ArgumentException($"\"{name}\" cannot name a file");
    }

    static bool IsSafe(string part) =>
        part.Length is > 0 and < 200 && part[^1] is not ('.' or ' ') && !part.EndsWith(Unfinished)
        && part.All(c => c >= ' ' && !"<>:\"|?*".Contains(c)) && !Devices.Contains(part.Split('.')[0]);

    static readonly HashSet<string> Devices = new(
        ["con", "prn", "aux", "nul", .. Enumerable.Range(0, 10).SelectMany(n => (string[])[$"com{n}", $"lpt{n}"])], StringComparer.OrdinalIgnoreCase);

    internal static void Reset()
    {
        Preferences.Reset();
        Secrets.Reset();
        Memory.Clear();
    }
}
