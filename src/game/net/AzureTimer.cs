using R3;

namespace AzureClient;

/// <summary>Calls back again and again, on the game's thread and at most once a frame.</summary>
public sealed class AzureTimer
{
    IDisposable? _ticks;

    /// <param name="interval">In milliseconds.</param>
    public void Initialize(int interval, Action callback)
    {
        Stop();
        _ticks = Observable.Interval(TimeSpan.FromMilliseconds(interval)).Subscribe(_ => callback());
    }

    public void Stop() => _ticks?.Dispose();
}
