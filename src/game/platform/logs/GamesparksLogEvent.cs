using AzureClient;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace LogEventSystem;

/// <summary>
/// Sends the game logs to the back end in batches, and writes one itself for each change of cash that nobody reports.
/// </summary>
public class GamesparksLogEvent : LogEventBase
{
    const string Unknown = "Unknown";
    const int GameLogs = 1;

    static IDisposable? bufferTimer, observerTimer, gameEventReceiver;

    /// <summary>A batch leaves after so many seconds without a new log.</summary>
    public float cooldownTime = 1;
    /// <summary>So many milliseconds a change of cash waits for its log.</summary>
    public int observer_send_delay = 1000;
    public bool isDebugMode, isObtain_for_test = true;
    public int count_for_test = 1;

    readonly List<AZData> buffer = [];
    readonly List<ObserverItem> observer_items = [];
    double logRecivedTime;

    public record struct ObserverItem(GameEvent.BEHAVIOUR behaviour, int count, int total, long ts);

    public double NOW => Time.Now;
    public bool BufferTimerIsActived => bufferTimer != null;

    protected override void Start()
    {
        InitObserver();
        InitTimer();
    }

    protected override void OnDestroy()
    {
        bufferTimer?.Dispose();
        observerTimer?.Dispose();
        gameEventReceiver?.Dispose();
        bufferTimer = observerTimer = gameEventReceiver = null;
    }

    public override void AddLogListener() => LogEvent.SubscribeGameLog(OnRecivedGameLog, Object);

    public void InitForDebug()
    {
        AddLogListener();
        InitTimer();
    }

    public void TestGameEventSender()
    {
        const int cash = (int)KZMType.BlueStone;
        GameEvent.Publish(AssetHelper.GetBehaviour(cash, isObtain_for_test), cash, count_for_test);
    }

    void InitObserver() =>
        gameEventReceiver ??= GameEvent.Receive(CASH_OBTAIN, CASH_USE)
            .Where(change => change.count > 0).Subscribe(Watch);

    void InitTimer()
    {
        bufferTimer ??= Observable.EveryUpdate().Where(_ => buffer.Count > 0).Subscribe(_ => FlushWhenQuiet());
        observerTimer ??= Observable.Timer(TimeSpan.Zero, TimeSpan.FromSeconds(1)).Subscribe(_ => LogUnreported());
    }

    void Watch(GameEvent change) => observer_items.Add(
        new(change.behaviour, change.count, USER.User.me.info.Cash, SyncTimeControl.Instance.epoch_now));

    public void OnRecivedGameLog(AZData data)
    {
        if (data.GetString("type") is { Length: > 0 } type && data.GetString("event") != Unknown)
        {
            var behaviour = type == nameof(CASH_USE) ? CASH_USE : CASH_OBTAIN;
            long count = data.GetNumberOrDefault("count");
            int reported = observer_items.FindIndex(item => item.behaviour == behaviour && item.count == count);
            if (reported >= 0) observer_items.RemoveAt(reported);
        }
        logRecivedTime = NOW;
        buffer.Add(data);
    }

    void FlushWhenQuiet()
    {
        if (NOW - logRecivedTime <= cooldownTime) return;
        new LogEventRequest().SetEventKey("LOG_SEND")
            .SetEventAttribute("playerID", UserHelper.GetID())
            .SetEventAttribute("list", buffer.ToList())
            .SetEventAttribute("logType", GameLogs)
            .Send(null);
        buffer.Clear();
    }

    void LogUnreported()
    {
        long due = SyncTimeControl.Instance.epoch_now - observer_send_delay;
        while (observer_items is [var oldest, ..] && oldest.ts <= due)
        {
            observer_items.RemoveAt(0);
            LogEvent.GetGameLogItem().AddString("type", $"{oldest.behaviour}")
                .AddString("event", Unknown).AddString("class", Unknown)
                .AddNumber("count", oldest.count).AddNumber("total", oldest.total).AddNumber("ts", oldest.ts).AddID(-1)
                .Send(immediate: true);
        }
    }
}
