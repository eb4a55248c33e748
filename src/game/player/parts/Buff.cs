using Engine;

namespace USER;

/// <summary>The buffs that the player owns, and those that are or were running.</summary>
public class Buff() : ISaveable("USER_Buff")
{
    [Saved] public List<Asset> list = [];
    [Saved] public List<ITEM> active = [];
    [Saved] public WHEEL wheel = new();

    public class ITEM
    {
        [Saved] public int id;
        /// <summary>Its end, in ticks of the server's clock.</summary>
        [Saved] public long time;

        public BuffData? Data => GameDatabaseSearch.Buff(id);
    }

    /// <summary>The wheel of favours. Earlier versions kept it in the preferences, where a record without it still finds it.</summary>
    public class WHEEL
    {
        const string Former = "UIPopupRoulette2:";

        /// <summary>The next free redraw, in ticks of the server's clock.</summary>
        [Saved] public long refreshTime = Preferences.Long(Former + "updateTime");
        /// <summary>The redraws that have been paid for since the last free one.</summary>
        [Saved] public int refreshCount = Preferences.Int(Former + "count");
        /// <summary>It was drawn for a player with a clan.</summary>
        [Saved] public bool hasClan = Preferences.Int(Former + "hasClan") != 0;
        [Saved] public List<int> items = StringUtility.ConvertToIntArray(Preferences.Text(Former + "items"));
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
