using Engine;

namespace Sunmere;

/// <summary>Every popup of the full town opened and closed, ten times over. Once all have been open, no more memory is needed.</summary>
static class WindowsBench
{
    const int Rounds = 10;

    static long _lastCollection;
    /// <summary>Of the collections that hold up the game.</summary>
    static TimeSpan _longestPause;

    [Bench("windows", WindowMode.Offscreen)]
    static void Run()
    {
        TownBench.Start();
        int opened = OpenAll();
        var first = MemoryNow();
        // Not those of the measurement itself.
        _lastCollection = GC.GetGCMemoryInfo(GCKind.FullBlocking).Index;
        _longestPause = TimeSpan.Zero;
        for (int round = 1; round < Rounds; round++) OpenAll();
        var last = MemoryNow();
        Bench.Report("windows.opened", opened, "popups");
        Bench.Report("windows.memory.first", first.Process, "MB");
        Bench.Report("windows.memory.last", last.Process, "MB", atMost: first.Process * 1.05);
        Bench.Report("windows.pause", _longestPause.TotalMilliseconds, "ms");
        Bench.Report("windows.heap.first", first.Heap, "MB");
        Bench.Report("windows.heap.last", last.Heap, "MB", atMost: first.Heap * 1.05);
    }

    static int OpenAll()
    {
        // Each for the same building or mission as in the round before.
        var (chance, opened) = (new Random(1), 0);
        foreach (var popup in UIPopupRoot.Instance.items.Where(popup => !Doors.IsDeed(popup.Name)).ToList())
        {
            if (Doors.Open(popup, chance)) opened++;
            Frames(4);
            UIPopupRoot.Instance.Close();
            Frames(2);
        }
        return opened;
    }

    static void Frames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            Bench.Frame();
            var collection = GC.GetGCMemoryInfo(GCKind.FullBlocking);
            if (collection.Index == _lastCollection) continue;
            _lastCollection = collection.Index;
            foreach (var pause in collection.PauseDurations) if (pause > _longestPause) _longestPause = pause;
        }
    }

    /// <summary>What is held, as far as it is not kept for the next frames or fills up and starts anew.</summary>
    internal static (double Process, double Heap) MemoryNow()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        Gpu.ReturnFreedMemory();
        return ((Environment.WorkingSet - Atlas.BytesOfPages) / 1e6, (GC.GetTotalMemory(forceFullCollection: true) - Atlas.BytesOfPages) / 1e6);
    }
}
