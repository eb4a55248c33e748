using Engine;

/// <summary>What an entry of the log tells.</summary>
public enum LogType { Error, Assert, Warning, Log, Exception }

/// <summary>A screen that hears every entry of the log while it is switched on.</summary>
public abstract class LogScreen : Component
{
    const int StackLines = 8;

    protected override void OnEnable() => Log.Written += Hear;
    protected override void OnDisable() => Log.Written -= Hear;

    // Any thread may log. An error that was only told comes without a stack, which still stands at this moment.
    void Hear(LogKind kind, string text, string stack)
    {
        var type = TypeOf(kind, stack);
        if (type == LogType.Error) stack = string.Join('\n', Environment.StackTrace.Split('\n').SkipWhile(Inside).Take(StackLines));
        World.Post(() =>
        {
            if (this != null) HandleLog(text, stack, type);
        });
    }

    static bool Inside(string line) =>
        line.Contains("System.Environment") || line.Contains(nameof(LogScreen)) || line.Contains("Engine.Log.");

    static LogType TypeOf(LogKind kind, string stack) => kind switch
    {
        LogKind.Info => LogType.Log,
        LogKind.Warning => LogType.Warning,
        _ => stack == "" ? LogType.Error : LogType.Exception,
    };

    protected abstract void HandleLog(string message, string stackTrace, LogType type);
}

/// <summary>The newest entries of the log, shown and hidden with the key left of the 1.</summary>
sealed class Console : LogScreen
{
    public readonly record struct Log(string message, string stackTrace, LogType type);

    const int Most = 200, margin = 20;
    const string Title = "Console";

    static readonly (string Text, string Tip) clearLabel = ("Clear", "Clear the contents of the console.");
    static readonly (string Text, string Tip) closeLabel = ("Close", "Close console.");
    static readonly (string Text, string Tip) collapseLabel = ("Collapse", "Hide repeated messages.");

    static readonly Dictionary<LogType, Color> logTypeColors = new()
    {
        [LogType.Assert] = Color.White,
        [LogType.Error] = new(1, .35f, .31f, 1),
        [LogType.Exception] = new(1, .35f, .31f, 1),
        [LogType.Log] = new(1, .9f, .46f, 1),
        [LogType.Warning] = Color.White,
    };

    public Key toggleKey = Key.BackQuote;

    public List<Log> logs { get; } = [];
    float scrollPosition;
    bool show, collapse;

    protected override void HandleLog(string message, string stackTrace, LogType type)
    {
        if (logs.Count >= Most) logs.RemoveAt(0);
        logs.Add(new(message, stackTrace, type));
    }

    /// <summary>The newest first; with "Collapse" on, a run of equal ones only once.</summary>
    public IEnumerable<Log> Shown(bool collapse) => logs.Index()
        .Where(entry => !collapse || entry.Index == 0 || entry.Item.message != logs[entry.Index - 1].message).Select(entry => entry.Item).Reverse();

    protected override void Update()
    {
        if (Input.WentDown(toggleKey)) show = !show;
        if (!show) return;
        var screen = DebugGui.Screen;
        DebugGui.Window(123456, Title, new(margin, margin, screen.X - margin * 2, screen.Y - margin * 2), ConsoleWindow);
    }

    void ConsoleWindow()
    {
        scrollPosition = DebugGui.Scroll(scrollPosition, () =>
        {
            foreach (var log in Shown(collapse))
            {
                DebugGui.Color = logTypeColors[log.type];
                if (log.type == LogType.Error && log.stackTrace != "") DebugGui.Label(log.stackTrace);
                DebugGui.Label(log.message);
            }
        });
        DebugGui.Color = Color.White;
        DebugGui.Row(() =>
        {
            if (DebugGui.Button(clearLabel.Text, clearLabel.Tip)) logs.Clear();
            if (DebugGui.Button(closeLabel.Text, closeLabel.Tip)) show = !show;
            collapse = DebugGui.Toggle(collapse, collapseLabel.Text, collapseLabel.Tip);
            DebugGui.Label(DebugGui.Tip);
        });
    }
}

/// <summary>The whole log as one text, always in sight.</summary>
public class BuildConsoleLog : LogScreen
{
    const int Margin = 100, Longest = 20_000;

    public string myLog { get; private set; } = "";
    float scrollPosition;

    protected override void HandleLog(string logString, string stackTrace, LogType type)
    {
        myLog += $"\n [{type}] : {logString}";
        if (type == LogType.Exception) myLog += "\n" + stackTrace;
        // The whole of it is laid out anew with each entry.
        if (myLog.Length > Longest) myLog = myLog[^Longest..];
    }

    protected override void Update()
    {
        var screen = DebugGui.Screen;
        DebugGui.Window(1, "", new(0, 0, screen.X - Margin, screen.Y - Margin),
            () => scrollPosition = DebugGui.Scroll(scrollPosition, () => DebugGui.Label(myLog)));
    }
}
