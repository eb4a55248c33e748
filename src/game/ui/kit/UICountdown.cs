using Engine;

/// <summary>Keeps a label at the time that is left. On a bar it fills the bar and writes the label within.</summary>
public class UICountdown : Component
{
    Deadline? _deadline;
    Action? _onEnd;
    Func<TimeSpan, string> _wording = TwoUnits;
    long _secondsShown;

    /// <summary>"1h 5m".</summary>
    public static string TwoUnits(TimeSpan left) => StringUtility.toTime(left.Ticks);

    /// <summary>"01:05:00".</summary>
    public static string Watch(TimeSpan left) => StringUtility.toUtcTimeWatch((long)left.TotalSeconds);

    /// <param name="onEnd">Runs once, in the first frame in which the widget is active and the time is up.</param>
    public void Run(Deadline deadline, Action? onEnd = null, Func<TimeSpan, string>? wording = null)
    {
        _deadline = deadline;
        _onEnd = onEnd;
        _wording = wording ?? TwoUnits;
        Show(deadline);
    }

    public void Stop() => _deadline = null;

    protected override void Update()
    {
        if (_deadline == null) return;
        if (_deadline.SecondsLeft != _secondsShown) Show(_deadline);
        if (_secondsShown > 0) return;
        Stop();
        _onEnd?.Invoke();
    }

    void Show(Deadline deadline)
    {
        _secondsShown = deadline.SecondsLeft;
        if (Get<Slider>() is { } bar) bar.Value = deadline.Progress;
        if (Object.GetBelow<Label>(inactive: true) is not { } label) return;
        if (label.Get<Localize>() is { } fromLayout) fromLayout.Key = "";
        label.Text = _wording(TimeSpan.FromSeconds(_secondsShown));
    }
}
