using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// Marks <c>static void Show()</c>, which opens a popup or page as the game would, with believable content. The name is that of the
/// layout, or that and a word for another state of it: "message_system:cost".
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
sealed class SampleAttribute(string name) : Attribute
{
    public string Name => name;
    public string Screen => name.Split(':')[0];
}

/// <summary>One screen of the interface without a town behind it.</summary>
static class ScreenShot
{
    [Shot]
    static bool Draw(Arguments arguments, string file)
    {
        string name = arguments.Names[0];
        if (SampleOf(name) == null && !Resources.FilesIn("layouts", ".xml").Any(layout => Path.GetFileNameWithoutExtension(layout) == name))
            return false;
        Window.Frame();     // the first one reports the focus, which shuts a bubble
        if (Show(name, arguments.Number("seconds", 3)) == null) return false;
        Window.Frame();
        Session.SavePicture(file);
        return true;
    }

    [Word("tree", "NAME", "prints the objects of a popup or page with their places and sizes")]
    static int Tree(Arguments arguments)
    {
        string name = arguments.TakeFirst() ?? throw new Refusal($"Of what? {Words.Typed("tree message_system")}");
        Session.Open(WindowMode.Blind, arguments);
        Console.Write(Layouts.Tree(Show(name) ?? throw new Refusal($"The interface has nothing called '{name}'.")));
        return Math.Sign(Log.Errors);
    }

    [Step("sample _")]
    static void Sample(string name) => (SampleOf(name) ?? throw new Refusal($"there is no sample '{name}'")).Call();

    /// <summary>Opens a popup or page as the game does by its name, also one to which no button leads.</summary>
    [Step("open _")]
    [Step("open _ with _")]
    static void Open(string name, int? argument = null)
    {
        var screen = Layouts.Screens.FirstOrDefault(screen => screen.Name == name)
            ?? throw new Refusal($"there is no such screen{Fault.Near(name, Layouts.Screens.Select(s => s.Name))}");
        if (UIPopupRoot.Instance.Find(name) == null) UIPageManager.Instance.Open(name);
        else if (argument == null) UIPopupRoot.Instance.Open(name);
        else UIPopupRoot.Instance.Open(name, argument);
        Journey.Until(() => screen.ActiveInTree, "it did not open");
    }

    static Marked<SampleAttribute>? SampleOf(string name) => Marked<SampleAttribute>.All.Find(sample => sample.Mark.Name == name);

    /// <summary>Shows a screen by its sample. One that has none is shown as its file has it, without the code that would need a game.</summary>
    public static SceneObject? Show(string name, float seconds = 3)
    {
        if (Layouts.Find(name.Split(':')[0]) is not { } screen) return null;
        Prepare();
        if (SampleOf(name) is { } sample) sample.Call();
        else
        {
            Strip(screen);
            screen.GetOrAdd<UIWidgetHelper>();      // its names are still those that code will look up
            Layouts.Show(name);
        }
        for (float left = seconds; left > 0; left -= Time.Step) World.Step();
        return screen;
    }

    /// <summary>The interface with the rules behind it, but no town, and a HUD that is only a picture.</summary>
    [Step("start interface")]
    static void StartInterface()
    {
        Prepare();
        foreach (var page in (string[])["top", "center"]) Strip(Layouts.Find(page)!).Add<UIPageBase>();
        UIPageManager.Instance.Default();
    }

    static void Prepare()
    {
        Layouts.Open();
        if (GameDatabase.Instance.buildings.Count == 0) GameDatabase.Instance.Initialize();
        if (World.FindAny<GameEventReceive>() == null) new SceneObject("Rules").Add<GameEventReceive>();
        if (SyncTimeControl.Instance.epoch_now == 0)
            World.On(Phase.Input, static () => SyncTimeControl.Instance.SetTime(TimeControl.toEchoTime(Time.UtcNow.Ticks)));
        if (SceneTownCurrency.Instance == null) new SceneObject("Counters").Add<SceneTownCurrency>();
        World.Step();
    }

    static SceneObject Strip(SceneObject screen)
    {
        foreach (var component in screen.GetAllBelow<Component>(inactive: true).Where(IsGameCode)) component.Destroy();
        return screen;
    }

    static bool IsGameCode(Component component) =>
        component.GetType().Assembly == typeof(UIPageManager).Assembly && component is not (Widget or Button or UIAnchor or UIWidgetHelper);
}
