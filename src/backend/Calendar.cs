namespace Backend;

/// <summary>Periods, in epoch milliseconds.</summary>
static class Calendar
{
    public const long Second = 1000, Minute = 60 * Second, Hour = 60 * Minute;
    public const long Day = 86_400_000, Week = 7 * Day;

    /// <summary>Counts the game's days, which change at 15:00 UTC.</summary>
    public static long GameDay(long time) => (time + 9 * Hour) / Day;

    public static long EndOfHour(long now) => now - now % Hour + Hour;

    /// <summary>The next Monday, 00:00 UTC. The epoch began on a Thursday.</summary>
    public static long EndOfWeek(long now) => now + Week - (now + 3 * Day) % Week;

    /// <summary>The first of this month or of one so many later, 00:00 UTC.</summary>
    public static long StartOfMonth(long now, int later = 0)
    {
        var date = DateTimeOffset.FromUnixTimeMilliseconds(now);
        return new DateTimeOffset(date.Year, date.Month, 1, 0, 0, 0, default).AddMonths(later).ToUnixTimeMilliseconds();
    }

    /// <summary>The same instant on the game's clock: ticks since the year 1, nine hours ahead of UTC.</summary>
    public static long GameTicks(long time) => DateTime.UnixEpoch.AddHours(9).Ticks + time * TimeSpan.TicksPerMillisecond;
}
