using Engine;
using TOWN;
using static System.TimeSpan;

/// <summary>
/// The device's clock as the game counts it: ticks, nine hours ahead of UTC, running at the engine's time scale. Deadlines that the server
/// knows too belong to <see cref="SyncTimeControl"/>.
/// </summary>
public class TimeControl
{
    public const long HOUR_9 = 9 * TicksPerHour;
    public const long echoTickPerSecond = 1000, echoTickPerMinute = 60_000, echoTickPerHour = 3_600_000, echoTickPerDay = 86_400_000;
    public const int DayOfStartHour = 6, DayOfEndHour = 21;
    const long EpochMilliseconds = 62_135_596_800_000;

    static TimeControl _instance = new();
    long current, last_real_time;

    static TimeControl() => World.Emptied += static () => _instance = new();
    TimeControl() => current = last_real_time = GetNow();

    public static TimeControl Instance => _instance;
    public static float deltaTime => Time.Delta;
    /// <summary><see cref="Now"/> measures waits; this tells the day.</summary>
    public static long Date => Now - Time.Lead.Ticks;
    public static DayOfWeek DayOfWeek => new DateTime(Date).DayOfWeek;
    public static long LeftOfDay => TicksPerDay - Date % TicksPerDay;

    public static long Now
    {
        get
        {
            _instance.Update();
            return _instance.current;
        }
    }

    public static float timeScale
    {
        get => Time.Scale;
        set
        {
            _instance.Update();
            Time.Scale = value;
        }
    }

    /// <summary>The raw reading, whatever the time scale.</summary>
    public long GetNow() => Time.UtcNow.Ticks + HOUR_9;

    public void Update()
    {
        long real = GetNow();
        current += (long)((decimal)Time.Scale * (real - last_real_time));
        last_real_time = real;
    }

    public long AddSecond(int seconds) => Now + seconds * TicksPerSecond;
    public long AddSecondFloat(float seconds) => Now + (long)(seconds * TicksPerSecond);
    public long AddMinute(int minutes) => Now + minutes * TicksPerMinute;
    public long AddHour(int hours) => Now + hours * TicksPerHour;

    /// <summary>The cash that skips the remaining ticks; never less than 1.</summary>
    public int toCash(long remaining) => SkipPrice(Minutes(remaining), map_ignore: false);

    /// <summary>So much cash for every period begun, within the limits of the town's settings.</summary>
    public int toCash(long remaining, int cash)
    {
        if (remaining < 1) return 0;
        var time = TownGlobalSetting.Instance.time;
        return (int)Math.Clamp(cash * Begun(remaining, time.per_minute * TicksPerMinute), time.to_cach_min, time.to_cach_max);
    }

    public int toCash2(long ticks) => ticks < 1 ? 1 : Math.Max(1, (int)MathF.Ceiling(MathF.Pow(Minutes(ticks), 0.56f) * 2.9f));
    public int toHeart(long remaining, int cash) => remaining < 1 ? 0 : cash * (int)Begun(remaining, TicksPerMinute);

    /// <summary>Ticks to epoch milliseconds. Neither this nor its reverse adds or removes the nine hours.</summary>
    public static long toEchoTime(long ticks) => ticks < 0 ? 0 : ticks / TicksPerMillisecond - EpochMilliseconds;
    public static long toDateTime(long epoch) => (epoch + EpochMilliseconds) * TicksPerMillisecond;

    /// <summary>The device's Unix time in seconds.</summary>
    public static long GetUtcNow() => toEchoTime(Time.UtcNow.Ticks) / echoTickPerSecond;
    /// <summary>The same by the calendar.</summary>
    public static long GetUtcDate() => toEchoTime(Time.UtcDate.Ticks) / echoTickPerSecond;

    /// <summary>Waiting is dearer to skip on the second map.</summary>
    internal static int SkipPrice(float wait, bool map_ignore) =>
        wait <= 0 ? 1 : Math.Max(1, (int)MathF.Ceiling(MathF.Pow(wait, map_ignore || SceneTown.map_id == 0 ? 0.45f : 0.5f)));

    static float Minutes(long ticks) => (float)((double)ticks / TicksPerMinute);
    static long Begun(long ticks, long period) => (ticks + period - 1) / period;
}

/// <summary>Seconds as they pass on the wall, however fast the game runs.</summary>
public class RealTime : Component
{
    public static float time => (float)Time.RealNow;
    public static float deltaTime => Time.RealDelta;
}

public static class TimeHelper
{
    public static int ConvertToMS(long ticks) => (int)Math.Floor((double)ticks / TicksPerMillisecond);

    /// <summary>Seconds, raised to at least so many minutes.</summary>
    public static long ConvertToMS(long value, long minutes) => Math.Max(value, minutes * 60);
}
