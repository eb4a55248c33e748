using Common;

/// <summary>One line that a character plays.</summary>
public class GuestActionData
{
    [Localized(nameof(script_id))] public string script = "";
    public int script_id;
    public string motion = "";
    /// <summary>The kind of bubble.</summary>
    public int type;
    /// <summary>Turns to the camera meanwhile.</summary>
    public bool lookat;
}

/// <summary>A kind of guest.</summary>
[Table("ID")]
public class GuestData
{
    [Column("ID")] public int id;
    [Column("Resource"), Model("character/")] public string resource = "";
    [Column("Script"), Id(nameof(GameDatabaseImpl.guest_scripts))] public int script;
    /// <summary>The player levels at which it comes.</summary>
    [Column("Rank")] public Range rank = new();
    /// <summary>Guests of grade 0 come by themselves.</summary>
    [Column("Grade")] public int grade;
    [Localized(nameof(success_ids))] public List<string> success = [];
    [Column("Script_Success")] public List<int> success_ids = [];
    [Localized(nameof(fail_ids))] public List<string> fail = [];
    [Column("Script_fail")] public List<int> fail_ids = [];
}

/// <summary>What a guest, a service or a building may have played for a kind of action: one of the values.</summary>
[Table("ID", Every = true)]
public class GuestScriptData
{
    [Column("ID")] public int id;
    public int behaviour;
    public List<GuestActionData> values = [];
}

/// <summary>Which script a guest plays at a service.</summary>
[Table("ID", Every = true)]
public class GuestServiceScriptData
{
    [Column("ID")] public int id;
    [Column("Script"), Id(nameof(GameDatabaseImpl.service_scripts))] public int script_id;
}

/// <summary>Which script a guest plays at another building.</summary>
[Table("ID", Every = true)]
public class GuestBuildingScriptData
{
    [Column("ID")] public int id;
    [Column("Script"), Id(nameof(GameDatabaseImpl.building_scripts))] public int script_id;
}

/// <summary>What guests say by the way: 1 thanks, 2 cheers, 3 after an ad, 4 orders, 5 ads, 6 when refused, 7 and 8 as VIPs.</summary>
[Table("ID", Every = true)]
public class GuestEtcScriptData
{
    [Column("ID")] public int id;
    [Localized(nameof(script_ids))] public List<string> scripts = [];
    [Column("Script", Read = nameof(First))] public List<int> script_ids = [];

    static List<int> First(string cell) => StringUtility.Deserialize(cell, pieces => int.Parse(pieces[0]));
}

/// <summary>How many orders guests make from a player level up, on one map.</summary>
[Table("ID", Sort = "rank")]
public class GuestControlData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Max")] public int max;
    [Column("Map")] public int map;
    /// <summary>The share of seafood; the cell has it in percent.</summary>
    [Column("Seafood", Read = nameof(Share))] public float seafood;
    [Column("Order")] public List<ITEM> list = [];

    /// <summary>Orders at the buildings of a category, and the seconds between them.</summary>
    public class ITEM
    {
        public int category, sub_category, count, second;
    }

    static float Share(Row row) => row.GetFloat("Seafood") * .01f;
}

/// <summary>What a guest may order at a player level.</summary>
[Table("ID", Every = true, Sort = "map,id")]
public class GuestOrderData
{
    [Column("ID")] public int id;
    [Column("Map")] public int map;
    [Column("Attribute#", "MinRecipeRank#", "MaxRecipeRank#", "Count#", From = 0, To = 5, Read = nameof(Goods))] public List<ITEM> items = [];
    [Column("MinRank")] public int min_rank;
    [Column("MaxRank")] public int max_rank;

    /// <summary>Goods that have one of these flags, of these levels.</summary>
    public class ITEM
    {
        public Bits attributes = new();
        public int min_rank, max_rank, count;
    }

    // The first empty column ends the order.
    static List<ITEM> Goods(Row row)
    {
        var items = new List<ITEM>();
        for (int n = 0; n <= 5 && row[$"Attribute{n}"] != ""; n++)
        {
            var flags = new Bits(StringUtility.ConvertToIntArray(row[$"Attribute{n}"]).Where(flag => flag > 0));
            if (flags.IsEmpty()) continue;
            items.Add(new()
            {
                attributes = flags,
                min_rank = row.GetInt($"MinRecipeRank{n}"),
                max_rank = row.GetInt($"MaxRecipeRank{n}"),
                count = row.GetInt($"Count{n}"),
            });
        }
        return items;
    }
}

/// <summary>What a VIP guest asks for from a player level up.</summary>
[Table("Rank")]
public class VipGuestRecipeData
{
    [Column("Rank")] public int rank;
    [Column("Attribute")] public List<ATTRIBUTE> attributes = [];
    [Column("Count")] public List<Range> count = [];
    [Column("Bonus")] public List<int> bonus = [];

    public class ATTRIBUTE
    {
        public List<int> attribute = [];
    }
}

[Table("Index")]
public class VIPQuizData
{
    [Column("Index")] public int id;
    [Column("Type")] public int type;
    [Column("LimitTime")] public int limit_time;
    [Column("Reward")] public List<RewardData> reward = [];
}

public enum KZMJob : byte
{
    NONE = 0, MANAGER = 10, MARKET = 20, ROOMSERVICE = 30, BEACHGUARD = 40, PILOT = 50, RICH = 60, MINE = 80, FISHER = 100,
    ALCHEMY = 120, CAPTAIN = 130, DEALER = 140,
}

/// <summary>A character of the town.</summary>
[Table("ID")]
public class NPCData
{
    [Column("ID")] public int id;
    [Column("Name"), Localized(nameof(id))] public string name = "";
    [Column("Resource"), Icon("icon_cha_")] public string resource = "";
    [Column("Desc")] public string desc = "";
    [Column("Job")] public KZMJob job;
    [Column("BuyCostType", "BuyCost")] public CostData buy = new();
    /// <summary>These lines stand in the table itself.</summary>
    [Column("Script", Pieces = "script,motion")] public List<GuestActionData> scripts = [];
}

[Table("ID")]
public class NpcSlotData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Name")] public string name = "";
    [Column("Sort")] public int sort;
    [Column("Building"), Id(nameof(GameDatabaseImpl.buildings))] public int building;
}

[Table("ID")]
public class StaffSlotData
{
    [Column("ID")] public int id;
    [Column("Type", "Count")] public CostData buy = new();
}

[Table("Rank")]
public class StaffExpData
{
    [Column("Rank")] public int rank;
    [Column("Exp")] public int exp;
}

/// <summary>A member of the resort's staff, hired for good or for some hours.</summary>
[Table("ID")]
public class CrewData
{
    [Column("ID")] public int id;
    [Column("Name"), Localized(nameof(id))] public string name = "";
    [Column("Resource"), Model("npc/model/model_")] public string resource = "";
    [Column("Desc")] public string desc = "";
    /// <summary>Minutes.</summary>
    [Column("PlayTime")] public int play_time;
    [Column("BuyCostType", "BuyCost")] public CostData buy = new();
    [Column("RentalCostType", "RentalCost", Read = nameof(Rental))] public List<CostData> rental = [];
    /// <summary>One for each level of the staff: what a shift brings for every level of the player.</summary>
    [Column("RewardType", "RewardCount", Read = nameof(Reward))] public List<RewardData> reward = [];
    [Column("Bonus", Pieces = "id,count,rate")] public List<RewardData> bonus = [];

    /// <summary>What a shift brings. It grows with the player's level, as the rest of the resort does.</summary>
    public RewardData Pay(int staffLevel, int playerLevel) =>
        new(reward[staffLevel - 1].id, reward[staffLevel - 1].count * playerLevel, rate: 0);

    static List<CostData> Rental(Row row) =>
        [.. Counts(row["RentalCost"]).Select(count => new CostData((KZMType)row.GetInt("RentalCostType"), count))];
    static List<RewardData> Reward(Row row) => [.. Counts(row["RewardCount"]).Select(count => new RewardData(row.GetInt("RewardType"), count, 0))];
    static IEnumerable<int> Counts(string cell) => StringUtility.ConvertToStringArray(cell).SelectMany(StringUtility.ConvertToIntArray);
}

public class NPCLevelData
{
    public int rare;
    public List<DATA> datas = [];

    public class DATA
    {
        public int level, exp, cost;
    }
}
