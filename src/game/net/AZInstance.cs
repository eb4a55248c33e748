using Engine;

namespace AzureClient;

/// <summary>
/// Queues requests, sends one at a time, and ends each exactly once: with its reply or with a time-out. All of it happens on the game's
/// thread, in <see cref="ProcessQueues"/>.
/// </summary>
public sealed partial class AZInstance
{
    static readonly Dictionary<string, AZInstance> Instances = [];

    readonly Random _random = new((int)Time.UtcNow.Ticks);
    readonly Queue<AZRequest> _sendQueue = [];
    readonly Queue<Action> _requestedActions = [];
    // The first is the one that sends. It is replaced now and then, so that a request without an answer does not hold up the others for long.
    readonly List<AzureConnection> _connections = [];
    bool _paused, _ready;
    long _requestCounter, _nextReconnect;
    int _currAttemptConnection;
    AzureTimer? _timer;

    public AZInstance(string name)
    {
        Name = name;
        Instances.Add(name, this);
    }

    public static AZInstance GetInstance(string name) => Instances.GetValueOrDefault(name) ?? new(name);
    public static IEnumerable<AZInstance> AllInstances => Instances.Values;

    /// <summary>Ticks since the start. Deadlines do not move when the machine's clock is set.</summary>
    public static long Now => (long)(Time.RealNow * TimeSpan.TicksPerSecond);

    public string Name { get; }
    public IAZPlatform? AZPlatform { get; set; }
    public bool TraceMessages { get; set; }
    public Action<bool>? GameSparksAvailable { get; set; }
    /// <summary>Hears the user id of each login.</summary>
    public Action<string>? GameSparksAuthenticated { get; set; }
    public Func<string, string>? OnGameSparksNonce { get; set; }
    /// <summary>Hears the id of each request for whose booking the back end awaits a receipt, when its callback has run.</summary>
    public Action<string>? Booked { get; set; }

    public bool Available => _ready;
    public bool Authenticated => _ready && AZPlatform?.AuthToken is not (null or "0");
    public int RequestQueueCount => _sendQueue.Count;

    // In milliseconds. A value that makes no sense gives the usual one.
    public int RetryBase { get; set => field = value < 1 ? AZ.RetryBase : value; } = AZ.RetryBase;
    public int RetryMax { get; set => field = value > RetryBase ? value : AZ.RetryMax; } = AZ.RetryMax;
    public int RequestTimeout { get => field < 1 ? AZ.RequestTimeout : field; set; }
    public int HandshakeOffset { get; set => field = value < 1 ? AZ.HandshakeOffset : value; } = AZ.HandshakeOffset;

    public void Initialise(IAZPlatform platform)
    {
        AZPlatform = platform;
        _paused = false;
        DurableQueueRunning = true;
        _currAttemptConnection = 1;
        NewConnection();
    }

    public void Send(AZRequest request) => RequestAction(() =>
    {
        if (request.Durable)
        {
            _persistantQueue.Add(request.AddString("requestId", "d_" + NextRequestId()));
            return;
        }
        if (_connections.Count == 0) NewConnection();
        request.WaitForResponseTicks = After(request.GetResponseTimeout());
        _sendQueue.Enqueue(request);
    });

    /// <summary>Nothing is sent any more until <see cref="Reconnect"/>; what waits runs into its time-out.</summary>
    public void Disconnect()
    {
        _paused = true;
        RequestAction(Stop);
    }

    public void Reconnect()
    {
        _nextReconnect = 0;
        _paused = false;
        RequestAction(ConnectIfRequired);
    }

    /// <summary>Forgets the login.</summary>
    public void Reset() => RequestAction(() =>
    {
        Stop();
        Post(() => (AZPlatform!.AuthToken, AZPlatform.UserId) = ("0", ""));
        ConnectIfRequired();
    });

    public void ShutDown(Action? onDone)
    {
        Instances.Remove(Name);
        _timer?.Stop();
        if (AZPlatform == null) return;
        _paused = true;
        Stop();
        onDone?.Invoke();
    }

    /// <summary>For a platform that does not call <see cref="ProcessQueues"/> itself: a timer does it from now on.</summary>
    public void InitAllTimers()
    {
        const int Interval = 16;
        _timer?.Stop();
        _timer = AZPlatform!.GetTimer();
        _timer.Initialize(Interval, ProcessQueues);
    }

    public void ProcessQueues()
    {
        if (AZPlatform == null) return;
        while (_requestedActions.TryDequeue(out var action)) Guard.Run(action);
        ConnectIfRequired();
        TrimOldConnections();
        ProcessPersistantQueue();
        ProcessSendQueue();
        ProcessPendingQueue();
    }

    public void Log(string message)
    {
        if (TraceMessages) AZPlatform?.DebugMsg(message);
    }

    internal void RequestAction(Action action) => _requestedActions.Enqueue(action);
    internal void Post(Action action) => AZPlatform!.ExecuteOnMainThread(action);
    internal string NextRequestId() => $"{Time.UtcNow.Ticks}_{_requestCounter++}";

    internal static long After(long milliseconds) => Now + milliseconds * TimeSpan.TicksPerMillisecond;

    int SleepPeriod(int attempt) => _random.Next((int)Math.Min(RetryMax, (long)RetryBase << Math.Min(attempt, 17)));

    void Stop()
    {
        foreach (var connection in _connections) connection.Stop();
        setAvailability(false);
    }

    void setAvailability(bool avail)
    {
        if (_ready == avail) return;
        _ready = avail;
        if (GameSparksAvailable is { } told) Post(() => told(avail));
    }

    void ConnectIfRequired()
    {
        if (_nextReconnect > Now) return;
        // One that waits for nothing is as good as new.
        if (_connections is [{ Stopped: false, PendingRequestCount: 0 }, ..]) CalcNewReconnectionTimeout();
        else if (_connections is [{ Stopped: false } current, ..]) current.Stop();
        else NewConnection();
    }

    void NewConnection()
    {
        if (_paused) return;
        _connections.Insert(0, new(this, AZPlatform!));
        CalcNewReconnectionTimeout();
    }

    void CalcNewReconnectionTimeout() => _nextReconnect = After(SleepPeriod(_currAttemptConnection++) + HandshakeOffset);

    void TrimOldConnections()
    {
        if (_connections.RemoveAll(static connection => connection is { Stopped: true, PendingRequestCount: 0 }) > 0) Log("REMOVING CONNECTION");
    }

    void ProcessSendQueue()
    {
        // A request with a short limit does not wait for the one before it to run out.
        for (int n = _sendQueue.Count; n > 0; n--)
        {
            var request = _sendQueue.Dequeue();
            if (request.WaitForResponseTicks < Now) request.Complete(this, AzureConnection.TimeoutReply(null));
            else _sendQueue.Enqueue(request);
        }
        if (_connections is [{ Stopped: false, IsExchanging: false } current, ..] && _sendQueue.TryDequeue(out var next))
            _ = current.SendImmediate(next);
    }

    void ProcessPendingQueue()
    {
        foreach (var connection in _connections)
        {
            while (connection.Overdue() is { } id) ProcessReceivedResponse(AzureConnection.TimeoutReply(id), connection);
        }
    }
}
