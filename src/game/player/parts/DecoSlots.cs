namespace USER;

/// <summary>What the player has put into the fixed decoration slots of the town.</summary>
public class DecoSlots() : ISaveable("USER_DecoSlots")
{
    const int PlainMatId = 56001;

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

    // Counted in the record, for the slots lie on one map, and orders are served from both.
    public int GetDecoCount() => items.Count(item => item.id > PlainMatId);
    public float GetBungalowGoldBuff() => BungalowBuffs.Sum(buff => buff.gold) * .01f;
    public float GetBungalowExpBuff() => BungalowBuffs.Sum(buff => buff.exp) * .01f;
    public int GetBungalowCloverBuff() => BungalowBuffs.Sum(buff => buff.clover);

    IEnumerable<DecoBuffData> BungalowBuffs =>
        items.Where(item => item.id > PlainMatId).Select(item => GameDatabase.FindBungalowDecoBuff(item.id)).OfType<DecoBuffData>();

    public void Set(long slot, int id)
    {
        Drop(items, item => item.slot == slot);
        Append(items, new() { slot = (int)slot, id = id });
    }
}
