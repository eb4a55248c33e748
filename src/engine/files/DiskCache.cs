using System.Numerics;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// What took long to make and is kept between starts, one file a thing. The key is part of the file's name, so nothing stale is ever
/// read; several programs may use the folder at once. A file begins with a checksum, and a damaged one counts as missing.
/// </summary>
public static class DiskCache
{
    /// <param name="key">Without a dot: it is the file's extension.</param>
    public static string FileOf(string folder, string name, string key) => Path.Combine(Resources.Cache, folder, $"{name.Replace('/', '+')}.{key}");

    /// <summary>A key for what is made of this text.</summary>
    public static string KeyOf(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)))[..16];

    public static byte[] Get(string folder, string name, string key, Func<byte[]> make)
    {
        string file = FileOf(folder, name, key);
        if (Read<byte>(file) is { } kept) return kept;
        var made = make();
        Keep(file, made);
        return made;
    }

    /// <summary>Null when the file is missing, unreadable or damaged.</summary>
    /// <param name="room">Takes it, if it is long enough, and is empty behind it.</param>
    public static T[]? Read<T>(string? file, T[]? room = null) where T : unmanaged
    {
        if (!File.Exists(file)) return null;
        try
        {
            using var reader = new BinaryReader(File.OpenRead(file));
            uint checksum = reader.ReadUInt32();
            int length = (int)((reader.BaseStream.Length - sizeof(uint)) / Marshal.SizeOf<T>());
            var all = room?.Length >= length ? room : new T[length];
            all.AsSpan(length).Clear();
            var bytes = MemoryMarshal.AsBytes(all.AsSpan(0, length));
            reader.BaseStream.ReadExactly(bytes);
            return Checksum(bytes) == checksum ? all : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file} cannot be read and is made again: {e.Message}");
            return null;
        }
    }

    static uint Checksum(ReadOnlySpan<byte> data)
    {
        uint sum = uint.MaxValue;
        var words = MemoryMarshal.Cast<byte, ulong>(data);
        foreach (ulong word in words) sum = BitOperations.Crc32C(sum, word);
        foreach (byte rest in data[(words.Length * sizeof(ulong))..]) sum = BitOperations.Crc32C(sum, rest);
        return sum;
    }

    /// <summary>Replaces what was kept under other keys. Written aside first: a file that a crash cut short must never be read.</summary>
    public static void Keep(string file, ReadOnlySpan<byte> data)
    {
        string folder = Path.GetDirectoryName(file)!, anyKey = Path.GetFileNameWithoutExtension(file) + ".*";
        string unfinished = Path.Combine(folder, Path.GetRandomFileName());
        try
        {
            Directory.CreateDirectory(folder);
            foreach (var old in Directory.GetFiles(folder, anyKey)) if (old != file) File.Delete(old);
            using (var writer = new BinaryWriter(File.Create(unfinished)))
            {
                writer.Write(Checksum(data));
                writer.Write(data);
            }
            File.Move(unfinished, file, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Nothing can be kept in {folder}, so every start takes longer.");
            // On a full disk it would hold the last room, which the player's own files need.
            try { File.Delete(unfinished); }
            catch (Exception again) when (again is IOException or UnauthorizedAccessException) { }
        }
    }
}
