using Common;

/// <summary>One step of a service building's upgrades. Each step is a building with an id of its own; a group holds the steps of one.</summary>
[Table("Group", Every = true, Sort = "group,step")]
public class BuildingServiceUpgradeData
{
    [Column("U_Step")] public int step;
    [Column("U_Material")] public int gold;
    [Column("C_Material")] public List<Item> materials = [];
    [Column("U_Time")] public int time;
    /// <summary>Sales at which the close rewards are paid.</summary>
    [Column("U_Exp")] public int sale_count;
    /// <summary>Item, smallest and largest count.</summary>
    [Column("C_Reward", Pieces = "v0,v1,v2")] public List<REWARD> rewards = [];
    /// <summary>The same, and a chance in percent.</summary>
    [Column("C_BonusReward")] public List<REWARD> bonus_rewards = [];
    [Column("ID"), Id(nameof(GameDatabaseImpl.building_services))] public int id;
    [Column("Group")] public int group;
    [Column("Rank")] public int rank;
    [Link] public BuildingData? data;

    public class REWARD
    {
        [Asset] public int v0;
        public int v1, v2, v3;
    }
}

/// <summary>So many of these pieces make a building.</summary>
[Table("ID")]
public class BuildingShardData
{
    [Column("ID")] public int id;
    [Column("Count")] public int count;
    [Column("Building"), Id(nameof(GameDatabaseImpl.buildings))] public int building;
    [Column("Point")] public int point;
    [Column("Event")] public int event_id;
    [Localized(nameof(id))] public string name = "";
    [Join("building_shard_source", "ID"), Column("Values")] public List<bool>? sources;
}

/// <summary>How many copies of a building are allowed, by player level or town rank; a row for each map.</summary>
[Table("ID", Every = true)]
public class BuildingCountData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.buildings))] public int id;
    /// <summary>The ranks at which the number rises.</summary>
    public List<ITEM> list = [];
    [Link] public BuildingData? data;
    /// <summary>The town state that tells whether another one can be built.</summary>
    public int BUILDING_INSTALL_COUNT;
    /// <summary>With so many copies standing, the limit no longer holds the player back.</summary>
    [Column("Label")] public int release_count;
    [Column("Map")] public int map_index;

    public class ITEM
    {
        public int rank, count, offset;
    }

    // The columns "0", "1" and so on hold the number allowed at each rank.
    internal static List<ITEM> Rises(Row row)
    {
        var rises = new List<ITEM>();
        for (int rank = 0, allowed = 0; row.Table.Has($"{rank}"); rank++)
        {
            int count = row.GetInt($"{rank}");
            if (count <= allowed) continue;
            rises.Add(new() { rank = rank, count = count, offset = count - allowed });
            allowed = count;
        }
        return rises;
    }
}

/// <summary>How many steps each upgrade option gains at a rank.</summary>
[Table("Rank")]
public class BuildingUpgradeData
{
    [Column("Rank")] public int rank;
    [Column("Gold", "Exp", "Time", "Bonus")] public List<int> values = [];
    /// <summary>The sums up to and including this rank.</summary>
    public List<int> max_values = [];
}

[Table("ID")]
public class BuildingUpgradeRankData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.buildings))] public int id;
    [Column("Gold", "Exp", "Time", "Bonus")] public List<int> values = [];
    [Column("#", To = 30)] public List<ITEM> materials = [];

    public class ITEM
    {
        public List<Item> list = [];
    }
}

/// <summary>A fixed spot of the decoration mode and the buildings offered for it.</summary>
[Table("ID")]
public class BuildSlotData
{
    [Column("ID")] public int id;
    [Column("Parent")] public int parent;
    [Column("Building", Least = 1), Id(nameof(GameDatabaseImpl.buildings))] public List<int> list = [];
}

/// <summary>The lowest level or tier at which anything of a sub-category can be built.</summary>
public class BuildingFirstInstallRankData
{
    public int main, sub, rank;
}
