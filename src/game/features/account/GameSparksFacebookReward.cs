using TOWN;

/// <summary>The cash for an island's first link of the rewarded pass.</summary>
public class GameSparksFacebookReward : GameSparksItem
{
    const string Claim = "pass reward";

    int reward_item, reward_count;

    protected override void Awake()
    {
        base.Awake();
        Init();
    }

    /// <param name="event">Runs after any reply.</param>
    public void FACEBOOK_GET_REWARD(Action @event) => SendBlocking(GameSparksHelpers.Request("FACEBOOK_GET_REWARD"), NetWait.Unnoticed, reply =>
    {
        FacebookManager.Instance.facebook_link_rewarded |= !reply.HasErrors;
        if (reply.HasErrors) Notice(Localization.Get("net.no_answer"));
        else if (reply.ScriptData.GetBooleanOrDefault("result") && reply.ScriptData?.GetObject("reward") is { } reward)
        {
            reward_item = reward.GetIntOrDefault("id");
            reward_count = reward.GetIntOrDefault("count");
            Grant();
        }
        else Notice(Localization.Get("attendance.later"));      // an earlier answer was lost
        @event();
    });

    void Grant()
    {
        UIPopupReward.Popup().Add(reward_item, reward_count)
            .SetTitle(Localization.Get("775 Link reward")).Open(true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_OBTAIN, id: reward_item, count: reward_count);
        Cash.Gain(reward_count, "페이스북 최초 연동 보상", GameSparksContents.Instance.social_link).Send(immediate: true);
        GameSparksContents.Instance.save.Receipt([Claim]);
    }
}
