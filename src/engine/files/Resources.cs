namespace Engine;

/// <summary>
/// What the game loads from <c>content/</c> by folder and name, without extension: "models/lobby", "building\land_work". Both
/// slashes serve and case does not matter. What is absent or of another kind gives null, quickly, also a thousand times.
/// </summary>
public static class Resources
{
    static readonly Dictionary<Type, Func<string, Type, object?>> Loaders = [];
    static readonly Dictionary<(Type, string), object?> Loaded = [];

    static List<string> Over { get; set; } = [];

    static Dictionary<string, List<string>> Files { get; set; } = [];

    /// <summary>The content folder, found upwards from the program.</summary>
    public static string Root { get; private set; } = "";

    /// <summary>Where baked models, rendered sounds and the like are kept between starts.</summary>
    public static string Cache { get; set; } = "";

    /// <summary>Another one as soon as the files may say something else. What is read from all of a folder at once is then read again.</summary>
    public static int Edition { get; private set; }

    static Resources() => Use(FindRoot());

    static string FindRoot()
    {
        for (var at = AppContext.BaseDirectory; at != null; at = Path.GetDirectoryName(at.TrimEnd(Path.DirectorySeparatorChar)))
            if (Directory.Exists(Path.Combine(at, "content", "tables")) || System.IO.File.Exists(Path.Combine(at, "Sunmere.slnx")))
                return Path.Combine(at, "content");
        return Path.Combine(AppContext.BaseDirectory, "content");
    }

    /// <summary>Reads from another folder from now on; tests bring their own.</summary>
    public static void Use(string root)
    {
        (Root, Cache, Over) = (root, CacheBeside(root), []);
        Loaded.Clear();
        ListFiles();
    }

    // Where only somebody else may write, such as an administrator, it goes to the player's own folder.
    static string CacheBeside(string root)
    {
        string cache = Path.Combine(Path.GetDirectoryName(root)!, "cache");
        try
        {
            Directory.CreateDirectory(cache);
            System.IO.File.Create(Path.Combine(cache, Path.GetRandomFileName()), 1, FileOptions.DeleteOnClose).Dispose();
            return cache;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return Path.Combine(Storage.PlayersFolder, "cache");
        }
    }

    /// <summary>
    /// Lays a folder of the same form over the content: from now on its files are found in the place of those of the same name.
    /// </summary>
    public static void Lay(string folder)
    {
        Over = [.. Over.Where(other => other != folder), folder];
        ListFiles();
        Loaded.Clear();
        Layouts.Reload([.. Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)]);
    }

    /// <summary>The newest file of this name, with its folder and extension ("tables/materials.tsv"); where it would be when there is none.</summary>
    public static string Place(string name) =>
        Over.Select(folder => Path.Combine(folder, name)).LastOrDefault(System.IO.File.Exists) ?? Path.Combine(Root, name);

    // The content, or the folder over it that has the file.
    static string FolderOf(string file) => Over.Find(folder => file.StartsWith(folder + Path.DirectorySeparatorChar)) ?? Root;

    /// <summary>The opposite: a file's name within the content, or within the folder over it that has it.</summary>
    public static string NameOf(string file) => Path.GetRelativePath(FolderOf(file), file).Replace('\\', '/');

    /// <summary>The game's own file behind one that was laid over it, and has what that lacks by a slip or by its age; null when there is none.</summary>
    public static string? OwnBehind(string file) =>
        FolderOf(file) is var over && over != Root
        && Path.Combine(Root, Path.GetRelativePath(over, file)) is var own && System.IO.File.Exists(own) ? own : null;

    /// <summary>A file, and before it the game's own that it was laid over, if any: their lists complete each other.</summary>
    public static IEnumerable<string> WithOwn(string file) => new[] { OwnBehind(file), file }.OfType<string>();

    // Other threads may be reading the old list.
    internal static void ListFiles()
    {
        var found = new Dictionary<string, List<string>>(StringComparer.OrdinalIgnoreCase);
        foreach (var folder in Over.Prepend(Root).Where(Directory.Exists))
            foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
            {
                var key = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
                if (!found.TryGetValue(key, out var same)) found[key] = same = [];
                if (folder != Root) same.RemoveAll(other => Path.GetExtension(other) == Path.GetExtension(file));
                same.Add(file);
            }
        Files = found;
        Edition++;
    }

    /// <summary>Says how a kind of thing is read from a file with one of these extensions (".xml").</summary>
    public static void Teach<T>(string[] extensions, Func<string, T?> load) where T : class => Teach<T>(extensions, (file, _) => load(file));

    /// <summary>The same for a type with subclasses: the loader hears which one is wanted.</summary>
    public static void Teach<T>(string[] extensions, Func<string, Type, T?> load) where T : class =>
        Loaders[typeof(T)] = (path, type) => File(path, extensions) is { } file ? load(file, type) : null;

    /// <summary>The same for a kind of which many stand in one file: asked by path, not by file.</summary>
    public static void Teach<T>(Func<string, T?> find) where T : class => Loaders[typeof(T)] = (path, _) => find(path);

    public static T? Load<T>(string path) where T : class => (T?)Load(typeof(T), path);

    internal static object? Load(Type type, string path)
    {
        path = path.Replace('\\', '/');
        if (Loaded.TryGetValue((type, path), out var known)) return known;
        object? made = Loaded[(type, path)] = null;     // a file that asks for itself finds nothing
        if (LoaderOf(type) is { } load)
        {
            try { made = load(path, type); }
            catch (Exception e) { Log.Error(e, path); }
        }
        if (!type.IsInstanceOfType(made)) made = null;
        Loaded[(type, path)] = made;
        return made;
    }

    /// <summary>Whether files of this type can be loaded.</summary>
    internal static bool Knows(Type type) => LoaderOf(type) != null;

    // A loader serves the classes derived from its type, too.
    static Func<string, Type, object?>? LoaderOf(Type type)
    {
        for (var at = type; at != null; at = at.BaseType) if (Loaders.TryGetValue(at, out var loader)) return loader;
        return null;
    }

    /// <summary>The file of this path with one of the extensions, or null.</summary>
    public static string? File(string path, params ReadOnlySpan<string> extensions)
    {
        if (!Files.TryGetValue(path.Replace('\\', '/'), out var files)) return null;
        foreach (var extension in extensions)
            foreach (var file in files) if (file.EndsWith(extension, StringComparison.OrdinalIgnoreCase)) return file;
        return null;
    }

    /// <summary>All files below a folder with this extension, in the order of their names; what lies over the content comes last.</summary>
    public static IEnumerable<string> FilesIn(string folder, string extension) =>
        Files.Where(f => f.Key.StartsWith(folder + "/", StringComparison.OrdinalIgnoreCase)).SelectMany(f => f.Value)
            .Where(f => f.EndsWith(extension, StringComparison.OrdinalIgnoreCase))
            .OrderBy(static f => Over.IndexOf(FolderOf(f))).ThenBy(static f => f, StringComparer.Ordinal);

    public static void Forget<T>(string path) => Loaded.Remove((typeof(T), path.Replace('\\', '/')));

    /// <summary>What a text file of the content says; null when there is none.</summary>
    public static string? Text(string path, string extension) =>
        File(path, extension) is { } file ? System.IO.File.ReadAllText(file) : null;

    /// <summary>The lines of a list that others complete; none, and the log says why, when another program holds it.</summary>
    internal static string[] LinesOf(string file)
    {
        try { return System.IO.File.ReadAllLines(file); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{NameOf(file)} cannot be read. {e.Message}");
            return [];
        }
    }

    public static void ForgetAll<T>()
    {
        foreach (var key in Loaded.Keys.Where(key => key.Item1 == typeof(T)).ToArray()) Loaded.Remove(key);
    }
}
