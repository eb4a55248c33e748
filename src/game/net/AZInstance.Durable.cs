namespace AzureClient;

// Durable requests keep their id and are sent again, with growing pauses, until the back end has answered. They do not outlive the run.
public sealed partial class AZInstance
{
    readonly List<AZRequest> _persistantQueue = [];
    bool _durableQueuePaused;
    long _durableDrainTimer;

    public bool DurableQueueRunning { get; set; }
    public int DurableConcurrentRequests { get; set => field = Math.Max(value, 1); } = AZ.DurableConcurrentRequests;
    /// <summary>In milliseconds.</summary>
    public int DurableDrainInterval { get; set => field = value < 1 ? AZ.DurableDrainInterval : value; } = AZ.DurableDrainInterval;
    public List<AZRequest> DurableQueueEntries => [.. _persistantQueue];

    public bool RemoveDurableQueueEntry(AZRequest request) => _persistantQueue.Remove(request);

    void ProcessPersistantQueue()
    {
        if (!DurableQueueRunning || _durableQueuePaused || _persistantQueue.Count == 0 || _durableDrainTimer > Now) return;
        if (_connections is not [{ Stopped: false } current, ..]) return;
        _durableDrainTimer = After(DurableDrainInterval);
        foreach (var request in _persistantQueue.Take(DurableConcurrentRequests))
        {
            if (request.RequestExpiresAt > Now) continue;
            request.WaitForResponseTicks = After(request.GetResponseTimeout());
            request.RequestExpiresAt = After(request.GetResponseTimeout() + SleepPeriod(++request.DurableAttempts));
            _ = current.SendImmediate(request);
        }
    }
}
