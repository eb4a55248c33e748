using System.Text;
using AzureClient;
using Engine;
using R3;

/// <summary>A detail of an analytics event.</summary>
public readonly record struct Parameter(string Name, object? Value);

/// <summary>
/// Where analytics and game logs end: the newest records, one JSON object a line, in a file of the player's folder.
/// Nothing leaves the machine.
/// </summary>
public class AnalyticsJournal : Singleton<AnalyticsJournal>
{
    public const string FileName = "analytics.log";
    public const int MostLines = 1000;

    static readonly TimeSpan SavePause = TimeSpan.FromSeconds(30);
    /// <summary>A detail whose name holds one of these is never written.</summary>
    static readonly string[] SecretWords = ["token", "receip", "password", "signature"];

    readonly Queue<string> lines = [];
    Task saving = Task.CompletedTask;
    bool changed;

    /// <summary>Oldest first.</summary>
    public IReadOnlyCollection<string> Lines => lines;

    protected override void Begin()
    {
        Load();
        LogEvent.SubscribeGameLog(WriteGameLog, Object);
        LogEvent.SubscribeStackLog(WriteGameLog, Object);
        Observable.Interval(SavePause).Subscribe(_ => Save()).AddTo(this);
    }

    protected override void OnQuit() => Save().Wait();

    public static void Write(string kind, string name, IEnumerable<Parameter> parameters)
    {
        if (Instance == null) return;
        var details = new AZRequestData();
        foreach (var each in parameters.Where(each => !IsSecret(each.Name))) details.Add(each.Name, each.Value);
        var record = new AZRequestData().AddString("at", $"{Time.UtcNow:s}Z").AddString(kind, name);
        Instance.Keep(record.AddObject("details", details).JSON);
        Instance.changed = true;
    }

    static bool IsSecret(string name) =>
        SecretWords.Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase));

    static void WriteGameLog(AZData log) => Write("log", log.GetString("type") ?? "",
        log.BaseData.Where(entry => entry.Key != "type").Select(entry => new Parameter(entry.Key, entry.Value)));

    void Keep(string line)
    {
        lines.Enqueue(line);
        if (lines.Count > MostLines) lines.Dequeue();
    }

    void Load() => OnDisk(() =>
    {
        string earlier = Encoding.UTF8.GetString(Storage.Load(FileName) ?? []);
        foreach (string line in earlier.Split('\n', StringSplitOptions.RemoveEmptyEntries)) Keep(line);
    });

    Task Save()
    {
        if (!changed) return saving;
        changed = false;
        string[] kept = [.. lines];
        return saving = saving.ContinueWith(
            _ => OnDisk(() => Storage.Save(FileName, Encoding.UTF8.GetBytes(string.Join('\n', kept) + '\n'))),
            TaskScheduler.Default);
    }

    // The game plays on without its journal.
    static void OnDisk(Action work)
    {
        try { work(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Error(e, FileName); }
    }
}
