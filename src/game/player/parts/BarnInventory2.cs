namespace USER;

/// <summary>The store without a capacity. It also counts what came in today of those event goods that have a daily limit.</summary>
public class BarnInventory2() : VersionableInventory("USER_Barn2", 2, OnVersionLow)
{
    const long Day = 86_400_000;

    [Saved("obtained_list")] public List<Asset> obtained_count = [];
    /// <summary>When today's counts were begun, in epoch milliseconds.</summary>
    [Saved("obtained_time")] public long obtained_update_time;

    Dictionary<int, int>? obtain_limit_count;

    public static void OnVersionLow(VersionableInventory inventory)
    {
        foreach (var asset in User.me.mine.data) inventory.AddCount(asset.id, asset.count);
    }

    /// <summary>The tables may be newer than those by which it was last filled.</summary>
    public override void Load(IData stream)
    {
        obtain_limit_count = null;
        base.Load(stream);
    }

    public void Init()
    {
        InitObtainedCount();
        InitObtainLimitedItmes();
    }

    public override void SetCount(int id, int count)
    {
        int before = GetCount(id);
        base.SetCount(id, count);
        if (count > before) AddObtainedCount(id, count - before);
    }

    public void AddObtainedCount(int id, int count)
    {
        if (!IsObtainLimitedItem(id)) return;
        InitObtainedCount();
        _SetCount(obtained_count, id, AssetHelper.Sum(CountIn(obtained_count, id), count));
    }

    public int GetObtainedCount(int id)
    {
        InitObtainedCount();
        return CountIn(obtained_count, id);
    }

    public bool IsObtainLimitedItem(int id) => InitObtainLimitedItmes().ContainsKey(id);
    public int GetObtainLimitCount(int id) => InitObtainLimitedItmes().TryGetValue(id, out int limit) ? limit : int.MaxValue;
    public int GetObtainableCount(int id) => IsObtainLimitedItem(id) ? Math.Max(0, GetObtainLimitCount(id) - GetObtainedCount(id)) : int.MaxValue;
    public int GetObtainableCount(int id, int expected) => Math.Min(expected, GetObtainableCount(id));

    void InitObtainedCount()
    {
        long now = DayCount.UtcDay * Day;
        if (obtained_update_time / Day != now / Day)
        {
            obtained_update_time = now;
            obtained_count = [];
        }
    }

    Dictionary<int, int> InitObtainLimitedItmes() => obtain_limit_count ??= GameDatabase.Instance.event_recipes
        .Where(row => row.limit > 0).DistinctBy(row => row.recipe_id).ToDictionary(row => row.recipe_id, row => row.limit);
}
