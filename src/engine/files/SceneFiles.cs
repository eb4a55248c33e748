using System.Xml;

namespace Engine;

/// <summary>Data that designers write in a file of its own: <c>&lt;asset class="TownMap" width="130"/&gt;</c>, loaded by <see cref="Resources"/>.</summary>
public abstract class Asset
{
    /// <summary>The name of its file.</summary>
    public string Name { get; internal set; } = "";
}

/// <summary>
/// The XML files of scenes, layouts and templates. A template is loaded with <c>Resources.Load&lt;SceneObject&gt;(path)</c> and copied.
/// Files that begin with <c>&lt;layout in="popups"&gt;</c> are listed where another file says <c>&lt;files in="popups"/&gt;</c>: objects
/// with the file's name, inactive, whose inside is built when they are first opened or looked into.
/// </summary>
public static class SceneFiles
{
    internal static readonly List<(SceneObject Object, string File)> Later = [];

    /// <summary>What was wrong in the files read so far; the log has it, too.</summary>
    public static IReadOnlyList<Fault> Faults => Builder.Faults;

    /// <summary>Whether a field counts as a fault that is declared as never null and that its file leaves unset. Looking for them takes time.</summary>
    public static bool FindsUnsetFields { get; set; }

    internal static void Start()
    {
        Resources.Teach<SceneObject>([".xml"], Template);
        Resources.Teach<Asset>([".xml"], static (file, type) =>
        {
            if (new Builder(file, null).BuildAsset(type) is not { } asset) return null;
            asset.Name = Path.GetFileNameWithoutExtension(file);
            return asset;
        });
    }

    internal static void Reset()
    {
        Later.Clear();
        Builder.ForgetFaults();
    }

    static SceneObject? Template(string file)
    {
        var made = new Builder(file, null).Build();
        if (made.Count > 1) Log.Warning($"{Markup.Short(file)}: a template is one object, this file has {made.Count}");
        if (made.Count == 0) return null;
        Settle(made[0], null);
        return made[0];
    }

    /// <summary>Builds the objects of a file below a parent and gives back the first.</summary>
    public static SceneObject? Place(string path, SceneObject parent)
    {
        SceneObject? first = null;
        foreach (var made in Build(path, parent))
        {
            first ??= made;
            Settle(made, parent);
            made.SetParent(parent);
        }
        return first;
    }

    /// <summary>Builds the objects of a file as roots of a scene.</summary>
    public static void Place(string path, Scene scene)
    {
        foreach (var made in Build(path, null))
        {
            Settle(made, null);
            made.SetScene(scene);
        }
    }

    static List<SceneObject> Build(string path, SceneObject? parent) =>
        Resources.File(path, ".xml") is { } file ? new Builder(file, parent).Build() : throw new FileNotFoundException($"no file '{path}.xml' in content/");

    // Sizes and places are there when components wake. A widget lays out those right below it; plain objects between begin anew.
    static void Settle(SceneObject made, SceneObject? parent, bool done = false)
    {
        if (made.Unbuilt) return;
        var widget = made.Get<Widget>();
        if (widget != null && !done) Layout.Settle(widget, parent?.Get<Widget>());
        foreach (var child in made.Children) Settle(child, null, done: widget != null && !child.Unbuilt && child.Get<Widget>() is not null);
    }

    internal static void BuildLater(SceneObject at, string file, bool again = false)
    {
        if (!again) Later.Add((at, file));
        at.BuildLater(self =>
        {
            new Builder(file, self.Parent).BuildInto(self);
            Settle(self, self.Parent);
        });
    }

    /// <summary>The files below content/layouts that want to be listed under a name, in the order of their own names.</summary>
    internal static IEnumerable<string> ListedIn(string name) => Resources.FilesIn("layouts", ".xml")
        .Where(file => HeadOf(file) == name).OrderBy(Path.GetFileNameWithoutExtension, StringComparer.Ordinal);

    // Each file is asked for by every list, and again by every new scene.
    static readonly Dictionary<string, (DateTime Written, string? Head)> Heads = [];

    static string? HeadOf(string file)
    {
        var written = File.GetLastWriteTimeUtc(file);
        if (Heads.TryGetValue(file, out var known) && known.Written == written) return known.Head;
        try
        {
            using var xml = XmlReader.Create(file);
            xml.MoveToContent();
            Heads[file] = (written, xml["in"]);
            return xml["in"];
        }
        catch (XmlException e)
        {
            // Nobody will open a file that is in no list, so this is the only word about it.
            Builder.Say(new(Markup.Short(file), e.LineNumber, "", e.Message));
            return null;
        }
    }
}
