using System.Collections.Concurrent;
using System.IO.Compression;
using System.Security.Cryptography;

namespace Backend;

/// <summary>
/// What the operator offers beside the shipped game. Each folder NAME/VERSION below the root is a bundle of content files, handed out as one
/// ZIP archive; the highest version counts. Any other file there is handed out as it is.
/// </summary>
public sealed class Downloads(string root)
{
    /// <summary>The bundles that every game asks for at its start.</summary>
    public const string Tables = "gamedatabase", Models = "building_event";

    // An archive must come out the same each time, or it would not match the hash that was announced.
    static readonly DateTimeOffset NoTime = new(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>By their folders. Each game asks at its start, and packing may take seconds.</summary>
    readonly ConcurrentDictionary<string, Offer> _packed = [];

    internal sealed record Offer(string Address, long Version, byte[] Data, DateTime Changed);

    /// <summary>Whether there is anything for a game to ask about.</summary>
    public bool Any => FolderOf(Tables) != null && FolderOf(Models) != null;

    internal Offer? Find(string name) =>
        FolderOf(name) is { } bundle ? At($"{name}.{Path.GetFileName(bundle)}.zip") : At(name);

    /// <summary>The newest version of a bundle.</summary>
    public string? FolderOf(string name)
    {
        if (!Files.IsPlain(name) || !Directory.Exists(Path.Combine(root, name))) return null;
        return Directory.GetDirectories(Path.Combine(root, name)).Where(one => uint.TryParse(Path.GetFileName(one), out _))
            .MaxBy(one => uint.Parse(Path.GetFileName(one)));
    }

    /// <summary>Whether a path leads into a folder of the operator's.</summary>
    internal bool HasFolderOf(string path) => path.Split('/') is [var folder, _, ..] && Directory.Exists(Path.Combine(root, folder));

    /// <summary>The offer of an address without its folder.</summary>
    internal Offer? At(string file)
    {
        if (!Files.IsPlainPath(file)) return null;
        string address = Server.FilesPrefix + file;
        if (file.Split('.') is [var name, var number, "zip"] && long.TryParse(number, out long version)
            && Path.Combine(root, name, number) is var bundle && Directory.Exists(bundle))
            return Packed(address, version, bundle);
        string found = Path.Combine(root, file);
        return File.Exists(found) ? new(address, 0, File.ReadAllBytes(found), File.GetLastWriteTimeUtc(found)) : null;
    }

    Offer Packed(string address, long version, string bundle)
    {
        var changed = Directory.GetFileSystemEntries(bundle, "*", SearchOption.AllDirectories).Append(bundle).Max(File.GetLastWriteTimeUtc);
        if (_packed.GetValueOrDefault(bundle) is { } known && known.Changed == changed) return known;
        return _packed[bundle] = new(address, version, Pack(bundle), changed);
    }

    static byte[] Pack(string folder)
    {
        var packed = new MemoryStream();
        using (var archive = new ZipArchive(packed, ZipArchiveMode.Create))
            foreach (var file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            {
                var entry = archive.CreateEntry(Path.GetRelativePath(folder, file).Replace('\\', '/'));
                entry.LastWriteTime = NoTime;
                using var content = entry.Open();
                content.Write(File.ReadAllBytes(file));
            }
        return packed.ToArray();
    }

    internal static string HashOf(byte[]? data) => data == null ? "" : Convert.ToHexStringLower(SHA256.HashData(data));
}
