using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>
/// Every text that the game names is there, in each language, and something names every text that is there: the code, a layout or a
/// table holds its key, or the beginning of keys that are put together while the game runs ("month." and a number). A number counts as
/// a key wherever the code has it, so write keys out instead of reckoning them.
/// </summary>
static partial class TextCheck
{
    [GeneratedRegex("""(?:Localization|Texts)\.(?:Get|Format)\("(?<name>[\w.]+)(?: [^"]*)?"[,)]""")]
    private static partial Regex Asked { get; }

    // A key that is kept for later. One to which something is added is only a beginning.
    [GeneratedRegex("""(?<! \+ )"(?<name>[a-z_]+\.[\w.]*\w)"(?! \+)""")]
    private static partial Regex Kept { get; }

    [GeneratedRegex("""[\w.]+""")]
    private static partial Regex Word { get; }

    // Other numbers of a layout are sizes and places.
    [GeneratedRegex("""(?<=\b(?:key|title)=")\d+|[A-Za-z][\w.]+""")]
    private static partial Regex WordOfLayout { get; }

    [GeneratedRegex("""(?<=")[A-Za-z][\w.]*[._](?=["{])""")]
    private static partial Regex Beginning { get; }

    [GeneratedRegex("""(?<=})[._][a-z]+(?=")""")]
    private static partial Regex Ending { get; }

    // Of several: "help.guests_0", "help.guests_1".
    [GeneratedRegex("""[._]\d+$""")]
    private static partial Regex Number { get; }

    /// <summary>A text with its place in the files.</summary>
    sealed record Text(string Key, string File, int Line, string Lacks)
    {
        public Fault Fault(string about) => new(File, Line, "", about);
    }

    [Check("texts")]
    static IEnumerable<object> Run()
    {
        var texts = Resources.FilesIn("texts", ".tsv").SelectMany(Read).ToList();
        return
        [
            .. Texts.Faults,
            .. texts.Where(text => text.Lacks != "").Select(text => text.Fault($"'{text.Key}' has no text in {text.Lacks}")),
            .. Missing(),
            .. Unused(texts),
            .. Unoffered(),
        ];
    }

    [GeneratedRegex("""<LanguageChoice .*value="(?<name>\d+)""")]
    private static partial Regex Offered { get; }

    static IEnumerable<string> Unoffered()
    {
        var offered = Sources.InLayouts(Offered).Select(choice => GameDatabaseLanguage.LANGUAGES_STR[int.Parse(choice.Text)]);
        return Texts.Languages.Except(offered).Select(language => $"layouts/lib/options.xml: nobody can choose {language} there");
    }

    // The texts of the tables have a line of types above the names of their columns.
    static IEnumerable<Text> Read(string file)
    {
        var lines = File.ReadAllLines(file);
        int head = lines[0].StartsWith("key\t") ? 0 : 1;
        var columns = lines[head].Split('\t');
        foreach (var (index, line) in lines.Index().Skip(head + 1))
        {
            if (line == "" || line[0] == '#') continue;
            var cells = line.Split('\t');
            var lacks = columns.Index().Where(column => string.IsNullOrWhiteSpace(cells.ElementAtOrDefault(column.Index)));
            yield return new(cells[0], Path.GetRelativePath(Resources.Root, file), index + 1, string.Join(" and ", lacks.Select(column => column.Item)));
        }
    }

    static IEnumerable<Fault> Missing()
    {
        var areas = Texts.Keys.Where(key => key.Contains('.')).Select(Area).ToHashSet();
        return Sources.InCode(Asked).Concat(Sources.InCode(Kept).Where(kept => areas.Contains(Area(kept.Text))))
            .Where(asked => !Texts.Has(asked.Text))
            .Select(asked => asked with { Text = $"no text with the key '{asked.Text}'{Fault.Near(asked.Text, Texts.Keys)}" })
            .Distinct();
    }

    static string Area(string key) => key.Split('.')[0];

    static IEnumerable<Fault> Unused(List<Text> texts)
    {
        HashSet<string> named = [], inTables = [], beginnings = [], endings = [];
        var code = Sources.Lines(Path.Combine(Session.Project, "src"), "*.cs").Where(line => !line.TrimStart().StartsWith("//")).Select(TextWords.Bare).ToList();
        var layouts = Sources.Lines(Resources.Root, "*.xml").ToList();
        Gather(named, Word, code);
        Gather(named, WordOfLayout, layouts);
        Gather(inTables, Word, Sources.Lines(Path.Combine(Resources.Root, "tables"), "*.*"));
        Gather(beginnings, Beginning, code.Concat(layouts));
        Gather(endings, Ending, code.Concat(layouts));
        GameDatabase.Instance.Initialize();
        inTables.UnionWith(GameDatabase.Instance.buildings.Select(building => $"{building.DescriptionId}"));

        return texts.Where(text => !IsNamed(text.Key)).Select(text => text.Fault($"nothing uses the text '{text.Key}'"));

        // The numbers of the interface are its own, those of the tables stand in tables.
        bool IsNamed(string key) =>
            named.Contains(key)
            || inTables.Contains(key) && !(char.IsDigit(key[0]) && Texts.Has(key))
            || beginnings.Any(key.StartsWith)
            || endings.Any(ending => key.EndsWith(ending) && IsNamed(key[..^ending.Length]))
            || Number.Match(key) is { Success: true } number && named.Contains(key[..number.Index]);
    }

    static void Gather(HashSet<string> words, Regex pattern, IEnumerable<string> lines)
    {
        foreach (var line in lines)
            foreach (var match in pattern.EnumerateMatches(line)) words.Add(line.Substring(match.Index, match.Length));
    }
}
