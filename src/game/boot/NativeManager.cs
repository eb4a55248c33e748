using Engine;

/// <summary>The game's way to alerts that stand over everything, and to reminders for later.</summary>
public class NativeManager : Component
{
    static NativeManager() => World.Emptied += static () => Instance = new();
    public static NativeManager Instance { get; private set; } = new();

    /// <summary>Set before an alert is shown; that alert takes it along, and tells it the button that was pressed.</summary>
    [Runtime] public Action<int>? popupButtonSelected;

    bool away;

    protected override void Awake()
    {
        Instance = this;
        Notifications.Due += Remind;
    }

    protected override void OnDestroy() => Notifications.Due -= Remind;
    protected override void OnFocus(bool focused) => OnPause(!focused);

    protected override void OnPause(bool paused)
    {
        away = paused || !World.Focused;
        if (!away) Window.Call = null;
    }

    // A player who is looking at the town needs no reminder of it.
    void Remind(Notification due)
    {
        if (away) Window.Call = $"{due.Title}: {due.Text}";
    }

    public void ShowNativePopup(string title, string message, params string[] buttons)
    {
        Alerts.Show(title, message, popupButtonSelected, buttons);
        popupButtonSelected = null;
    }

    public bool IsShowNativePopup() => Alerts.Current != null;

    /// <summary>The seconds until a tick of the clock of the waits, but no fewer than is worth a reminder; 0 when it has passed.</summary>
    public int RemainLocalPushTime(long tick)
    {
        long left = tick - SyncTimeControl.Instance.date_time_now - SyncTimeControl.Instance.Behind;
        return left <= 0 ? 0 : (int)Math.Max(left / TimeSpan.TicksPerSecond, TOWN.TownGlobalSetting.Instance.town.local_notification_min_time * 60);
    }

    public void CheckAndSendLocalPush(int id, long tick)
    {
        if (RemainLocalPushTime(tick) is > 0 and var seconds) SendLocalPush(id, seconds);
    }

    public void SendLocalPush(int id, long time) => SendLocalPush(id, id, time);

    /// <param name="data_id">A row of the table of notifications.</param>
    public void SendLocalPush(int id, int data_id, long time)
    {
        if (GameDatabase.Instance.local_notifications.Find(row => row.id == data_id) is { } row) SendLocalPush(id, row.title, row.desc, time);
    }

    public void SendLocalPush(int id, string title, string message, long time) => SendNotification(title, message, time, id);
    public void SendNotification(string title, string message, long time, int id) => Notifications.Schedule(id, title, message, time);
    public void CancelLocalPush(int id) => Notifications.Cancel(id);
    public void ClearLocalPush() => Notifications.Clear();
}
