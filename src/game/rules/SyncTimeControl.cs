using Engine;
using R3;
using static System.TimeSpan;

/// <summary>
/// The server's time as last heard. <see cref="Instance"/> measures every wait that is saved or that the server knows and never runs back;
/// <see cref="Calendar"/> tells the date. The subclass that talks to the server makes itself the instance and keeps it running; until then
/// the clock stands at 0.
/// </summary>
public class SyncTimeControl : Component
{
    /// <summary>In ticks: the longest round trip whose reply may still set the clock.</summary>
    public const long timeout_second = 30 * TicksPerSecond;
    const long LatestEpochSeconds = 600_000_000_000_000_000;

    /// <summary>The server has told its time at least once.</summary>
    public bool IsConnected;
    /// <summary>Carries <see cref="date_time_now"/> whenever the clock is set.</summary>
    public readonly Subject<long> onUpdate = new();
    /// <summary>Now in milliseconds since 1970, UTC.</summary>
    public long epoch_now;
    /// <summary>The same instant in ticks, nine hours ahead of UTC.</summary>
    public long date_time_now;
    /// <summary>The ticks that this frame still lacks: when the machine wakes, those of its sleep.</summary>
    public virtual long Behind => 0;
    /// <summary>By how many ticks the waits' clock leads the date; 0 unless a machine's clock was set back.</summary>
    protected long lead;

    static readonly SyncTimeControl Dates = new();

    static SyncTimeControl() => World.Emptied += static () => Instance = new();
    public static SyncTimeControl Instance { get; protected set; } = new();

    /// <summary>The present moment by the calendar: for days, weeks, events and whatever expires on a date.</summary>
    public static SyncTimeControl Calendar
    {
        get
        {
            Dates.epoch_now = Instance.epoch_now - Instance.lead / TicksPerMillisecond;
            Dates.date_time_now = Instance.date_time_now - Instance.lead;
            return Dates;
        }
    }

    /// <summary>What <see cref="Instance"/> reads when the calendar reaches a tick, for a countdown to a date.</summary>
    public static long MomentOf(long date) => date + Instance.lead;

    public long Epoch => epoch_now;
    public long EpochSeconds => epoch_now / TimeControl.echoTickPerSecond;
    public long DateTime => date_time_now;
    public long DateTimeUtc => date_time_now - TimeControl.HOUR_9;
    /// <summary>The ticks until the game's next day, which begins nine hours before that of UTC.</summary>
    public long LeftOfDay => TicksPerDay - date_time_now % TicksPerDay;
    /// <summary>The epoch second of the next midnight, UTC.</summary>
    public long EpochResetTime => (EpochSeconds / SecondsPerDay + 1) * SecondsPerDay;
    public long GetNextDayEpochSeconds() => EpochResetTime;
    /// <summary>The ticks until Monday, 00:00 UTC. Tick 0 was a Monday.</summary>
    public long LeftOfWeek => 7 * TicksPerDay - DateTimeUtc % (7 * TicksPerDay);

    public long AddSecond(int seconds) => date_time_now + seconds * TicksPerSecond;
    public long AddMinute(int minutes) => date_time_now + minutes * TicksPerMinute;
    public long AddHour(int hours) => date_time_now + hours * TicksPerHour;
    public long AddEpochSecond(int seconds) => epoch_now + seconds * TimeControl.echoTickPerSecond;
    public long AddEpochMinute(int minutes) => epoch_now + minutes * TimeControl.echoTickPerMinute;

    public void SetTime(long epoch)
    {
        epoch_now = epoch;
        date_time_now = TimeControl.toDateTime(epoch) + TimeControl.HOUR_9;
        onUpdate.OnNext(date_time_now);
    }

    /// <summary>Compares the UTC days of two epoch seconds: -1, 0 or 1.</summary>
    public int CompareEpochSeconds(long a, long b) => (a / SecondsPerDay).CompareTo(b / SecondsPerDay);

    /// <summary>The epoch seconds of an end time that a record holds either as such or as ticks.</summary>
    public long GetDateTimeTicksToEpochSeconds(long time) =>
        time <= LatestEpochSeconds ? time : TimeControl.toEchoTime(time - TimeControl.HOUR_9) / TimeControl.echoTickPerSecond;

    /// <summary>The cash that skips the remaining seconds; never less than 1.</summary>
    public int toCash(int remaining, bool map_ignore = false) => TimeControl.SkipPrice(remaining / 60f, map_ignore);
    public int toCash2(int remaining, bool map_ignore = false) => TimeControl.SkipPrice(remaining, map_ignore);
}
