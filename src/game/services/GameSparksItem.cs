using AzureClient;
using Engine;
using R3;

/// <summary>
/// The online service of one feature. It has one request under way at a time, hears every polled message, and follows the change of day
/// once it has loaded. An override of Init, Awake, LateUpdate or OnDestroy calls the base; one of Start does if the service follows the day.
/// </summary>
public class GameSparksItem : Component
{
    public enum STATE { NONE, WAIT, RUNNING }

    [Runtime] public STATE state;
    /// <summary>The start fails while a service that it walks ends its load without this.</summary>
    [Runtime] public bool IsLoadComplete;
    /// <summary>Whether the wait mark shows during a request.</summary>
    [Runtime] public bool IsUseLock = true;
    [Runtime] public bool IsAfterLoadCompleteForVisitTown = true;

    [Runtime] public STATE State { get => state; set => state = value; }

    /// <summary>How many requests have begun.</summary>
    int _begun;
    /// <summary>The wait marks that have been shown and not hidden yet.</summary>
    int _marks;
    /// <summary>What the game will ask when the request that is under way has ended.</summary>
    readonly Queue<Action> _turns = [];

    public bool IsWait() => state == STATE.WAIT && _turns.Count == 0;
    public virtual STATE GetState() => state;
    public virtual int GetProgressValue() => 1;

    public virtual void Init()
    {
        state = STATE.WAIT;
        _turns.Clear();
    }

    /// <summary>A service with nothing to fetch is complete at once.</summary>
    public virtual void Load() => (state, IsLoadComplete) = (STATE.WAIT, true);

    public virtual void Begin()
    {
        _begun++;
        state = STATE.RUNNING;
        NetWaitActive(true);
    }

    public virtual void End()
    {
        state = STATE.WAIT;
        NetWaitActive(false);
    }

    public virtual void DayRefresh() { }
    public virtual void DayRefreshUtc() { }
    public virtual void GetMessages(ScriptMessage message) { }

    /// <summary>
    /// For what the player does: sends a request between <see cref="Begin"/> and <see cref="End"/>. The callback hears errors and time-outs too.
    /// </summary>
    /// <returns>False when the service is busy, as after a double click: nothing is sent, and the callback never runs.</returns>
    protected bool Send<T>(T request, Action<LogEventResponse> answered) where T : AZTypedRequest<T, LogEventResponse>
    {
        if (!IsWait() || !NetworkHelper.Available()) return false;
        Exchange(request, answered);
        return true;
    }

    /// <summary>For what the game asks by itself: while another request is under way, it waits its turn. Without a network nothing happens.</summary>
    /// <param name="stands">Asked when its turn has come: false, and it is not sent.</param>
    protected void SendInTurn<T>(T request, Action<LogEventResponse> answered, Func<bool>? stands = null) where T : AZTypedRequest<T, LogEventResponse>
    {
        if (!NetworkHelper.Available()) return;
        if (state == STATE.RUNNING || _turns.Count > 0) _turns.Enqueue(() =>
        {
            if (stands == null || stands()) Exchange(request, answered);
        });
        else Exchange(request, answered);
    }

    void Exchange<T>(T request, Action<LogEventResponse> answered) where T : AZTypedRequest<T, LogEventResponse>
    {
        Begin();
        request.Send(reply =>
        {
            End();
            answered(reply);
        }, NetworkHelper.Patience);
    }

    protected override void LateUpdate()
    {
        if (state != STATE.RUNNING && _turns.TryDequeue(out var ask)) ask();
    }

    /// <summary>
    /// For what an open page asks by itself. The player's own requests go out meanwhile; the answer is then older than theirs, and is dropped.
    /// </summary>
    protected void Look(LogEventRequest request, Action<AZData> answered)
    {
        if (!IsWait() || !NetworkHelper.Available()) return;
        int begun = _begun;
        request.Send(reply =>
        {
            if (!reply.HasErrors && begun == _begun) answered(reply.ScriptData ?? new());
        }, NetworkHelper.Patience);
    }

    /// <summary>Shows what is held, also without a connection, and then once more as it is by now.</summary>
    /// <param name="show">The player may have gone on to something else when it runs again.</param>
    protected void ShowAndLook(LogEventRequest request, Action<AZData> read, Action show)
    {
        show();
        Look(request, reply =>
        {
            read(reply);
            show();
        });
    }

    /// <summary>Sends behind a screen that takes no input; see <see cref="Send"/>.</summary>
    protected bool SendBlocking(LogEventRequest request, float spinnerAfter, Action<LogEventResponse> answered, bool dimmed = false)
    {
        if (!IsWait() || !NetworkHelper.Available()) return false;
        NetBlockOn(dimmed ? 1 : 0, spinnerAfter);
        return Send(request, reply =>
        {
            NetBlockOff();
            answered(reply);
        });
    }

    public void NetWaitActive(bool isActive)
    {
        if (NetWait.Instance == null) return;
        if (isActive && IsUseLock)
        {
            _marks++;
            NetWait.Instance.Show(NetWait.Unnoticed);
        }
        // A later request may have changed whether one shows.
        else if (!isActive && _marks > 0)
        {
            _marks--;
            NetWait.Instance.Hide();
        }
    }

    public static void NetBlockOn(int type, float wait)
    {
        if (NetBlock.Instance != null) NetBlock.Instance.Show(type, wait, 0);
    }

    public static void NetBlockOff()
    {
        if (NetBlock.Instance != null) NetBlock.Instance.Hide();
    }

    public static void Notice(string message) => UIToast.Message(message);

    /// <summary>Says why something cannot be done again today, and when the server's next day begins.</summary>
    public static void NotToday(string key) => Notice(
        $"{Localization.Get(key)} {Localization.Get("904 Renews in")} {StringUtility.toTime(SyncTimeControl.Calendar.LeftOfDay)}");

    protected override void Awake() => ScriptMessage.Listener += GetMessages;
    protected override void OnDestroy() => ScriptMessage.Listener -= GetMessages;

    protected override void Start()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.DAY_REFRESH).Where(_ => IsLoadComplete).Subscribe(_ => DayRefresh()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.DAY_REFRESH_UTC).Where(_ => IsLoadComplete).Subscribe(_ => DayRefreshUtc()).AddTo(this);
    }
}
