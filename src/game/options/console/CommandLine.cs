using CLI;
using Engine;

/// <summary>
/// Opens the developers' console, where the preferences ask for it. Each nested class is a group of commands, and is
/// named as it is typed.
/// </summary>
public partial class CommandLine : Component
{
    /// <summary>Preferences: whether the console is on, and another port than the usual one.</summary>
    public const string Setting = "developer.console", PortSetting = "developer.console_port";

    static readonly Type[] Groups =
    [
        typeof(gold), typeof(cash), typeof(clover), typeof(goods), typeof(time), typeof(gamesparks),
        typeof(bloom), typeof(screen), typeof(quality), typeof(sound), typeof(global_property), typeof(chapter),
    ];

    public static int Port => Preferences.Int(PortSetting, Bridge.DefaultPort);

    static string Welcome => $"""
        << Connect Success! >>
         - {Device.Model}
         - {Gpu.Interface}
         - {Gpu.Version}
         - {Device.Name}
         - {Device.Type}
         - {Device.SystemName}
         - {Gpu.Ready}
         - Screen : {Screen.Width} x {Screen.Height}
         - HELP : help open

        """;

    protected override void Start()
    {
        if (!PlayerPrefsEx.GetBool(Setting)) return;
        var commands = new Executer();
        foreach (var group in Groups) commands.Bind(group);
        Bridge.TryInstall(Port, Welcome).Executer = commands.Bind(typeof(help));
    }

    public static class help
    {
        [Bind]
        public static Result open() => Result.Success(string.Concat(
            from kind in Groups
            from command in ClassExecuter.CommandsOf(kind)
            select $"{kind.Name} {command.Name}\n".ToLowerInvariant()));
    }
}
