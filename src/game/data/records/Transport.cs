using Common;

/// <summary>The orders of the airport from a player level up.</summary>
[Table("Rank", Every = true)]
public class AirportData
{
    [Column("Rank")] public int player_rank;
    /// <summary>What a box is worth.</summary>
    [Column("Status", Loose = true)] public STATUS status = new();
    [Column("Material", Read = nameof(Materials))] public List<MATERIAL> materials = [];
    /// <summary>The lowest level of the goods in the first box, the highest in the others.</summary>
    [Column("Overlap_Key")] public int min_rank_key;
    [Column("Overlap_Oth")] public int max_rank_other;

    public class STATUS
    {
        public int min, max;
    }

    /// <summary>A reward drawn by its rate, in a count from min to below max.</summary>
    public class MATERIAL
    {
        [Asset] public int id;
        public int rate, min, max;
    }

    // The table has the largest count itself.
    static List<MATERIAL> Materials(string cell) =>
        StringUtility.Deserialize(cell, pieces => pieces.Select(int.Parse).ToArray() is [var id, var rate, var min, var most, ..]
        ? new MATERIAL { id = id, rate = rate, min = min, max = most + 1 } : throw new FormatException("A reward needs an id, a rate and two counts."));
}

[Table("Rank", Every = true)]
public class RoomServiceData
{
    [Column("Rank")] public int player_rank;
    [Column("Status", Loose = true)] public STATUS status = new();
    [Column("Material")] public List<MATERIAL> materials = [];

    public class STATUS
    {
        public int min, max;
    }

    public class MATERIAL
    {
        [Asset] public int id;
        public int rate;
    }
}

/// <summary>What one container of the older airport asks for. A row holds several layouts.</summary>
[Table("Rank")]
public class CargoData
{
    public int player_rank;
    public List<int> count = [];

    internal static List<CargoData> Layouts(Row row) =>
        [.. StringUtility.ConvertToStringArray(row["Count"])
            .Select(group => new CargoData { player_rank = row.GetInt("Rank"), count = StringUtility.ConvertToIntArray(group) })];
}

[Table("Rank")]
public class HeliportData
{
    [Column("Rank")] public int rank;
    /// <summary>Flags that ordered goods must all have.</summary>
    [Column("Attribute")] public List<int> attributes = [];
    [Column("Count")] public Range count = new();
}

/// <summary>A voyage of the cruise ship.</summary>
[Table("ID"), Column("Box", Pieces = "box_count,help_count")]
public class CruiseData
{
    [Column("ID")] public int id;
    /// <summary>The player level for which it is drawn.</summary>
    [Column("Rank")] public int rank;
    [Column("Rate")] public int rate;
    public int box_count, help_count;
    [Column("Status1")] public STATUS status_food = new();
    [Column("Status2")] public STATUS status_recipe = new();
    [Column("Status3")] public STATUS status_fish = new();
    /// <summary>So many full boxes earn the rewards of the same place.</summary>
    [Column("RewardPoint", Least = 1)] public List<int> reward_line = [];
    [Column("Reward#", To = 6, Read = nameof(Rewards))] public List<ITEM> rewards = [];

    public int Type => id / 1000;

    /// <summary>What a box is worth, and the most pieces it asks for.</summary>
    public class STATUS
    {
        public int min, max, limit;
    }

    public class ITEM
    {
        public List<Item> list = [];
    }

    static List<ITEM> Rewards(Row row) => [.. Enumerable.Range(1, row["RewardPoint"].Split(',').Length)
        .Select(n => new ITEM { list = StringUtility.Deserialize(row[$"Reward{n}"], pieces => new Item(int.Parse(pieces[0]), int.Parse(pieces[1]))) })];
}

[Table("ID")]
public class ShipData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("Desc")] public string desc = "";
    [Column("Resource")] public string resource = "";
    [Column("Weight")] public int weight;
    [Column("Price")] public int price;
    public List<UPGRADE> upgrade = [];

    public class UPGRADE
    {
        public int level;
        public string name = "", resource = "";
        public int scale, health, weight, power, type, skill;
        public object? skill_value;
        public int gold;
        public List<MATERIAL> material = [];
    }

    public class MATERIAL
    {
        public int id, count;
    }
}

/// <summary>A place to which the containers of the older airport go.</summary>
[Table("ID")]
public class DeliveryData
{
    [Column("ID")] public int id;
    [Column("Status")] public int status;
    [Column("Name")] public string name = "";
}

/// <summary>A fishing ground of the port.</summary>
[Table("Number"), Column("Pay", Pieces = "costItemID,costCount")]
public class FishingData
{
    [Column("Number")] public int index;
    [Column("Rank")] public int rank;
    [Column("Resouce"), Icon] public string resource = "";
    [Column("Reward", Pieces = "id,count,count_max,rate")] public List<REWARD> items = [];
    [Asset] public int costItemID;
    public int costCount;
    /// <summary>Minutes.</summary>
    [Column("PlayTime")] public int time;
    /// <summary>Baits, and what a piece of each adds to the chance of every catch.</summary>
    [Column("ExtraRate", Read = nameof(Baits)), Asset] public List<int> extraRateItems = [];
    [Column("ExtraRate")] public List<ExtraRates> extraRates = [];

    /// <summary>The rate is the chance in ten thousand.</summary>
    public class REWARD : RewardData
    {
        public int count_max;

        public REWARD() { }
        public REWARD(int id, int count_min, int count_max, int rate) : base(id, count_min, rate) => this.count_max = count_max;
    }

    public class ExtraRates
    {
        public int id;
        public List<int> list = [];
    }

    static List<int> Baits(string cell) => StringUtility.Deserialize(cell, pieces => int.Parse(pieces[0]));
}

/// <summary>Rewards for watching: seven a day, then drawn ones.</summary>
[Table("Rank")]
public class WatchData
{
    [Column("Rank")] public int rank;
    [Column("#", From = 0, To = 6)] public List<Item> list = [];
    [Column("Bonus", Pieces = "id,rate,min,mid,max,hi_rate")] public List<BONUS> bonus = [];

    /// <summary>A count from min to mid, or with a chance of hi_rate percent from mid to max.</summary>
    public class BONUS
    {
        [Asset] public int id;
        public int min, mid, max, rate, hi_rate;
    }
}

[Table("ID")]
public class BottleLetterData
{
    [Column("ID")] public int id;
    [Column("Script")] public int script_id;
    [Localized(nameof(script_id))] public string script = "";
}
