namespace USER;

/// <summary>What the player has put into the fixed decoration slots of the town.</summary>
public class DecoSlots() : ISaveable("USER_DecoSlots")
{
    [Saved] public List<ITEM> items = [];

    public class ITEM(IData record) : IElement(record)
    {
        public ITEM() : this(UserHelper.data_creator.AddInstance()) => (slot, id) = (0, 0);

        public int slot { get => Int(); set => Put(value); }
        /// <summary>The decoration's id.</summary>
        public int id { get => Int(); set => Put(value); }
    }

    /// <summary>The decoration in a slot; 0 while nothing has been chosen for it.</summary>
    public int Find(long slot) => items.Find(item => item.slot == slot)?.id ?? 0;

    public void Set(long slot, int id)
    {
        Drop(items, item => item.slot == slot);
        Append(items, new() { slot = (int)slot, id = id });
    }
}
