using Engine;

namespace Sunmere;

/// <summary>The full town on a large screen and back: what the large pictures needed is given back.</summary>
static class ResizeBench
{
    [Bench("resize", WindowMode.Offscreen)]
    static void Run()
    {
        TownBench.Start();
        double before = MemoryAt(1280, 720);
        Bench.Report("resize.memory.before", before, "MB");
        Bench.Report("resize.memory.large", MemoryAt(1920, 1080), "MB");
        Bench.Report("resize.memory.after", MemoryAt(1280, 720), "MB", atMost: before * 1.1);
    }

    static double MemoryAt(int width, int height)
    {
        Window.Resize(width, height);
        for (int i = 0; i < 120; i++) Bench.Frame();
        return Environment.WorkingSet / 1e6;
    }
}
