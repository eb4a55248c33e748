using Engine;

/// <summary>The stars of this week and the last, which fill the gauge of the weekly rewards.</summary>
public class GameSparksPopularResort : PeriodService
{
    const int load_inerval_sec = 180;

    /// <summary>This week's stars, and those of them that the player has not collected yet.</summary>
    [Runtime] public int current_value, wait_value;
    /// <summary>Last week's stars, and the number of steps that they reach and that have not been paid.</summary>
    [Runtime] public int reward_score, reward_value;
    /// <summary>Those of last week's stars whose steps have been paid, because the date stood ahead for a while.</summary>
    [Runtime] public int paid_score;
    /// <summary>The tier in which those stars were gathered.</summary>
    [Runtime] public int reward_tier = Leagues.LowestTier;

    public override void Load() => RefreshReset();

    public void LOAD_POPULAR_RESORT(Action? callback = null)
    {
        if (Now < wait_time) callback?.Invoke();
        else Load(GameSparksHelpers.Request("LOAD_LIKE_WEELKY_SCORE"), callback, reply =>
        {
            reward_score = reply.GetIntOrDefault("lastScore");
            paid_score = reply.GetIntOrDefault("lastPaid");
            reward_tier = reply.GetIntOrDefault("lastTier", Leagues.LowestTier);
            wait_value = reply.GetIntOrDefault("receivedScore");
            current_value = reply.GetIntOrDefault("score");
            finishTime = Seconds(reply, "end");
            wait_time = Now + load_inerval_sec;
            GameEvent.Publish(GameEvent.BEHAVIOUR.REFRESH_POPULAR_RESORT);
        });
    }

    /// <summary>Nothing waits for it: stars that it fails to note are only shown once more.</summary>
    public void POPULAR_OBTAIN_SCORE() =>
        Fetch(GameSparksHelpers.Request("LIKE_WEEKLY_SUB_UNRECEIVED_SCORE"), _ => { });

    /// <param name="grant">Books the rewards, which are then receipted.</param>
    public void POPULAR_REMOVE_REWARD(Action grant) =>
        Fetch(GameSparksHelpers.Request("LIKE_WEEKLY_CLEAR_LAST_SCORE"), _ =>
        {
            // The page was opened again while the first answer was on its way, and that one has paid.
            if (reward_score == 0) return;
            reward_value = reward_score = 0;
            Expire();
            grant();
            Services.save.Receipt(["gauge"]);
        }, AfterASecond, reply =>
        {
            Apologise(reply);
            Expire();
        });

    public void RefreshReset()
    {
        reward_value = reward_score = wait_value = current_value = 0;
        Expire();
        LOAD_POPULAR_RESORT();
    }
}
