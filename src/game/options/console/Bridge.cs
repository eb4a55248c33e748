/*
 * Ties the console to the game's life: TryInstall finds or creates the one bridge, Init starts its
 * Communicator once, Update runs the waiting commands through ExecuteCmd and the Executer, and
 * OnDestroy stops the server.
 */
using System.Text;
using Engine;

namespace CLI;

/// <summary>Owns the console's server, and runs the commands that have come once a frame.</summary>
public class Bridge : Component
{
    public const int DefaultPort = 6670;
    const string ObjectName = "CLI (Singleton)";

    public static Bridge? Instance { get; private set; }

    public int InitialPort = DefaultPort;
    public string? WelcomeMessage;
    [Runtime] public IExecuter? Executer;

    Communicator? _communicator;

    /// <summary>A bridge that is there already keeps its own port and welcome.</summary>
    public static Bridge TryInstall(int initialPort, string? welcomeMessage)
    {
        if (Instance != null) return Instance;
        // A bridge placed in the scene is not started here; its first Update calls Init.
        if (World.FindAny<Bridge>() is { Name: ObjectName } placed) return Instance = placed;
        Instance = new SceneObject(ObjectName).Add<Bridge>();
        Instance.InitialPort = initialPort;
        Instance.WelcomeMessage = welcomeMessage;
        // Port and welcome must be set before this, because Init reads them only when it creates
        // the communicator.
        Instance.Init();
        CommonUtility.DontDestroyOnLoad(Instance.Object);
        return Instance;
    }

    public static void Uninstall()
    {
        if (Instance != null) Instance.Object.Destroy();
    }

    public void Init() => _communicator ??=
        Communicator.Start(InitialPort, ExecuteCmd,
            WelcomeMessage == null ? null : Encoding.UTF8.GetBytes(WelcomeMessage));

    /// <summary>
    /// Until an Executer is set, commands are answered with code -1.
    /// </summary>
    public Result ExecuteCmd(Command cmd) => Executer?.Execute(cmd) ?? Result.Error("ExecuteCmd is null");

    protected override void Update()
    {
        Init();
        _communicator!.ProcessJobs();
    }

    protected override void OnDestroy() => _communicator?.Stop();
}
