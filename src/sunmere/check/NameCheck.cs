using System.Reflection;
using System.Text.RegularExpressions;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Every popup, page, bubble and badge that the game names is built, and some component hears every message that it sends.</summary>
static partial class NameCheck
{
    [GeneratedRegex("""
        (?: (?:UIPopupRoot(?:\.Instance)? | Popups) \.\w+ (?:<[\w.]+>)?
          | UIPageManager\.Instance\.\w*Open | UIFeatureButton\.Exists | \w*Popup\w* | OpenOnline
        ) \("(?<name>\w+)"[,)]
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex ScreenOpened { get; }

    // A constant, a table or an arm of a switch that holds a popup's name for later.
    // Constants named "...Key" or in capitals hold other things.
    [GeneratedRegex("""(?:(?<!\b[A-Z_0-9]+|Key) =|=>|[?:]|^\s*new\(.*,) "(?<name>town_\w+)"(?! *[+=:]| *or )""")]
    private static partial Regex ScreenKept { get; }

    [GeneratedRegex("""\bscreen="(?<name>\w+)""")]
    private static partial Regex ScreenInLayout { get; }

    [GeneratedRegex("""(?:SceneTownWidget\.Instance|Bubbles)\.Add\w*(?:<[\w.]+>)?\("(?<name>\w+)"[,)]""")]
    private static partial Regex BubbleShown { get; }

    [GeneratedRegex("""BadgeBuilder\.(?:Check|Find)\("(?<name>\w+)"\)""")]
    private static partial Regex BadgeAsked { get; }

    [GeneratedRegex("""\bguide="(?<name>\d+)" paged="true\b""")]
    private static partial Regex PagedGuide { get; }

    // What is logged has names of its own, and to whom a countdown tells its end is up to the layout.
    [GeneratedRegex("""(?<!\b(?:LogEvent|receive))\.(?:Send|Broadcast)\("(?<name>\w+)"[,)]""")]
    private static partial Regex MessageSent { get; }

    static IEnumerable<string> Heard =>
        from type in typeof(Component).Assembly.GetTypes().Concat(typeof(GameDatabase).Assembly.GetTypes())
        where type.IsSubclassOf(typeof(Component))
        from method in type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
        select method.Name;

    [Check("names")]
    static IEnumerable<object> Run()
    {
        var canvas = Layouts.Open();
        GameDatabase.Instance.Initialize();
        BadgeBuilder.Init();
        var screens = Layouts.Screens.Select(screen => screen.Name).ToHashSet();
        var bubbles = Resources.FilesIn("layouts/bubbles", ".xml")
            .Select(file => Path.GetFileNameWithoutExtension(file));
        // The places that gains fly to have names of the same form.
        var kept = Sources.InCode(ScreenKept).Where(asked => canvas.Object.FindDeep(asked.Text) == null);
        var named = Sources.InCode(ScreenOpened).Concat(kept).Concat(Sources.InLayouts(ScreenInLayout));
        return
        [
            .. Unknown("popup or page", named, screens),
            .. Unknown("bubble", Sources.InCode(BubbleShown), [.. bubbles]),
            .. Unknown("component that hears", Sources.InCode(MessageSent), [.. Heard]),
            .. Unknown("badge", Sources.InCode(BadgeAsked), [.. NamesIn(BadgeBuilder.root)]),
            .. Unknown("guide with pages", Sources.InLayouts(PagedGuide), [.. GameDatabase.Instance.guide_advances.Select(page => $"{page.id}")]),
            .. HalfTabs(),
        ];
    }

    /// <summary>The event shop lists a tab only if it has its page.</summary>
    static IEnumerable<string> HalfTabs()
    {
        var pages = Resources.FilesIn("shop/pages", ".xml").Select(Path.GetFileNameWithoutExtension).ToList();
        string tabs = File.ReadAllText(Sources.Code.First(file => Path.GetFileName(file) == "UIPopupEventShop.Tabs.cs"));
        return UIPopupEventShop.FixedTabs.Select(tab => tab.Page).Except(pages).Select(page => $"shop/pages: the tab '{page}' has no page there")
            .Concat(pages.Where(page => !tabs.Contains($"\"{page}\"")).Select(page => $"shop/pages/{page}.xml: the event shop has no tab for this page"));
    }

    static IEnumerable<string> NamesIn(Badge node) => node.childs.SelectMany(NamesIn).Append(node.name);

    static IEnumerable<Fault> Unknown(string kind, IEnumerable<Fault> named, HashSet<string> built) =>
        named.Where(asked => !built.Contains(asked.Text))
            .Select(asked => asked with { Text = $"no {kind} '{asked.Text}'{Fault.Near(asked.Text, built)}" });
}
