using System.Collections;
using AzureClient;
using Engine;
using R3;
using TOWN;
using USER;

/// <summary>Announces the change of day, and carries out what the back end orders: notices, a shutdown, a new name, a ban.</summary>
public class GameSparksUtility : Component
{
    public static bool IS_SERVER_OFF { get; private set; }

    /// <summary>Seconds by which the game's day is ahead of UTC.</summary>
    public long gmt = 9 * TimeSpan.SecondsPerHour;
    /// <summary>An action that spends cash waits for its reply.</summary>
    [Runtime] public bool IsCashChecking;

    long? day, day_utc, day_device;

    static long DayOf(long epochSeconds) => epochSeconds / TimeSpan.SecondsPerDay;
    static long Now => SyncTimeControl.Calendar.EpochSeconds;

    protected override void Awake() => ScriptMessage.Listener += GetMessages;
    protected override void OnDestroy() => ScriptMessage.Listener -= GetMessages;

    protected override void Start() => Observable.Interval(TimeSpan.FromSeconds(1)).Subscribe(_ =>
    {
        Check();
        UTCCheck();
        DeviceCheck();
    }).AddTo(this);

    public void Check()
    {
        if (!HasTurned(ref day, Now + gmt)) return;
        GameEvent.Publish(GameEvent.BEHAVIOUR.DAY_REFRESH, count: 1);
        User.me.daily_mission.Initialize();
    }

    public void UTCCheck()
    {
        if (HasTurned(ref day_utc, Now)) GameEvent.Publish(GameEvent.BEHAVIOUR.DAY_REFRESH_UTC, count: 1);
    }

    public void DeviceCheck()
    {
        if (HasTurned(ref day_device, TimeControl.Date / TimeSpan.TicksPerSecond)) DayCount.onTurn.OnNext(0);
    }

    static bool HasTurned(ref long? known, long seconds)
    {
        if (!SyncTimeControl.Instance.IsConnected) return false;
        // It turns back too, when the machine's date is put right.
        bool turned = known != null && known != DayOf(seconds);
        known = DayOf(seconds);
        return turned;
    }

    public void GetMessages(ScriptMessage message)
    {
        switch (message.ExtCode)
        {
            case "GAME_SYSTEM_MESSAGE" when message.Data is { } notice && NetNotice.Instance != null:
                NetNotice.Instance.Add(notice.GetString("message") ?? "", notice.GetIntOrDefault("count"), notice.GetFloatOrDefault("interval"));
                break;
            case "SERVER_OFF":
                IS_SERVER_OFF = true;
                Tell("461 Server maintenance", Localization.Get("start.server_closes"), Window.Close);
                break;
            case "USER_FORCE_SET_NAME":
                User.me.NameIsBanned = true;
                Rename(true);
                break;
            case "USER_BANNED": Banned(); break;
        }
    }

    public void Banned() => Tell("463 Blocked", Localization.Get("462 This account is blocked."), Window.Close);

    public void Rename(bool nameIsBanned)
    {
        if (!nameIsBanned)
        {
            UIPopupRoot.Instance.Open("town_name_setting");
            return;
        }
        var word = SlangFilter.GetAllContainedSlangWords(User.me.info.Name, false).Find(found => found is not ("[" or "]" or "-" or "/"));
        Tell("467 Choose a new name", Localization.Get("466 Your name contains a...") + (word == null ? "" : $"\n- [FC1F1F]{word}[-] -"), () => Rename(false));
    }

    // The message's cancel action runs on every way out.
    static void Tell(string title, string text, Action then) =>
        UIPopupMessageSystem.Set(Localization.Get(title), null, text, UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, cancel: then);

    /// <summary>Blocks the screen until the callback's request clears <see cref="IsCashChecking"/>, or can no longer be answered.</summary>
    public void CashCheckEvent(Action callback) => StartRoutine(Blocking(callback));

    IEnumerator Blocking(Action callback)
    {
        IsCashChecking = true;
        callback();
        GameSparksItem.NetBlockOn(0, 1);
        for (double until = Time.RealNow + AZ.RequestTimeout / 1000; IsCashChecking && Time.RealNow < until;) yield return null;
        IsCashChecking = false;
        GameSparksItem.NetBlockOff();
    }
}
