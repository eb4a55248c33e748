using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>
/// Many texts are known by a number. Where code or a layout names one, its words stand behind it: <c>Say("862 Something went wrong.")</c>.
/// Only the number counts; the words are for whoever reads the line. ./play words writes them, and the check keeps them true.
/// </summary>
static partial class TextWords
{
    const int Longest = 30;

    // A number that is compared with something comes from elsewhere and is no text.
    [GeneratedRegex("""
        (?<!//.*)
        (?: (?<=(?:Localization\.(?:Get|Format)|Texts\.Get|Say)\() "(?<key>\d+)
          | (?<!(?:[!=]=|\bis|\bis\ not|\bor|\bcase)\ |\$|@) "(?<key>\d{2,7}) )
        (?<words>\ [^"]*)? "
        (?!\ (?:or|when|=>)\ )
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex InCode { get; }

    // The items of a list may have keys that are no texts.
    [GeneratedRegex("""(?<=(?<!<item )\b(?:key|title)=")(?<key>\d+)(?<words> [^"]*)?(?=")""")]
    private static partial Regex InLayout { get; }

    [GeneratedRegex("""\[[^\]]*\]|["<>&\\]""")]
    private static partial Regex Unprintable { get; }

    [GeneratedRegex("""\s+""")]
    private static partial Regex Space { get; }

    static IEnumerable<(string Folder, string Files, Regex Number)> Places =>
        [(Path.Combine(Session.Project, "src", "game"), "*.cs", InCode), (Resources.Root, "*.xml", InLayout)];

    /// <summary>A line without the words behind its numbers.</summary>
    public static string Bare(string line) => InCode.Replace(line, match => $"\"{match.Groups["key"]}\"");

    [Check("words")]
    static IEnumerable<object> Run() =>
        from place in Places
        from file in Directory.EnumerateFiles(place.Folder, place.Files, SearchOption.AllDirectories)
        from line in File.ReadLines(file).Index()
        from match in place.Number.Matches(line.Item)
        let fault = FaultOf(match.Groups["key"].Value, match.Groups["words"].Value)
        where fault != null
        select new Fault(Path.GetRelativePath(Session.Project, file), line.Index + 1, "", fault);

    static string? FaultOf(string key, string words)
    {
        // Shorter and longer numbers may be anything.
        if (!Texts.Has(key)) return key.Length is 3 or 4 ? $"no text has the number {key}" : null;
        return words == " " + Beginning(key) ? null : $"the text {key} reads \"{Beginning(key)}\": {Words.Typed("words")} writes that here";
    }

    [Word("words", "", "writes the words behind each text's number in code and layouts")]
    static int Write()
    {
        int files = 0;
        foreach (var (folder, pattern, number) in Places)
            foreach (var file in Directory.EnumerateFiles(folder, pattern, SearchOption.AllDirectories))
            {
                string old = File.ReadAllText(file), written = number.Replace(old, Worded);
                if (written == old) continue;
                File.WriteAllText(file, written);
                files++;
            }
        Console.WriteLine($"Words written in {files} files.");
        return 0;
    }

    static string Worded(Match match)
    {
        string key = match.Groups["key"].Value, quote = match.Value.StartsWith('"') ? "\"" : "";
        return Texts.Has(key) ? $"{quote}{key} {Beginning(key)}{quote}" : match.Value;
    }

    // The beginning of a long text, up to a whole word.
    static string Beginning(string key)
    {
        string text = Space.Replace(Unprintable.Replace(Texts.Get(key).Replace('\n', ' '), ""), " ").Trim();
        return text.Length <= Longest ? text : text[..text.LastIndexOf(' ', Longest - 3)].TrimEnd(',', '.') + "...";
    }
}
