using Common;

/// <summary>The patterns of 12 blocks from which one row of the mine is picked.</summary>
[Table("Depth", Then = nameof(Top))]
public class MineMapTable
{
    public const int SIZE = 12;

    /// <summary>All patterns, one after the other.</summary>
    [Column("Block", Read = nameof(Patterns)), Id(nameof(GameDatabaseImpl.mineBlockDefines))] public List<int> depth = [];

    static List<int> Patterns(string cell) => [.. StringUtility.ConvertToStringArray(cell).SelectMany(group =>
        StringUtility.ConvertToIntArray(group) is { Count: >= SIZE } ids ? ids.Take(SIZE) : throw new FormatException($"\"{group}\" needs {SIZE} blocks."))];

    // The mine begins with open air, which the block 99 stands for.
    public static void Top(List<MineMapTable> rows) => rows.Insert(0, new() { depth = [.. Enumerable.Repeat(99, SIZE)] });
}

[Table("ID")]
public class MineBlockInfo
{
    public const int UNBREAKABLE_BLOCK_HP = -1, UNBREAKABLE_BLOCK_MAX_HP = 9999;

    [Column("ID")] public int id;
    [Column("Cube_Hp")] public int hp;
    /// <summary>Pictures at the surface, below it and of what the block holds.</summary>
    [Column("Cube_Resource1", Read = nameof(Names)), Icon] public string[] block_resources_surface = [];
    [Column("Cube_Resource2", Read = nameof(Names)), Icon] public string[] block_resources_inside = [];
    [Column("Item_Resource", Read = nameof(Names)), Icon] public string[] item_resources = [];
    [Column("Reward", Loose = true)] public REWARD reward = new();

    public class REWARD
    {
        [Asset] public int id;
        public int min_count, max_count;
    }

    public bool IsUnbreakable => hp == UNBREAKABLE_BLOCK_HP;
    public int MaxHP => IsUnbreakable ? UNBREAKABLE_BLOCK_MAX_HP : hp;

    static string[] Names(string cell) => cell is "" or "0" ? [] : cell.Split(',');
}

/// <summary>A winning combination of the slot machine.</summary>
[Table("Index")]
public class SlotMachineData
{
    [Column("Index")] public int index;
    /// <summary>What the reels show, from the first.</summary>
    [Column("ID", Least = 1), Asset] public List<int> id = [];
    [Column("Multiple")] public int multiple;
    [Column("Rate")] public int rate;

    /// <summary>The first reels show the combination, and none of the others shows a symbol of it.</summary>
    public bool isSuccess(List<int> list)
    {
        int reels = Math.Min(list.Count, id.Count);
        var shown = list.Take(reels).ToList();
        return shown.SequenceEqual(id.Take(reels)) && !list.Skip(reels).Any(shown.Contains);
    }
}

/// <summary>The wheel of daily coins at a player level.</summary>
[Table("Rank")]
public class RouletteData
{
    [Column("Rank")] public int level;
    [Column("Reward")] public List<REWARD> rewards = [];
    [Column("Complete")] public List<Item> completeRewards = [];
    [Column("Count")] public int count;

    public class REWARD
    {
        [Asset] public int id;
        public int count, rate;
    }
}

[Table("ID"), Column("Reward", Pieces = "buff_id,-,count")]
public class RouletteBuffData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.buffs))] public int id;
    [Column("Grade")] public int grade;
    [Column("Probability")] public int chance;
    [Column("Level")] public int level;
    [Id(nameof(GameDatabaseImpl.buffs))] public int buff_id;
    public int count;
}

/// <summary>The buffs of the wheel, by grade.</summary>
public class RouletteBuffDataContainer
{
    public List<RouletteBuffData> total = [];
    public Dictionary<int, List<RouletteBuffData>> container = [];

    public List<RouletteBuffData> this[int grade] =>
        container.TryGetValue(grade, out var known) ? known : container[grade] = total.FindAll(buff => buff.grade == grade);
}

/// <summary>A prize of the waterfall and its count.</summary>
[Table("ID")]
public class WaterfallData
{
    [Column("ID"), Asset] public int id;
    [Column("Count_Min")] public int count_min;
    [Column("Count_Max")] public int count_max;
    [Column("Weight_Order")] public int weight_order;
}

public class WaterfallEventData : WaterfallData
{
    [Column("Event")] public int event_id;
}

/// <summary>How the chance of a kind of prize grows with the player level.</summary>
[Table("Area", Every = true)]
public class WaterfallFormulaData
{
    [Column("Area")] public int area;
    [Column("Type")] public TYPE type;
    [Column("Value_Rank")] public int rank;
    [Column("Value_Rate")] public int rate;
    [Column("Value_Increase", Read = nameof(Increase))] public float increase;

    public enum TYPE { RECIPE, MATERIAL, NORMAL, EVENT }

    static float Increase(Row row) =>
        row["Value_Increase"] != "" ? row.GetFloat("Value_Increase") : throw new FormatException("The increase is missing.");
}

[Table("ID")]
public class TreasureCaveAreaData
{
    [Column("ID")] public int id;
    [Column("Name")] public int name_key;
    [Localized(nameof(name_key))] public string name = "";
    [Column("Resource")] public string resource = "";
    [Column("Event")] public int event_id;
    [Column("Time")] public int time;
    /// <summary>The ways to pay, as "id,count,id,count": VIP coins, gold, and a thing that pays for it in their place.</summary>
    [Column("Price", Read = nameof(Prices))] public List<Item> price = [];
    /// <summary>The fewest and the most rewards of a visit.</summary>
    [Column("Count_Reward", Least = 2, Most = 2)] public List<int> reward_count = [];
    /// <summary>Weights of the grades from 1 up.</summary>
    [Column("Rate_Grade")] public List<int> grade_rate = [];
    /// <summary>Weights of an ordinary and a special draw.</summary>
    [Column("Rate_Special")] public List<int> special_rate = [];
    [Column("Rate_Bonus")] public List<int> bonus_rate = [];

    static List<Item> Prices(string cell) => StringUtility.ConvertToIntArray(cell) is { Count: >= 4 } numbers && numbers.Count % 2 == 0
        ? [.. numbers.Chunk(2).Select(price => new Item(price[0], price[1]))] : throw new FormatException($"\"{cell}\" needs two prices or three.");
}

[Table("ID", Every = true)]
public class TreasureCaveRewardData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.treasure_cave_areas))] public int id;
    [Column("Reward_ID"), Asset] public int reward_id;
    /// <summary>The fewest and the most, in an ordinary draw and in a special one.</summary>
    [Column("Count_Shard", Least = 2, Most = 2)] public List<int> shard_count = [];
    public List<int> special_count = [];
    [Column("Rate")] public int rate;
    [Column("Event")] public int event_id;
    public int grade;

    public bool IsEventActive => event_id == 0 || TOWN.EventManager.Instace.CheckActive(event_id);
}

namespace MiniGame.SideScrolling
{
    public enum MISSION_OPERATOR { LESS_THAN_OR_EQUAL = -2, LESS_THAN, EQUAL, GREATER_THAN, GREATER_THAN_OR_EQUAL }
    public enum MISSION_BEHAVIOR { NONE, REACH_DISTANCE, GET_SCORE, COLLISION_COUNT = 4, SURVIVE_TIME }
    public enum SPAWN_OBJECT { NONE, ITEM_POINT = 1001, ITEM_OXYGEN, ITEM_GUEST, ENEMY_SHARK = 2001, ENEMY_JELLYFISH }

    /// <summary>A task of the swimming game.</summary>
    [Table("EventID"), Column("Subject", Pieces = "name,operator,behavior,target,goal,resource")]
    public class MISSION
    {
        [Column("EventID")] public int id;
        [Column("Type")] public int group;
        [Column("Reward")] public int reward;
        public string name = "";
        public MISSION_OPERATOR @operator = MISSION_OPERATOR.GREATER_THAN_OR_EQUAL;
        public MISSION_BEHAVIOR behavior;
        public SPAWN_OBJECT target;
        public float goal;
        [Icon] public string resource = "";
        public string desc = "";
        public int score;
        public bool isChanged, isCompleted;

        public MISSION Copy() => (MISSION)MemberwiseClone();

        public void Init()
        {
            score = 0;
            isChanged = true;
            isCompleted = false;
        }
    }
}
