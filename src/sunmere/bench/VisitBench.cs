using Engine;

namespace Sunmere;

/// <summary>
/// Fifty visits in a row, round the neighbours' towns. Nothing of a town may stay behind when it is left.
/// </summary>
static class VisitBench
{
    const int Visits = 50;

    /// <summary>One neighbour for each kind of town.</summary>
    static readonly int[] Round = [2, 6, 10, 15, 22, 1, 40];

    [Bench("visits", WindowMode.Offscreen)]
    static void Run()
    {
        TownBench.Start();
        // Every model is loaded once and kept, so the first visit that counts is the first in a town seen before.
        foreach (int neighbour in Round) Visit(neighbour);
        var first = MemoryIn(Round[0]);
        for (int visit = 1; visit < Visits - 1; visit++) Visit(Round[visit % Round.Length]);
        var last = MemoryIn(Round[0]);
        Bench.Report("visits.memory.first", first.Process, "MB", atMost: 800);
        Bench.Report("visits.memory.last", last.Process, "MB", atMost: first.Process * 1.05);
        Bench.Report("visits.heap.first", first.Heap, "MB");
        Bench.Report("visits.heap.last", last.Heap, "MB", atMost: first.Heap * 1.05);
    }

    static void Visit(int neighbour)
    {
        VisitSteps.VisitNeighbour(neighbour);
        Bench.Frame();
    }

    static (double Process, double Heap) MemoryIn(int neighbour)
    {
        Visit(neighbour);
        return WindowsBench.MemoryNow();
    }
}
