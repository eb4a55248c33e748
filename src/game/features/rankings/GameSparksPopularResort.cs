using Engine;
using TOWN;

/// <summary>The stars of this week and the last, which fill the gauge of the weekly rewards.</summary>
public class GameSparksPopularResort : ScoreService
{
    const int load_inerval_sec = 180;

    /// <summary>This week's stars, and those of them that the player has not collected yet.</summary>
    [Runtime] public int current_value, wait_value;
    /// <summary>Last week's stars, and the number of steps that they reach.</summary>
    [Runtime] public int reward_score, reward_value;
    /// <summary>The end of the week, in epoch seconds; 0 until it is known.</summary>
    [Runtime] public long finishTime;

    long load_time, _nextTry;

    public override void Load() => RefreshReset();

    public void LOAD_POPULAR_RESORT(Action? callback = null)
    {
        if (Now < load_time + load_inerval_sec) callback?.Invoke();
        else Load(GameSparksHelpers.Request("LOAD_LIKE_WEELKY_SCORE"), callback, reply =>
        {
            reward_score = reply.GetIntOrDefault("lastScore");
            wait_value = reply.GetIntOrDefault("receivedScore");
            current_value = reply.GetIntOrDefault("score");
            finishTime = Seconds(reply, "end");
            load_time = Now;
            GameEvent.Publish(GameEvent.BEHAVIOUR.REFRESH_POPULAR_RESORT);
        });
    }

    /// <summary>Nothing waits for it: stars that it fails to note are only shown once more.</summary>
    public void POPULAR_OBTAIN_SCORE() => Fetch(GameSparksHelpers.Request("LIKE_WEEKLY_SUB_UNRECEIVED_SCORE"), _ => { });

    /// <param name="grant">Books the rewards, which are then receipted.</param>
    public void POPULAR_REMOVE_REWARD(Action grant, Action failed) =>
        Fetch(GameSparksHelpers.Request("LIKE_WEEKLY_CLEAR_LAST_SCORE"), _ =>
        {
            grant();
            Services.save.Receipt(["gauge"]);
        }, AfterASecond, reply =>
        {
            Apologise(reply);
            failed();
        });

    /// <summary>The next load goes to the back end, however young the last is.</summary>
    public void Expire() => load_time = 0;

    public void RefreshReset()
    {
        reward_value = reward_score = wait_value = current_value = 0;
        Expire();
        LOAD_POPULAR_RESORT();
    }

    protected override void Update()
    {
        if (!SceneTown.done || finishTime < 1 || Now < Math.Max(finishTime, _nextTry)) return;
        _nextTry = Now + RetryAfter;
        RefreshReset();
    }
}
