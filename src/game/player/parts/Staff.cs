namespace USER;

/// <summary>The staff that the player owns or rents, and the slots in which they work.</summary>
public class Staff() : ISaveable("USER_Staff")
{
    public List<ITEM> list = [];
    /// <summary>The id in each slot, 0 for an empty one.</summary>
    public List<int> slot = [0];

    public class ITEM
    {
        public int id, level = 1, exp;
        /// <summary>Ticks: what is left of the rent, and since when it runs.</summary>
        public long remain_time, time_stamp;
        public bool rental;
    }

    public ITEM? Find(int id) => list.Find(item => item.id == id);
    public int GetSlotIndex(int id) => slot.IndexOf(id);
    public void Add(int id) => Append(list, new() { id = id });
    public void Remove(int id) => Drop(list, item => item.id == id);
    public void AddSlot() => Append(slot, 0);

    /// <summary>Nobody works in two slots.</summary>
    public void SetSlot(int index, int id)
    {
        if (id < 1 || !slot.Contains(id)) isChanged |= slot.Set(index, id);
    }

    public void SetRental(int id, bool rental)
    {
        if (Find(id) is { } item) Change(ref item.rental, rental);
    }
}
