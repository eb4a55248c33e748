using AzureClient;
using Engine;
using R3;
using static GameEvent;

/// <summary>The daily presents between friends: those sent today, and those that wait at the heart balloon.</summary>
public class GameSparksFriendPresents : SocialService
{
    public const int MAX_COUNT = FriendRules.PresentsADay, LOAD_COUNT = FriendRules.PresentsListed;
    const int QuietMilliseconds = 500;

    [Runtime] public List<AZData> send_list = [], receive_list = [];
    /// <summary>Of the last load, in epoch milliseconds.</summary>
    [Runtime] public long LoadTime;
    /// <summary>The lists have been loaded anew without the player's doing, as when a heart has come.</summary>
    public readonly Subject<int> onChange = new();

    /// <summary>All presents are of one type.</summary>
    public int GetSendableCount(string type = "FRIENDSHIP") => MAX_COUNT - send_list.Count;

    public bool ContainsSendlist(string id) => send_list.Exists(present => present.GetString("To") == id);

    /// <summary>The key of the sentence why a player can get no present now; null when he can.</summary>
    public string? Hindrance(string id) => GetSendableCount() < 1 ? "382 None left for now." : ContainsSendlist(id)
        ? "350 You already sent one today." : null;

    /// <summary>The hearts among the rewards of a waiting present.</summary>
    public static IEnumerable<AZData> HeartsIn(AZData present) =>
        (present.GetObject("data")?.GetGSDataList("Value") ?? [])
            .Where(reward => reward.GetInt("id") == (int)KZMType.Heart);

    public override void Init()
    {
        base.Init();
        send_list = [];
        receive_list = [];
        _sending.Clear();
    }

    public override void Load() => LOAD_FRIENDSHIP();

    /// <summary>Counts the days that have begun during play.</summary>
    int _day;

    public override void DayRefresh()
    {
        send_list.Clear();
        _day++;
    }

    /// <summary>The time of the last load by the back end's clock, which hearts bear, too. This machine's may be ahead of it.</summary>
    long _loaded;

    /// <summary>A friend has sent a heart since the last load.</summary>
    public bool HasNewHeart => Services.helper.helped_users.Exists(helper => helper.Find((int)KZMType.Heart)?.time > _loaded);

    protected override void Start()
    {
        base.Start();
        Receive(BEHAVIOUR.HELP_ASSIST_MESSAGE).Where(_ => IsLoadComplete).Bursts(QuietMilliseconds).Subscribe(_ => CatchUp()).AddTo(this);
    }

    /// <summary>Also after each request of the player's, which keeps the service from looking.</summary>
    void CatchUp() => this.Insist(heard =>
    {
        if (HasNewHeart) LoadQuietly(heard);
        else heard();
    });

    void LoadQuietly(Action? heard = null) => Look(LoadRequest, reply =>
    {
        heard?.Invoke();
        Read(reply);
        onChange.OnNext(0);
        Publish(BEHAVIOUR.RECEIVABLE_HEART_COUNT_UPDATE);
    });

    static LogEventRequest LoadRequest => Request("FRIEND_EVENTS", "LOAD_FRIENDSHIP").SetEventAttribute("_count", LOAD_COUNT);

    /// <param name="callback">Hears whether it has failed.</param>
    public void LOAD_FRIENDSHIP(Action<bool>? callback = null)
    {
        Fetch(LoadRequest, reply =>
        {
            IsLoadComplete = true;
            Read(reply);
            Finish(failed: false);
        }, failed: _ => Finish(failed: true));

        void Finish(bool failed)
        {
            callback?.Invoke(failed);
            Publish(BEHAVIOUR.RECEIVABLE_HEART_COUNT_UPDATE);
        }
    }

    void Read(AZData reply)
    {
        receive_list = reply.GetGSDataList("receive_list") ?? [];
        LoadTime = SyncTimeControl.Instance.epoch_now;
        _loaded = reply.GetLongOrDefault("time", LoadTime);
        // An answer from before midnight tells what was sent the day before.
        long age = (LoadTime - _loaded) * TimeSpan.TicksPerMillisecond;
        if (age <= SyncTimeControl.Calendar.DateTime % TimeSpan.TicksPerDay) send_list = reply.GetGSDataList("send_list") ?? [];
    }

    /// <summary>To whom presents are on their way, or wait for the answer to the one before.</summary>
    readonly HashSet<string> _sending = [];

    public void FRIENDSHIP_SEND(string receiver, Action? callback = null)
    {
        if (!NetworkHelper.Available() || !_sending.Add(receiver)) return;
        int day = _day;
        SendInTurn(Request("FRIEND_EVENTS", "FRIENDSHIP_SEND").SetEventAttribute("_receiver", receiver), answer =>
        {
            if (answer.HasErrors)
            {
                // In an outage those that wait would fail, too, one after the other.
                if (answer.ErrorWord() == "timeout") _sending.Clear();
                else _sending.Remove(receiver);
                Apologise(answer);
                return;
            }
            _sending.Remove(receiver);
            var reply = answer.ScriptData ?? new();
            CatchUp();
            int code = reply.GetIntOrDefault("return_code");
            if (code == PresentAnswer.NoneLeft) NotToday("382 None left for now.");
            if (code == PresentAnswer.SentAlready) NotToday("350 You already sent one today.");
            // The answer to an earlier request has been lost.
            if (code == PresentAnswer.SentAlready && !ContainsSendlist(receiver)) LoadQuietly();
            if (code != 0) return;
            Say("294 Present sent.");
            // After midnight it tells of the day before.
            if (day == _day) send_list.AddRange(reply.GetGSDataList("send_list") ?? []);
            callback?.Invoke();
        }, stands: () => _sending.Contains(receiver));
    }

    /// <param name="callback">Books the hearts. It does not run when the back end has kept the presents.</param>
    public void FRIENDSHIP_RECEIVE_LIST(List<string> ids, Action<int> callback)
    {
        const int DarkBlock = 1, HeartsFull = 1;
        if (!NetworkHelper.Available()) return;
        NetBlockOn(DarkBlock, AtOnce);
        var request = GameSparksHelpers.Request("FRIEND_EVENTS")
            .SetEventAttribute("handler", "FRIENDSHIP_RECEIVE_LIST");
        Fetch(request.SetEventAttribute("list", ids), reply =>
        {
            NetBlockOff();
            int result = reply.GetIntOrDefault("result");
            if (result == HeartsFull) Say("854 Your hearts are full.");
            if (result == 0) Book(reply.GetIntOrDefault("count"));
            Publish(BEHAVIOUR.RECEIVABLE_HEART_COUNT_UPDATE);
            CatchUp();
        }, failed: reply =>
        {
            NetBlockOff();
            Apologise(reply);
            Publish(BEHAVIOUR.RECEIVABLE_HEART_COUNT_UPDATE);
        });

        void Book(int count)
        {
            receive_list.RemoveAll(present => ids.Contains(present.GetString("id") ?? ""));
            callback(count);
            // What is not paid comes by mail, for want of a receipt.
            if (count > 0) Services.save.Receipt([$"presents {ids[0]}"]);
            // More may have waited than are listed at a time.
            if (ids.Count >= LOAD_COUNT) LOAD_FRIENDSHIP(_ => onChange.OnNext(0));
        }
    }
}
