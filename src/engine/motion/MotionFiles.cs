namespace Engine;

/// <summary>The clips and animator definitions in content/, read together when the first is asked for (docs/motion.md).</summary>
public static class MotionFiles
{
    static readonly Dictionary<string, Clip> Clips = [];
    static readonly Dictionary<string, AnimatorDefinition> Definitions = new(StringComparer.OrdinalIgnoreCase);
    static readonly List<Fault> Found = [];
    static int _edition = -1;

    /// <summary>What is wrong in them; the log has it, too.</summary>
    public static IReadOnlyList<Fault> Faults => Loaded(Found);

    /// <summary>By "file/name", or by its name alone in the first file that has it.</summary>
    public static Clip? Clip(string name) => Loaded(Clips).GetValueOrDefault(name);

    /// <summary>Without a name: the one in which every clip is a state and none plays by itself.</summary>
    internal static AnimatorDefinition? Definition(string name) => Loaded(Definitions).GetValueOrDefault(name);

    internal static IEnumerable<Clip> ClipsOf(string file) =>
        Clips.Where(c => c.Key.StartsWith(file + "/", StringComparison.Ordinal)).Select(c => c.Value);

    static T Loaded<T>(T what)
    {
        if (_edition != Resources.Edition) ReadAll();
        return what;
    }

    static void ReadAll()
    {
        _edition = Resources.Edition;
        Clips.Clear();
        Definitions.Clear();
        Found.Clear();
        // The first of a name counts, so one that was laid over the game's own takes its turn.
        foreach (var file in Resources.FilesIn("clips", ".clips").OrderBy(Resources.NameOf, StringComparer.Ordinal))
        {
            ReadClips(file, fills: false);
            if (Resources.OwnBehind(file) is { } own) ReadClips(own, fills: true);
        }
        Definitions[""] = new(Clips.Values);
        foreach (var file in Resources.FilesIn("animators", ".animator"))
        {
            int faults = Found.Count;
            ReadAnimator(file);
            if (Found.Count > faults && Resources.OwnBehind(file) is { } own) ReadAnimator(own);
        }
    }

    static void ReadAnimator(string file)
    {
        var definition = Definitions[Path.GetFileNameWithoutExtension(file)] = new([]);
        ReadLines(file, definition.Read);
        ReadLines(file, definition.Link);
    }

    static void ReadClips(string file, bool fills)
    {
        Clip? clip = null;
        ReadLines(file, words =>
        {
            if (words[0] != "clip")
            {
                (clip ?? throw new FormatException("a 'clip' line must come first")).Read(words);
                return;
            }
            clip = new(["clip", "", "1"]);      // the lines below a wrong one are for none, and no faults of their own
            clip = new(words);
            if (!Clips.TryAdd($"{Path.GetFileNameWithoutExtension(file)}/{clip.Name}", clip) && !fills)
                throw new FormatException($"a second clip '{clip.Name}'");
            Clips.TryAdd(clip.Name, clip);
        });
    }

    static void ReadLines(string file, Action<string[]> read)
    {
        int number = 0;
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var words = line.Split('#')[0].Split([' ', '\t'], StringSplitOptions.RemoveEmptyEntries);
            try
            {
                if (words.Length > 0) read(words);
            }
            catch (FormatException e)
            {
                Found.Add(new(Markup.Short(file), number, "", e.Message));
                Log.Error(Found[^1].ToString());
            }
        }
    }

    internal static readonly Values Plain = new(new Dictionary<string, string>());

    internal static (string, string) Halves(string word, char between) =>
        word.Split(between, 2) is [var left, var right] ? (left, right) : throw new FormatException($"'{word}' lacks a '{between}'");
}
