using AzureClient;
using Engine;
using R3;
using USER;
using static Common.ChangePackets;

/// <summary>
/// The cloud save: queues the change packets of the player's record and sends them in batches, one at a time. Each batch holds everything
/// that has changed up to then, so that whoever loses the game at any moment finds a deed stored whole or not at all. A packet leaves the
/// queue only when the answer to a batch that held it says so.
/// </summary>
public partial class GameSparksSave : Component
{
    /// <summary>
    /// Of more elements the whole parts are sent. A much longer batch would be stored in pieces, and when it is repeated, maybe by the next
    /// start, the back end would no longer know the first of them again.
    /// </summary>
    const int MostElements = Remembered;
    /// <summary>Seconds. A pause begins anew with each press, but whoever clicks without rest is saved all the same.</summary>
    const float CheckPause = .5f, LongestPause = 5;
    const float SlowAnswer = 2, TroubleAfter = 3;

    /// <summary>Not yet acknowledged, oldest first.</summary>
    public readonly List<IData> queue = [];

    /// <summary>Claims whose receipts are not in the queue yet.</summary>
    readonly List<string> booked = [];

    /// <summary>The batch that is under way. The client ends every request, with its reply or its time-out.</summary>
    List<IData>? requests;
    bool flush;
    float wait_time;
    double _checked;
    /// <summary>When the first batch that has failed since the last good answer was sent, in game time. One that is only slow may still be stored.</summary>
    double? failing_since;

    /// <summary>The back end has ended this game's session: another one has signed in as the same player.</summary>
    public readonly Subject<int> onDenied = new();

    /// <summary>The back end has refused the last batch, since the record would have no room for it.</summary>
    public bool IsTooLarge { get; private set; }

    /// <summary>The key of the text that says why changes wait.</summary>
    public string Trouble => IsLosing ? "save.failing" : IsTooLarge ? "save.too_large" : "net.offline";

    /// <summary>Saves fail, and not just for a moment.</summary>
    public bool IsTroubled => Time.Now - failing_since > TroubleAfter;

    public bool IsWorking() => requests != null;
    public bool HasPurchaseInfo() => queue.Exists(static packet => packet.GetString("Key") is "USER_Info" or "USER_Barn" or "USER_Building");

    protected override void Start()
    {
        Archive.Instance.onUserSet.Subscribe(InsertLocalStorage).AddTo(this);
        Archive.Instance.onFlush.Subscribe(_ => (flush, wait_time) = (true, 0)).AddTo(this);
        Window.Closing = MayClose;
        AZ.Instance.Booked = request => Receipt([request]);
    }

    /// <summary>Queues a packet, in place of older ones for the same part or element.</summary>
    public void InsertLocalStorage(IData packet)
    {
        var (key, type, hash) = Identity(packet);
        if (type == WholePart) queue.RemoveAll(older => older.GetString("Key") == key);
        else if (type is Property or ListOperation && hash != null) queue.RemoveAll(older => Identity(older) == (key, type, hash));
        // A building goes on writing into its record. While this waits, be it behind another request, it must not run ahead of the other parts.
        queue.Add(new GameSparksData(packet.toJSON()));

        static (string, int, long?) Identity(IData packet) => (packet.GetString("Key"), packet.GetInt("Type") ?? 0, packet.GetLong("Hash"));
    }

    /// <summary>
    /// Tells the back end that what it granted under these names has been booked. The receipt travels in one batch with
    /// the changed parts. Of what is never receipted, the next start pays the prices and finds the rewards in the mailbox.
    /// </summary>
    public void Receipt(IEnumerable<string> claims)
    {
        booked.AddRange(claims);
        SaveNow();
    }

    /// <summary>While the parts are held back, as in a stage of the story, their receipts wait with them.</summary>
    void QueueReceipts()
    {
        if (!Archive.Instance.Run) return;
        foreach (var claim in booked)
            queue.Add(new GameSparksData().AddString("Key", ReceiptKey).AddString("Data", claim));
        booked.Clear();
    }

    public void RemoveLocalStorage(IData packet) => queue.Remove(packet);

    public void RemoveAllLocalStorage()
    {
        queue.Clear();
        failing_since = null;
        kept = true;        // an earlier run may have left a file that has not been read yet
        Keep();
    }

    protected override void LateUpdate()
    {
        if (booked.Count > 0 && Archive.Instance.Run) SaveNow();
        // What was to be saved with this frame must not wait for the next, in which a stage of the story may begin.
        if (flush) Gather();
        if (IsWorking()) return;
        bool rests = !InputControl.GetButton(0) || flush || Time.Now - _checked > LongestPause;
        wait_time = rests ? wait_time - Time.Delta : CheckPause;
        if (wait_time > 0 || !(flush || Archive.Instance.Run) || !NetworkHelper.Available()) return;
        if (flush || !NetRequestDelay.IsTure) SendRequets();
        (wait_time, _checked) = (CheckPause, Time.Now);
    }

    /// <summary>Queues everything that has changed.</summary>
    void Gather()
    {
        Archive.Instance.Scan();
        if (queue.Count > MostElements) QueueWholeParts(queue);
        // The tracker gives the counter of buildings only when asked, and only once.
        if (Archive.Instance.Run && Archive.Instance.TownInstanceIDMakePacket(User.me.town2) is { } counter) InsertLocalStorage(counter);
        QueueReceipts();
    }

    /// <summary>In place of these packets.</summary>
    static void QueueWholeParts(List<IData> packets)
    {
        if (!Archive.Instance.Run) return;
        foreach (var packet in packets) User.me.Find(packet.GetString("Key"))?.isChanged = true;
        Archive.Instance.Scan();
    }

    void SendRequets()
    {
        Gather();
        flush = false;
        if (queue.Count > 0) SendBatch([.. queue]);
    }

    void SendBatch(List<IData> taken)
    {
        requests = [.. taken];
        Archive.Instance.pre_sendrequest.OnNext(requests);
        // Should the game end before it hears that this batch is stored, the next start puts the file over it.
        if (kept) Keep();
        long sent = AZInstance.Now;
        var data = new GameSparksData();
        data.AddDataList("list", requests).AddString("_auth_token", GameSparksHelpers.GetPlayerID());
        GameSparksHelpers.Request("USER_SET").SetEventAttribute("Data", data.Data)
            .Send(reply => Answered(taken, reply, sent), NetworkHelper.Patience);
    }

    void Answered(List<IData> taken, LogEventResponse reply, long sent)
    {
        requests = null;
        IsTooLarge = reply.ErrorWord() == "too_large";
        float seconds = (float)TimeSpan.FromTicks(AZInstance.Now - sent).TotalSeconds;
        if (seconds >= SlowAnswer) LogEventHelper.EventResponseTimeout("USER_SET", seconds);
        if (reply.HasErrors)
        {
            failing_since ??= Time.Now - seconds;
            Failed(taken, reply);
            return;
        }
        failing_since = null;
        GameSparksClockSync.Hear(reply, sent);
        foreach (var (packet, result) in taken.Zip(reply.ScriptData?.GetObjectList("results") ?? []))
            if (result is IDictionary<string, object?> members && new AZData(members).GetInt("code") == 0) RemoveLocalStorage(packet);
        if (queue.Count == 0) NetRequestDelay.ResetTime();
        if (!kept && !IsLosing) return;
        if (queue.Count > 0) Gather();
        Keep();
    }

    void Failed(List<IData> taken, LogEventResponse reply)
    {
        // The batch may have been stored, and the back end recognises only so many repeated packets: the whole parts settle it.
        QueueWholeParts(taken);
        Gather();
        Keep();
        if (reply.ErrorWord() == "denied") onDenied.OnNext(0);
    }

    /// <summary>Tells the back end that a player has come back after a long time, and takes over what it has noted.</summary>
    public void OnReturnInfoUpdate(bool reset) => BeginReturn("set", reset);

    /// <summary>For tests: the return begins anew.</summary>
    public void OnReturnInfotestUpdate(bool reset) => BeginReturn("reset", reset);

    /// <summary>For tests: at the next start the player was last here so many days from now. A back end for players refuses that.</summary>
    public void OnReturnTimeUpdate(int day) =>
        TellReturn("set_lastseen", new AZRequestData().AddNumber("time", SyncTimeControl.Instance.Epoch + day * TimeControl.echoTickPerDay));

    static void BeginReturn(string op, bool reset) => TellReturn(op, new AZRequestData()
        .AddNumber("begin", SyncTimeControl.Instance.Epoch).AddNumber("rank", UserHelper.GetRank()).AddBoolean("reset", reset));

    static void TellReturn(string op, AZRequestData value) =>
        GameSparksHelpers.Request("RETURN_PLAYER_INFO").SetEventAttribute("op", op).SetEventAttribute("value", value)
            .Send(reply =>
            {
                TakeReturnInfo(reply.ScriptData?.GetObject("returnPlayerInfo"));
                GameSparksContents.Instance.attendance.Load();      // their board begins anew
            });

    public static void TakeReturnInfo(AZData? info)
    {
        if (info == null) return;
        var part = User.me.achievement;
        (part.return_time, part.return_rank, part.return_reset) =
            (info.GetNumberOrDefault("begin"), info.GetIntOrDefault("rank"), info.GetBooleanOrDefault("reset"));
    }
}
