using Engine;

/// <summary>
/// Lists the developers' screens, each with a switch (F12). None of them exists until ./play console=on has been said.
/// </summary>
public class DeveloperScreens : Component
{
    /// <summary>A new screen is a component, and a line here.</summary>
    static readonly (string Name, Func<Component> Make)[] Screens =
    [
        ("Log", () => new BuildConsoleLog()),
        ("Pointer", () => new test()),
        ("Cheats", () => new TOWN.TownDebugWindow()),
        ("Town experience", () => new CheckBuildingsExp()),
        ("Double names", () => new DuplicateNameFounder()),
        ("Upload a screenshot", () => new GameSparksUploader()),
        ("Shorten a clan's chat", () => new FirebaseRealtimeDatabaseRemover()),
        ("Downloads", () => new DeveloperScene { scene = "download_tester" }),
        ("Building preview", () => new DeveloperScene { scene = "preview" }),
    ];

    const float Width = 320, Edge = 20;

    readonly Component?[] open = new Component?[Screens.Length];
    bool show;

    protected override void Start()
    {
        if (!PlayerPrefsEx.GetBool(CommandLine.Setting)) Destroy();
        else Object.Add(new Console());
    }

    protected override void Update()
    {
        if (Input.WentDown(Key.F12)) show = !show;
        if (show) DebugGui.Window(0, "Developer", new(DebugGui.Screen.X - Width - Edge, Edge, Width, 60 + 42 * Screens.Length), List);
    }

    void List()
    {
        for (int i = 0; i < Screens.Length; i++)
        {
            bool on = open[i] != null;
            if (DebugGui.Toggle(on, Screens[i].Name) == on) continue;
            if (on) open[i]!.Object.Destroy();
            else
            {
                var at = new SceneObject(Screens[i].Name);
                at.SetScene(Scene.Lasting);
                open[i] = at.Add(Screens[i].Make());
            }
        }
    }
}

/// <summary>A screen that is a scene of its own, loaded beside the game's.</summary>
public class DeveloperScene : Component
{
    public string scene = "";

    Scene? loaded;

    protected override void Start()
    {
        loaded = Scene.Prepare(scene);
        SceneFiles.Place("scenes/" + scene, loaded);
        loaded.Activate();
    }

    protected override void OnDestroy() => loaded?.Unload();
}
