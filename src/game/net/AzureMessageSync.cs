using AzureClient;
using Engine;
using LogEventSystem;
using R3;

/// <summary>
/// Asks the back end for the player's messages, on a timer once the town stands and whenever somebody publishes MESSAGE_SYNC, and hands
/// each to <see cref="ScriptMessage"/>'s listeners. Waiting log records ride along.
/// </summary>
public class AzureMessageSync : Component
{
    const int LogRecords = 10, ForcedLookBack = 10_000;

    /// <summary>Seconds between polls, unless a reply names another pause.</summary>
    public int initInterval = 30;
    public int count = 10;

    /// <summary>Whether the last poll was, if there was one: the surest sign of an outage, also while nothing is saved.</summary>
    public static bool IsAnswered { get; private set; } = true;

    bool run, polling, wanted;
    int interval, failures;
    /// <summary>Epoch milliseconds of the newest message so far.</summary>
    long lastSyncTime;
    IDisposable? observer;

    protected override void Start()
    {
        interval = initInterval;
        GameEvent.onLoadComplete.Subscribe(_ => run = true).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.MESSAGE_SYNC).Subscribe(_ => Force()).AddTo(this);
        Arm(interval);
    }

    protected override void OnDestroy() => observer?.Dispose();

    void Arm(int seconds)
    {
        observer?.Dispose();
        observer = Observable.Interval(TimeSpan.FromSeconds(seconds)).Where(_ => run && TOWN.SceneTown.done).Subscribe(_ =>
        {
            if (lastSyncTime == 0) lastSyncTime = SyncTimeControl.Instance.epoch_now;
            if (lastSyncTime != 0) Poll();
        });
    }

    void Force()
    {
        if (lastSyncTime == 0) lastSyncTime = SyncTimeControl.Instance.epoch_now - ForcedLookBack;
        // Two polls with one lastSyncTime would bring the same messages twice.
        if (polling) wanted = true;
        else Poll();
    }

    void Poll()
    {
        observer?.Dispose();
        polling = true;
        wanted = false;
        var records = new List<AZData>();
        while (records.Count < LogRecords && StackLogEvent.stack.TryDequeue(out var record)) records.Add(record);
        new LogEventRequest().SetEventKey("MESSAGE_SYNC")
            .SetEventAttribute("playerID", GameSparksContents.Instance.auth.token)
            .SetEventAttribute("count", count)
            .SetEventAttribute("lastSyncTime", lastSyncTime)
            .SetEventAttribute("__logStack", records)
            .Send(reply =>
            {
                polling = false;
                if (this == null) return;
                IsAnswered = !reply.HasErrors;
                if (reply.HasErrors) Retry(records);
                else Deliver(reply.ScriptData ?? new());
            });
    }

    void Retry(List<AZData> records)
    {
        AZData[] waiting = [.. records, .. StackLogEvent.stack];
        StackLogEvent.stack.Clear();
        foreach (var record in waiting) StackLogEvent.stack.Enqueue(record);
        Arm(Math.Min(2 << Math.Min(failures++, 5), 60));
    }

    void Deliver(AZData reply)
    {
        failures = 0;
        interval = reply.GetDouble("interval") is >= 1 and <= 3600 ? reply.GetInt("interval")!.Value : initInterval;
        Arm(interval);
        var messages = reply.GetGSDataList("messageList")?.ConvertAll(record => new ScriptMessage(record)) ?? [];
        foreach (var message in messages) lastSyncTime = Math.Max(lastSyncTime, message.When ?? 0);
        foreach (var message in messages) message.NotifyListeners();
        if (wanted) Poll();
    }
}
