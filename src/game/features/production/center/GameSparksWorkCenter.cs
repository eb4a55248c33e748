using AzureClient;
using TOWN;
using USER;

/// <summary>
/// The workshops that run inside the work center instead of standing in the town. The back end keeps their list and
/// moves them out of the town's layout and back; nothing is changed or charged here until it has agreed.
/// </summary>
public partial class GameSparksWorkCenter : GameSparksItem
{
    public sealed record Entry(int id, long index);

    sealed record BackupData(int version, int open_slot_count, List<Entry> list);

    /// <summary>The player's own center as the back end last confirmed it, in his order; a visit shows another.</summary>
    BackupData work_center_bakcup_data = new(1, 0, []);

    public int Version { get; private set; } = 1;
    public int Open_slot_count { get; private set; }
    /// <summary>In the order in which they are shown.</summary>
    public List<Entry> List { get; private set; } = [];
    /// <summary>The workshop that went in last, until the player has seen it.</summary>
    public long New_item_index { get; private set; }

    public static int DEFAULT_OPEN_SLOT_COUNT => Setting.default_slot_count;
    public static int Capacity => Setting.max_slot_count;
    public bool Can_add_slot => Open_slot_count < Capacity;
    public bool Has_empty_slot => List.Count < Open_slot_count;

    static TownGlobalSetting.WORK_CENTER Setting => TownGlobalSetting.Instance.work_center;

    /// <summary>How many the player's own center holds, also while another's is shown.</summary>
    public int Own_count => work_center_bakcup_data.list.Count;
    public bool Owns(int id) => work_center_bakcup_data.list.Exists(entry => entry.id == id);
    public int GetCount(int id) => List.Count(entry => entry.id == id);
    public bool IsNewItem(long index) => index == New_item_index;
    public BuildingWork? GetNewItem() => Find(New_item_index);
    public void ClearNewItemIndex() => New_item_index = -1;
    public static string GetTownID() => UserHelper.GetTown().key;

    public int GetSlotOpenCost() =>
        Setting.slot_buy_cost + Setting.slot_buy_cost_per_slot * (Open_slot_count - DEFAULT_OPEN_SLOT_COUNT);

    static LogEventRequest GetRequest(string @operator, AZRequestData data) =>
        GameSparksHelpers.Request("WORK_CENTER").SetEventAttribute("operator", @operator)
            .SetEventAttribute("data", data);

    public override void Load() => LoadWorkCenter(retry: true);

    void LoadWorkCenter(bool retry) => Send(GetRequest("load", new()), reply =>
    {
        if (!reply.HasErrors) OnLoadSuccess(reply);
        else if (retry) LoadWorkCenter(retry: false);
    });

    void OnLoadSuccess(LogEventResponse reply)
    {
        UpdateWorkCenter(reply.ScriptData?.GetGSData("data"));
        Confirmed();
        IsLoadComplete = true;
    }

    /// <summary>
    /// Takes over a center as the back end describes it: the player's own, or that of a friend he visits.
    /// </summary>
    public void UpdateWorkCenter(AZData? record) => UpdateWorkCenter(
        record?.GetInt("version") ?? 1,
        record?.GetInt("open_slot_count") ?? DEFAULT_OPEN_SLOT_COUNT,
        record?.GetGSDataList("list")?.ConvertAll(ReadEntry) ?? []);

    public void UpdateWorkCenter(int version, int open_slot_count, List<Entry> list)
    {
        Clear();
        Version = version;
        Open_slot_count = Math.Clamp(open_slot_count, DEFAULT_OPEN_SLOT_COUNT, Capacity);
        List = [.. list];
    }

    public void ResetToMyData()
    {
        var (version, open_slot_count, list) = work_center_bakcup_data;
        UpdateWorkCenter(version, open_slot_count, list);
    }

    void Confirmed() => work_center_bakcup_data = new(Version, Open_slot_count, [.. List]);

    void Changed()
    {
        Confirmed();
        Tell(BuildingWorkWorkCenter.MESSAGE_ACTION.REFRESH_WIDGET);
    }

    static Entry ReadEntry(AZData entry) => new(entry.GetIntOrDefault("id"), entry.GetLongOrDefault("index"));
    static AZRequestData Write(Entry entry) =>
        new AZRequestData().AddNumber("id", entry.id).AddNumber("index", entry.index);

    static AZRequestData WithList(IEnumerable<Entry> list) =>
        new AZRequestData().AddObjectList("list", [.. list.Select(Write)]);

    /// <summary>The player is told when it fails.</summary>
    void SyncWorkCenter(AZRequestData change, Action<LogEventResponse> apply, Action? done, params Item[] price) =>
        ServerPayment.Ask(GetRequest("update", change).Pays(price), reply =>
        {
            apply(reply);
            Changed();
            done?.Invoke();
        });

    /// <summary>Takes a workshop off the map. It goes on inside with its queue and its shelf.</summary>
    public void AddWork(BuildingBase building, Action? done)
    {
        if (!Has_empty_slot || building.goWork is not BuildingWorkProduct4 placed || Exists(building.Index))
        {
            Notice(Localization.Get("862 This does not work right now."));
            return;
        }
        var entry = new Entry(building.ID, building.Index);
        var change = WithList([.. List, entry]).AddObject("remove", Write(entry).AddString("town", GetTownID()));
        placed.Save(true);
        SyncWorkCenter(change, reply =>
        {
            // It has worked on while the request was under way.
            placed.Save(true);
            SceneTown.Instance.BuildingDelete(building, attach_effect: false, save: false, Immediate: false);
            TakeLayout(reply);
            List.Add(entry);
            MakeObject(entry);
            New_item_index = entry.index;
            GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
        }, done);
    }

    /// <summary>Gives a workshop its place in the town's layout again. Showing it there is up to the caller.</summary>
    public void RemoveWork(long index, int position, Action? done)
    {
        if (List.Find(one => one.index == index) is not { } entry) return;
        var placed = Write(entry).AddNumber("position", position).AddString("town", GetTownID());
        SyncWorkCenter(WithList(List.Except([entry])).AddObject("add", placed), reply =>
        {
            var inside = Find(index);
            if (inside != null) inside.Save(true);
            RemoveObject(index);
            List.Remove(entry);
            TakeLayout(reply);
        }, done);
    }

    /// <summary>Without a place, it goes where there is room for it; if there is none, it stays inside.</summary>
    public void RemoveWork(long index, Action? done)
    {
        if (List.Find(one => one.index == index) is not { } entry) return;
        if (FindPlace(GameDatabaseSearch.Building(entry.id)!) is not { } position) Notice(Localization.Get("edit.no_room"));
        else RemoveWork(index, position, () =>
        {
            Rebuild(entry.id, index, position);
            done?.Invoke();
        });
    }

    // The back end has this already, so the part is not marked as changed.
    static void TakeLayout(LogEventResponse reply)
    {
        var update = reply.ScriptData!.GetGSData("update")!;
        var layout = User.me.GetTown(update.GetString("town"))!.data;
        string id = update.GetString("id")!;
        if (update.GetGSData("data") is { } copies) layout.AddData(id, new GameSparksData(copies));
        else layout.BaseData.Remove(id);
    }

    /// <summary>
    /// Puts these workshops first, in this order. It holds at once; while it is not sent, it goes with the next change.
    /// </summary>
    public void UpdateListOrder(IEnumerable<long> ordered, bool sync)
    {
        if (ordered.Any())
        {
            List = [.. ordered.SelectMany(index => List.Where(entry => entry.index == index)).Union(List)];
            Confirmed();
        }
        if (!sync) return;
        // The player may be leaving for another town, where the list is a friend's or has been read anew.
        SendInTurn(GetRequest("update", WithList(work_center_bakcup_data.list)), reply =>
        {
            if (reply.HasErrors) Notice(Localization.Get("862 This does not work right now."));
            else Tell(BuildingWorkWorkCenter.MESSAGE_ACTION.REFRESH_WIDGET);
        });
    }

    /// <summary>False when all slots are open. It is for <paramref name="opened"/> to take the price.</summary>
    public bool AddOpenSlotCapacity(int count, Action opened)
    {
        if (!Can_add_slot) return false;
        int raised = Math.Min(Open_slot_count + count, Capacity);
        SyncWorkCenter(new AZRequestData().AddNumber("open_slot_count", raised), _ => Open_slot_count = raised, opened,
            new Item(KZMType.BlueStone, GetSlotOpenCost()));
        return true;
    }
}
