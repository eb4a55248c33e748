namespace Engine;

/// <summary>What pictures are made of gets ready here while the game goes on: models are baked, maps built, kept pictures read.</summary>
public static class Background
{
    static int _left;

    internal static Task<T> Run<T>(Func<T> work, TaskFactory? workers = null)
    {
        Interlocked.Increment(ref _left);
        var begun = workers?.StartNew(work) ?? Task.Run(work);
        begun.ContinueWith(static _ => Interlocked.Decrement(ref _left), TaskContinuationOptions.ExecuteSynchronously);
        return begun;
    }

    /// <summary>Waits until nothing is left to do: for a game whose clock runs faster than the world's.</summary>
    public static void Finish()
    {
        while (Volatile.Read(ref _left) > 0) Thread.Sleep(1);
    }
}
