using AzureClient;
using Engine;
using R3;
using TOWN;
using static SocialService;

/// <summary>Hearts that players send each other as thanks. They wait as letters until they are collected.</summary>
public class GameSparksSocial : Component
{
    public enum STATE { WAIT, RUNNING, SUCCESS }

    [Runtime] public STATE state;
    /// <summary>Null until the letters have been loaded.</summary>
    [Runtime] public HEART? heart;

    bool _collecting;
    /// <summary>The letters that have been paid. They stay listed until the next load.</summary>
    readonly HashSet<long> _collected = [];

    public List<HEART_DATA> Waiting => heart?.list.FindAll(letter => !_collected.Contains(letter.id)) ?? [];

    public class HEART
    {
        public List<HEART_DATA> list = [];
    }

    public class HEART_DATA
    {
        public long id;
        /// <summary>The sender's.</summary>
        public string name = "";
        public int exp, count;
    }

    protected override void Awake() => ScriptMessage.Listener += GetMessages;
    protected override void OnDestroy() => ScriptMessage.Listener -= GetMessages;

    /// <summary>A letter comes while the player is at home. Elsewhere he reads it when he is back.</summary>
    void GetMessages(ScriptMessage message)
    {
        if (message.ExtCode == "HEART_LETTER" && SceneTown.owner) Load_Heart();
    }

    protected override void Start() => GameEvent.onPostLoadComplete.Merge(GameEvent.onReconnectComplete)
        .Where(_ => SceneTown.owner && NetworkHelper.Available()).Subscribe(_ => Load_Heart()).AddTo(this);

    public void Load_Heart()
    {
        if (!IsOnline()) return;
        state = STATE.RUNNING;
        this.Insist(heard => Send(Request("LOAD_HEART"), wait: 1, reply =>
        {
            state = STATE.SUCCESS;
            if (reply.HasErrors || reply.ScriptData?.GetInt("return_code") != 0) return;
            heard();
            heart = new() { list = (reply.ScriptData.GetGSDataList("hearts") ?? []).ConvertAll(Letter) };
            GameSparksEvent.onSocialHeart.OnNext(heart.list.Count);
        }));
    }

    static HEART_DATA Letter(AZData record)
    {
        var rich = TownRichFriend.Find(record.GetString("auth") ?? "");
        return new()
        {
            id = record.GetLongOrDefault("id"),
            name = rich?.name ?? record.GetString("name") ?? "",
            exp = rich == null ? record.GetIntOrDefault("exp")
                : GameDatabase.Instance.player_ranks.FindLast(row => row.rank <= rich.level)?.exp ?? 0,
            count = record.GetIntOrDefault("count"),
        };
    }

    /// <param name="from">The player, or the rich friend.</param>
    public void HEART_SEND(string from, string to, int _count, Action? callback = null)
    {
        if (!IsReady()) return;
        var request = new LogEventRequest().SetEventKey("HEART_SEND").SetEventAttribute("_auth_token", from)
            .SetEventAttribute("_target_token", to).SetEventAttribute("_count", _count);
        Send(request, wait: 0, reply =>
        {
            if (CodeOf(reply) == 0) callback?.Invoke();
        });
    }

    public void HEART_COLLECT(Action? callback = null)
    {
        if (!IsReady(isFree: !_collecting)) return;
        var ids = Waiting.ConvertAll(letter => letter.id);
        var request = Request("HEART_COLLECT")
            .SetEventAttribute("_list", new AZRequestData().AddNumberList("list", ids));
        _collecting = true;
        Send(request, wait: 0, reply =>
        {
            _collecting = false;
            int? code = CodeOf(reply);
            if (code == LetterAnswer.NothingThere) Say("486 Not enough hearts.");
            if (code is 0 or LetterAnswer.NothingThere) Load_Heart();
            if (code != 0) return;
            _collected.UnionWith(ids);
            GameEvent.Publish(GameEvent.BEHAVIOUR.HEART_OBTAIN, count: reply.ScriptData.GetIntOrDefault("count"), position: new(UITools.Half, 0));
            GameSparksContents.Instance.save.Receipt([$"letters {ids.FirstOrDefault()}"]);
            callback?.Invoke();
        });
    }

    /// <summary>Tells the player of a failure.</summary>
    static int? CodeOf(LogEventResponse reply)
    {
        int? code = reply.HasErrors ? -1 : reply.ScriptData?.GetInt("return_code");
        if (code == -1) Apologise(reply);
        return code;
    }

    public static bool IsOnline()
    {
        if (!NetworkHelper.Available()) Say("861 You are offline.");
        return NetworkHelper.Available();
    }

    bool IsReady(bool isFree = true)
    {
        if (!IsOnline()) return false;
        if (isFree && heart != null && state == STATE.SUCCESS) return true;
        Say("845 Please try again shortly.");
        return false;
    }

    /// <param name="wait">Seconds after which the wait mark shows.</param>
    public static void Send(LogEventRequest request, float wait, Action<LogEventResponse> answered)
    {
        if (NetWait.Instance != null) NetWait.Instance.Show(wait);
        request.Send(reply =>
        {
            if (NetWait.Instance != null) NetWait.Instance.Hide();
            answered(reply);
        }, NetworkHelper.Patience);
    }
}
