using Common;

/// <summary>An offer of the clover shop: one draw from the gacha of its id.</summary>
[Table("Number")]
public class CloverShopData
{
    [Column("Number")] public int number;
    /// <summary>60000 + 100 for each category before its own + its place there.</summary>
    [Column("ID"), Id(nameof(GameDatabaseImpl.gachas))] public int id;
    [Column("Group")] public string group = "";
    [Column("Name")] public string name = "";
    [Column("Clover")] public int cost;
    [Column("Explain")] public string explain = "";
    [Column("Resource"), Icon] public string resource = "";
}

[Table("ID")]
public class HeartShopData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Heart")] public int heart;
}

/// <summary>Something that a shop with changing shelves may offer.</summary>
[Table("ID")]
public class SpecialShopData
{
    public int event_id;
    [Column("ID"), Asset] public int id;
    /// <summary>A shop draws the grade first, then one of its entries.</summary>
    [Column("Grade")] public int grade;
    [Column("Rate")] public int rate;
    /// <summary>Of one piece.</summary>
    public int price;
    [Column("Count")] public int min_count = 1;
    [Column("Count_Max")] public int max_count = 1;
    public int club_league;
    /// <summary>What is offered, or what the offered shards make.</summary>
    [Link] public BuildingData? building;
}

public class WheelyShopData : SpecialShopData
{
    /// <summary>The price of one piece.</summary>
    [Column("Heart")] public int heart;
}

[Column("Heart", Field = nameof(price))]
public class AlchemyShopData : SpecialShopData;

/// <summary>The unit price is drawn between two limits.</summary>
[Table("ID", Every = true)]
public class LinaShopData : SpecialShopData
{
    [Column("BuyCostType"), Asset] public KZMType cost_type;
    [Column("Min_Cost")] public int min_price;
    [Column("Max_Cost")] public int max_price;
}

/// <summary>The stall slots of a market building, or the queue of a factory.</summary>
[Table("Building")]
public class MarketInfoData
{
    [Column("Building"), Id(nameof(GameDatabaseImpl.buildings))] public int id;
    [Rows, Column("SlotNum", "Rank", "Cash")] public List<SLOT> slot = [];

    public class SLOT
    {
        public int num;
        /// <summary>It opens at this player level, or earlier for cash; -1 ends the buying.</summary>
        public int rank, cash;
    }
}

/// <summary>A slot of the market place: free, for friends or for cash.</summary>
[Table("ID")]
public class CityMarketInfoData
{
    [Column("ID")] public int id;
    [Column("Friend")] public int friend;
    [Column("Cash")] public int cash;
}

public class FireworksBase
{
    public int id;
    public string name = "";
}

/// <summary>A firework from before fireworks were materials. The game keeps no list of these.</summary>
[Table("ID"), Column("ID", Field = nameof(id))]
public class Fireworks : FireworksBase
{
    [Column("Cash")] public int cash;
    [Column("Dec")] public int dec;
    [Column("Resource", Read = nameof(Trimmed))] public string resource = "";

    static string Trimmed(string cell) => cell.Trim();
}

/// <summary>A buff for fireworks, or for a coupon.</summary>
[Table("ID"), Column("ID", Field = nameof(id))]
public class FireworksShopItem : FireworksBase
{
    [Column("Buff"), Id(nameof(GameDatabaseImpl.buffs))] public int buff_id;
    [Column("Firework", "Count")] public Cost cost = new();
    [Column("Coupon"), Asset] public int ticket_id;

    public class Cost
    {
        [Asset] public int id;
        public int count;
    }
}

public enum CostType : byte { pay, bluestone, gold, clover, redstone }

[Table("ID")]
public class ShopData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("ShopType")] public int shop_type;
    [Column("CostType")] public CostType cost_type;
    [Column("Cost")] public int cost;
    [Column("RewardIcon")] public string reward_icon = "";
    [Column("RewardType")] public int reward_type;
    [Column("RewardCount")] public int reward_count;
    [Column("GachaTable#", "GachaCountMax#", To = 5)] public List<GACHA_VALUE> gacha_value = [];
    [Column("BonusType")] public int bonus_type;
    [Column("BonusValue")] public int bonus_value;
    [Column("BonusCount")] public int bonus_count;
    [Column("FreeTime")] public int free_time;

    public class GACHA_VALUE
    {
        public int table, count_max;
    }
}
