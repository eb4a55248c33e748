using System.Diagnostics;

namespace Sunmere;

/// <summary>
/// A player from an empty folder to Coral Hill, and his first two weeks with both towns: an hour at first, then three times ten minutes a day, and
/// every sitting is a process of its own.
/// <c>days=4</c> ends it earlier; <c>island=FOLDER</c> keeps his files, and goes on with them the next time.
/// </summary>
static class CareerBench
{
    const int DaysWithBothTowns = 14;

    /// <summary>The levels at which the sources are held against each other, and over how many levels from there.</summary>
    static readonly int[] Compared = [10, 20, 30];
    const int LevelsAveraged = 3;

    [Bench("career")]
    static void Run(Arguments arguments)
    {
        string island = Path.GetFullPath(arguments["island"] ?? Directory.CreateTempSubdirectory("sunmere-").FullName);
        Directory.CreateDirectory(island);
        float days = arguments.Number("days", 90);
        // A sitting is over before it has paid that the runtime watches which ways the code takes, to compile it better. The processes inherit this.
        Environment.SetEnvironmentVariable("DOTNET_TieredPGO", "0");
        try
        {
            for (var ledger = Ledger.In(island); ledger.Sittings / 3 < days && !HasArrived(ledger); ledger = Ledger.In(island))
                Sit(island, ledger.Sittings, arguments.Has("trace") ? ["--trace"] : []);
            Tell(Ledger.In(island));
        }
        finally
        {
            if (arguments["island"] == null) Directory.Delete(island, recursive: true);
        }
    }

    static bool HasArrived(Ledger ledger) => ledger.DayOfSecondIsland > 0 && 1 + ledger.Sittings / 3f >= ledger.DayOfSecondIsland + DaysWithBothTowns;

    static void Sit(string island, int sitting, string[] trace)
    {
        var watch = Stopwatch.StartNew();
        string lines = Path.Combine(Session.Project, "src", "sunmere", "career", sitting == 0 ? "first.journey" : "later.journey");
        if (Session.RunAnother(["journey", lines, $"home={island}", "stretch=0", $"sitting={sitting}", .. trace]) != 0)
            throw new Refusal($"The career ends in sitting {sitting + 1}, on day {1 + sitting / 3}.");
        Console.WriteLine($"day {1 + sitting / 3}.{1 + sitting % 3}: level {Ledger.In(island).Stand} ({watch.Elapsed.TotalSeconds:0} s)");
    }

    static void Tell(Ledger ledger)
    {
        foreach (var (level, day) in ledger.DayOfLevel) Bench.Report($"career.level.{level}", day, "days");
        if (ledger.DayOfSecondIsland > 0) Bench.Report("career.second_island", ledger.DayOfSecondIsland, "days");
        foreach (int level in Compared) TellIncome(ledger, level);
        Bench.Report("career.idle", ledger.LongestIdle / 60, "minutes");
        TellFeatures(ledger.Screens);
    }

    /// <summary>What each source brings a day. None should bring more than the resort itself.</summary>
    static void TellIncome(Ledger ledger, int level)
    {
        int last = level + LevelsAveraged - 1;
        var gold = ledger.Daily(ledger.Gold, level, last);
        double resort = Ledger.Resort.Sum(source => gold.GetValueOrDefault(source));
        foreach (var (source, count) in gold.OrderByDescending(entry => entry.Value))
            Bench.Report($"career.at_{level}.{source}", count, "gold a day");
        foreach (var (source, count) in ledger.Daily(ledger.Cash, level, last).OrderByDescending(entry => entry.Value))
            Bench.Report($"career.at_{level}.{source}", count, "cash a day");
        foreach (var (source, count) in gold.Where(entry => entry.Value > resort && !Ledger.Resort.Contains(entry.Key)))
            Console.WriteLine($"at level {level}, {source} bring more than the resort: {count:N0} gold a day, and it {resort:N0}");
    }

    /// <summary>A feature is a folder of layouts; he has met it when one of its popups has stood before him.</summary>
    static void TellFeatures(ICollection<string> seen)
    {
        const string Popup = "<layout in=\"popups\"";
        var features = Directory.GetDirectories(Path.Combine(Session.Project, "content", "layouts"))
            .Select(folder => (Name: Path.GetFileName(folder), Screens: Directory.GetFiles(folder, "*.xml")
                .Where(file => File.ReadAllText(file).Contains(Popup)).Select(Path.GetFileNameWithoutExtension).ToList()))
            .Where(feature => feature is { Name: not "bench", Screens.Count: > 0 })
            .ToLookup(feature => feature.Screens.Exists(seen.Contains!), feature => feature.Name);
        Bench.Report("career.features", features[true].Count(), $"of {features[true].Count() + features[false].Count()}");
        Bench.Report("career.screens", seen.Count, "opened");
        Console.WriteLine($"never met: {string.Join(' ', features[false].Order())}");
    }
}
