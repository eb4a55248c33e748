using System.Text.RegularExpressions;
using Engine;

namespace Sunmere;

/// <summary>Every popup and page, bare and with each of its samples, in both languages; and what the game's code asks of layouts and texts.</summary>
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
    static IEnumerable<object> LayoutFaults(Arguments arguments)
    {
        var faults = new List<string>();
        var names = new HashSet<string>();
        Layouts.Open();
        var screens = Layouts.Screens.Select(screen => screen.Name).Union(Marked<SampleAttribute>.All.Select(sample => sample.Mark.Name)).ToList();
        foreach (var language in Languages)
            foreach (var name in screens) faults.AddRange(Judge(name, language, names));
        Texts.Language = Languages[0];

        var wired = Sources.InCode(ButtonWired).Select(button => $"/{button.Text}: nothing happens").ToList();
        faults.RemoveAll(fault => wired.Exists(fault.Contains));
        return faults.Concat<object>(MissingWidgets(names));
    }

    // Each in a world of its own, since a sample may change anything.
    static List<string> Judge(string name, string language, HashSet<string> names)
    {
        World.Reset();
        Texts.Language = language;
        if (ScreenShot.Show(name) is not { } screen) return [$"the sample '{name}' is of no layout"];
        names.UnionWith(screen.GetAllBelow<Widget>(inactive: true).Select(widget => widget.Name));
        List<string> found = [.. SceneFiles.Faults.Select(fault => $"{fault}"), .. LayoutChecker.Check(Layouts.Open(), screen)];
        if (Log.Errors > 0) found.Add($"{name}: showing it logs an error");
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
