using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>
/// Journeys are written in English. When the game speaks another language, a text in quotes stands for its translations in
/// content/texts and of what neighbours say, with anything in their gaps. What no table knows, such as a player's name, stands for itself.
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
            Known[(Texts.Language, wanted)] = forms = [Pattern(wanted), .. Translations(wanted).Distinct().Select(Pattern)];
        return forms.Exists(form => form.IsMatch(seen));
    }

    /// <summary>The same text as the player would type it.</summary>
    public static string InTheGame(string text) => Table.Where(row => row.English == text).Select(row => row.Here).FirstOrDefault(text);

    static IEnumerable<string> Translations(string wanted)
    {
        if (!Words.IsMatch(wanted)) return [];
        var same = Table.Where(row => row.English == wanted);
        return (same.Any() ? same : Table.Where(row => IsMeant(row.English, wanted))).Select(row => row.Here);
    }

    static bool IsMeant(string english, string wanted) =>
        Pattern(wanted).IsMatch(english) || Words.IsMatch(Gap.Replace(english, "")) && Pattern(english).IsMatch(wanted);

    static Regex Pattern(string text) => new($"^{Regex.Escape(Gap.Replace(text, "*")).Replace(@"\*", ".*")}$");

    static List<(string English, string Here)> Table
    {
        get
        {
            if (Texts.Language == Texts.Languages[0]) return [];
            if (Tables.TryGetValue(Texts.Language, out var table)) return table;
            return Tables[Texts.Language] = [.. Resources.FilesIn("texts", ".tsv").Concat(Resources.FilesIn("neighbours", ".tsv")).SelectMany(Read)];
        }
    }

    static IEnumerable<(string, string)> Read(string file)
    {
        int english = -1, here = -1;
        foreach (var cells in File.ReadLines(file).Select(line => line.Split('\t')))
        {
            if (english < 0) (english, here) = (Array.IndexOf(cells, Texts.Languages[0]), Array.IndexOf(cells, Texts.Language));
            else if (here > 0 && here < cells.Length) yield return (Plain(cells[english]), Plain(cells[here]));
        }

        static string Plain(string cell) => Sight.Plain(cell.Replace("\\n", "\n"));
    }
}
