using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>Every popup and page, bare and with each of its samples, in both languages; and the widgets that the game's code asks for.</summary>
static partial class LayoutCheck
{
    static readonly string[] Languages = ["English", "Korean"];

    [GeneratedRegex("""\.(?:Set|Get|Add|Play|Find)\w*\("(?<name>(?:img|tex(?!t)|txt|btn|slider|panel|wdg|grid)\w*)"[,)]""")]
    private static partial Regex WidgetAsked { get; }

    [GeneratedRegex("""(?:Listener|SetButton)\("(?<name>\w+)""")]
    private static partial Regex ButtonWired { get; }

    [GeneratedRegex("""\bname="(?<name>[^"{]+)""")]
    private static partial Regex NameGiven { get; }

    [Check("layouts")]
    static IEnumerable<object> LayoutFaults()
    {
        if (!Fonts.Complete) Console.WriteLine("Whether texts and buttons fit is left out: only the game's own fonts can tell, and they are missing.");
        var faults = new List<string>();
        var names = new HashSet<string>();
        foreach (var language in Languages)
        {
            World.Reset();
            Texts.Language = language;
            Layouts.Open();
            GameDatabase.Instance.Initialize();
            var tables = GameDatabase.Instance;
            var longestNames = WrittenTexts.LongestNames(tables);
            var samples = Marked<SampleAttribute>.All.Select(sample => sample.Mark.Name).ToList();
            // All are built while what they name in each other still has its code.
            foreach (var screen in Layouts.Screens.ToList()) screen.GetAllBelow<Component>(inactive: true);
            foreach (var name in Layouts.Screens.Select(screen => screen.Name).Except(samples).ToList())
            {
                faults.AddRange(Judge(name, longestNames, names));
                Layouts.Find(name)!.Active = false;
            }
            foreach (var name in samples)
            {
                World.Reset();      // a world of its own, since a sample may change anything but the tables
                GameDatabaseImpl.Instance = tables;
                faults.AddRange(Judge(name, longestNames, names));
            }
        }
        Texts.Language = Languages[0];

        var wired = Sources.InCode(ButtonWired).Select(button => $"/{button.Text}: nothing happens").ToList();
        faults.RemoveAll(fault => wired.Exists(fault.Contains));
        return faults.Concat<object>(MissingWidgets(names));
    }

    static List<string> Judge(string name, Dictionary<string, string> longestNames, HashSet<string> names)
    {
        int logged = Log.Errors;
        if (Layouts.Find(name.Split(':')[0]) is not { } built) return [$"the sample '{name}' is of no layout"];
        var written = WrittenTexts.Of(built);
        var screen = ScreenShot.Show(name)!;
        names.UnionWith(screen.GetAllBelow<Widget>(inactive: true).Select(widget => widget.Name));
        List<string> found = [.. SceneFiles.Faults.Select(fault => $"{fault}"), .. LayoutChecker.Check(Layouts.Open(), screen, Fonts.Complete)];
        if (Log.Errors > logged) found.Add($"{name}: showing it logs an error");
        if (!Fonts.Complete) return found;
        WrittenTexts.Fill(screen, written, longestNames);
        found.AddRange(LayoutChecker.CheckTexts(Layouts.Open(), screen));
        return found;
    }

    // Which layout a line of code means cannot be told, so a name passes if any has it, or it with a number.
    static IEnumerable<Fault> MissingWidgets(HashSet<string> names)
    {
        foreach (var file in Directory.EnumerateFiles(Resources.Root, "*.xml", SearchOption.AllDirectories))
            names.UnionWith(NameGiven.Matches(File.ReadAllText(file)).Select(match => match.Groups["name"].Value));
        names.UnionWith([.. names.Select(name => name.TrimEnd([.. "0123456789"]))]);
        return from asked in Sources.InCode(WidgetAsked)
               where !names.Contains(asked.Text)
               select asked with { Text = $"no layout has a widget '{asked.Text}'{Fault.Near(asked.Text, names)}" };
    }
}
