namespace USER;

/// <summary>The guests on a map and what is pending for them. Changes that are to be saved go through <see cref="Archive"/>.</summary>
public class Guest(string key, bool enter) : ISaveable(key)
{
    /// <summary>The last guest number handed out.</summary>
    [Saved] public int instance_id = 6;
    /// <summary>Whether guests are let in.</summary>
    [Saved] public bool enter = enter;
    [Saved] public List<ITEM> items = [];
    [Saved] public List<EVENT> events = [];

    public class ITEM(IData? record = null) : IElement(record)
    {
        public int id { get => Int(); set => Put(value); }
        /// <summary>The kind of guest.</summary>
        public int data { get => Int(); set => Put(value); }
    }

    public class EVENT : IElement
    {
        public EVENT(IData? record = null) : base(record) => Inner();

        /// <summary>The guest's number.</summary>
        public int id { get => Int(); set => Put(value); }
        public IData data { get => Inner(); set => @base.AddData("data", value); }
    }

    public ITEM? Find(int id) => items.Find(item => item.id == id);
    public int Count() => items.Count;
    public void Remove(int id) => items.RemoveAll(item => item.id == id);
    public void SetEnter(bool value) => enter = value;

    public void Add(int id, int data)
    {
        if (Find(id) == null) items.Add(new() { id = id, data = data });
    }
}
