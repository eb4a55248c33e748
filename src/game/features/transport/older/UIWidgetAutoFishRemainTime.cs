using Engine;

/// <summary>
/// Hours and minutes until a moment, with a blinking colon; words in the last minute. It tells of the end once.
/// </summary>
public class UIWidgetAutoFishRemainTime : Component
{
    public Label hour = null!, min = null!, colon = null!, desc = null!;
    public SceneObject? receive;
    public int id;

    /// <summary>In ticks of the game's clock.</summary>
    long time;
    long _shownMinutes = -1;

    public void SetID(int value) => id = value;
    public void SetReceive(SceneObject value) => receive = value;

    public void SetTime(long end)
    {
        time = end;
        Enabled = true;
    }

    protected override void Update()
    {
        var left = TimeSpan.FromTicks(time - TimeControl.Now);
        if (left < TimeSpan.Zero)
        {
            Enabled = false;
            if (receive != null) receive.Send("OnCompleteTime", id);
            return;
        }
        long minutes = (long)left.TotalMinutes;
        hour.Alpha = min.Alpha = minutes > 0 ? 1 : 0;
        desc.Alpha = 1 - hour.Alpha;
        colon.Alpha = hour.Alpha * (left.Milliseconds < TimeSpan.MillisecondsPerSecond / 2 ? 1 : .5f);
        if (minutes == _shownMinutes) return;
        _shownMinutes = minutes;
        hour.Text = $"{minutes / TimeSpan.MinutesPerHour:00}";
        min.Text = $"{left.Minutes:00}";
    }
}
