using Common;

// Records whose tables the game does not keep: new TableFolder(folder).Read<FishData>("fish") reads one.

[Table("FishID")]
public class FishData
{
    [Column("FishID")] public int id;
    [Column("Name")] public string name = "";
    [Column("Type")] public int type;
    [Column("Resource")] public string resource = "";
    [Column("Sushi")] public int recipe;
    [Column("Stamina")] public int weight;
    [Column("Hp")] public int health;
    [Column("Damage")] public int damage;
    [Column("DamageSlope")] public int damage_slope;
    [Column("Defence")] public int defense;
    [Column("HitForce")] public float hit_force;
    [Column("FallVelocity")] public float fall_velocity;
    [Column("Material")] public bool material;

    static FishData? null_object;
    public static FishData Null() => null_object ??= new();
}

/// <summary>Things with a price only.</summary>
[Table("ItemID")]
[Column("ItemID", Field = nameof(id)), Column("Resource", Field = nameof(resource)), Column("Name", Field = nameof(name))]
[Column("Class", Field = nameof(grade)), Column("Price", Field = nameof(price))]
public class PlainItemData : ItemData;

/// <summary>What gives experience: <see cref="ItemData.value"/> tells how much.</summary>
[Table("ID")]
[Column("ID", Field = nameof(id)), Column("Name", Field = nameof(name)), Column("Resource", Field = nameof(resource))]
[Column("Grade", Field = nameof(grade)), Column("Exp", Field = nameof(value)), Column("Cost", Field = nameof(price))]
public class ExpItemData : ItemData;

[Table("ID")]
[Column("ID", Field = nameof(id)), Column("Grade", Field = nameof(grade)), Column("Name", Field = nameof(name))]
[Column("Resource", Field = nameof(resource))]
public class TokenItemData : ItemData;

[Table("ItemID")]
[Column("ItemID", Field = nameof(id)), Column("Resource", Field = nameof(resource)), Column("Grade", Field = nameof(grade))]
[Column("Price", Field = nameof(price))]
public class WeaponData : ItemData
{
    /// <summary>Where it is worn.</summary>
    [Column("Position")] public new int type;
    [Column("MaxSlot")] public int max_gem_slot;
    [Column("MaxLevel")] public int maxLevel;
    [Column("rStatlID")] public int statID;
    [Column("Health")] public int health;
    [Column("HealthSlope")] public float health_slope;
    [Column("Weight")] public int weight;
    [Column("WeightSlope")] public float weight_slope;
    [Column("Power")] public int power;
    [Column("PowerSlope")] public float power_slope;
    [Column("Const")] public float @const;
    [Column("GoldIntercept")] public int cost;
    [Column("GoldSlope")] public int costSlope;
    [Column("LevelConst")] public float levelConst;
    [Column("SkillID")] public int skillID;
    [Column("SkillValue")] public float skillValue;
    [Column("SkillSlope")] public float skillValueSlope;
}

public class AccessoryItemData : ItemData
{
    public new int type;
    public int InitWegh, InitHP, InitDamg, rSkill;
    public float CnstWegh, CnstHP, CnstDamg, nWegh, nHP, nDamg;
}

/// <summary>The region whose columns a table of furniture is read from.</summary>
public static class Configure
{
    public const string region = "Kor";
}

[Table("ID")]
public class FurnitureData
{
    [Column("ID")] public int id;
    [Column("Name" + Configure.region)] public string name = "";
    [Column("Resource")] public string resource = "";
    [Column("Type")] public int type;
    [Column("Region")] public int region;
    [Column("Price")] public int price;
    [Column("level")] public int level;
    [Column("Add_Coin")] public int add_coin;
    [Column("Add_Exp")] public int add_exp;
    [Column("Add_Eatspeed")] public float add_eatspeed;
    [Column("Add_Like")] public int add_like;
    [Column("Script" + Configure.region)] public string script = "";
}

/// <summary>A step of a ladder that somebody climbs.</summary>
public class UpgradeData
{
    public int id, level, token, cost;
    public string name = "", resource = "";
}

public class HunterUpgradeData : UpgradeData
{
    public int time, point;
    public List<REWARD> reward = [];

    public record struct REWARD(int id, int min, int max);

    /// <summary>One step for each point, of those that a level has reached; with <paramref name="all"/> the first of the others, too.</summary>
    public static List<HunterUpgradeData> GetSkill(int level, List<HunterUpgradeData> list, bool all)
    {
        var skills = new OrderedDictionary<int, HunterUpgradeData>();
        foreach (var row in list)
        {
            if (!all && level < row.level) break;
            if (!skills.ContainsKey(row.point) || !all || level >= row.level) skills[row.point] = row;
        }
        return [.. skills.Values];
    }
}

public class ChefUpgradeData : UpgradeData
{
    public int recipe, time, price, dish, exp;
    public List<Item> sushis = [];
}

/// <summary>Clothes of an islander, and what wearing them brings.</summary>
public class NPCCostumeData
{
    public int id, npc_id, health, weight, power, cost, bonus_func, bonus_count, return_func, return_count, rare;
    public string name = "", resource = "", cost_type = "";
}

public class NPCSkillData
{
    public enum SORT { ACTIVE, PASSIVE }
    public enum TYPE { INSIGHT, TIMEUP, CRITICAL_RATE, BOOSTER_REGEN }

    public int id, parameter;
    public SORT sort;
    public TYPE type;
    public string name = "", desc = "";
}

public class PlayerRankExpData
{
    public int rank, exp, stamina;
}

// ------- the town

/// <summary>What unlocks a lobby of one's own design.</summary>
public class LobbyCustomUnlockData
{
    public int id, level, townrank;
    public CostData upgrade_currency = new();
    public List<Item> material = [];
}

[Table("ID")]
public class FacilityData
{
    [Column("ID")] public int id;
    [Column("Line")] public List<LINE> lines = [];

    public class LINE
    {
        public int rank, recipe;
        public float reward_const, time_const;
    }
}

[Table("ID")]
[Column("Supplies", Pieces = "supplie_id,supplie_count")]
public class ObstacleData
{
    [Column("ID")] public int id;
    public int supplie_id, supplie_count;
    /// <summary>Drawn by their rates.</summary>
    [Column("Reward", Pieces = "id,rate,count")] public List<RewardData> reward = [];
}

[Table("NpcID"), Column("NpcID", Field = nameof(id))]
public class MasterData : NPCData
{
    public int reserve;
}

public class TreeData
{
    public int id, fruit, count;
    public long time;
}

// ------- fishing

[Table("PointId")]
public class PointDropData
{
    [Column("PointId")] public int id;
    [Column("Drop#", "Ratio#", "Value#", To = 5)] public DropInfo[] dropInfos = [];

    public class DropInfo
    {
        public int id, ratio, value;
    }
}

public class PointEventData
{
    public int id, npc_id, reward_id, reward_value, reward_count;
    public List<string> scripts = [];
    public string succed = "", fail_title = "", fail_resource = "", fail_icon_name = "", fail_script = "", tip = "";
}

public class ScrollData
{
    public string id = "", name = "", fish_id = "";
    public int stack, coin, play_time;
    public int[] cool_time = [];
}

// ------- shops

[Table("ID")]
public class StoreData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("GachaTable")] public string gacha_table = "";
}

[Table("ID")]
public class EventStoreData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("StartDate")] public string start_date = "";
    [Column("EndDate")] public string end_date = "";
    [Column("Item#", "Count#", "CostType#", "Cost#", To = 3)] public List<EVENT_ITEM> event_items = [];

    public class EVENT_ITEM
    {
        public int id, count, cost_type, cost;
    }
}

// ------- ships and watches

[Table("ID")]
public class CruiseShipData
{
    [Column("ID")] public int id;
    [Column("RankIN")] public int player_level_min;
    [Column("RankOUT")] public int player_level_max;
    [Column("Material#", "Volume#", From = 0, To = 4, Skip = true)] public List<Item> item = [];
    [Column("RewardType#", "RewardValue#", "RewardCount#", To = 5, Skip = true)] public List<REWARD> reward_list = [];

    public class REWARD
    {
        public int type, value, count;
    }
}

[Table("Rank")]
public class CruiseRateData
{
    [Column("Rank")] public int rank;
    [Column("Special4", "Special3", "Special2", "Special")] public List<int> special = [];
}

public class WatchRewardData
{
    public int rank;
    public List<Item> list = [];
}

// ------- requests and challenges

[Table("Rank", Every = true)]
public class RequestRewardData
{
    [Column("Rank")] public int level;
    [Column("Group")] public int group;
    [Column("Item")] public int item;
    [Column("ItemCount")] public int count;
    [Column("Rate")] public int rate;
}

[Table("PointId")]
public class ChallengeData
{
    [Column("PointId")] public int id;
    [Column("Stamina")] public int stamina;
    [Column("Fishing")] public bool fishing;
    [Column("Slice")] public bool slice;
    [Column("Stage1", "Stage2", "Stage3", "Stage4")] public int[] stage_list = [];
    [Column("Buff1", "Buff2", "Buff3", "Buff4", "Buff5", "Buff6", "Buff7")] public int[] buff_list = [];
    [Column("damage")] public int damage;
    [Column("heal")] public int heal;
    public List<REWARD> reward_list = [];

    /// <summary>A score and what it gives.</summary>
    [Table("ID", Every = true)]
    public class REWARD
    {
        [Column("Score")] public int score;
        [Column("Coin")] public int coin;
        [Column("Challenge")] public int challenge;
    }

    static ChallengeData? null_object;
    public static ChallengeData Null() => null_object ??= new();
}

[Table("ID")]
public class ChallengeRankRewardData
{
    [Column("ID")] public int id;
    [Column("ShopRank")] public int grade;
    [Column("Rank_Min")] public int min;
    [Column("Rank_Max")] public int max;
    [Column("Absolute")] public bool absolute;
    [Column("Coin")] public int coin;
    [Column("Cash")] public int cash;
    [Column("Badge")] public int badge;

    static ChallengeRankRewardData? null_object;
    public static ChallengeRankRewardData Null() => null_object ??= new() { absolute = true };
}

/// <summary>An attendance board that is open from one midnight to another, given as "2026,3,1".</summary>
[Column("Start", Field = nameof(start), Read = nameof(Midnight)), Column("End", Field = nameof(end), Read = nameof(Midnight))]
public class DatedAttendanceData : AttendanceData
{
    static object Midnight(string cell) => StringUtility.ConvertToIntArray(cell) switch
    {
        [var year, var month, var day] => new DateTimeOffset(new DateTime(year, month, day)).ToUnixTimeSeconds(),
        _ => throw new FormatException($"\"{cell}\" needs a year, a month and a day."),
    };
}

public class DailyTimeRewardData
{
    public int id, start, end;
    public List<Item> rewards = [];
    public string script = "";
}

/// <summary>Where an explorer is, and since when.</summary>
public class ExplorerInfo
{
    public int id;
    public long time;
    public bool search;

    public void Clear()
    {
        id = 0;
        time = 0;
        search = false;
    }
}

public class ExplorerReward
{
    public enum TYPE { NONE, COIN, POINT }

    public TYPE type;
    public int value;
    /// <summary>In ticks of the game's clock.</summary>
    public long time;

    public void Clear()
    {
        type = TYPE.NONE;
        value = 0;
        time = 0;
    }

    /// <summary>Whether there are points that still count.</summary>
    public bool Check() => type == TYPE.POINT && value >= 1 && TimeControl.Now < time;
}
