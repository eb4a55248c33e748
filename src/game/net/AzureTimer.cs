using Engine;
using R3;

namespace AzureClient;

/// <summary>Calls back again and again, on the game's thread and at most once a frame, also while the game's time stands still.</summary>
public sealed class AzureTimer
{
    IDisposable? _ticks;

    /// <param name="interval">In milliseconds.</param>
    public void Initialize(int interval, Action callback)
    {
        Stop();
        double next = Time.RealNow + interval / 1000.0;
        _ticks = Observable.EveryUpdate().Where(_ => Time.RealNow >= next).Subscribe(_ =>
        {
            next = Time.RealNow + interval / 1000.0;
            callback();
        });
    }

    public void Stop() => _ticks?.Dispose();
}
