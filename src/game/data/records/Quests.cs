using Common;

/// <summary>A step of a character's quest line.</summary>
[Table("Npc", Every = true, Sort = "npc,id,index")]
public class QuestData
{
    [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("ID")] public int id;
    [Column("Index")] public int index;
    [Column("Rank")] public int player_rank;
    [Column("Title")] public string title = "";
    [Column("Name")] public string name = "";
    [Column("Resource")] public string resource = "";
    [Column("Reference", "Behaviour", "Target", "Arg1", "Arg2", "Count", Read = nameof(Condition))] public Subject subject = new();

    static Subject Condition(Row row) => new()
    {
        refrence = row["Reference"],
        behaviour = row["Behaviour"],
        target = row.GetInt("Target"),
        arg = [row.GetInt("Arg1"), row.GetInt("Arg2")],
        count = row.GetInt("Count"),
    };
}

/// <summary>The condition of a quest.</summary>
public partial class Subject
{
    public string refrence = "", behaviour = "";
    public int target;
    public int[] arg = [];
    public int count;
}

[Table("Npc", Every = true, Sort = "npc,id")]
public class QuestRewardData
{
    [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("ID")] public int id;
    [Column("Value")] public int value;
    [Column("Count")] public int count;
}

/// <summary>A cell of the world map, which has 25 in each row.</summary>
[Table("Index")]
public class WorldMapData
{
    public static readonly int WIDTH = 25, HEIGHT = 25;

    public int x, y, id, group, next;

    internal static List<WorldMapData> Cells(Row row) =>
        [.. Enumerable.Range(0, WIDTH).Select(x => new WorldMapData { x = x, y = row.GetInt("Index"), id = row.GetInt($"{x}") })];

    // Two more tables of the same shape tell the group of each cell and the cell after it.
    public static void LoadWorldMapGroup(List<WorldMapData> cells, FileTable table) => Complete(cells, table, (cell, value) => cell.group = value);
    public static void LoadWorldMapNext(List<WorldMapData> cells, FileTable table) => Complete(cells, table, (cell, value) => cell.next = value);

    static void Complete(List<WorldMapData> cells, FileTable table, Action<WorldMapData, int> set)
    {
        foreach (var rows in table.By("Index"))
            for (int x = 0; x < WIDTH; x++) set(cells[rows[0].GetInt("Index") * WIDTH + x], rows[0].GetInt($"{x}"));
    }
}

/// <summary>The points of a group, in the order of its table.</summary>
public class WorldMapGroupData
{
    public List<int> point = [];

    public static WorldMapGroupData Load(FileTable table) => new() { point = [.. table.By("Index").Select(rows => rows[0].GetInt("Point"))] };
}

[Table("ID")]
public class WorldMapShopData
{
    [Column("ID")] public int id;
    [Column("Item")] public int item;
    [Column("Count")] public int count;
    [Column("Price")] public int price;
    [Column("Rate")] public int rate;
}

[Table("ID")]
public class WorldMapCouponData
{
    [Column("ID")] public int id;
    [Column("Group")] public int group;
    [Column("Name")] public string name = "";
    [Column("Point_#", From = 0, To = 6, Skip = true)] public int[] points = [];
    [Column("RewardType")] public int reward_type;
    [Column("RewardValue")] public int reward_value;
    [Column("RewardCount")] public int reward_count;
}

[Table("ID")]
public class ExhibitionData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("Category")] public int category;
    [Column("Cash")] public int cash;
    [Column("Item#", "Value#", From = 0, To = 5, Skip = true)] public List<ITEM> list = [];

    public class ITEM
    {
        public int id, value;
    }
}

/// <summary>A league and what its placements earn. The screens find it by its tier.</summary>
[Table("ID")]
public class StarChallengeData
{
    [Column("ID")] public int id;
    [Column("ChallengeTitle")] public string challenge_title = "";
    [Column("Resource"), Icon] public string resource = "";
    [Rows] public List<GRADE> grades = [];

    /// <summary>From the first to the last placement, both included.</summary>
    [Column("Ranking", Pieces = "start,end")]
    public class GRADE
    {
        public int start, end;
        [Column("Title")] public string title = "";
        [Column("Reward")] public List<Item> rewards = [];
    }
}

[Table("ID", Then = nameof(Own))]
public class TaskData
{
    public static float CONST_LEVEL = .7f, CONST_GRADE = 1.8f, CONST_RARE = 1;

    [Column("ID")] public int id;
    [Column("Group")] public int group;
    [Column("Time")] public int time;
    [Column("Counter")] public int success;
    [Column("Map")] public int map;
    [Column("Reward_ID")] public int reward_id;
    [Join("task_rewards", "ID", By = "Reward_ID"), Rows] public List<REWARD> reward = [];

    public class REWARD
    {
        /// <summary>That of the task, also where several tasks share their rewards.</summary>
        public int id;
        [Column("No")] public int index;
        [Column("Rate")] public int rate;
        [Column("Type")] public int type;
        [Column("Value")] public int value;
        [Column("Count")] public int count;
    }

    public static void Own(List<TaskData> tasks)
    {
        foreach (var task in tasks) task.reward.ForEach(reward => reward.id = task.id);
    }
}
