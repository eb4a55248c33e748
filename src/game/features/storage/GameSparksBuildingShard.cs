using AzureClient;
using Engine;
using USER;

/// <summary>
/// The pieces from which buildings are put together. Counts change here at once, and the back end is told the gains and losses in batches,
/// which wait in the player's <see cref="Outbox"/>.
/// </summary>
public class GameSparksBuildingShard : GameSparksItem
{
    const string EventKey = "BUILDING_SHARD";

    public class SHARD
    {
        public int id { get; set; }
        public int count { get; set; }
    }

    public readonly record struct SHARD_DATA(int id, int count, bool isNew, BuildingShardData? data);

    /// <summary>Seconds from the last change to its batch.</summary>
    public float sync_time = .5f;
    public int max_send_count = 50;

    /// <summary>By rising id.</summary>
    readonly List<SHARD> inventory = [];
    readonly List<int> new_list = [];

    static Outbox Outbox => User.me.outbox;
    static IData ChangesOf(Outbox.Parcel batch) => batch.Base.GetData("data")!;

    public GameSparksBuildingShard() => IsUseLock = false;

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
        // Not the delta itself: a loss of more than there is would eat a gain that is queued after it.
        int change = GetCount(id) - before;
        var batch = Outbox.For(EventKey).FirstOrDefault(HasRoom) ?? Outbox.Add(GetRequest("changeCountList", new()).request);
        var changes = ChangesOf(batch);
        changes.AddNumber($"{id}", (changes.GetInt($"{id}") ?? 0) + change);
        batch.due = Time.RealNow + sync_time;
        Outbox.isChanged = true;

        bool HasRoom(Outbox.Parcel batch) =>
            batch.isOpen && (ChangesOf(batch).BaseData.Count < max_send_count || ChangesOf(batch).ContainsKey($"{id}"));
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
        foreach (var batch in Outbox.For(EventKey).ToList()) Outbox.Remove(batch.Code);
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
        var records = stored.GetGSDataList("list") ?? [];
        inventory.Clear();
        new_list.Clear();       // these may be of another island
        foreach (var record in records) SetCountLocal(record.GetIntOrDefault("id"), record.GetIntOrDefault("count"));
        foreach (var record in records)
            if (!record.GetBooleanOrDefault("isNew")) RemoveNew(record.GetIntOrDefault("id"));
        foreach (var batch in Outbox.For(EventKey))
            foreach (var (id, change) in ChangesOf(batch).BaseData) AddCountLocal(int.Parse(id), Convert.ToInt32(change));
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
