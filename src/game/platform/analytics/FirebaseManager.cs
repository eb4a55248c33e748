using System.Runtime.CompilerServices;
using Engine;
using static USER.Option;

/// <summary>
/// The game's one way to analytics events, the topics of messages from afar, and signing in by e-mail.
/// </summary>
public partial class FirebaseManager : Singleton<FirebaseManager>
{
    public const string FCM_TOPIC_DEFAULT = "default", FCM_TOPIC_AT_NIGHT = "night";
    public const string FCM_TOPIC_ANDROID = "android", FCM_TOPIC_ANDROID_AT_NIGHT = "android_night";
    public const string FCM_TOPIC_IOS = "ios", FCM_TOPIC_IOS_AT_NIGHT = "ios_night";

    public FirebaseChat? chat;
    public readonly PushTopics messaging = new();

    protected override void Start()
    {
        SetFCMEnable(true);
        if (chat != null) chat.Initialize();
    }

    protected override void OnDestroy() => SetFCMEnable(false);

    public void SetFCMEnable(bool enable)
    {
        messaging.TokenReceived = enable ? OnTokenReceived : null;
        messaging.MessageReceived = enable ? OnMessageReceived : null;
    }

    // Whoever has the token can send messages to this machine, so it stays out of the log.
    void OnTokenReceived(string token) => Log.Info("Received Registration Token");
    void OnMessageReceived(string sender) => Log.Info("Received a new message from: " + sender);

    /// <summary>Makes the topics follow the player's options.</summary>
    public void SetFCM()
    {
        foreach (var kind in (PUSH_NOTIFICATION[])[PUSH_NOTIFICATION.EVENT, PUSH_NOTIFICATION.NIGHT])
            SetFCMTopic(USER.Option.Instance.GetPushNotificationEnabled((int)kind), kind);
    }

    public void SetFCMTopic(bool enable, PUSH_NOTIFICATION pushID)
    {
        if (pushID == PUSH_NOTIFICATION.EVENT) messaging.Follow(enable, FCM_TOPIC_DEFAULT, FCM_TOPIC_ANDROID);
        if (pushID == PUSH_NOTIFICATION.NIGHT) messaging.Follow(enable, FCM_TOPIC_AT_NIGHT, FCM_TOPIC_ANDROID_AT_NIGHT);
    }

    public void SetAnalyticUserId(string id) => AnalyticsJournal.Write("user", id, []);

    public void SendCustomLogEvent(string eventName) => Report(eventName, []);

    /// <param name="value">A number or a text.</param>
    public void SendCustomLogEvent(string eventName, string parameterName, object value) =>
        Report(eventName, [new(parameterName, value)]);

    public void SendCustomLogEventParameters(string eventName, Parameter[] parameters) => Report(eventName, parameters);
    public void SendAppOpenEvent() => Report("game_opened", []);
    public void SendLogin() => AnalyticsJournal.Write("event", "signed_in", []);
    public void SendTutorialBegin() => Report("tutorial_begun", []);
    public void SendTutorialComplete() => Report("tutorial_completed", []);
    public void SendLevelUp(int level) => Report("level_reached", [new("level", level)]);
    public void SendUnlockAchievement(string id) => Report("achieved", [new("achievement", id)]);

    public void SendGetItem(string itemName, int count) =>
        Report("earned", [new("currency", itemName), new("value", count)]);

    public void SpendGoldOrCash(string itemName, string virtualCurrencyName, int value) =>
        Report("spent", [new("item", itemName), new("currency", virtualCurrencyName), new("value", value)]);

    /// <summary>Reports nothing: a purchase is counted once, by its purchase action.</summary>
    public void SendPurchaseComplete(string currency, double value) { }

    static void Report(string eventName, Parameter[] parameters, [CallerMemberName] string caller = "")
    {
        AzureClient.AzureUtil.Write($"{caller} - {nameof(FirebaseManager)}");
        AnalyticsJournal.Write("event", eventName, parameters);
    }
}

/// <summary>Stands in for messages from afar: it remembers which topics are wanted. Nobody sends any.</summary>
public class PushTopics
{
    public readonly HashSet<string> Followed = [];
    public Action<string>? TokenReceived, MessageReceived;

    public void Follow(bool on, params string[] topics)
    {
        if (on) Followed.UnionWith(topics);
        else Followed.ExceptWith(topics);
    }
}
