using Common;

/// <summary>A rank of a town: the experience that reaches it, its sign, the guests it brings and its rewards.</summary>
[Table("Rank", Every = true, Sort = "map,rank", Then = nameof(Compare)), Column("Resource", Pieces = "back_resource,front_resource")]
public class DecoScoreData
{
    [Column("Map")] public int map;
    [Column("Rank")] public int rank;
    [Localized(nameof(name_id))] public string name = "";
    [Column("Name")] public int name_id;
    [Icon] public string back_resource = "", front_resource = "";
    [Column("Exp")] public int exp;
    /// <summary>From this rank to the next; 0 at the last.</summary>
    public int exp_total;
    [Column("Add_Guest")] public int guest;
    /// <summary>More than at the rank before; 0 at the first.</summary>
    public int guest_offset;

    public static void Compare(List<DecoScoreData> ranks)
    {
        foreach (var (rank, next) in ranks.Zip(ranks.Skip(1)))
        {
            if (rank.map != next.map) continue;
            rank.exp_total = next.exp - rank.exp;
            next.guest_offset = next.guest - rank.guest;
        }
    }
}

/// <summary>What a decoration adds, in percent, to the bungalow where it stands.</summary>
[Table("ID")]
public class DecoBuffData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.buildings))] public int id;
    [Column("Gold")] public int gold;
    [Column("Exp")] public int exp;
    [Column("Clover")] public int clover;
}

[Table("ID", Every = true)]
public class BungalowData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Status")] public int status;
    [Column("TimeConst")] public float time_const;
    [Column("Reward")] public List<RewardData> reward = [];
    [Column("Reicpe_#", To = 3, Read = nameof(Requests))] public List<long>[] request = [];

    static List<long>[] Requests(Row row) => [.. Enumerable.Range(1, 3).Select(n => BuildingData.FlagSets(row[$"Reicpe_{n}"]))];
}

/// <summary>By how much the price of a service building grows with the copies that stand already.</summary>
[Table("ID", Then = nameof(Number))]
public class ServiceCostData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.building_services))] public int id;
    [Column("Increment_##", From = 0, To = 10)] public List<SCALE> list = [];

    [Pieces("value")]
    public class SCALE
    {
        public int count;
        public float value;
    }

    public static void Number(List<ServiceCostData> rows)
    {
        foreach (var row in rows) for (int i = 0; i < row.list.Count; i++) row.list[i].count = i;
    }
}

[Table("Rank", Every = true)]
public class ServiceUsageRateData
{
    [Column("Attributes", Least = 1)] public List<long> attributes = [];
    [Column("Rank")] public int rank;
    [Column("Name")] public string name = "";
    /// <summary>By the hour of the day.</summary>
    [Column("#", From = 0, To = 23)] public int[] values = [];
}

[Table("id")]
public class MapData
{
    [Column("id")] public int id;
    [Column("name")] public string name = "";
    [Column("path")] public string path = "";
    [Column("badge")] public int badge;
    public List<POINT> points = [];
    public List<UPGRADE> upgrades = [];
    public List<RESOURCE> resource = [];

    public class POINT
    {
        public int index, id, range, distance, fish, drop_min, drop_max;
        public string name = "";
    }

    // The steps and looks of a restaurant have tables of their own.
    [Table("ID")]
    public class UPGRADE
    {
        [Column("ID")] public int step;
        [Column("Grade")] public int grade;
        [Column("Cost")] public int cost;
        [Column("Badge")] public int badge;
        [Column("Table")] public int table;
        [Column("Like")] public int like;
        [Column("Price")] public int price;
        [Column("Speed")] public int speed;
    }

    [Table("ID")]
    public class RESOURCE
    {
        [Column("ID")] public int grade;
        [Column("Prefab")] public int prefab;
        [Column("LightMap")] public int lightmap;
    }

    /// <summary>What all steps up to a level amount to.</summary>
    public UPGRADE GetUpgrade(int level)
    {
        var reached = upgrades.FindAll(upgrade => upgrade.step <= level);
        return new()
        {
            table = reached.Aggregate(0, (most, upgrade) => Math.Max(most, upgrade.table)),
            like = reached.Sum(upgrade => upgrade.like),
            price = reached.Sum(upgrade => upgrade.price),
            speed = reached.Sum(upgrade => upgrade.speed),
        };
    }
}

[Table("ID")]
public class BalloonData
{
    [Column("ID")] public int id;
    [Column("Resource")] public string resource = "";
    [Column("Common")] public List<ITEM> common = [];
    [Column("Bonus")] public List<BONUS> bonus = [];
    [Column("Section", Loose = true)] public SECTION section = new();

    public class ITEM
    {
        [Asset] public int id;
        public int count;
    }

    public class BONUS : ITEM
    {
        public int rate;
    }

    public class SECTION
    {
        public int min, max;
    }
}

/// <summary>A visual effect.</summary>
[Table("ID")]
public class EffectData
{
    [Column("ID")] public int id;
    [Column("Resource")] public string resource = "";
    [Column("Desc")] public string desc = "";
    [Column("Info")] public string info = "";
}

[Table("ID")]
public class StationData
{
    [Column("ID")] public int id;
    [Column("Category")] public int category;
    [Column("SubCategory")] public int sub_category;
    [Column("Count")] public int count;
    [Column("Status")] public int status;
}

/// <summary>Who shows a building before it can be built, what is said, and the mission that opens it.</summary>
[Table("ID")]
public class BuildingPreviewData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.buildings))] public int id;
    [Column("NPC"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("Resource")] public string resource = "";
    [Localized(nameof(script_id))] public string script = "";
    [Column("Script")] public int script_id;
    [Column("Mission"), Id(nameof(GameDatabaseImpl.missions))] public int mission;
}

[Table("Score")]
public class GradeData
{
    [Column("Score")] public int score;
    [Column("Gold")] public int gold;
    [Column("Resource")] public string board = "";
    [Column("Star")] public int star;
}

/// <summary>The sign of the nth tab that the player adds to the special storage.</summary>
[Table("ID")]
public class SpecialStorageIconData
{
    [Column("ID")] public int id;
    [Column("resource"), Icon] public string resource = "";
}
