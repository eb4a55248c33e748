using AzureClient;
using Engine;
using LogEventSystem;
using R3;

/// <summary>
/// The one front through which the game reports what players do. It knows no service: sinks subscribe, and have handled
/// a record when its send returns. What no sink hears is dropped.
/// </summary>
public static partial class LogEvent
{
    /// <summary>Every send of a log item reuses this one, so a sink must not keep it.</summary>
    static readonly LogItem cachedLogItem = new("");
    static readonly Subject<LogItem> onSend = new();
    static readonly Subject<EVENT> onSendEvent = new();
    static readonly Subject<ACTION> onSendAction = new(), onSendPurchaseAction = new();
    static readonly Subject<AZData> onSendGameLog = new(), onSendStackLog = new();

    public static class IDs
    {
        public const string id = "id", cash = "cash", count = "count", currency = "currency", cost = "cost";
        public const string reward = "reward", goods = "goods", material = "material", time = "time", total = "total";

        /// <summary>Every log item carries these, whatever its sender has put under them.</summary>
        public static class ReservedIDs
        {
            public const string playTime = "playTime", townRank = "townRank", rank = "rank";
        }
    }

    /// <summary>A milestone or the use of a feature. Only a purchase has values: its revenue and its title.</summary>
    public record struct ACTION(
        string @event, string? event_code, int rank, int town_rank, string name, string player_id,
        double value_double = 0, string? value_string = null, long value_number = 0);

    /// <summary>A happening with typed parameters.</summary>
    public record struct EVENT(
        string name,
        Dictionary<string, int>? value_ints = null,
        Dictionary<string, float>? value_floats = null,
        Dictionary<string, long>? value_longs = null,
        Dictionary<string, string>? value_strings = null);

    public static void Subscribe(Action<LogItem> handler, SceneObject owner) => onSend.Subscribe(handler).AddTo(owner);

    public static void SubscribeEvent(Action<EVENT> handler, SceneObject owner) =>
        onSendEvent.Subscribe(handler).AddTo(owner);

    public static void SubscribeAction(Action<ACTION> handler, SceneObject owner) =>
        onSendAction.Subscribe(handler).AddTo(owner);

    public static void SubscribePurchaseAction(Action<ACTION> handler, SceneObject owner) =>
        onSendPurchaseAction.Subscribe(handler).AddTo(owner);

    public static void SubscribeGameLog(Action<AZData> handler, SceneObject owner) =>
        onSendGameLog.Subscribe(handler).AddTo(owner);

    public static void SubscribeStackLog(Action<AZData> handler, SceneObject owner) =>
        onSendStackLog.Subscribe(handler).AddTo(owner);

    public static LogItem GetCachedLogItem(string eventName = "")
    {
        cachedLogItem.Clear(eventName);
        return cachedLogItem;
    }

    public static LogItem Ready() => SetDefaultValues(GetCachedLogItem());

    public static LogItem SetDefaultValues(LogItem item) => item
        .SetOrUpdate(IDs.ReservedIDs.playTime, USER.User.me.play_time.value)
        .SetOrUpdate(IDs.ReservedIDs.townRank, UserHelper.GetTownRank())
        .SetOrUpdate(IDs.ReservedIDs.rank, UserHelper.GetRank());

    public static void Send(LogItem item) => onSend.OnNext(SetDefaultValues(item));
    public static void Send(string eventName) => onSend.OnNext(Ready().SetEventName(eventName));

    public static void Send(string eventName, string id, object? value) =>
        onSend.OnNext(Ready().SetEventName(eventName).Add(id, value));

    public static void Send(string eventName, string id01, object? value01, string id02, object? value02) =>
        onSend.OnNext(Ready().SetEventName(eventName).Add(id01, value01).Add(id02, value02));

    public static void Send(
        string eventName, string id01, object? value01, string id02, object? value02, string id03, object? value03) =>
        onSend.OnNext(Ready().SetEventName(eventName).Add(id01, value01).Add(id02, value02).Add(id03, value03));

    /// <param name="eventCode">Only an action with a code counts for attribution.</param>
    public static void SendAction(string eventName, string? eventCode = null) =>
        onSendAction.OnNext(ActionOfPlayer(eventName, eventCode));

    /// <param name="name">The title of the product.</param>
    public static void SendPurchaseAction(string eventName, string name, double value) =>
        onSendPurchaseAction.OnNext(ActionOfPlayer(eventName, null) with { value_double = value, value_string = name });

    static ACTION ActionOfPlayer(string eventName, string? eventCode) =>
        new(eventName, eventCode, UserHelper.GetRank(), UserHelper.GetTownRank(),
            UserHelper.GetName(), UserHelper.GetID());

    public static void SendEvent(EVENT record) => onSendEvent.OnNext(record);

    public static GameLogItem GetGameLogItem() => new();

    /// <summary>Goes to the back end in the next batch.</summary>
    public static void SendGameLog(AZData data) => onSendGameLog.OnNext(data);

    /// <summary>Goes to the back end with the next poll for messages.</summary>
    public static void StackLog(AZData data) => onSendStackLog.OnNext(data);
}
