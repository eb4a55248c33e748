namespace USER;

/// <summary>A line of an inventory.</summary>
public class Asset(IData? record) : IElement(record)
{
    public int id { get; set; } = record?.GetInt("id") ?? 0;
    public int count { get; set; } = record?.GetInt("count") ?? 0;

    public Asset() : this(null) { }

    public override void Store() => @base.AddNumber("id", id).AddNumber("count", count);
}

/// <summary>Counts by asset id, in the order in which they came. What runs out is removed. Capacities are the callers' concern.</summary>
public class Inventory(string key = "USER_Inventory") : ISaveable(key)
{
    [Saved] public List<Asset> data = [];

    public Asset? Find(int id)
    {
        foreach (var asset in data) if (asset.id == id) return asset;
        return null;
    }

    public bool IsContain(int id) => Find(id) != null;
    public int GetCount(int id) => Find(id)?.count ?? 0;

    /// <summary>Of everything.</summary>
    public int GetCount()
    {
        int total = 0;
        foreach (var asset in data) total += asset.count;
        return total;
    }

    /// <summary>Of the buildings of a category.</summary>
    public int GetCount(int main, int sub) =>
        data.Where(asset => GameDatabaseSearch.Building(asset.id) is { } row && (row.category, row.sub_category) == (main, sub))
            .Sum(asset => asset.count);

    /// <summary>How full it is, 1 at the capacity.</summary>
    public float GetCharge(int capacity) => GetCount() is > 0 and var total ? (float)total / capacity : 0;

    public virtual void SetCount(int id, int count)
    {
        _SetCount(data, id, count);
        isChanged = true;
    }

    public virtual void AddCount(int id, int count) => SetCount(id, AssetHelper.Sum(GetCount(id), count));

    public void SetCount(List<Asset> list)
    {
        foreach (var asset in list) SetCount(asset.id, asset.count);
        isChanged = true;
    }

    public void AddCount(List<Asset> list)
    {
        foreach (var asset in list) AddCount(asset.id, asset.count);
        isChanged = true;
    }

    internal static int CountIn(List<Asset> list, int id) => list.Find(asset => asset.id == id)?.count ?? 0;

    internal static void _SetCount(List<Asset> list, int id, int count)
    {
        if (count <= 0) list.RemoveAll(asset => asset.id == id);
        else if (list.Find(asset => asset.id == id) is { } known) known.count = count;
        else list.Add(new() { id = id, count = count });
    }
}

/// <summary>An inventory that is brought up to date once when an older one is loaded.</summary>
public class VersionableInventory(string key, int expected_version = VersionableInventory.DEFAULT_VERSION,
    Action<VersionableInventory>? onVersionLow = null) : Inventory(key)
{
    public const int DEFAULT_VERSION = 1;

    [Saved(Missing = DEFAULT_VERSION)] public int version = DEFAULT_VERSION;

    public override void Load(IData stream)
    {
        base.Load(stream);
        if (version >= expected_version) return;
        onVersionLow?.Invoke(this);
        version = expected_version;
    }
}

/// <summary>Where the mine's finds lay before they moved to the second barn.</summary>
public class MineInventory() : Inventory("USER_Mine");
