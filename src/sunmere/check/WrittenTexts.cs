using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>
/// The longest texts that a label may have to hold while the game runs. Those of the interface are told by its source,
/// <c>SetText("txt_state", Localization.Get(...))</c>; and a label that shows the name of some goods can show that of any.
/// </summary>
static partial class WrittenTexts
{
    /// <summary>Ids whose names stand in the same places: products, raw goods, others, materials, buildings, services, decorations, shards, missions and their goals.</summary>
    static readonly (int From, int To)[] Kinds =
    [
        (30_000, 32_999), (33_000, 33_999), (34_000, 39_999), (40_000, 49_999), (50_000, 51_999), (52_000, 53_999), (54_000, 59_999),
        (80_000, 89_999), (100_000, 199_999), (1_100_000, 1_199_999),
    ];

    [GeneratedRegex("""SetText\("(?<label>txt_\w+)", """)]
    private static partial Regex Writing { get; }

    [GeneratedRegex("""\bclass (?<name>\w+)""")]
    private static partial Regex Class { get; }

    [GeneratedRegex("""[\w.]+""")]
    private static partial Regex Word { get; }

    [GeneratedRegex("""\{\d[^}]*\}""")]
    private static partial Regex Hole { get; }

    /// <summary>Labels and the keys of their texts, by the classes that are declared in the same file.</summary>
    static readonly Lazy<ILookup<string, (string Label, string Key)>> Written = new(() =>
        (from file in Directory.EnumerateFiles(Path.Combine(Session.Project, "src", "game"), "*.cs", SearchOption.AllDirectories)
         let source = File.ReadAllText(file)
         from writing in Writing.Matches(source)
         let value = Argument(source, writing.Index + writing.Length)
         where value.Contains("Localization.")
         from key in Word.Matches(value)
         where Texts.Has(key.Value)
         from type in Class.Matches(source)
         select (Type: type.Groups["name"].Value, Written: (writing.Groups["label"].Value, key.Value))).ToLookup(one => one.Type, one => one.Written));

    // What stands before the parenthesis that closes the call.
    static string Argument(string source, int start)
    {
        int end = start;
        for (int depth = 0; end < source.Length && depth >= 0; end++) depth += source[end] switch { '(' => 1, ')' => -1, _ => 0 };
        return source[start..(end - 1)];
    }

    /// <summary>What the components of a screen write into its labels, to be asked before they are taken off for a picture.</summary>
    public static ILookup<string, string> Of(SceneObject screen) =>
        screen.GetAllBelow<Component>(inactive: true).Select(component => component.GetType().Name).Distinct()
            .SelectMany(type => Written.Value[type]).Distinct()
            .ToLookup(written => written.Label, written => Hole.Replace(Texts.Get(written.Key), "12"));

    /// <summary>For each name the longest of its kind, in the language of the tables.</summary>
    public static Dictionary<string, string> LongestNames(GameDatabaseImpl tables)
    {
        var longest = new Dictionary<string, string>();
        foreach (var (from, to) in Kinds)
        {
            var names = tables.language.Where(text => text.Key >= from && text.Key <= to).Select(text => text.Value).ToList();
            foreach (var name in names) longest.TryAdd(name, names.MaxBy(other => other.Length)!);
        }
        return longest;
    }

    /// <summary>Writes the longest text into each label.</summary>
    public static void Fill(SceneObject screen, ILookup<string, string> written, Dictionary<string, string> longestNames)
    {
        foreach (var label in screen.GetAllBelow<Label>(inactive: true))
            if (longestNames.TryGetValue(label.Text, out var name) && label.Get<Localize>() is not { Key: not "" }) label.Text = name;
            else if (written[label.Object.Name].MaxBy(text => text.Length) is { } text) label.Text = text;
    }
}
