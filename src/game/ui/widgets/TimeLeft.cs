using Engine;

/// <summary>"Ends in ..." of an event or offer, with an explanation while it is pressed. It is set once and does not tick.</summary>
public class UIWidgetEventEnd : Component
{
    public SceneObject tooltip = null!;

    /// <summary><paramref name="is_refresh"/>: something is renewed at that time, instead of ending.</summary>
    public void SetByEndTimeString(bool is_refresh, string end_time, string event_explain) => Object.GetWidgetHelper()
        .SetAtlasImage("img_clock", is_refresh ? "icon_watch" : "icon_watch2").SetText("txt_time", end_time).SetText("txt_explain", event_explain);

    public void SetByEndTime(bool is_refresh, long end_ticks, string event_explain) =>
        SetByEndTimeString(is_refresh, GetLeftTime(new DateTime(end_ticks)), event_explain);

    public void SetByEndEpochTime(bool is_refresh, long end_milliseconds, string event_explain) =>
        SetByEndTimeString(is_refresh, StringUtility.toTime((int)((end_milliseconds - SyncTimeControl.Calendar.epoch_now) / 1000)), event_explain);

    public void SetByEventID(bool is_refresh, int event_id, string event_explain)
    {
        TOWN.EventManager.Instace.GetDate(event_id, out var end);
        SetByEndTime(is_refresh, end.Ticks, event_explain);
    }

    public static string GetLeftTime(DateTime end) =>
        StringUtility.toTime((int)(Math.Max(0, end.Ticks - SyncTimeControl.Calendar.DateTimeUtc) / TimeSpan.TicksPerSecond));

    public void SetTime(string text) => Object.GetWidgetHelper().SetText("txt_time", text);

    public void OnTooltipPress() => tooltip.Active = true;
    public void OnTooltipRelease() => tooltip.Active = false;
}

/// <summary>A countdown in hours, minutes and seconds with a blinking colon. At its end it sends "OnCompleteTime" with its id, once.</summary>
public class UIWidgetRemainTime : Component
{
    public Label? hour, min, sec, colon;
    public SceneObject? receive;
    public int id;

    long time;

    public bool Pause { get; set; }

    public void SetID(int value) => id = value;
    public void SetReceive(SceneObject value) => receive = value;

    /// <summary>The end, in ticks of the game's clock.</summary>
    public void SetTime(long end)
    {
        time = end;
        Enabled = true;
        SetDuration(end - TimeControl.Now);
    }

    public void SetDuration(long ticks)
    {
        var left = new TimeSpan(Math.Max(0, ticks));
        Write($"{(int)left.TotalHours:00}", $"{left.Minutes:00}", $"{left.Seconds:00}");
        if (colon != null) colon.Alpha = 1;
    }

    public void Empty() => Write("--", "--", "--");

    void Write(string hours, string minutes, string seconds)
    {
        if (hour != null) hour.Text = hours;
        if (min != null) min.Text = minutes;
        if (sec != null) sec.Text = seconds;
    }

    protected override void Update()
    {
        if (Pause) return;
        long left = time - TimeControl.Now;
        SetDuration(left);
        if (left < 0)
        {
            Enabled = false;
            if (receive != null) receive.Send("OnCompleteTime", id);
            return;
        }
        if (colon != null && new TimeSpan(left).Milliseconds >= 500) colon.Alpha = .5f;
    }
}
