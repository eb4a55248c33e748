using Common;

/// <summary>One look of a town's lobby and what unlocks it.</summary>
[Table("ID", Every = true)]
public class LobbyData
{
    [Column("ID")] public int id;
    [Column("Type")] public int type;
    public CostData? cost;
    [Column("Name")] public string name = "";
    [Column("Resource"), Model("lobby/")] public string resource = "";
    [Column("Desc")] public string desc = "";
    [Column("Subject", Pieces = "behaviour,reference,operator,target,count")] public MissionData.SUBJECT subject = new();
    [Column("Map")] public int map_index;
}

/// <summary>One step of the lobby upgrade on the player's page. The steps of each map begin anew.</summary>
[Table("ID", Every = true)]
public class LobbyUpgradeData
{
    [Column("Group")] public int group;
    [Column("ID")] public int id;
    [Column("TownRank")] public int townrank;
    [Column("U_Step")] public int step;
    [Column("U_Material", Read = nameof(Gold))] public CostData upgrade_currency = new();
    [Column("Ability")] public List<Ability> ability = [];
    [Column("Material")] public List<Item> material = [];

    public class Ability
    {
        public int id, value;
    }

    static CostData Gold(Row row) => new(KZMType.Gold, row.GetInt("U_Material"));
}

[Table("ID")]
public class BuildingLobbyData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("Type")] public int type;
    [Column("Grade")] public int grade;
    [Column("Score")] public int score;
    [Column("X")] public int x;
    [Column("Y")] public int y;
    [Column("Resource"), Model("lobby/")] public string resource = "";
    [Column("View")] public bool view;
    [Column("Event")] public int _event;
    [Column("VIP_Coin")] public int vip_coin;
    /// <summary>Its type is the kind of what is paid, not the id.</summary>
    [Column("Price", Read = nameof(PriceByKind)), Id] public CostData? price;
    [Column("Group")] public int group;
    [Column("Map")] public List<int> maps = [];
    [Link] public List<BuildingLobbyUpgradeData> upgrades = [];

    public int First => upgrades is [var lowest, ..] ? lowest.id : id;
    public int Last => upgrades is [.., var highest] ? highest.id : id;

    static CostData? PriceByKind(string cell) => StringUtility.ConvertToIntArray(cell) switch
    {
        [] => null,
        [var id, var count, ..] => new((KZMType)IDHelper.GetType(id), count),
        _ => throw new FormatException($"\"{cell}\" needs an id and a count."),
    };
}

[Table("ID", Every = true, Sort = "group,step")]
public class BuildingLobbyUpgradeData
{
    [Column("U_Step")] public int step;
    [Column("U_Material")] public int gold;
    [Column("C_Material")] public List<Item> materials = [];
    [Column("ID"), Id(nameof(GameDatabaseImpl.building_lobbys))] public int id;
    [Column("Group")] public int group;
    [Column("Rank")] public int rank;
    [Link] public BuildingLobbyData? data;
}

[Table("ID")]
public class BuildingLobbySetData
{
    [Column("ID")] public int id;
    [Column("Set"), Id(nameof(GameDatabaseImpl.building_lobbys))] public List<int> list = [];
    [Column("Ability")] public List<int> ability = [];
    [Column("Reward", Loose = true)] public Item reward = new();
}

/// <summary>What unlocks the lobby of a map.</summary>
[Table("Map")]
public class BuildingLobbyUnlockData
{
    [Column("Map")] public int map;
    [Column("Rank")] public int rank;
    [Column("TownRank")] public int town_rank;
    [Column("Gold")] public int coin;
    [Column("Material", Loose = true)] public List<Item> materials = [];
}

/// <summary>A parcel by which the town grows.</summary>
[Table("ID", Every = true, Sort = "type,id")]
public class LandData
{
    /// <summary>The map.</summary>
    [Column("Type")] public int type;
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    /// <summary>Seconds of opening.</summary>
    [Column("Time")] public int time;
    [Column("View")] public bool view;
    /// <summary>The first is the price in gold or cash.</summary>
    [Column("Material")] public List<Item> material = [];
    /// <summary>Missions count the open parcels of one number.</summary>
    [Column("Sort")] public int sort;
    /// <summary>The price in cash of opening it before the town has the rank.</summary>
    [Column("TownRankCash")] public int townrank_cash;
    /// <summary>NORTH 0, EAST 1, SOUTH 2, WEST 3, any -1; the cell has a 1 for one of east,west,south,north.</summary>
    [Column("Direction", Read = nameof(Facing))] public int direction;

    static int Facing(string cell) => cell is "1,1,1,1" or "0,0,0,0" ? -1 : Array.IndexOf(cell.Split(','), "1") switch { 0 => 1, 1 => 3, 2 => 2, _ => 0 };
}

/// <summary>One step of opening the next map. There is one map more than rows.</summary>
[Table("ID", Every = true)]
public class LandOpenData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Material")] public List<Item> material = [];
    [Column("Time")] public int time;
}

[Table("ID")]
public class LandRankData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
}

/// <summary>One level of the barn or the silo, and what reaching it takes.</summary>
[Table("Capacity")]
public class StorageData
{
    [Column("Level")] public int level;
    [Column("Capacity")] public int capacity;
    [Column("Material#", "Volume#", "Cost#", To = 3)] public List<MATERIAL> material = [];
    [Column("Cost")] public int cost;

    public class MATERIAL
    {
        [Asset] public int id;
        public int count, cost;
    }
}
