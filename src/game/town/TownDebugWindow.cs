using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>For developers: buttons that give money and a level, hurry the clock, open the land and bring a guest.</summary>
public class TownDebugWindow : Component
{
    const int WindowId = 123456, Height = 200, Letters = 24;

    static readonly float[] Speeds = [1, 2, 3, 100];
    static readonly (string Key, GameEvent.BEHAVIOUR Behaviour, int Count)[] Gifts =
    [
        ("cheat.gold", GOLD_OBTAIN, 1000),
        ("cheat.cash", CASH_OBTAIN, 100),
        ("cheat.tips", CLOVER_OBTAIN, 10),
        ("cheat.hearts", HEART_OBTAIN, 50),
        ("cheat.coins", DAILY_COIN_OBTAIN, 120),
        ("cheat.order", NONE, 0),
    ];

    protected override void Start() => Show(true);
    protected override void OnDestroy() => Show(false);

    static void Show(bool on)
    {
        if (SceneTown.Instance != null) SceneTown.Instance.cheat = on;
    }

    protected override void Update()
    {
        if (SceneTown.Instance == null || !SceneTown.done || !SceneTown.Instance.cheat) return;
        var screen = DebugGui.Screen;
        DebugGui.Window(WindowId, "Cheat", new(0, screen.Y - Height, screen.X, Height), ConsoleWindow);
    }

    public void ConsoleWindow()
    {
        DebugGui.FontSize = Letters;
        DebugGui.Row(() =>
        {
            if (Button("cheat.level")) LevelUp();
            if (Button("cheat.speed")) TimeControl.timeScale = Speeds[(Array.IndexOf(Speeds, TimeControl.timeScale) + 1) % Speeds.Length];
            if (Button("cheat.land")) OpenLands();
            if (Button("cheat.guest")) SceneTown.Instance.guest.Enter(SceneTown.Instance.Object.WorldPosition, null, 0);
            if (Button("cheat.close")) Show(false);
        });
        DebugGui.Row(() =>
        {
            foreach (var (key, behaviour, count) in Gifts)
                if (Button(key) && behaviour != NONE) GameEvent.Publish(behaviour, count: count);
        });
    }

    static bool Button(string key) => DebugGui.Button(Localization.Get(key));

    static void LevelUp()
    {
        var info = USER.User.me.info;
        if (GameDatabase.findLevelNextExp(info.Rank) is > 0 and var next) GameEvent.Publish(EXP_OBTAIN, count: next - info.Exp);
    }

    static void OpenLands()
    {
        foreach (var row in GameDatabase.Instance.lands.Where(row => row.type == SceneTown.map_id)) UserHelper.GetLand().Open(row.id, true);
        foreach (var land in SceneTown.Instance.land.GetAllBelow<Land>()) land.Load();
    }

    /// <summary>What the interface makes of the pointer.</summary>
    public static void ConsoleGUI()
    {
        DebugGui.Label("selectedObject " + PathOf(Pointer.Selected));
        DebugGui.Label("hoveredObject " + PathOf(Pointer.Hovered));
        DebugGui.Label($"isOverUI {Pointer.OverUi}");
        DebugGui.Label($"Touch {Input.Touches.Count}");
        DebugGui.Label($"Mouse {Input.Mouse.X:0}, {Input.Mouse.Y:0}");
        DebugGui.Label($"currentScheme {Pointer.Scheme}");
    }

    static string PathOf(SceneObject? at) => at != null ? at.Path : "<None>";
}
