using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Sunmere;

/// <summary>What ./test WORD does: a quick build, then the test classes and journeys whose files or folders bear the word. It says what ran.</summary>
static partial class TestWord
{
    [GeneratedRegex(@"(?<=Total: )\d+")]
    private static partial Regex Total { get; }

    [Word("test", "WORD", "runs the tests and journeys that have that word in the name of their file or folder")]
    static int Run(Arguments arguments)
    {
        string word = arguments.TakeFirst() ?? throw new Refusal($"Which tests? {Words.Typed("test market")}");
        string tests = Path.Combine(Session.Project, "tests");
        var rooms = Named(tests, "*.cs", word).GroupBy(file => Path.GetRelativePath(tests, file).Split(Path.DirectorySeparatorChar)[0]).ToList();
        var journeys = Named(Path.Combine(tests, "journeys"), "*.journey", word);
        if (rooms.Count + journeys.Count == 0) throw new Refusal($"No test and no journey has '{word}' in its name.");

        foreach (var room in rooms.OrderBy(room => room.Key))
        {
            string folder = Path.Combine(tests, room.Key);
            // What they test is built already. This program runs from there, and Windows lets nobody write over what runs.
            Dotnet("build", folder, "-c", "Release", "-v", "q", "--nologo", "-p:Quick=true", "-p:BuildProjectReferences=false");
            // A test class is named like its file.
            var classes = room.Select(file => Path.GetFileNameWithoutExtension(file)!).Order().ToList();
            string program = Directory.GetFiles(Path.Combine(folder, "bin", "Release", "net10.0"), "*.Tests.dll").Single();
            string said = Dotnet([program, "-noLogo", "-noColor", .. classes.SelectMany(name => new[] { "-class", "*." + name })]);
            Console.WriteLine($"{room.Key}: {string.Join(' ', classes)} ({Total.Match(said)} tests passed)");
        }
        return journeys.Count == 0 ? 0 : Session.RunAnother(["journey", .. journeys]);
    }

    static List<string> Named(string folder, string files, string word) =>
    [
        .. Directory.EnumerateFiles(folder, files, SearchOption.AllDirectories)
            .Where(file => Path.GetRelativePath(Session.Project, file) is var name && name.Contains(word, StringComparison.OrdinalIgnoreCase)
                && !name.Split(Path.DirectorySeparatorChar).Any(part => part is "bin" or "obj")),
    ];

    // What it says is shown only if it fails.
    static string Dotnet(params IEnumerable<string> words)
    {
        using var process = Process.Start(new ProcessStartInfo("dotnet", words) { RedirectStandardOutput = true })!;
        string said = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode == 0 ? said : throw new Refusal(said);
    }
}
