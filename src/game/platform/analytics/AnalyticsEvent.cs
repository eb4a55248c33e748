using Engine;
using LogEventSystem;
using R3;
using static GameEvent.BEHAVIOUR;

/// <summary>Analytics events that do not pass through <see cref="LogEvent"/>.</summary>
public static class AnalyticsEvent
{
    static FirebaseManager Manager => FirebaseManager.Instance;

    public static void SendCustomEvent(string eventName) => Manager.SendCustomLogEvent(eventName);

    public static void SendCustomEvent(string eventName, Dictionary<string, object?> values) =>
        Manager.SendCustomLogEventParameters(eventName, FirebaseLogEvent.CastToParameters(values));

    /// <param name="value">A number or a text.</param>
    public static void SendCustomEvent(string eventName, string parameterName, object value) =>
        Manager.SendCustomLogEvent(eventName, parameterName, value);

    public static void SendAppOpenEvent() => Manager.SendAppOpenEvent();
    public static void SendGetItemEvent(string itemName, int count) => Manager.SendGetItem(itemName, count);

    public static void SendPurchaseComplete(string currency, double value) =>
        Manager.SendPurchaseComplete(currency, value);

    public static void SendLevelUpEvent(int level) => Manager.SendLevelUp(level);
    public static void SendLoginEvent() => Manager.SendLogin();

    public static void SpendGoldOrCashEvent(string itemName, string virtualCurrencyName, int value) =>
        Manager.SpendGoldOrCash(itemName, virtualCurrencyName, value);
}

/// <summary>Reports the game events that tell how a player gets on.</summary>
public class AnalyticsEventSender : Singleton<AnalyticsEventSender>
{
    protected override void Start()
    {
        if (!TOWN.SceneTown.owner) return;
        AnalyticsEvent.SendAppOpenEvent();
        GameEvent.Receive().Subscribe(Report).AddTo(this);
    }

    static void Report(GameEvent e)
    {
        switch (e.behaviour)
        {
            case GOODS_ORDER or GOODS_OBTAIN or GOODS_SELL or GOODS_USE:
                AnalyticsEvent.SendGetItemEvent($"{AssetHelper.GetName(e.id)}({e.id})", e.count);
                break;
            case BUILDING_BUILD or NPC_BUY or STAFF_BUY or STAFF_RENTAL:
                ReportWith(e, "name", AssetHelper.GetName(e.id));
                break;
            case AIRPORT_COMPLETE or DELIVERY_ORDER or GUEST_QUEST or MISSION_REWARD or ACHIEVEMENT_REWARD or LAND_OPEN:
                AnalyticsEvent.SendCustomEvent($"{e.behaviour}", "id", e.id);
                break;
            case RANK_UP:
                AnalyticsEvent.SendLevelUpEvent(UserHelper.GetRank());
                break;
            case LAND_OPEN_COUNT:
                ReportWith(e, "time", USER.User.me.play_time.value);
                break;
            case MISSION_COMPLETE or ACHIEVEMENT_COMPLETE:
                ReportWith(e, "rank", UserHelper.GetRank());
                break;
            case ACHIEVEMENT_REWARD_ALL:
                AnalyticsEvent.SendCustomEvent($"{e.behaviour}");
                break;
        }
    }

    static void ReportWith(GameEvent e, string name, object value) =>
        AnalyticsEvent.SendCustomEvent($"{e.behaviour}", new() { ["id"] = e.id, [name] = value });
}
