using AzureClient;
using Engine;
using QelJSON.Convert;
using R3;
using USER;

/// <summary>
/// The pieces from which buildings are put together. Counts change here at once, and the back end is told the gains and
/// losses in batches. A batch bears a number and is sent until it is answered, so it counts exactly once.
/// </summary>
public class GameSparksBuildingShard : GameSparksItem
{
    const float RetryAfter = 5, NothingPending = float.MinValue;

    public class SHARD
    {
        public int id { get; set; }
        public int count { get; set; }
    }

    public readonly record struct SHARD_DATA(int id, int count, bool isNew, BuildingShardData? data);

    /// <summary>What the back end has not acknowledged. It waits in the preferences, also for the next start.</summary>
    public class UNSENT
    {
        public List<SHARD> queue { get; set; } = [];
        /// <summary>The changes that are under way.</summary>
        public List<SHARD> batch { get; set; } = [];
        public string batch_number { get; set; } = "";
    }

    /// <summary>Seconds from the last change to its batch.</summary>
    public float sync_time = .5f;
    public int max_send_count = 50;

    /// <summary>By rising id.</summary>
    readonly List<SHARD> inventory = [];
    readonly List<int> new_list = [];
    UNSENT _unsent = new();
    double next_send_time = NothingPending;
    // The record is saved apart from the shards. Should the game be killed between, the player must not be the one who loses: a gain is on
    // the disk before what it was paid with has gone, and what was made of shards is stored before they have.
    bool _hasGained, _hasLost;

    public GameSparksBuildingShard() => IsUseLock = false;

    protected override void Start()
    {
        base.Start();
        Archive.Instance.pre_sendrequest.Where(_ => _hasGained).Subscribe(_ =>
        {
            Preferences.Flush();
            _hasGained = false;
        }).AddTo(this);
    }

    static string UnsentKey => $"unsent_shards_{GameSparksHelpers.GetPlayerID()}";

    public int GetIndex(int id) =>
        CommonUtility.BinarySearch(inventory, id, static (key, shard) => key.CompareTo(shard.id));

    public SHARD? Find(int id) => GetIndex(id) is >= 0 and var index ? inventory[index] : null;
    public int GetCount(int id) => Find(id)?.count ?? 0;

    public bool HasNew() => new_list.Count > 0;
    public bool IsNew(int id) => new_list.Contains(id);
    public void RemoveNew(int id) => new_list.Remove(id);

    public void CopyInventory(List<SHARD_DATA> receiver)
    {
        receiver.Clear();
        foreach (var shard in inventory)
            receiver.Add(new(shard.id, shard.count, IsNew(shard.id), GameDatabaseSearch.BuildingShard(shard.id)));
    }

    public void CopyInventory(out List<SHARD_DATA> list) => CopyInventory(list = []);

    public int GetTotalNumThatCanBeMade() => inventory.Sum(static shard =>
        GameDatabaseSearch.BuildingShard(shard.id) is { count: > 0 } kind ? shard.count / kind.count : 0);

    public bool IsMergeable() => GetTotalNumThatCanBeMade() > 0;

    public void AddCount(int id, int delta)
    {
        int before = GetCount(id);
        AddCountLocal(id, delta);
        if (_unsent.queue.Find(change => change.id == id) is not { } queued)
            _unsent.queue.Add(queued = new() { id = id });
        // Not the delta itself: a loss of more than there is would eat a gain that is queued after it.
        queued.count += GetCount(id) - before;
        next_send_time = Time.RealNow + sync_time;
        KeepUnsent();
        if (delta > 0) _hasGained = true;
        else _hasLost = true;
    }

    public void AddCountLocal(int id, int delta) => SetCountLocal(id, AssetHelper.Sum(GetCount(id), delta));

    public void SetCountLocal(int id, int count)
    {
        if (count < 1)
        {
            Remove(id);
            return;
        }
        if (Find(id) is not { } shard) inventory.Insert(~GetIndex(id), shard = new() { id = id });
        if (shard.count < count) new_list.AddOnce(id);
        shard.count = count;
    }

    /// <summary>Its mark goes too, since no list would show the shard again.</summary>
    public bool Remove(int id)
    {
        RemoveNew(id);
        return Find(id) is { } shard && inventory.Remove(shard);
    }

    public void Clear()
    {
        inventory.Clear();
        new_list.Clear();
        _unsent = new();
        KeepUnsent();
        Begin();
        GetRequest("clear").Send(_ => End(), _ => End());
    }

    public static BuildingShardRequest GetRequest(string @operator, AZRequestData? data = null) =>
        data == null ? new(@operator) : new BuildingShardRequest(@operator).SetData(data);

    public override void Load()
    {
        Init();
        Send(GetRequest("load").request, reply =>
        {
            if (reply.HasErrors || reply.ScriptData is not { } stored || stored.GetIntOrDefault("result") != 0) return;
            Take(stored);
            IsLoadComplete = true;
        });
    }

    void Take(AZData stored)
    {
        _unsent = Preferences.Has(UnsentKey) ? JsonConverter.ToObject<UNSENT>(Preferences.Text(UnsentKey))! : new();
        if (_unsent.batch_number == stored.GetString("batch")) _unsent.batch.Clear();
        var records = stored.GetGSDataList("list") ?? [];
        inventory.Clear();
        foreach (var record in records) SetCountLocal(record.GetIntOrDefault("id"), record.GetIntOrDefault("count"));
        foreach (var record in records)
            if (!record.GetBooleanOrDefault("isNew")) RemoveNew(record.GetIntOrDefault("id"));
        foreach (var change in _unsent.batch.Concat(_unsent.queue)) AddCountLocal(change.id, change.count);
        next_send_time = Time.RealNow;
        KeepUnsent();
    }

    protected override void Update()
    {
        if (_hasLost) GameSparksContents.Instance.save.SaveNow();
        _hasLost = false;
        if (IsLoadComplete && IsWait() && next_send_time != NothingPending && next_send_time < Time.RealNow)
            SendBatch();
    }

    void SendBatch()
    {
        if (_unsent.batch.Count == 0 && !NextBatch())
        {
            next_send_time = NothingPending;
            return;
        }
        var changes = new AZRequestData();
        foreach (var change in _unsent.batch) changes.AddNumber($"{change.id}", change.count);
        var request = GetRequest("changeCountList", changes).request.SetEventAttribute("batch", _unsent.batch_number);
        Send(request, reply =>
        {
            if (reply.HasErrors) next_send_time = Time.RealNow + RetryAfter;
            else _unsent.batch.Clear();
            KeepUnsent();
        });
    }

    bool NextBatch()
    {
        if (_unsent.queue.Count == 0) return false;
        _unsent.batch = [.. _unsent.queue.Take(max_send_count)];
        _unsent.queue.RemoveRange(0, _unsent.batch.Count);
        _unsent.batch_number = $"{SyncTimeControl.Instance.epoch_now}-{Time.Frame}";
        KeepUnsent();
        // After a crash these changes must be found with their number, or they would count again under a new one.
        Preferences.Flush();
        return true;
    }

    void KeepUnsent()
    {
        if (_unsent.queue.Count + _unsent.batch.Count == 0) Preferences.Delete(UnsentKey);
        else Preferences.Set(UnsentKey, JsonConverter.ToJSON(_unsent));
    }
}

/// <summary>A request about the player's shards.</summary>
public class BuildingShardRequest(string @operator)
{
    public readonly LogEventRequest request = GameSparksHelpers.Request("BUILDING_SHARD")
        .SetEventAttribute("playerID", GameSparksHelpers.GetPlayerID()).SetEventAttribute("operator", @operator);

    public BuildingShardRequest SetData(AZRequestData data)
    {
        request.SetEventAttribute("data", data);
        return this;
    }

    public void Send(Action<LogEventResponse> success) => request.Send(success);
    public void Send(Action<LogEventResponse> success, Action<LogEventResponse> error) => request.Send(success, error);
}
