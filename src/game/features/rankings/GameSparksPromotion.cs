using AzureClient;

/// <summary>The list of promoted towns. Nobody promotes one yet.</summary>
public class GameSparksPromotion : GameSparksItem
{
    /// <summary>The tick at which the list was fetched.</summary>
    public long list_refresh_time;
    public List<AZData> promotionList = [];
    /// <summary>The players whose towns have been given a score in this run.</summary>
    public readonly List<string> promotionCompleteList = [];

    static JsonData.SOCIAL Times => GameDatabase.Instance.json_data.social;

    public long GetPromotionListEndTime() => list_refresh_time + Times.promotion_end_time * TimeSpan.TicksPerMinute;
    public long GetPromotionListNextTime() => GetPromotionListEndTime() + Times.promotion_next_time * TimeSpan.TicksPerMinute;

    public string GetMessage(string player_id) =>
        promotionList.FindLast(post => post.GetString("playerId") == player_id)?.GetString("message") ?? "";

    /// <param name="error">Also runs when nothing could be sent.</param>
    public void LOAD_PR_LIST(long time, string @operator, Action? callback, Action? error = null)
    {
        var request = GameSparksHelpers.Request("LOAD_PR_LIST").SetEventAttribute("operator", @operator);
        bool sent = Send(request.SetEventAttribute("ts", time), reply =>
        {
            promotionList = reply.ScriptData?.GetGSDataList("list") ?? promotionList;
            (reply.HasErrors ? error : callback)?.Invoke();
        });
        if (!sent) error?.Invoke();
    }
}
