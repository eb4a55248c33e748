namespace USER;

/// <summary>The staff that the player owns or rents, and the slots in which they work.</summary>
public class Staff() : ISaveable("USER_Staff")
{
    [Saved] public List<ITEM> list = [];
    /// <summary>The id in each slot, 0 for an empty one.</summary>
    [Saved] public List<int> slot = [0];

    public class ITEM
    {
        [Saved] public int id, level = 1, exp;
        /// <summary>Ticks: what is left of the rent, and when the present shift began; 0 outside a slot.</summary>
        [Saved] public long remain_time, time_stamp;
        [Saved] public bool rental;

        public bool Expired => rental && remain_time < 1;
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        // The first slot is everybody's, also where nothing has been saved yet.
        if (slot.Count == 0) slot.Add(0);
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

    /// <summary>Takes the time since its shift began off the rent.</summary>
    /// <param name="next">When its next shift begins; 0 for none.</param>
    public void EndShift(ITEM item, long now, long next)
    {
        if (item.rental) item.remain_time += item.time_stamp - now;
        item.time_stamp = next;
        isChanged = true;
    }

    public void SetRental(int id, bool rental)
    {
        if (Find(id) is { } item) Change(ref item.rental, rental);
    }
}
