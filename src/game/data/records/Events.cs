using Common;

/// <summary>A seasonal event. Its dates come from the server; the other tables name it by id.</summary>
[Table("ID")]
public class EventData
{
    [Column("ID")] public int id;
    [Column("Name")] public string name = "";
    [Column("Monthly")] public int monthly;
    /// <summary>Its missions have ids from 100 times this up.</summary>
    [Column("Group")] public int group_id;
}

[Table("Index")]
public class EventItemData
{
    [Column("ID"), Asset] public int id;
    /// <summary>Where it comes from; 8 for the theme's main building.</summary>
    [Column("Type")] public int type;
    [Column("Event")] public int event_id;
}

/// <summary>Something that a town activity gives during an event.</summary>
[Table("EventID", Every = true)]
public class EventRecipeData
{
    [Column("EventID")] public int event_id;
    [Column("RecipeID"), Asset] public int recipe_id;
    [Column("Type")] public int type;
    [Column("Min")] public int min;
    [Column("Max")] public int max;
    [Column("Limit")] public int limit;
}

/// <summary>One step of an event building. The steps of a building have consecutive ids.</summary>
[Table("ID")]
public class EventUpgradableBuildingData
{
    [Column("ID")] public int id;
    [Column("EventID")] public int event_id;
    [Column("EventBuilding"), Id(nameof(GameDatabaseImpl.buildings))] public int event_building;
    [Column("Group")] public int group;
    [Column("Index")] public int index;
    [Column("Material")] public List<Item> materials = [];
    /// <summary>Seconds.</summary>
    [Column("Time")] public int time;
    [Column("RewardBuilding"), Id(nameof(GameDatabaseImpl.buildings))] public int reward_building;
    [Column("Reward", Loose = true)] public Item reward = new();
    [Column("Reward_Pass", Loose = true)] public Item pass_reward = new();
}

/// <summary>A tag for the photos of an event.</summary>
[Table("ID", Every = true)]
public class EventThemeshareTag
{
    [Column("ID")] public int id;
    /// <summary>Its group, which is the text of the group's title.</summary>
    [Column("Type"), Id(nameof(GameDatabaseImpl.language))] public int type;
    [Column("StringID"), Id(nameof(GameDatabaseImpl.language))] public int string_id;
    /// <summary>0 for the tags of all events.</summary>
    [Column("Event")] public int event_id;
}

/// <summary>An attendance board with a row for each day.</summary>
[Table("ID")]
public class AttendanceData
{
    [Column("ID")] public int id;
    public ATTENDANCE_TYPE type;
    /// <summary>Epoch seconds of the midnights between which the board is open; 0 for a board without dates.</summary>
    public long start, end;
    public List<string> script = [];
    [Rows, Column("Reward", Pieces = "id,resource,count")] public List<REWARD> rewards = [];

    public enum ATTENDANCE_TYPE { NONE, NORMAL, EVENT, NEW, RETURN }

    public class REWARD
    {
        [Asset] public int id;
        public int count;
        [Icon] public string resource = "";
    }
}

/// <summary>The renewed board at a player level: a row for each of its 14 days.</summary>
[Table("Rank")]
public class AttendanceRenewRewardData
{
    [Column("Rank")] public int rank;
    [Rows, Column("Reward", Read = nameof(Day))] public List<REWARD> rewards = [];

    public class REWARD(List<Item> items)
    {
        public List<Item> items = items;
    }

    // "id,count,id,count"
    static REWARD Day(string cell) =>
        new([.. StringUtility.ConvertToIntArray(cell).Chunk(2).Where(pair => pair.Length == 2).Select(pair => new Item(pair[0], pair[1]))]);
}

[Table("Rank")]
public class RetentionRewardData
{
    [Column("Rank")] public int rank;
    [Column("Reward")] public List<Item> items = [];
}

/// <summary>A picture that a player may wear once the subject is fulfilled.</summary>
[Table("ID")]
public class ProfilePhotoData
{
    [Column("ID")] public int id;
    [Column("Sort")] public int sort;
    [Column("Resource"), Icon] public string resource = "";
    [Localized(nameof(script_id))] public string script = "";
    [Column("Script")] public int script_id;
    [Column("Subject", Pieces = "behaviour,reference,operator,target,count")] public MissionData.SUBJECT subject = new();
    [Column("Type")] public string type = "";
    [Column("View")] public bool view;
}

/// <summary>A reward for so many minutes of play.</summary>
[Engine.Record]
public class PlayTimeRewardData
{
    public int id, time;
    [Asset] public int reward_id;
    public int reward_count;
}

namespace TOWN
{
    /// <summary>The attendance boards of the first days.</summary>
    public class AttendanceLaunchData
    {
        public string title = "";
        public int day;
        public List<AttendanceData> list = [];

        public AttendanceData this[int index] => list[index];
    }
}
