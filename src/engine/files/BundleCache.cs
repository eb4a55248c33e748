using System.IO.Compression;
using System.Security.Cryptography;

namespace Engine;

/// <summary>
/// Downloaded bundles, each a folder of content files named after its version. One is there whole or not at all, and the one before it goes
/// only when the new one is in place.
/// </summary>
public static class BundleCache
{
    const long Largest = 256 << 20;

    // What a game without a folder of its own downloads is kept where it keeps its baked models.
    static string Root => Storage.Root == "" ? Path.Combine(Resources.Cache, "bundles") : Storage.PathOf("bundles");

    static string PlaceOf(string name, string version) => Path.Combine(Root, name, version);

    public static bool IsVersionCached(string name, string version) => Directory.Exists(PlaceOf(name, version));

    /// <summary>The version that was fetched last; null when there is none.</summary>
    public static string? CachedVersion(string name) => Directory.Exists(Path.Combine(Root, name))
        ? Path.GetFileName(Directory.GetDirectories(Path.Combine(Root, name)).MaxBy(Directory.GetLastWriteTimeUtc)) : null;

    /// <summary>Puts a kept bundle to use: its files lie over the game's own from now on.</summary>
    /// <returns>The names of its files within the content.</returns>
    public static List<string> Load(string name, string version)
    {
        string folder = PlaceOf(name, version);
        Resources.Lay(folder);
        return [.. Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Select(Resources.NameOf)];
    }

    /// <summary>Keeps a download in the place of older ones.</summary>
    /// <param name="hash">What it must come to, as a SHA-256 in hexadecimal digits.</param>
    /// <exception cref="InvalidDataException">It is not what was announced. Nothing has changed.</exception>
    /// <exception cref="IOException">It cannot be written. Nothing has changed.</exception>
    public static void Keep(string name, string version, string hash, byte[] archive)
    {
        if (Convert.ToHexStringLower(SHA256.HashData(archive)) != hash) throw new InvalidDataException("The download is damaged");
        string place = PlaceOf(name, version), unfinished = Path.Combine(Root, $"{name}.new");
        if (Directory.Exists(unfinished)) Directory.Delete(unfinished, recursive: true);
        Directory.CreateDirectory(unfinished);
        try { Unpack(archive, unfinished); }
        catch
        {
            // On a full disk it would hold the last room, which the player's own files need.
            Directory.Delete(unfinished, recursive: true);
            throw;
        }
        Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        if (Directory.Exists(place)) Directory.Delete(place, recursive: true);
        // On Windows a virus scanner that still looks into one of the new files holds the whole folder.
        Storage.Patiently(() => Directory.Move(unfinished, place));
        try
        {
            // Out of the way first: nobody may take half of one for the whole.
            foreach (var older in Directory.GetDirectories(Path.GetDirectoryName(place)!).Where(folder => folder != place))
            {
                Directory.Move(older, unfinished);
                Directory.Delete(unfinished, recursive: true);
            }
        }
        // Whoever holds a file of it, such as a virus scanner, does not undo the download. It goes with the next one.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Warning($"An older {name} is still there: {e.Message}"); }
    }

    static void Unpack(byte[] archive, string folder)
    {
        using var files = new ZipArchive(new MemoryStream(archive));
        if (files.Entries.Sum(entry => entry.Length) > Largest) throw new InvalidDataException("The download is too large");
        files.ExtractToDirectory(folder);
    }
}
