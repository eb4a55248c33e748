using Engine;
using R3;
using USER;

namespace LogEventSystem;

/// <summary>
/// Turns what the game reports into analytics events, and adds a daily summary of the player's purse.
/// </summary>
public class FirebaseLogEvent : LogEventBase
{
    const string LastBackup = "FIREBASE_BACKUP_USERDATA_TIME";

    static FirebaseManager Manager => FirebaseManager.Instance;

    protected override void Start() => GameEvent.onLoadComplete.Subscribe(_ => BackUpOnceADay()).AddTo(this);

    public override void AddLogListener()
    {
        base.AddLogListener();
        LogEvent.SubscribeAction(OnSendAction, Object);
        LogEvent.SubscribePurchaseAction(OnSendPurchaseAction, Object);
        LogEvent.SubscribeEvent(OnSendEvent, Object);
    }

    public override void OnRecivedLog(LogItem? item)
    {
        switch (item?.eventName)
        {
            case "Login" or "LoginRequestSuccess": Manager.SendLogin(); break;
            case "TutorialBegin": Manager.SendTutorialBegin(); break;
            case "TutorialComplete": Manager.SendTutorialComplete(); break;
            case "RankUp": Manager.SendLevelUp(item.Get(LogEvent.IDs.ReservedIDs.rank, 0)); break;
        }
    }

    public void OnSendAction(LogEvent.ACTION action) =>
        Manager.SendCustomLogEventParameters(action.@event, Who(action));

    public void OnSendPurchaseAction(LogEvent.ACTION action) => Manager.SendCustomLogEventParameters(action.@event,
        [.. Who(action), new("revenue", action.value_double), new("title", action.value_string)]);

    public void OnSendEvent(LogEvent.EVENT record) =>
        Manager.SendCustomLogEventParameters(record.name, ParametersOf(record));

    /// <summary>The record as a developer would read it.</summary>
    public static string OnSendEventDebug(LogEvent.EVENT record) => $"Event : {record.name}\n"
        + string.Concat(ParametersOf(record).Select(each => $"Parameter : {each.Name}, {each.Value}\n"));

    /// <summary>Numbers and texts; other values are left out.</summary>
    public static Parameter[] CastToParameters(IDictionary<string, object?> values) =>
    [
        .. values.Where(entry => entry.Value is int or long or float or double or string)
            .Select(entry => new Parameter(entry.Key, entry.Value)),
    ];

    internal static Parameter[] Who(LogEvent.ACTION action) =>
    [
        new("rank", action.rank), new("town_rank", action.town_rank),
        new("name", action.name), new("player_id", action.player_id),
    ];

    static Parameter[] ParametersOf(LogEvent.EVENT record) =>
    [
        .. Each(record.value_floats), .. Each(record.value_ints),
        .. Each(record.value_longs), .. Each(record.value_strings),
    ];

    static IEnumerable<Parameter> Each<T>(Dictionary<string, T>? values) =>
        values?.Select(entry => new Parameter(entry.Key, entry.Value)) ?? [];

    static void BackUpOnceADay()
    {
        if (AzureSettings.PreviewBuild || User.me != User.current) return;
        long now = SyncTimeControl.Instance.date_time_now;
        if (PlayerPrefsEx.GetLong(LastBackup, 1) / TimeSpan.TicksPerDay == now / TimeSpan.TicksPerDay) return;
        var info = User.me.info;
        Manager.SendCustomLogEventParameters("BackupUserData",
        [
            new("data_key", info.key),
            new("player_rank", info.Rank),
            new("player_cash", info.Cash),
            new("player_coin", info.Coin),
            new("player_exp", info.Exp),
            new("player_town_rank", info.TownRank),
            new("player_heart", info.Heart),
            new("player_clover", info.Clover),
            new("player_bell", info.Bell),
            new("player_daily_coin", info.DailyCoin),
            new("player_vip_coin", info.VipCoin),
            new("player_id", info.PlayerID),
            new("play_time", User.me.play_time.value),
            new("beta", GameSparksContents.Instance.auth.isBeta ? 1 : 0),
        ]);
        PlayerPrefsEx.SetLong(LastBackup, now);
    }
}
