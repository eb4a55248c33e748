using System.Globalization;
using System.Text.Json.Nodes;
using Common;

namespace Backend;

/// <summary>
/// Dates the events of content/remote/operator/calendar.tsv. Each comes back every year ("09-01") or every week
/// ("Monday"),
/// from and until midnight UTC.
/// </summary>
/// <param name="hostFolder">Holds the host's own calendar and notices, if he has any.</param>
public sealed class EventCalendar(string contentFolder, string? hostFolder = null)
{
    const int FirstYear = 2020, IndexesOfYear = 12;
    /// <summary>
    /// For so long a theme that has ended stays in the calendar: the season-off shop sells its buildings.
    /// </summary>
    const int MonthsOnSale = 4;

    readonly List<Row> _rows = Table("calendar", contentFolder, hostFolder), _notices = Table("notices", contentFolder, hostFolder);

    static List<Row> Table(string name, string contentFolder, string? hostFolder)
    {
        string file = Path.Combine(contentFolder, "remote", "operator", name + ".tsv");
        if (hostFolder != null && Path.Combine(hostFolder, name + ".tsv") is var own && File.Exists(own)) file = own;
        return File.Exists(file) ? FileTable.LoadCsvTable(file).Rows : [];
    }

    /// <summary>Tries every row, whenever it runs: later a fault would fail the request of everybody who starts his game.</summary>
    /// <exception cref="InvalidDataException">A row has an unknown kind or day, or an id that is no number.</exception>
    /// <exception cref="ContentException">Another cell holds no number.</exception>
    public void Validate()
    {
        foreach (var run in Runs(DateTime.UnixEpoch))
        {
            Dated(run);
            // Contests and passes belong to one; only what is sold may have several.
            if (run.Kind is "theme" or "island" or "missions") run.Row.GetInt("ID");
        }
        foreach (var row in _notices) Notice(RunOf(row, DateTime.UnixEpoch));
    }

    /// <summary>One run of a row.</summary>
    public sealed record Run(Row Row, DateTime Begin, DateTime End)
    {
        public string Kind => Row["Kind"];
    }

    /// <summary>Of each row the run that is under way, or else the next.</summary>
    /// <exception cref="InvalidDataException">A row has an unknown kind or day.</exception>
    public List<Run> Runs(DateTime now) => _rows.ConvertAll(row =>
    {
        if (row["Kind"] is not ("theme" or "island" or "package" or "bundle" or "anniversary" or "sale" or "missions"))
            throw Fault(row, "The kind is one of theme, island, package, bundle, anniversary, sale and missions.");
        return RunOf(row, now);
    });

    static Run RunOf(Row row, DateTime now)
    {
        var end = Nearest(row, "Until", now.Date, step: 1);
        return new Run(row, Nearest(row, "From", end, step: -1), end);
    }

    /// <summary>The notices that hang now, the newest first. The stamp moves when there is a new one, and stays when one is taken down.</summary>
    public JsonObject Notices(DateTime now)
    {
        var hung = _notices.ConvertAll(row => RunOf(row, now)).FindAll(run => run.Begin <= now);
        return new()
        {
            ["version"] = 1,
            ["timestamp"] = _notices.Select(row => Epoch(Nearest(row, "From", now.Date.AddDays(1), step: -1))).DefaultIfEmpty().Max(),
            ["notices"] = new JsonArray([.. hung.OrderByDescending(run => run.Begin).Select(Notice)]),
        };
    }

    static JsonObject Notice(Run run) => new()
    {
        ["id"] = run.Row.GetInt("ID"),
        ["start"] = Epoch(run.Begin),
        ["end"] = Epoch(run.End),
        ["icon"] = run.Row["Icon"],
        // Only the host's own notices have these.
        ["thumbnail"] = run.Row["Picture"],
        ["url"] = run.Row["Link"],
        ["private"] = run.Row["Language"],
        ["title"] = Worded(run.Row, "Title"),
        ["desc"] = Worded(run.Row, "Text"),
    };

    static JsonObject Worded(Row row, string column)
    {
        JsonObject words = new() { ["English"] = row[column], ["Korean"] = row[column + "_Korean"] };
        CompleteWords(words);
        return words;
    }

    IEnumerable<Row> Rows(string kind, int id) => _rows.Where(row => row["Kind"] == kind && row["ID"] == $"{id}");

    /// <summary>The run of one event that is under way.</summary>
    public Run? Running(string kind, int id, DateTime now) => Rows(kind, id).Select(row => RunOf(row, now)).FirstOrDefault(run => run.Begin <= now);

    /// <summary>When an island opened last, which may be under way; null for what is no island.</summary>
    public DateTime? LastBegin(int island, DateTime now) =>
        Rows("island", island).Select(row => (DateTime?)Nearest(row, "From", now.Date.AddDays(1), step: -1)).Max();

    Run? OpenRun(int island, DateTime now) =>
        Runs(now).Find(run => run.Kind == "island" && run.Row["ID"] == $"{island}" && run.Begin <= now && now < run.End);

    public bool IsOpen(int island, DateTime now) => OpenRun(island, now) != null;

    /// <summary>Whether its pass is given away.</summary>
    public bool IsPresent(int island, DateTime now) => OpenRun(island, now)?.Row.GetInt("Free") == 1;

    /// <summary>A section that is left out makes the game take its built-in one, so empty ones are sent too.</summary>
    /// <param name="offers">What the rows of anniversaries and sales cannot say, by the first id of each.</param>
    public JsonObject Sections(DateTime now, JsonNode? offers = null)
    {
        var runs = Runs(now).Zip(Runs(now.AddMonths(-MonthsOnSale)), (run, earlier) =>
            run.Row.GetInt("Index") > 0 && run.Begin > now && earlier.End <= now ? earlier : run).ToList();
        // The game asks only the last island event for materials, so none is announced before it begins.
        runs.RemoveAll(run => run.Kind == "island" && run.Begin > now);
        // A sale that the host has only dated so far would be a tab with a number for a name, and an empty page.
        runs.RemoveAll(run => run.Kind == "sale" && offers?[$"{IdsOf(run.Row)[0]}"] is not JsonObject);
        // It looks events up by their ids, so it hears one run of each, also of those with several rows: the one that is under way before any other.
        runs = [.. runs.GroupBy(run => (run.Kind, run.Row["ID"])).Select(same =>
            same.OrderBy(run => run.Begin > now ? 2 : run.End <= now ? 1 : 0).ThenBy(run => run.Begin).First())];
        return new()
        {
            ["global_events"] = new JsonObject { ["events"] = All("theme", Dated) },
            ["upgradeable_events"] = new JsonObject { ["events"] = All("island", Dated) },
            ["event_packages"] = new JsonObject
            {
                ["packages"] = All("package", Dated),
                ["bundle_packages"] = All("bundle", Dated),
                ["anniversary_package"] = runs.Where(run => run.Kind == "anniversary").OrderBy(run => run.End)
                    .Select(run => Anniversary(run, offers)).FirstOrDefault(),
            },
            ["remote_events"] = new JsonObject
            {
                ["list"] = All("sale", run => Sale(run, offers)),
                ["events"] = new JsonObject
                {
                    ["anniversary_3rd"] = runs.Where(run => run.Kind == "anniversary").OrderBy(run => run.End)
                        .Select(run => new JsonObject { ["begin"] = Epoch(run.Begin), ["end"] = Epoch(run.End) }).FirstOrDefault(),
                },
            },
            ["game_events"] = new JsonObject { ["events"] = All("missions", Missions) },
        };

        JsonArray All(string kind, Func<Run, JsonObject> write) =>
            [.. runs.Where(run => run.Kind == kind).Select(write)];
    }

    static int[] IdsOf(Row row) =>
        [.. row["ID"].Split(',').Select(id => int.TryParse(id, out int number) ? number : throw Fault(row, $"The ID \"{id}\" is no number."))];

    static JsonObject Dated(Run run)
    {
        int[] ids = IdsOf(run.Row);
        int index = run.Row.GetInt("Index");
        return new()
        {
            ["name"] = run.Row["Name"],
            ["id"] = ids[0],
            ["ids"] = new JsonArray([.. ids.Select(id => JsonValue.Create(id))]),
            // The game orders running themes by their index, so January's must be above December's.
            ["index"] = index > 0 ? index + (run.Begin.Year - FirstYear) * IndexesOfYear : 0,
            ["rank"] = run.Row.GetInt("Rank"),
            ["promotion_tick"] = run.Begin.Ticks,
            ["begin_tick"] = run.Begin.Ticks,
            ["end_tick"] = run.End.Ticks,
            ["is_free"] = run.Row.GetInt("Free"),
        };
    }

    static JsonObject Anniversary(Run run, JsonNode? offers)
    {
        var entry = Detailed(run, offers);
        entry["begin_tick"] = Epoch(run.Begin);
        entry["end_tick"] = Epoch(run.End);
        return entry;
    }

    static JsonObject Sale(Run run, JsonNode? offers)
    {
        var entry = Detailed(run, offers);
        entry["begin"] = run.Begin.Ticks;
        entry["end"] = run.End.Ticks;
        foreach (string words in (string[])["banner_titles", "titles", "messages"]) CompleteWords(entry[words]);
        return entry;
    }

    /// <summary>A host may write in one language only. The others then read that.</summary>
    public static void CompleteWords(JsonNode? words)
    {
        string[] languages = ["English", "Korean"];
        if (words is not JsonObject texts || Array.Find(languages, IsWritten) is not { } written) return;
        foreach (string other in languages) if (!IsWritten(other)) texts[other] = texts[written]!.DeepClone();

        bool IsWritten(string language) => texts[language] is JsonValue text && text.TryGetValue(out string? line) && line != "";
    }

    static JsonObject Detailed(Run run, JsonNode? offers)
    {
        var entry = Dated(run);
        var details = offers?[$"{entry["id"]}"] as JsonObject ?? [];
        foreach (var (name, value) in details) entry[name] = value?.DeepClone();
        return entry;
    }

    static long Epoch(DateTime time) => (long)(time - DateTime.UnixEpoch).TotalMilliseconds;

    static JsonObject Missions(Run run) => new()
    {
        ["id"] = IdsOf(run.Row)[0],
        ["rank"] = run.Row.GetInt("Rank"),
        ["start"] = Epoch(run.Begin),
        ["end"] = Epoch(run.End),
    };

    /// <summary>The first day after another, or the last before it, that a cell names.</summary>
    static DateTime Nearest(Row row, string column, DateTime day, int step)
    {
        // "Monday, Tuesday" would read as Wednesday.
        bool weekly = Enum.TryParse(row[column], out DayOfWeek weekday) && Enum.IsDefined(weekday) && !row[column].Contains(',');
        // Read in a common year, since 29 February does not come back every year.
        bool yearly = DateOnly.TryParse("2001-" + row[column], CultureInfo.InvariantCulture, out var date);
        if (!weekly && !yearly)
            throw Fault(row, $"{column} is a day of the year (09-01) or of the week (Monday).");
        do day = day.AddDays(step);
        while (weekly ? day.DayOfWeek != weekday : day.Month != date.Month || day.Day != date.Day);
        return day;
    }

    static InvalidDataException Fault(Row row, string text) => new(row.Fault(text).ToString());
}
