namespace Sunmere;

/// <summary>
/// A player who does anything at all, on three islands: <c>actions=100000</c> shares them among the levels 1, 12 and 35, <c>level=12</c>
/// keeps to one, <c>seed=N</c> repeats a run, and <c>--on</c> takes a sitting that fails back, and goes on with another.
/// </summary>
static class WildBench
{
    const int Sitting = 1000;

    [Bench("wild")]
    static void Run(Arguments arguments)
    {
        int seed = (int)arguments.Number("seed", Random.Shared.Next(1_000_000));
        int[] levels = arguments["level"] != null ? [(int)arguments.Number("level", 0)] : [1, 12, 35];
        Console.WriteLine($"seed={seed}");
        var screens = levels.SelectMany(level => Play(level, (int)arguments.Number("actions", 3000) / levels.Length, seed, arguments.Has("on")))
            .ToLookup(line => !line.EndsWith(" 0"), line => line.Split(' ')[0]);
        Console.WriteLine($"never opened: {string.Join(' ', screens[false].Except(screens[true]).Order())}");
    }

    /// <summary>Gives back each screen with how often it has opened.</summary>
    static string[] Play(int level, int actions, int seed, bool on)
    {
        string folder = Session.Output($"wild/{level}"), island = Path.Combine(folder, "island");
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(island);
        int played = 0;
        for (int sitting = seed; played < actions; sitting += Sitting)
        {
            // It stays as it was before a sitting that fails, so that the fault can be met again.
            string before = Path.Combine(folder, $"before-{sitting}");
            Copy(island, before);
            int more = Math.Min(Sitting, actions - played);
            string[] words =
            [
                "journey", Path.Combine(Session.Project, "src", "sunmere", "wild", "wild.journey"), "stretch=0", $"level={level}",
                $"seed={sitting}", $"actions={more}",
            ];
            if (Session.RunAnother([.. words, $"home={island}"]) == 0)
            {
                Directory.Delete(before, recursive: true);
                played += more;
                continue;
            }
            Console.Error.WriteLine($"  {Words.Typed($"{string.Join(' ', words)} home={before}")}\n  meets it again.");
            if (!on) break;
            Directory.Delete(island, recursive: true);
            Copy(before, island);
            foreach (string expected in (string[])[Fiddler.TrailFile, Fiddler.LeftFile]) File.Delete(Path.Combine(island, expected));
        }
        Bench.Report($"wild.{level}.actions", played, "actions", atLeast: actions);
        string file = Path.Combine(island, Fiddler.ReachedFile);
        string[] screens = File.Exists(file) ? File.ReadAllLines(file) : [];
        Bench.Report($"wild.{level}.screens", screens.Count(line => !line.EndsWith(" 0")), "opened");
        return screens;
    }

    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }
}
