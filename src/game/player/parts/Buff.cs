namespace USER;

/// <summary>The buffs that the player owns, and those that are or were running.</summary>
public class Buff() : ISaveable("USER_Buff")
{
    [Saved] public List<Asset> list = [];
    [Saved] public List<ITEM> active = [];

    public class ITEM
    {
        [Saved] public int id;
        /// <summary>Its end, in ticks of the server's clock.</summary>
        [Saved] public long time;

        public BuffData? Data => GameDatabaseSearch.Buff(id);
    }

    public Asset? Find(int id) => list.Find(asset => asset.id == id);

    public void Add(int id, int count)
    {
        Inventory._SetCount(list, id, AssetHelper.Sum(Inventory.CountIn(list, id), count));
        isChanged = true;
    }

    public void Remove(int id, int count)
    {
        if (Find(id) != null) Add(id, -count);
    }
}
