namespace LogEventSystem;

/// <summary>Notes the milestones that have a code, for whoever wants to know which players go how far.</summary>
public class AdjustLogEvent : LogEventBase
{
    const string PurchaseCode = "dn4qzk";

    public override void AddLogListener()
    {
        base.AddLogListener();
        LogEvent.SubscribeAction(OnSendAction, Object);
        LogEvent.SubscribePurchaseAction(OnSendPurchaseAction, Object);
    }

    public static void StartSession() => Track("session");

    public override void OnRecivedLog(LogItem item) => Track(item.eventName);

    public void OnSendAction(LogEvent.ACTION action)
    {
        if (string.IsNullOrEmpty(action.event_code)) return;
        var who = FirebaseLogEvent.Who(action);
        Track(action.event_code, Texts("callback", who.Where(each => each.Name != "player_id")), Texts("partner", who));
    }

    public void OnSendPurchaseAction(LogEvent.ACTION action)
    {
        Parameter[] purchase =
        [
            new("event", action.@event), .. FirebaseLogEvent.Who(action),
            new("product_id", action.@event), new("title", action.value_string),
        ];
        Track(PurchaseCode, new("revenue", action.value_double), new("currency", "USD"),
            Texts("callback", purchase), Texts("partner", purchase));
    }

    static Parameter Texts(string name, IEnumerable<Parameter> parameters) =>
        new(name, parameters.ToDictionary(each => each.Name, each => $"{each.Value}"));

    static void Track(string code, params Parameter[] parameters) =>
        AnalyticsJournal.Write("milestone", code, parameters);
}
