namespace Engine;

/// <summary>
/// What took long to make and is kept between starts, one file a thing. The key is part of the file's name, so nothing stale is ever
/// read; several programs may use the folder at once.
/// </summary>
static class DiskCache
{
    /// <param name="key">Without a dot: it is the file's extension.</param>
    public static string FileOf(string folder, string name, string key) => Path.Combine(Resources.Cache, folder, $"{name.Replace('/', '+')}.{key}");

    public static bool Has(string folder, string name, string key) => File.Exists(FileOf(folder, name, key));

    public static byte[] Get(string folder, string name, string key, Func<byte[]> make)
    {
        string file = FileOf(folder, name, key);
        if (File.Exists(file)) return File.ReadAllBytes(file);
        var made = make();
        Keep(file, made);
        return made;
    }

    /// <summary>Replaces what was kept under other keys. Written aside first: a file that a crash cut short must never be read.</summary>
    public static void Keep(string file, ReadOnlySpan<byte> data)
    {
        string folder = Path.GetDirectoryName(file)!, anyKey = Path.GetFileNameWithoutExtension(file) + ".*";
        try
        {
            Directory.CreateDirectory(folder);
            foreach (var old in Directory.GetFiles(folder, anyKey)) if (old != file) File.Delete(old);
            var unfinished = Path.Combine(folder, Path.GetRandomFileName());
            File.WriteAllBytes(unfinished, data);
            File.Move(unfinished, file, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Nothing can be kept in {folder}, so every start takes longer.");
        }
    }
}
