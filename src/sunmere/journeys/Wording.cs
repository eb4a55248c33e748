using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>
/// Journeys are written in English. When the game speaks another language, a text in quotes stands for its translations in content,
/// with anything in their gaps. What no table knows, such as a player's name, stands for itself.
/// </summary>
static partial class Wording
{
    // A particle that goes by the word before it is a gap, too.
    [GeneratedRegex(@"\{[^}]*}|.\([를는가]\)|\(으\)로")]
    private static partial Regex Gap { get; }

    [GeneratedRegex(@"\p{L}{2}")]
    private static partial Regex Words { get; }

    static readonly Dictionary<(string Language, string Wanted), List<Regex>> Known = [];
    static readonly Dictionary<string, List<(string English, string Here)>> Tables = [];

    /// <summary>Whether the player reads what a journey wants there; * stands for anything.</summary>
    public static bool Fits(string seen, string wanted)
    {
        if (!Known.TryGetValue((Texts.Language, wanted), out var forms))
            Known[(Texts.Language, wanted)] = forms = [Whole(Form(wanted)), .. Translations(wanted).Distinct().Select(Whole)];
        return forms.Exists(form => form.IsMatch(seen));
    }

    /// <summary>The same text as the player would type it.</summary>
    public static string InTheGame(string text) => Table.Where(row => row.English == text).Select(row => row.Here).FirstOrDefault(text);

    static List<string> Translations(string wanted)
    {
        if (Table.Count == 0) return [];
        var meant = Table.FindAll(row => row.English == wanted);
        if (meant.Count == 0 && Words.IsMatch(wanted)) meant = Table.FindAll(row => IsMeant(row.English, wanted));
        return meant.Count == 0 ? [Composed(wanted)] : meant.ConvertAll(row => OpenEnds(Form(row.Here)));

        // After "Not enough gold*" the game may say more than the table does.
        string OpenEnds(string form) => $"{(wanted.StartsWith('*') ? ".*" : "")}{form}{(wanted.EndsWith('*') ? ".*" : "")}";
    }

    static bool IsMeant(string english, string wanted) =>
        Whole(Form(wanted)).IsMatch(english) || Words.IsMatch(Literal(english)) && Whole(Form(english)).IsMatch(wanted);

    /// <summary>For a text that the game puts together, such as "Shower hut (ready)" or "3h 59m": its longest known piece, and what is around it likewise.</summary>
    static string Composed(string text)
    {
        string? known = Table.Find(row => PlaceOf(row.English, text).Success).English;
        if (known == null) return Form(text).Replace(@"\ ", " ?");
        var place = PlaceOf(known, text);
        var forms = Table.FindAll(row => row.English == known).Select(row => Form(row.Here)).Append(Form(place.Value)).Distinct();
        return $"{Composed(text[..place.Index])}({string.Join('|', forms)}){Composed(text[(place.Index + place.Length)..])}";
    }

    /// <summary>Where the text has it as words of their own.</summary>
    static Match PlaceOf(string english, string text) => Literal(english).Any(char.IsLetter) && Gap.Split(english).All(text.Contains)
        ? Regex.Match(text, $@"(?<!\p{{L}}){Form(english)}(?!\p{{L}})") : Match.Empty;

    static string Literal(string text) => Gap.Replace(text, "");
    static string Form(string text) => Regex.Escape(Gap.Replace(text, "*")).Replace(@"\*", ".*");
    static Regex Whole(string form) => new($"^{form}$");

    /// <summary>The longest texts come first.</summary>
    static List<(string English, string Here)> Table
    {
        get
        {
            if (Texts.Language == Texts.Languages[0]) return [];
            if (Tables.TryGetValue(Texts.Language, out var table)) return table;
            return Tables[Texts.Language] = [.. Files.SelectMany(Read).OrderByDescending(row => Literal(row.English).Length)];
        }
    }

    static IEnumerable<string> Files =>
        new[] { "texts", "neighbours", "remote/operator" }.SelectMany(folder => Resources.FilesIn(folder, ".tsv")).Concat(DownloadSteps.HostsTables);

    /// <summary>What stands in the columns "English" and "Korean", or "Title" and "Title_Korean".</summary>
    static IEnumerable<(string English, string Here)> Read(string file)
    {
        List<(int English, int Here)> columns = [];
        foreach (var cells in File.ReadLines(file).Select(line => line.Split('\t')))
        {
            foreach (var (english, here) in columns.Where(pair => pair.Here < cells.Length)) yield return (Plain(cells[english]), Plain(cells[here]));
            if (columns.Count > 0) continue;
            foreach (var (here, name) in cells.Index())
                if (Array.IndexOf(cells, InEnglish(name)) is >= 0 and var english) columns.Add((english, here));
        }

        static string? InEnglish(string column) => column == Texts.Language ? Texts.Languages[0]
            : column.EndsWith($"_{Texts.Language}") ? column[..^$"_{Texts.Language}".Length] : null;

        static string Plain(string cell) => Sight.Plain(cell.Replace("\\n", "\n"));
    }
}
