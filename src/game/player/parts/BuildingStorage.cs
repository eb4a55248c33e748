using TOWN;

namespace USER;

/// <summary>The special store: tabs that the player buys, each with room for some kinds of buildings.</summary>
public class BuildingStorage : ISaveable
{
    const int FirstCapacity = 5;

    public Dictionary<string, CATEGORY> datas = [];

    public class CATEGORY(IData record) : IElement(record)
    {
        public CATEGORY()
            : this(UserHelper.data_creator.AddInstance().AddNumber("icon", 1).AddDataList("list", []).AddNumber("cap", FirstCapacity)) { }

        public int icon { get => Int(); set => Put(value); }
        /// <summary>How many kinds fit in.</summary>
        public int cap { get => Int(); set => Put(value); }
        public List<Asset> list { get; } = record.GetDataList("list")?.ConvertAll(entry => new Asset(entry)) ?? [];

        public override void Store() => @base.AddDataList("list", list.ConvertAll(entry => entry.Base));

        public void Add(int id, int count) => Inventory._SetCount(list, id, AssetHelper.Sum(GetItemCount(id), count));
        public void Remove(int id, int count) => Add(id, -count);
        public void AddCap() => cap++;
        public void ChangeIcon(int icon) => this.icon = icon;
        public int GetListId(int index) => list.Get(index)?.id ?? 0;
        public int GetListCount(int index) => list.Get(index)?.count ?? 0;
        public int GetItemCount(int id) => Inventory.CountIn(list, id);
        public bool HasId(int id) => list.Exists(entry => entry.id == id);
        public bool IsFull() => list.Count >= cap;
    }

    public BuildingStorage() : base("USER_BuildingStorage") => datas[GetIds()[0]] = new();

    static TownGlobalSetting.SPECIAL_BUILDING_STORAGE Setting => TownGlobalSetting.Instance.special_building_storage;

    public override void Save(IData stream, IDataCreator creator)
    {
        base.Save(stream, creator);
        var data = creator.AddInstance();
        foreach (var (name, category) in datas) data.AddData(name, category.Base);
        stream.AddData("data", data);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        datas.Clear();
        foreach (var name in GetIds())
            if (stream.GetData("data")?.GetData(name) is { } record) datas[name] = new(record);
        if (datas.Count == 0) datas[GetIds()[0]] = new();
    }

    /// <summary>The keys of the tabs, in the order in which they are bought.</summary>
    public List<string> GetIds() => Setting.propertie_ids is [_, ..] ids ? ids : ["0"];
    public string NextCategoryKey() => GetIds().Get(datas.Count, "");
    public bool IsMaxCategory() => datas.Count >= GetIds().Count;

    public void AddCategory()
    {
        if (IsMaxCategory()) return;
        datas.TryAdd(NextCategoryKey(), new() { icon = GameDatabase.Instance.special_storage_icons.Get(datas.Count)?.id ?? 1 });
        isChanged = true;
    }

    public void AddCount(string key, int id, int count) => Edit(key, tab => tab.Add(id, count));
    public void AddCount(int index, int id, int count) => AddCount(GetIds().Get(index, ""), id, count);
    public void RemoveCount(string key, int id, int count) => Edit(key, tab => tab.Remove(id, count));
    public void AddCapacity(string key) => Edit(key, tab => tab.AddCap());
    public void ChangeIcon(string key, int icon) => Edit(key, tab => tab.ChangeIcon(icon));

    public bool HasId(string key, int id) => Tab(key)?.HasId(id) ?? false;
    public bool IsFull(string key) => Tab(key)?.IsFull() ?? false;
    public int GetIcon(string key) => Tab(key)?.icon ?? 0;
    public int GetCategoryItemCount(string key) => Tab(key)?.list.Count ?? 0;
    public int GetCount(string key, int id) => Tab(key)?.GetItemCount(id) ?? 0;
    public bool IsContain(int id) => datas.Values.Any(tab => tab.HasId(id));

    // What has no price cannot be afforded.
    public int GetTabBuyCost() => Setting.tab_buy_cost.Get(datas.Count - 1, int.MaxValue);
    public int GetSlotBuyCost(string key) => Tab(key) is { } tab ? Setting.slot_buy_cost.Get(tab.cap - FirstCapacity, int.MaxValue) : int.MaxValue;

    CATEGORY? Tab(string key) => datas.TryGetValue(key, out var tab) ? tab : null;

    void Edit(string key, Action<CATEGORY> change)
    {
        if (Tab(key) is not { } tab) return;
        change(tab);
        isChanged = true;
    }
}
