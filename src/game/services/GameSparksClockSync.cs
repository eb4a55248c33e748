using System.Collections;
using AzureClient;
using Engine;

/// <summary>The server's clock: it starts from the device's, runs along with it, and is put right every hour and by each answer to a save.</summary>
public class GameSparksClockSync : SyncTimeControl
{
    const float RetryAfter = 5;

    public float sync_interval = 3600;

    /// <summary>The device's two clocks, as far as they have been followed.</summary>
    long counted, led;

    public override long Behind => Time.UtcNow.Ticks - counted;

    static long RealTicks => AZInstance.Now;

    protected override void Awake()
    {
        Instance = this;
        counted = Time.UtcNow.Ticks;
        lead = led = Time.Lead.Ticks;
        SetTime(TimeControl.toEchoTime(counted));
    }

    protected override void Start() => StartRoutine(TimeSync());

    // Milliseconds are derived from the ticks, so that no frame loses a remainder.
    protected override void Update()
    {
        date_time_now -= counted;
        counted = Time.UtcNow.Ticks;
        date_time_now += counted;
        // A date that is put right meanwhile uses up the lead. Waits that begin before the server's next answer must not count it as time.
        lead += Time.Lead.Ticks - led;
        led = Time.Lead.Ticks;
        epoch_now = TimeControl.toEchoTime(DateTimeUtc);
    }

    /// <summary>Sets the clock by the "time" and the "date" of a reply, unless that has been on its way for too long.</summary>
    /// <param name="sent">When its request left, by <see cref="AZInstance.Now"/>.</param>
    public static void Hear(LogEventResponse reply, long sent)
    {
        long roundTrip = RealTicks - sent, time = reply.ScriptData.GetNumberOrDefault("time");
        if (roundTrip >= timeout_second || time <= 0 || Instance is not GameSparksClockSync clock) return;
        clock.counted = Time.UtcNow.Ticks;
        clock.led = Time.Lead.Ticks;
        clock.lead = (time - reply.ScriptData.GetNumberOrDefault("date", time)) * TimeSpan.TicksPerMillisecond;
        clock.SetTime(time + roundTrip / (2 * TimeSpan.TicksPerMillisecond));
    }

    public IEnumerator TimeSync()
    {
        while (true)
        {
            long sent = RealTicks;
            LogEventResponse? reply = null;
            new LogEventRequest().SetEventKey("TIME_SYNC").Send(answer => Hear(reply = answer, sent), NetworkHelper.Patience);
            while (reply == null) yield return null;
            IsConnected |= !reply.HasErrors;
            yield return reply.HasErrors ? RetryAfter : sync_interval;
        }
    }
}
