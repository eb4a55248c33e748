/// <summary>
/// The end of a timer, on the clock that it was saved by. What is left is never more than the timer's full length,
/// however far the clock has been set back; a date of the calendar has no length and passes null.
/// </summary>
public sealed class Deadline
{
    readonly Func<long> _ticksLeft;
    readonly TimeSpan? _length;

    Deadline(Func<long> ticksLeft, TimeSpan? length)
    {
        _ticksLeft = ticksLeft;
        _length = length;
    }

    /// <summary>In the ticks of <see cref="TimeControl.Now"/>.</summary>
    public static Deadline DeviceTicks(long end, TimeSpan? length) => new(() => end - TimeControl.Now, length);

    /// <summary>The device's midnight, which renews the day's goals and gifts.</summary>
    public static Deadline EndOfDay => DeviceTicks(TimeControl.Now + TimeControl.LeftOfDay, TimeSpan.FromDays(1));

    /// <summary>In the ticks of <see cref="SyncTimeControl.date_time_now"/>.</summary>
    public static Deadline ServerTicks(long end, TimeSpan? length) =>
        new(() => end - SyncTimeControl.Instance.date_time_now, length);

    public static Deadline EpochMilliseconds(long end, TimeSpan? length) =>
        new(() => (end - SyncTimeControl.Instance.epoch_now) * TimeSpan.TicksPerMillisecond, length);

    public static Deadline EpochSeconds(long end, TimeSpan? length) =>
        EpochMilliseconds(end * TimeControl.echoTickPerSecond, length);

    /// <summary>Midnight, UTC, by the calendar.</summary>
    public static Deadline EndOfUtcDay
    {
        get
        {
            var today = SyncTimeControl.Calendar;
            return EpochSeconds(SyncTimeControl.Instance.EpochSeconds + today.EpochResetTime - today.EpochSeconds, TimeSpan.FromDays(1));
        }
    }

    public TimeSpan Left => new(Math.Clamp(_ticksLeft(), 0, Math.Max(0, _length?.Ticks ?? long.MaxValue)));

    /// <summary>A second that has begun counts, so that "0s" is not read while something still runs.</summary>
    public long SecondsLeft => (long)Math.Ceiling(Left.TotalSeconds);

    public bool IsOver => Left == TimeSpan.Zero;

    /// <summary>From 0 at the start to 1 at the end.</summary>
    public float Progress => IsOver ? 1 : _length is { } length ? 1 - (float)(Left / length) : 0;
}
