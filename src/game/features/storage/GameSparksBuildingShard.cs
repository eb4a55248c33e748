using AzureClient;
using Engine;

/// <summary>
/// The pieces from which buildings are put together. The back end is told gains and losses, which must not count twice: after a lost
/// answer it is first asked what it has.
/// </summary>
public class GameSparksBuildingShard : GameSparksItem
{
    const float RetryAfter = 5;

    readonly KeyCounter inventory = [];
    /// <summary>What the back end has; null while that is not known.</summary>
    KeyCounter? _stored;
    bool _changed;
    double next_send_time;

    public GameSparksBuildingShard() => IsUseLock = false;

    public int GetCount(int id) => inventory.GetOrDefault(id);
    public void AddCount(int id, int count) => (inventory[id], _changed) = (AssetHelper.Sum(GetCount(id), count), true);

    public override void Load() => Fetch(() => IsLoadComplete = true);

    protected override void Update()
    {
        if (!_changed || !IsWait() || Time.RealNow < next_send_time) return;
        if (_stored == null) Fetch();
        else SendChanges(_stored);
    }

    static LogEventRequest GetRequest(string @operator) => GameSparksHelpers.Request("BUILDING_SHARD").SetEventAttribute("operator", @operator);

    void Fetch(Action? done = null) => Send(GetRequest("load"), reply =>
    {
        if (HasFailed(reply)) return;
        _stored = [];
        foreach (var shard in reply.ScriptData?.GetGSDataList("list") ?? [])
            _stored[shard.GetIntOrDefault("id")] = shard.GetIntOrDefault("count");
        foreach (var (id, count) in _stored) inventory.TryAdd(id, count);
        done?.Invoke();
    });

    void SendChanges(KeyCounter stored)
    {
        var changes = new AZRequestData();
        foreach (var (id, count) in inventory) changes.AddNumber($"{id}", count - stored.GetOrDefault(id));
        _changed = !Send(GetRequest("changeCountList").SetEventAttribute("data", changes), reply => _changed |= HasFailed(reply));
        if (_changed) return;
        foreach (var (id, count) in inventory) stored[id] = count;
    }

    bool HasFailed(LogEventResponse reply)
    {
        if (reply.HasErrors) (_stored, next_send_time) = (null, Time.RealNow + RetryAfter);
        return reply.HasErrors;
    }
}
