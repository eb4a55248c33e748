/// <summary>The list of promoted towns. It has never been fetched.</summary>
public class GameSparksPromotion : GameSparksItem
{
    /// <summary>The tick at which the list was fetched.</summary>
    public long list_refresh_time;

    static JsonData.SOCIAL Times => GameDatabase.Instance.json_data.social;

    public long GetPromotionListEndTime() => list_refresh_time + Times.promotion_end_time * TimeSpan.TicksPerMinute;
    public long GetPromotionListNextTime() => GetPromotionListEndTime() + Times.promotion_next_time * TimeSpan.TicksPerMinute;
}
