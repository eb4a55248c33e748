using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Two hours of the full town, blind: nobody gets stuck or leaves the ground, and nothing piles up.</summary>
static class GuestBench
{
    const int SettlingMinutes = 20, Minutes = 120;

    [Bench("guests")]
    static void Run(Arguments arguments)
    {
        Dice.Seed((int)arguments.Number("seed", 1));
        BackendSteps.Connect(seed: 1);
        Step.Play("start player full");
        TownSteps.WaitForTown();
        int visits = 0;
        using var counting = R3.ObservableSubscribeExtensions.Subscribe(GuestEvent.onEnterService, _ => visits++);

        GuestWatch.Watch(SettlingMinutes);
        long memory = GC.GetTotalMemory(true);
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        int frame = Time.Frame;
        GuestWatch.Watch(Minutes);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;

        Bench.Report("guests.count", SceneTown.Instance.guest.Count, "guests", atLeast: 30);
        Bench.Report("guests.visits", visits, "visits", atLeast: 300);
        Bench.Report("guests.allocated", allocated / (double)(Time.Frame - frame), "bytes", atMost: 1024);
        Bench.Report("guests.growth", (GC.GetTotalMemory(true) - memory) / 1e6, "MB", atMost: 3);
    }
}
