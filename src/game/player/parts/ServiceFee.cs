namespace USER;

/// <summary>The fee box of each map. Times are ticks of the server's clock.</summary>
public class ServiceFee() : ISaveable("USER_ServiceFee")
{
    [Saved] public int version = 1;
    /// <summary>By map: up to when the box has been filled, and when it was last emptied.</summary>
    [Saved] public List<long> times = [0, 0], collectTimes = [0, 0];
    /// <summary>By map: the gold in the box.</summary>
    [Saved] public List<int> values = [0, 0];

    // Version 0 knew one map.
    [Saved(Former = true)] public long time, collectTime;
    [Saved(Former = true)] public int value;

    /// <summary>The fees of single buildings, for this run.</summary>
    public List<ITEM> list = [];

    public class ITEM
    {
        public long id;
        public int value;
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        if (version < 1)
        {
            if (collectTime == 0) SetCollectTime(TimeControl.Now);
            times = [time, 0];
            values = [value, 0];
            collectTimes = [collectTime, 0];
            version = 1;
        }
        if (times.Count == 0) times = [0, 0];
        if (values.Count == 0) values = [0, 0];
        if (collectTimes.Count == 0) collectTimes = [0, 0];
    }

    public long GetTime(int map) => times.Get(map);
    public int GetValue(int map) => values.Get(map);
    public long GetCollectTime(int map) => collectTimes.Get(map);

    public void SetTime(long time, int map) => SetOfMap(times, map, time);
    public void SetValue(int value, int map) => SetOfMap(values, map, value);
    public void SetCollectTime(long time, int map) => SetOfMap(collectTimes, map, time);

    public void SetTime(long time) => Change(ref this.time, time);
    public void SetValue(int value) => Change(ref this.value, value);
    public void SetCollectTime(long time) => Change(ref collectTime, time);

    public ITEM? Find(long id) => list.Find(item => item.id == id);
    public void Add(long id, int value) => Change(ref (Find(id) ?? Append(list, new() { id = id })).value, value);
    public void Remove(long id) => Drop(list, item => item.id == id);

    void SetOfMap<T>(List<T> all, int map, T value) where T : struct
    {
        if (map >= 0 && map < all.Count) Change(all, map, value);
    }
}
