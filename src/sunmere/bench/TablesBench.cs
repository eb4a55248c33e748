using System.Diagnostics;
using Engine;

namespace Sunmere;

static class TablesBench
{
    [Bench("tables")]
    static void Run()
    {
        // The first time is the one that the player waits for.
        long began = Stopwatch.GetTimestamp();
        Read();
        Bench.Report("tables.start", Stopwatch.GetElapsedTime(began).TotalMilliseconds, "ms", atMost: 300);
        Bench.Report("tables.again", Bench.Time(9, Read).Median, "ms");

        static void Read()
        {
            World.Reset();
            GameDatabase.Instance.Initialize();
        }
    }
}
