using AzureClient;
using Engine;
using R3;
using TOWN;

/// <summary>The player's own promotion post, and the posts of others that he has been handed.</summary>
public class GameSparksPromotion : ScoreService
{
    public const int FullList = 5;

    const int SecondsADay = 86_400;

    /// <summary>The own post as the back end last described it.</summary>
    [Runtime] public AZData? data;
    /// <summary>Those who have answered it, the first first.</summary>
    [Runtime] public List<AZData> completeList = [];
    /// <summary>How many it goes to, and how many of them have still to answer.</summary>
    [Runtime] public int promo_cap, promo_count;
    /// <summary>The epoch second from which any post is allowed.</summary>
    [Runtime] public long refresh_time;
    /// <summary>The day of the last free one, UTC.</summary>
    [Runtime] public long free_day;
    /// <summary>A message has told that the post has run its course.</summary>
    [Runtime] public bool isPromoEnd;

    /// <summary>The tick at which the posts of others were drawn.</summary>
    [Runtime] public long list_refresh_time;
    [Runtime] public List<AZData> promotionList = [];
    /// <summary>The players whose towns have been scored since the list was loaded.</summary>
    public readonly List<string> promotionCompleteList = [];

    /// <summary>What the last notice told of.</summary>
    (bool FreePost, bool NewPosts, bool Posts) _told;
    /// <summary>The epoch second in which each kind of request was last answered.</summary>
    readonly Dictionary<string, long> load_times = [];

    static JsonData.SOCIAL Rules => GameDatabase.Instance.json_data.social;
    static long Ticks => SyncTimeControl.Instance.date_time_now;

    public bool AvailableFree =>
        FriendRules.IsPromotionFree(free_day, SyncTimeControl.Calendar.EpochSeconds / SecondsADay, Rules.free_promotion_cool_time);
    /// <summary>In epoch seconds, as the waits' clock tells them.</summary>
    public long NextFree => (free_day + Rules.free_promotion_cool_time) * SecondsADay + Now - SyncTimeControl.Calendar.EpochSeconds;
    public bool AvailablePromotion => Now >= refresh_time;
    public bool IsRunning => promo_cap > 0 && promo_count > 0;
    public bool IsFinished => promo_cap > 0 && promo_count <= 0 || isPromoEnd;
    public bool CanPost => AvailablePromotion && promo_cap == 0;

    public long GetPromotionListStartTime() => list_refresh_time;
    public long GetPromotionListEndTime() => After(list_refresh_time, Rules.promotion_end_time);
    public long GetPromotionListRefreshTime() => After(list_refresh_time, Rules.promotion_refresh_time);
    public long GetPromotionListNextTime() => After(GetPromotionListEndTime(), Rules.promotion_next_time);

    static long After(long ticks, int minutes) => ticks + minutes * TimeSpan.TicksPerMinute;

    public bool IsNewListDue => Ticks >= GetPromotionListNextTime();
    public bool HasTownsToScore =>
        list_refresh_time <= Ticks && Ticks <= GetPromotionListEndTime() && GetPromotionListWaitCount() > 0;

    public bool IsScored(AZData post) =>
        post.GetBooleanOrDefault("giveScore") || promotionCompleteList.Contains(post.GetString("playerId") ?? "");

    public int GetPromotionListWaitCount() => promotionList.Count(post => !IsScored(post));

    public static string GetMessage(AZData post) =>
        GameDatabase.Instance.sentense.Find(row => row.id == post.GetIntOrDefault("messageId"))?.script
        ?? post.GetString("message") ?? "";

    public string GetMessageOf(string player_id) =>
        promotionList.FindLast(post => post.GetString("playerId") == player_id) is { } found ? GetMessage(found) : "";

    public override void Load() => LOAD_PROMOTION(force: true);

    protected override void Start()
    {
        base.Start();
        GameEvent.Receive(GameEvent.BEHAVIOUR.LOAD_COMPLETE).Subscribe(_ => LoadUnnoticed()).AddTo(this);
        Observable.Interval(TimeSpan.FromSeconds(5)).Where(_ => SceneTown.owner && SceneTown.done)
            .Subscribe(_ => FreeCheck()).AddTo(this);
    }

    void LoadUnnoticed()
    {
        LOAD_PROMOTION();
        Load(LookRequest(Ticks), null, ReadList);
    }

    public override void GetMessages(ScriptMessage message)
    {
        if (message.ExtCode != "PR_END") return;
        isPromoEnd = true;
        NoticeEvent();
    }

    public static void NoticeEvent() => GameEvent.Publish(GameEvent.BEHAVIOUR.PROMOTION_NOTICE_CHECK);

    /// <summary>Tells when the time has come for a free post, or for other posts of others, and when theirs is over.</summary>
    void FreeCheck()
    {
        var news = (CanPost && AvailableFree, IsNewListDue, HasTownsToScore);
        if (_told == news) return;
        _told = news;
        NoticeEvent();
    }

    /// <summary>Loads unless the last answer is of this very second: then what is known is new enough.</summary>
    void LoadOnce(string key, Action? callback, Action load)
    {
        if (CheckLoadTime(key)) load();
        else callback?.Invoke();
    }

    public bool CheckLoadTime(string key) => Now > load_times.GetValueOrDefault(key);
    void UpdateLoadTime(string key) => load_times[key] = Now;

    /// <param name="force">The post has just been changed.</param>
    public void LOAD_PROMOTION(Action? callback = null, bool force = false)
    {
        const string Key = "LOAD_PR";
        if (force) load_times.Remove(Key);
        LoadOnce(Key, callback, () => Load(GameSparksHelpers.Request(Key), callback, reply =>
        {
            ReadPost(reply.GetGSData("mine") ?? new());
            UpdateLoadTime(Key);
        }));
    }

    void ReadPost(AZData post)
    {
        data = post;
        isPromoEnd = false;
        ReadProgress(post);
        refresh_time = Seconds(post, "ts") + Rules.promotion_cool_time * 60;
        free_day = Seconds(post, "freeTs") / SecondsADay;
        NoticeEvent();
    }

    void ReadProgress(AZData post)
    {
        // Whoever answers a post gives the town stars.
        if (post.GetIntOrDefault("count") != promo_count) Services.popular_resort.Expire();
        promo_cap = post.GetIntOrDefault("cap");
        promo_count = post.GetIntOrDefault("count");
        completeList = post.GetGSDataList("history") ?? completeList;
    }

    public void SEND_UPDATE(Action callback)
    {
        const string Key = "PR_UPDATE";
        LoadOnce(Key, callback, () => Fetch(GameSparksHelpers.Request(Key), reply =>
        {
            ReadProgress(reply);
            UpdateLoadTime(Key);
            callback();
        }));
    }

    /// <param name="auto_id">The id of a ready-made sentence; 0 for the player's own words.</param>
    /// <param name="reject">Runs when the league's reward must be taken first.</param>
    public void SEND_PROMOTION(string message, int auto_id, int count, CostData price, Action callback, Action reject)
    {
        bool free = price.count == 0;
        LogEventHelper.KPI_TownPromotion(free);
        var request = GameSparksHelpers.Request("PR_SEND").SetEventAttribute("count", count)
            .SetEventAttribute("message", message).SetEventAttribute("isFree", free ? 1 : 0)
            .SetEventAttribute("messageId", auto_id);
        if (!free) request.Pays(price.type, price.count);
        Fetch(request, reply =>
        {
            int? code = reply.GetInt("rejectcode");
            if (code == PromotionAnswer.PrizeFirst) reject();
            else if (code != PromotionAnswer.Accepted)
            {
                // The back end knows of a post that the game does not: its answer must have been lost.
                Say("705 Not yet.");
                LOAD_PROMOTION(force: true);
            }
            else
            {
                ReadPost(reply.GetGSData("data") ?? new());
                callback();
            }
        }, AfterASecond, Apologise);
    }

    public void SEND_PROMOTION_COMPLETE(Action callback) => LoadAnswers("PR_END", () =>
    {
        isPromoEnd = false;
        callback();
    });

    public void SEND_LOAD_HISTORY(Action callback)
    {
        const string Key = "LOAD_PR_HISTORY";
        LoadOnce(Key, callback, () => LoadAnswers(Key, () =>
        {
            UpdateLoadTime(Key);
            callback();
        }));
    }

    void LoadAnswers(string key, Action callback) =>
        Load(GameSparksHelpers.Request(key), callback, reply => completeList = reply.GetGSDataList("list") ?? []);

    static LogEventRequest ListRequest(long time, string @operator) => GameSparksHelpers.Request("LOAD_PR_LIST")
        .SetEventAttribute("operator", @operator).SetEventAttribute("ts", time)
        .SetEventAttribute("count", Rules.promotion_send_count);

    /// <summary>The last score of a full list ends its round. The back end may not have heard so at the time.</summary>
    LogEventRequest LookRequest(long time) =>
        ListRequest(time, promotionList.Count >= FullList && GetPromotionListWaitCount() == 0 ? "clear" : "load");

    /// <param name="error">Gets the error reply, or null when nothing could be sent.</param>
    public void LOAD_PR_LIST(long time, string @operator, Action? callback, Action<LogEventResponse?> error)
    {
        string key = "LOAD_PR_LIST " + @operator;
        if (!NetworkHelper.Available()) error(null);
        else LoadOnce(key, callback, () => Fetch(ListRequest(time, @operator), reply =>
        {
            ReadList(reply);
            UpdateLoadTime(key);
            callback?.Invoke();
        }, AfterASecond, error));
    }

    void ReadList(AZData reply)
    {
        promotionList = reply.GetGSDataList("list") ?? [];
        promotionCompleteList.Clear();
        list_refresh_time = reply.GetLongOrDefault("ts");
        NoticeEvent();
    }

    /// <summary>Brings the posts of others up to date, as far as their times allow.</summary>
    /// <param name="over">Runs instead when a full list has had its time and the next is not due yet.</param>
    /// <param name="failed">Runs instead when others were to come and did not.</param>
    public void RefreshList(Action shown, Action over, Action<LogEventResponse?> failed)
    {
        bool isFull = promotionList.Count >= FullList;
        if (IsNewListDue) LOAD_PR_LIST(Ticks, "reset", shown, failed);
        else if (isFull && Ticks >= GetPromotionListEndTime()) over();
        else if (!isFull && Ticks < GetPromotionListRefreshTime()) LOAD_PR_LIST(list_refresh_time, "get", shown, failed);
        else ShowAndLook(LookRequest(list_refresh_time), ReadList, shown);
    }
}
