using Common;

/// <summary>What goods, materials and buffs share.</summary>
public class ItemData
{
    public int id;
    [Icon] public string resource = "";
    [Localized(nameof(id))] public string name = "";
    public int grade;
    /// <summary>In gold. What has none is not for sale.</summary>
    public int price;
    public int value;
    /// <summary>The lowest and the highest price on the market between players.</summary>
    public int trade_min, trade_max;
    public int cash;
    public TYPE type;
    /// <summary>What is not shown is left out of draws and orders too.</summary>
    public bool view;
    /// <summary>The price of a piece at the market place.</summary>
    public int heart;
    /// <summary>The price of a piece at the alchemy shop.</summary>
    public int star;
    [Localized(nameof(information_id))] public string information = "";
    public int information_id;
    public int club_request;
    /// <summary>Whether it lies in the barn; otherwise in the second store.</summary>
    public bool storage;
    public List<bool> source_detail = [];

    /// <summary>What the barn and the mine's store pay for a piece: half its worth, and nothing for what is not for sale.</summary>
    public virtual int SalePrice => price > 0 ? Math.Max(1, price / 2) : 0;

    public enum TYPE { NORMAL, MINE, TEMP, TICKET, FIREWORKS, MILEAGE }
    public enum SOURCE { NEWSSTAND, CLUB_ITEM_REQUEST, RANDOM_BOX, MARKETPLACE, ALCHEMY_SHOP, CLUB_SHOP }
}

/// <summary>Goods: made from a recipe and delivered to orders.</summary>
[Table("ID")]
[Column("ID", Field = nameof(id)), Column("Resource", Field = nameof(resource), Read = nameof(Trimmed)), Column("Name", Field = nameof(name))]
[Column("Grade", Field = nameof(grade)), Column("Gold", Field = nameof(price))]
[Column("TradeMin", Field = nameof(trade_min)), Column("TradeMax", Field = nameof(trade_max))]
[Column("View", Field = nameof(view)), Column("Heart", Field = nameof(heart))]
[Column("Star", Field = nameof(star)), Column("Information", Field = nameof(information_id))]
[Column("ClubRequest", Field = nameof(club_request)), Column("Storage", Field = nameof(storage)), Column("Source_Detail", Field = nameof(source_detail))]
public class RecipeData : ItemData
{
    /// <summary>What one batch takes.</summary>
    [Column("rSushi#", "Count#", To = 3, Skip = true)] public List<MATERIAL> materials = [];
    [Join("recipe_research", "ID"), Column("Material")] public List<MATERIAL> research_materials = [];
    public int rare;
    /// <summary>The player level from which it is available.</summary>
    [Column("Rank")] public int player_rank;
    /// <summary>The worth of a piece, by which a landmark and the older airport reckon how many they want.</summary>
    [Column("Status")] public int status;
    [Column("Rate")] public int rate;
    [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    /// <summary>For each piece delivered.</summary>
    [Column("Exp")] public int exp;
    [Column("Bell")] public int bell;
    /// <summary>Seconds.</summary>
    [Column("MakeTime")] public int make_time;
    /// <summary>What a factory charges for a batch.</summary>
    [Column("MakeGold")] public int make_gold;
    /// <summary>The same as <see cref="status"/> for plane and cruise ship, and the price in cash of a missing piece.</summary>
    [Column("MakeCash")] public int make_cash;
    /// <summary>Pieces that a product building makes at a time.</summary>
    [Column("RewardCount")] public int reward_count;
    [Column("RewardExp")] public int reward_exp;
    [Column("PlayTime")] public int play_time;
    [Column("Script")] public string script = "";
    /// <summary>Flags by which orders choose: 2 crop, 21 dish, 22 product, 26 ingot, 29 seafood.</summary>
    [Column("Attribute", Read = nameof(Flags))] public Bits attribute = new();
    [Column("AmenityTime")] public int amenityTime;
    /// <summary>What an order adds on each map.</summary>
    [Column("BonusReward", Pieces = "map_id,id,count")] public List<MATERIAL> bonus_rewards = [];
    public int vip_quiz_category;
    [Column("Vip_Coin")] public int vip_coin;
    [Column("ClubActivity")] public int club_activity_point;
    [Column("Map")] public int map;

    [Pieces("id,count")]
    public class MATERIAL
    {
        public int map_id;
        [Asset] public int id;
        public int count;
    }

    /// <summary>A crop brings back what planting it has cost: guests pay for it, and whoever has nothing can begin with the free coconuts.</summary>
    public override int SalePrice => IsCrop ? Math.Max(1, make_gold / Math.Max(1, reward_count)) : base.SalePrice;

    public bool IsCrop => attribute.Contains(Crop);
    const int Crop = 2;

    public bool IsSpecial => research_materials.Count > 0;
    public MATERIAL? GetBonusReward(int map_id) => bonus_rewards.Find(reward => reward.map_id == map_id);

    static string Trimmed(string cell) => cell.TrimEnd();
    static Bits Flags(string cell) => new(StringUtility.ConvertToIntArray(cell));
}

[Table("MaterialID")]
[Column("MaterialID", Field = nameof(id)), Column("Name", Field = nameof(name))]
[Column("Resource", Field = nameof(resource)), Column("Rare", Field = nameof(grade))]
[Column("Storage", Field = nameof(storage)), Column("TradeMin", Field = nameof(trade_min))]
[Column("TradeMax", Field = nameof(trade_max)), Column("Cash", Field = nameof(cash))]
[Column("Type", Field = nameof(type)), Column("view", Field = nameof(view)), Column("Gold", Field = nameof(price))]
[Column("Information", Field = nameof(information_id)), Column("Source_Detail", Field = nameof(source_detail))]
public class MaterialData : ItemData
{
    [Column("Desc")] public string desc = "";
    [Column("Desc2")] public string desc2 = "";
    /// <summary>The player level from which it is offered.</summary>
    [Column("Rank")] public int rank;

    static MaterialData? null_object;
    public static MaterialData Null() => null_object ??= new();
}

public enum BuildingUpgradeBuff { GOLD_ADD, EXP_ADD, TIME_REDUCE, BONUS, TIP_ADD, HEART_ADD, TAKE_ADD, FISHING_RATE_ADD, START_ADD }

/// <summary>A bonus that the player has for a while.</summary>
[Table("ID")]
[Column("ID", Field = nameof(id)), Column("Resource", Field = nameof(resource)), Column("Value", Field = nameof(value)), Column("View", Field = nameof(view))]
public class BuffData : ItemData
{
    [Column("Rank")] public int rank;
    [Column("Desc")] public int desc_id;
    [Localized(nameof(desc_id))] public string desc = "";
    [Column("Script")] public string script = "";
    [Column("Behaviour")] public BuildingUpgradeBuff behaviour;
    /// <summary>A building, or 1 factories, 2 products, 3 guests, 4 trips.</summary>
    [Column("Target")] public int target;
    /// <summary>Minutes.</summary>
    [Column("Duration")] public int duration;
}

/// <summary>The buffs of a day of the week, 1 to 7.</summary>
[Table("ID")]
public class WeeklyBuffData
{
    [Column("ID")] public int id;
    [Column("Buff")] public List<Item> lists = [];
}

[Table("ID")]
public class CurrencyData
{
    [Column("ID")] public int id;
    [Column("Name"), Localized(nameof(id))] public string name = "";
    [Column("Resource"), Icon] public string resource = "";
}
