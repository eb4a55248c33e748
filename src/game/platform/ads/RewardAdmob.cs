using Engine;

namespace TOWN;

/// <summary>
/// The rewarded placement. What the advertisement reports, from whichever thread, reaches the game one thing a frame.
/// </summary>
public class RewardAdmob : RewardAdvertisement
{
    const string TestUnit = "postcards";
    /// <summary>So many seconds after the close a reward still counts.</summary>
    const float Grace = 5;

    readonly Lock lock_object = new();
    readonly Queue<Action> handles = [];
    bool isComplete, isShow, isRequest;
    double recieve_close_call_time;
    Action? onAdClose;

    [Runtime] public Postcard? admob { get; private set; }
    [Runtime] public bool isInitialize { get; private set; }

    /// <summary>No while the last show is not settled: the next would take its callbacks away.</summary>
    public override bool IsLoaded() => admob is { IsLoaded: true } && !isShow;
    public override bool IsShow() => isShow;
    public override bool IsRequest() => isRequest;

    public override void Initialize()
    {
        RequestRewardBasedVideo();
        isInitialize = true;
    }

    public override void Load(bool force = false)
    {
        if (force || admob is not { IsLoaded: true }) RequestRewardBasedVideo();
    }

    public override void Show()
    {
        if (!IsLoaded()) return;
        onAdClose = null;
        isComplete = false;
        isShow = true;
        admob!.Show();
    }

    protected override void Update()
    {
        lock (lock_object)
        {
            if (handles.TryDequeue(out var handle)) handle();
            if (onAdClose is not { } close || !isComplete && Time.Now <= recieve_close_call_time) return;
            onAdClose = null;
            close();
        }
    }

    void RequestRewardBasedVideo()
    {
        string unit = GameDatabase.platformInfos.Admob_ad_unit_id is { Length: > 0 } given ? given : TestUnit;
        AzureClient.AzureUtil.Write("Admob ad unit id : " + unit);
        // The answer to an older request would be taken for that to this one, and its listener would ask again for ever.
        admob?.Destroy();
        admob = new(rewarded: true)
        {
            Loaded = () => AddHandle(() => EndRequest(onLoaded)),
            FailedToLoad = OnFailedToLoad,
            Opening = () => AddHandle(() => LogEvent.SendAction("reward_ad_impression", "xo2ftm")),
            FailedToShow = () => AddHandle(OnFailedToShow),
            EarnedReward = () => AddHandle(OnEarnedReward),
            Closed = OnClosed,
            Skipped = () => AddHandle(() => recieve_close_call_time = 0),
        };
        admob.Load();
        isRequest = true;
        LogEvent.SendAction("ad_request");
    }

    void AddHandle(Action handle)
    {
        lock (lock_object) handles.Enqueue(handle);
    }

    // Cleared first, since the listener may ask for the next advertisement.
    void EndRequest(Action? listener)
    {
        isRequest = false;
        listener?.Invoke();
    }

    void OnFailedToLoad(string message)
    {
        string why = message.ToLowerInvariant();
        if (why.Contains("no") && why.Contains("fill")) AddHandle(() => LogEvent.SendAction("ad_failed_no_fill"));
        AddHandle(() => EndRequest(onFailed));
    }

    // Whoever has held the sound back for the show must hear that it is over.
    void OnFailedToShow()
    {
        EndRequest(onFailed);
        Settle();
    }

    void OnEarnedReward()
    {
        isComplete = true;
        LogEvent.SendAction("reward_ad_reward", "gw9kcy");
    }

    void OnClosed()
    {
        lock (lock_object)
        {
            recieve_close_call_time = Time.Now + Grace;
            onAdClose = Settle;
        }
    }

    void Settle()
    {
        var outcome = isComplete ? onFinished : onSkipped;
        if (isComplete) GameEvent.Publish(GameEvent.BEHAVIOUR.ADVERTISEMENT_WATCH, count: 1);
        isComplete = isShow = false;
        outcome?.Invoke();
    }
}
