using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>Each place in the game's files that fits a pattern, with its group "name" as the text.</summary>
static class Sources
{
    public static IEnumerable<Fault> InCode(Regex pattern) =>
        In(Path.Combine(Session.Project, "src", "game"), "*.cs", pattern);
    public static IEnumerable<Fault> InLayouts(Regex pattern) => In(Resources.Root, "*.xml", pattern);

    /// <summary>Every line of these files, but for what the compiler has written.</summary>
    public static IEnumerable<string> Lines(string folder, string files) =>
        Directory.EnumerateFiles(folder, files, SearchOption.AllDirectories)
            .Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")).SelectMany(File.ReadLines);

    /// <summary>The game's own code.</summary>
    public static IEnumerable<string> Code =>
        Directory.EnumerateFiles(Path.Combine(Session.Project, "src", "game"), "*.cs", SearchOption.AllDirectories)
            .Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}"));

    static IEnumerable<Fault> In(string folder, string files, Regex pattern) =>
        from file in Directory.EnumerateFiles(folder, files, SearchOption.AllDirectories)
        from line in File.ReadLines(file).Index()
        from match in pattern.Matches(line.Item)
        select new Fault(Path.GetRelativePath(Session.Project, file), line.Index + 1, "", match.Groups["name"].Value);
}
