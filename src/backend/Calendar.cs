namespace Backend;

/// <summary>Periods, in epoch milliseconds.</summary>
static class Calendar
{
    public const long Day = 86_400_000, Week = 7 * Day;

    /// <summary>The next Monday, 00:00 UTC. The epoch began on a Thursday.</summary>
    public static long EndOfWeek(long now) => now + Week - (now + 3 * Day) % Week;

    /// <summary>The same instant on the game's clock: ticks since the year 1, nine hours ahead of UTC.</summary>
    public static long GameTicks(long time) => DateTime.UnixEpoch.AddHours(9).Ticks + time * TimeSpan.TicksPerMillisecond;
}
