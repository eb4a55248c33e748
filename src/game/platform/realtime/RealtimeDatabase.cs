using AzureClient;
using Engine;

/// <summary>
/// The tree of the back end in which chats lie. Entries stand below paths, in the order of their times, and who
/// watches a path hears of each change. It has a line to the back end of its own, so that neither the game nor the chat
/// waits for the other. All answers come on the game's thread.
/// </summary>
public class RealtimeDatabase : Singleton<RealtimeDatabase>
{
    public enum CHANGE { ADDED, CHANGED, REMOVED }

    public readonly record struct CHILD(string Key, AZData Value);

    /// <summary>Seconds between two looks at a path.</summary>
    public const float Often = 2, Seldom = 10, OnlyAfterCalls = float.PositiveInfinity;

    const string EventKey = "TREE";

    readonly List<Watch> _watches = [];
    AZInstance? _line;
    bool _asking;
    double _asked;
    /// <summary>When it asks at the latest, whatever its watches want.</summary>
    double _due = double.PositiveInfinity;

    public sealed class Watch(RealtimeDatabase database, string path, int last, Action<CHANGE, CHILD> told) : IDisposable
    {
        public string Path => path;
        public int Last => last;
        /// <summary>Null until what is there already has been told.</summary>
        internal long? Since { get; set; }
        /// <summary>The longest that a change may go unnoticed.</summary>
        public float Pause { get; set; } = Seldom;

        internal void Tell(CHANGE change, CHILD child) => Guard.Run(() => told(change, child));
        public void Dispose() => database._watches.Remove(this);
    }

    protected override void Begin() => _line = AZInstance.GetInstance("chat");
    protected override void OnDestroy() => _line?.ShutDown(null);

    protected override void Update()
    {
        if (AZ.Platform is not { } platform) return;
        if (_line!.AZPlatform == null) _line.Initialise(platform);
        _line.ProcessQueues();
        if (_asking || _watches.Count == 0) return;
        float pause = OnlyAfterCalls;
        foreach (var watch in _watches) pause = Math.Min(pause, watch.Since == null ? 0 : watch.Pause);
        if (Time.RealNow >= Math.Min(_asked + pause, _due)) AskForChanges();
    }

    /// <summary>Has the next frame look for changes.</summary>
    public void Hurry() => _due = 0;

    /// <param name="last">How many of the entries that are there already are told first, as added.</param>
    public Watch Listen(string path, int last, Action<CHANGE, CHILD> told)
    {
        var watch = new Watch(this, path, last, told);
        _watches.Add(watch);
        return watch;
    }

    /// <summary>Reads the last entries whose times lie between two, both included.</summary>
    /// <param name="done">Gets null when the back end has not answered.</param>
    public void Read(string path, Action<List<CHILD>?> done, long start = 0, long end = long.MaxValue, int? last = null, int patience = 0)
    {
        var request = Request(EventKey, "query").SetEventAttribute("path", path)
            .SetEventAttribute("start_at", start).SetEventAttribute("end_at", end);
        if (last is { } limit) request.SetEventAttribute("last", limit);
        Send(request, reply => done(reply.HasErrors ? null : [.. List(reply, "list").Select(Child)]), patience);
    }

    /// <summary>Adds an entry. The back end names its key, its time and its author.</summary>
    /// <param name="failed">Runs when it has not taken the entry.</param>
    public void Push(string path, AZData value, Action<LogEventResponse>? failed = null) => Send(
        Request(EventKey, "push").SetEventAttribute("path", path).SetEventAttribute("value", value), reply =>
        {
            if (reply.HasErrors) failed?.Invoke(reply);
            Hurry();
        }, NetworkHelper.Patience);

    /// <summary>Has the back end do something to the tree; the effect is seen by who watches it.</summary>
    /// <param name="failed">Runs when no answer has come; it may have been done all the same.</param>
    public void Call(string function, AZData attributes, Action? failed = null)
    {
        var request = Request(function);
        foreach (var (name, value) in attributes.BaseData)
        {
            if (value is string text) request.SetEventAttribute(name, text);
            else if (attributes.GetObject(name) is { } data) request.SetEventAttribute(name, data);
            else request.SetEventAttribute(name, Convert.ToInt64(value));
        }
        Send(request, reply =>
        {
            if (reply.HasErrors) failed?.Invoke();
            Hurry();
        }, NetworkHelper.Patience);
    }

    LogEventRequest Request(string key, string? operation = null)
    {
        var request = new LogEventRequest(_line).SetEventKey(key);
        return operation == null ? request : request.SetEventAttribute("operator", operation);
    }

    // Both lines count their requests together: the back end takes no number twice.
    static void Send(LogEventRequest request, Action<LogEventResponse> done, int patience = 0) =>
        request.SetEventAttribute("requestId", AZ.Instance.NextRequestId()).Send(done, patience);

    void AskForChanges()
    {
        _asking = true;
        _asked = Time.RealNow;
        _due = double.PositiveInfinity;
        Watch[] asked = [.. _watches];
        var list = asked.Select(watch => (AZData)new AZRequestData()
            .AddString("path", watch.Path).Add("since", watch.Since).AddNumber("last", watch.Last)).ToList();
        Send(Request(EventKey, "watch").SetEventAttribute("list", list), reply =>
        {
            _asking = false;
            if (reply.HasErrors)
            {
                _due = Math.Min(_due, Time.RealNow + Seldom);
                return;
            }
            foreach (var watch in asked) watch.Since = reply.ScriptData!.GetLong("seq");
            foreach (var change in List(reply, "changes")) Tell(asked, change);
        });
    }

    void Tell(Watch[] asked, AZData change)
    {
        var kind = Enum.Parse<CHANGE>(change.GetString("kind")!, ignoreCase: true);
        foreach (var watch in asked)
            if (watch.Path == change.GetString("path") && _watches.Contains(watch)) watch.Tell(kind, Child(change));
    }

    static List<AZData> List(LogEventResponse reply, string name) => reply.ScriptData?.GetGSDataList(name) ?? [];
    static CHILD Child(AZData entry) => new(entry.GetString("key")!, entry.GetObject("value")!);
}
