namespace USER;

/// <summary>
/// What each building of either map is doing, by instance index. A building writes into its record, then tells <see cref="Archive"/>.
/// </summary>
public class Work() : ISaveable("USER_Work")
{
    [Saved] public List<ITEM> list = [];

    public class ITEM : IElement
    {
        public ITEM(IData? record = null) : base(record) => Inner();

        public long id { get => @base.GetLong("id") ?? 0; set => Put(value); }
        public IData data => Inner();
    }

    public bool Exists(long index) => IndexOf(index) >= 0;
    public ITEM? Find(long index) => list.Get(IndexOf(index));
    public IData? Get(long index) => Find(index)?.data;
    public void Remove(long index) => list.RemoveAll(item => item.id == index);

    public void Add(long index)
    {
        if (!Exists(index)) list.Add(new() { id = index });
    }

    internal int IndexOf(long index) => list.FindIndex(item => item.id == index);
}

/// <summary>The buildings that are being built or repaired, by instance index.</summary>
public class Construct() : ISaveable("USER_Construct")
{
    [Saved] public List<ITEM> list = [];

    public class ITEM
    {
        [Saved] public long index;
        /// <summary>Its end, in ticks of the server's clock.</summary>
        [Saved] public long time;
        [Saved] public bool repair;
        /// <summary>Ticks.</summary>
        [Saved] public long duration;
    }

    public ITEM? Find(long index)
    {
        foreach (var item in list) if (item.index == index) return item;
        return null;
    }

    public bool IsComplete(long index) => Find(index) == null;
    public void Remove(long index) => Drop(list, item => item.index == index);

    public void Add(long index, long time, bool repair, long duration)
    {
        if (IsComplete(index)) Append(list, new() { index = index, time = time, repair = repair, duration = duration });
    }

    public void SetTime(long index, long time)
    {
        if (Find(index) is { } item) Change(ref item.time, time);
    }
}
