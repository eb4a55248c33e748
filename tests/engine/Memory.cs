namespace Engine.Tests;

static class Memory
{
    /// <summary>The bytes that some work allocates each time. What the run-time takes for itself now and then, on a busy machine, does not count.</summary>
    public static long Taken(Action work) => Enumerable.Range(0, 5).Min(_ =>
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });
}
