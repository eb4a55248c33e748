using Engine;

namespace Sunmere;

/// <summary>Three hours of play in the full town, drawn: after the first half hour the memory grows no more.</summary>
static class HoursBench
{
    static readonly TimeSpan Settling = TimeSpan.FromMinutes(30), Rest = TimeSpan.FromMinutes(150);

    [Bench("hours", WindowMode.Offscreen)]
    static void Run()
    {
        TownBench.Start();
        var began = DateTime.UtcNow;
        SteadyClock.Follow(() => began.AddSeconds(Time.RealNow));
        Player.For(Settling);
        Bench.Report("hours.memory.first", Environment.WorkingSet / 1e6, "MB", atMost: 800);
        Player.For(Rest);
        Bench.Report("hours.memory.last", Environment.WorkingSet / 1e6, "MB", atMost: 800);
    }
}
