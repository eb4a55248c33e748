using R3;
using USER;

/// <summary>
/// The day for everything that comes once a day. A machine's date can be set forth and back, and no date brings its gifts twice: a day
/// that has begun once does not begin again, and until a new one comes, the latest goes on. The calendar itself shows the date.
/// </summary>
public static class DayCount
{
    const int Remembered = 100, DaysOfWeek = 7;
    /// <summary>From the calendar's first, a Monday, to 1970.</summary>
    const long DaysBefore1970 = 719_162;

    /// <summary>The device's own midnight, for what <see cref="Day"/> renews: it may come a little before the server's, or after it.</summary>
    public static readonly Subject<int> onTurn = new();

    static SyncTimeControl Calendar => SyncTimeControl.Calendar;

    /// <summary>The day by the game clock, counted from the calendar's first.</summary>
    public static long Day => Running(User.me.play_time.days, TimeControl.Date, DayOfTicks);

    /// <summary>The day of the date, though it may have begun before another one.</summary>
    public static long Date => DayOfTicks(TimeControl.Date);

    /// <summary>The day by the server's clock, UTC, counted from 1970.</summary>
    public static long UtcDay => Running(User.me.play_time.utc_days, Calendar.EpochSeconds, DayOfSeconds);
    /// <summary>The week by the same clock: it begins on Monday, 00:00 UTC. Counted from the calendar's first.</summary>
    public static long Week => Running(User.me.play_time.utc_days, Calendar.EpochSeconds, WeekOf);
    /// <summary>The epoch second at which <see cref="UtcDay"/> ends.</summary>
    public static long EndOfUtcDay => (UtcDay + 1) * TimeSpan.SecondsPerDay;

    public static long WeekOf(long epochSeconds) => (epochSeconds / TimeSpan.SecondsPerDay + DaysBefore1970) / DaysOfWeek;

    static long DayOfTicks(long ticks) => ticks / TimeSpan.TicksPerDay;
    static long DayOfSeconds(long seconds) => seconds / TimeSpan.SecondsPerDay;

    /// <summary>Notes the day of the date as begun. It runs all the time.</summary>
    public static void Follow()
    {
        Begin(User.me.play_time.days, TimeControl.Date, DayOfTicks);
        Begin(User.me.play_time.utc_days, Calendar.EpochSeconds, DayOfSeconds);
    }

    static void Begin(List<long> moments, long now, Func<long, long> periodOf)
    {
        if (FirstOf(periodOf(now), moments, periodOf) >= 0) return;
        moments.Add(now);
        if (moments.Count > Remembered) moments.RemoveAt(0);
        User.me.play_time.isChanged = true;
    }

    /// <param name="moments">One of each period that has begun, in the order in which they did.</param>
    static long Running(List<long> moments, long now, Func<long, long> periodOf)
    {
        if (FirstOf(periodOf(now), moments, periodOf) < 0) return periodOf(now);
        // A week that is gone on with after another one has a later moment, too.
        int last = moments.Count - 1;
        while (FirstOf(periodOf(moments[last]), moments, periodOf) < last) last--;
        return periodOf(moments[last]);
    }

    static int FirstOf(long period, List<long> moments, Func<long, long> periodOf)
    {
        for (int i = 0; i < moments.Count; i++) if (periodOf(moments[i]) == period) return i;
        return -1;
    }
}
