using Engine;

namespace TOWN;

/// <summary>A running work inside a popup (the template SpeedUp): it counts down, and sells the rest of the time.</summary>
public class UISpeedUp : Component
{
    public Slider bar = null!;
    public Label label = null!, price = null!;
    /// <summary>Writes the log of the cash that was paid. Without it, a plain one is written.</summary>
    [Runtime] public Action<int>? log;

    long end, duration, _secondsShown;
    Action? skip, onEnd;

    long Remaining => Math.Max(0, end - SyncTimeControl.Instance.date_time_now);
    int Price => TimeControl.Instance.toCash(Remaining);

    /// <param name="end">In ticks of the server's clock, like the duration.</param>
    /// <param name="skip">The cash has been paid: the saved end must become now.</param>
    /// <param name="onEnd">Runs once when the time is up, by waiting or by paying.</param>
    public void Show(long end, long duration, Action skip, Action? onEnd = null) =>
        (this.end, this.duration, this.skip, this.onEnd, _secondsShown) = (end, duration, skip, onEnd, -1);

    protected override void Update()
    {
        long seconds = (Remaining + TimeSpan.TicksPerSecond - 1) / TimeSpan.TicksPerSecond;
        if (skip == null || seconds == _secondsShown) return;
        _secondsShown = seconds;
        bar.Value = 1 - (float)Remaining / Math.Max(1, duration);
        (label.Text, price.Text) = (StringUtility.toTime(seconds * TimeSpan.TicksPerSecond), $"{Price:N0}");
        if (seconds > 0) return;
        skip = null;
        onEnd?.Invoke();
    }

    public void OnFinish()
    {
        int cash = Price;
        if (skip == null) return;
        Cash.AskToFinish(cash, () =>
        {
            if (skip == null || Remaining == 0) return;
            GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: cash);
            if (log != null) log(cash);
            else Cash.Log(cash, "즉시완료", 0, this);
            end = 0;
            skip();
        });
    }
}
