using Engine;

namespace TOWN;

/// <summary>A running work inside a popup (the template SpeedUp): it counts down, and sells the rest of the time.</summary>
public class UISpeedUp : Component
{
    public Slider bar = null!;
    public Label label = null!, price = null!;
    /// <summary>Writes the log of the cash that was paid. Without it, a plain one is written.</summary>
    [Runtime] public Action<int>? log;
    /// <summary>The price of so many ticks.</summary>
    [Runtime] public Func<long, int> toCash = ticks => TimeControl.Instance.toCash(ticks);

    Deadline deadline = Over;
    long _secondsShown;
    Action? skip, onEnd;

    static Deadline Over => Deadline.ServerTicks(0, TimeSpan.Zero);
    int Price => toCash(deadline.Left.Ticks);

    /// <param name="end">In ticks of the server's clock, like the duration.</param>
    /// <param name="skip">The cash has been paid: the saved end must become now.</param>
    /// <param name="onEnd">Runs once when the time is up, by waiting or by paying.</param>
    public void Show(long end, long duration, Action skip, Action? onEnd = null)
    {
        deadline = Deadline.ServerTicks(end, new TimeSpan(duration));
        this.skip = skip;
        this.onEnd = onEnd;
        _secondsShown = -1;
    }

    protected override void Update()
    {
        if (skip == null || deadline.SecondsLeft == _secondsShown) return;
        _secondsShown = deadline.SecondsLeft;
        bar.Value = deadline.Progress;
        label.Text = UICountdown.TwoUnits(TimeSpan.FromSeconds(_secondsShown));
        price.Text = Price > 0 || _secondsShown < 1 ? $"{Price:N0}" : Localization.Get("23 Free");
        if (_secondsShown > 0) return;
        skip = null;
        onEnd?.Invoke();
    }

    public void OnFinish()
    {
        if (skip == null) return;
        Cash.AskToFinish(Price, () =>
        {
            if (skip == null || deadline.IsOver) return;
            // The work has gone on while the question stood.
            int cash = Price;
            GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: cash);
            if (log != null) log(cash);
            else Cash.Log(cash, "즉시완료", 0, this);
            deadline = Over;
            skip();
        });
    }
}
