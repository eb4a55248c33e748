using Common;

public enum CHAPTER_BEHAVIOUR
{
    NONE, TUTORIAL, MISSION, CUTSCENE, INTRO, BUILDING_REPAIR, NPC_LOCATION, NPC_ORDER, WIDGET_ACTIVE, NUDGE_ACTIVE, EVENT_TRIGGER, MAP_OPEN,
    BUILDING_SELECTABLE, PACKAGE_START_OPEN,
}

/// <summary>One step of the story. Its chapter is id / 10000.</summary>
[Table("ID")]
public class ChapterData
{
    [Column("ID")] public int id;
    [Column("ID")] public int priority;
    /// <summary>The step that must be done before.</summary>
    [Column("Front"), Id(nameof(GameDatabaseImpl.chapter))] public int front;
    [Column("Rank")] public int rank;
    /// <summary>From this player level on, the step is passed over.</summary>
    [Column("MaxRank")] public int max_rank;
    [Column("Behaviour")] public CHAPTER_BEHAVIOUR behaviour;
    [Column("Target")] public int target;
    [Column("Value")] public int value;
    /// <summary>The hour to which the town switches, or -1.</summary>
    [Column("Time")] public int time;
    [Column("Interpolation")] public int time_interpolation;
    /// <summary>The lowest chapter version of a player for whom it runs.</summary>
    [Column("Version")] public int version;
    /// <summary>The map, or 999 for any.</summary>
    [Column("Map")] public int map;
}

[Table("ID")]
public class ChapterSubData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.chapter))] public int id;
    [Column("NPC"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("Building"), Id(nameof(GameDatabaseImpl.buildings))] public int building;
    [Column("Time")] public int time;
}

[Table("ID")]
public class ChapterNpcOrderData
{
    [Column("ID")] public int id;
    [Column("Target#", "Count#", To = 3, Skip = true)] public List<Item> list = [];
    [Localized(nameof(script_id))] public string script = "";
    [Column("Script")] public int script_id;
}

/// <summary>Lines spoken one after the other, a row for each.</summary>
[Table("ID", Then = nameof(Order))]
public class ScriptData
{
    [Column("ID")] public int id;
    [Rows] public List<VALUE> list = [];

    public class VALUE
    {
        [Column("Index")] public int index;
        [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
        [Localized(nameof(script_id))] public string script = "";
        [Column("Script")] public int script_id;
        [Column("Side")] public string side = "";
        /// <summary>A variant of the speaker's picture, and an animation of the speaker in the town.</summary>
        [Column("2D")] public string _2d = "";
        [Column("3D")] public string _3d = "";
        [Column("Return")] public bool return_idle;
    }

    public static void Order(List<ScriptData> scripts)
    {
        foreach (var script in scripts) script.list = [.. script.list.OrderBy(line => line.index)];
    }
}

/// <summary>One step of a dialogue.</summary>
[Table("ID", Every = true, Sort = "id,index")]
public class DialogueData
{
    [Column("ID")] public int id;
    [Column("Index")] public int index;
    [Column("Behaviour")] public BEHAVIOR behavior;
    /// <summary>A character or a point of the camera.</summary>
    [Column("Target")] public string target = "";
    /// <summary>What is said, where something is: the cell then holds the id of the text.</summary>
    [Column("Value"), Localized(nameof(value_id))] public string value = "";
    [Column("Value", "Behaviour", Read = nameof(TextId))] public int value_id;

    public enum BEHAVIOR
    {
        CAMERA_MOVE = 1, CAMERA_ZOOM, TIME_WAIT, NPC_2D_IMAGE_LEFT, NPC_2D_SCRIPT_LEFT, NPC_2D_IMAGE_RIGHT, NPC_2D_SCRIPT_RIGHT, NPC_2D_TERMINATE,
        NPC_3D_SCRIPT_START_RIGHT, NPC_3D_SCRIPT_END, NPC_3D_ICON_START, NPC_3D_ICON_END, NPC_3D_MOTION, LETTERBOX_START, LETTERBOX_END,
        NPC_3D_SCRIPT_START_LEFT, NPC_3D_LOOK_AT_CAMERA, NPC_3D_MOTION_CROSSFADE, BGM_START, BGM_END, PLAY_SOUND_EFFECT,
    }

    static int TextId(Row row) => Enum.TryParse(row["Behaviour"], out BEHAVIOR behavior) && behavior is BEHAVIOR.NPC_2D_SCRIPT_LEFT
        or BEHAVIOR.NPC_2D_SCRIPT_RIGHT or BEHAVIOR.NPC_3D_SCRIPT_START_RIGHT or BEHAVIOR.NPC_3D_SCRIPT_START_LEFT ? row.GetInt("Value") : 0;
}

/// <summary>A help page with pictures.</summary>
[Table("ID")]
public class GuideData
{
    [Column("ID")] public int id;
    [Localized(nameof(title_id))] public string title = "";
    [Column("Title")] public int title_id;
    [Localized(nameof(sub_title_id))] public string sub_title = "";
    [Column("SubTitle")] public int sub_title_id;
    [Column("Type", Read = nameof(AtLeastOne))] public int type;
    [Column("Subject", Pieces = "title_id,resource")] public List<SUBJECT> subjects = [];

    public class SUBJECT
    {
        [Localized(nameof(title_id))] public string title = "";
        public int title_id;
        [Icon] public string resource = "";
    }

    static int AtLeastOne(Row row) => Math.Max(1, row.GetInt("Type"));
}

[Table("ID", Every = true)]
public class GuideAdvanceData
{
    [Column("ID")] public int id;
    [Column("Index")] public int index;
    [Column("NPC"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("Title")] public int title_id;
    [Localized(nameof(title_id))] public string title = "";
    [Column("Dec")] public int desc_id;
    [Localized(nameof(desc_id))] public string desc = "";
    /// <summary>The name of its picture in the layout of the guide.</summary>
    [Column("Resource")] public string resource = "";
}

[Table("ID")]
public class StoryMissionData
{
    [Column("ID")] public int id;
    [Column("Level")] public int level;
    [Column("Missions", Read = nameof(Ids)), Id(nameof(GameDatabaseImpl.missions))] public List<int> missions = [];
    [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("Resource")] public string resource = "";
    [Column("Title")] public string title = "";

    static List<int> Ids(string cell) => [.. cell.Split(',').Select(StringUtility.GetID)];
}

[Table("ID")]
public class CompletionData
{
    [Column("ID")] public int id;
    [Localized(nameof(script_id))] public string script = "";
    [Column("Script")] public int script_id;
}

[Table("Tip")]
public class TipLoadingData
{
    /// <summary>The player level from which it is shown.</summary>
    [Column("Rank")] public int rank;
    /// <summary>The key of its text.</summary>
    [Column("Tip")] public string desc = "";
}

[Table("Type", Every = true)]
public class TutorialSkipData
{
    [Column("ID")] public int id;
    [Column("Type")] public int type;
    [Column("Resource")] public string resource = "";
    [Localized(nameof(title_id))] public string title = "";
    [Localized(nameof(desc_id))] public string desc = "";
    [Column("Title")] public int title_id;
    [Column("Description")] public int desc_id;
    [Column("Reward")] public List<Item> reward = [];
    [Column("Dialogue"), Id(nameof(GameDatabaseImpl.dialogues))] public int dialogue;
}

[Table("ID")]
public class SentenseData
{
    [Column("ID")] public int id;
    [Column("Script")] public int script_id;
    [Localized(nameof(script_id))] public string script = "";
}

/// <summary>A hint that a character gives while its conditions hold.</summary>
[Table("ID")]
public class NudgeData
{
    [Column("ID")] public int id;
    /// <summary>The lowest comes first.</summary>
    [Column("Priority")] public int priority;
    [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Column("Rank", Loose = true)] public Range rank = new();
    [Column("Condition", Pieces = "id,target")] public STATE[] states = [];
    [Column("Way")] public int[] tutorial = [];
    [Column("Time")] public int time;
    [Localized(nameof(script_id))] public string script = "";
    [Column("Script")] public int script_id;
    [Column("Map")] public List<int> maps = [];

    /// <summary>A state of the town.</summary>
    public class STATE
    {
        public int id, target;
        public int handle { get; set; }
    }
}

/// <summary>The pause between hints at a player level.</summary>
[Table("Rank")]
public class NudgeTimeData
{
    [Column("Rank")] public int level;
    [Column("Time")] public int time;
}

[Table("ID")]
public class MailData
{
    [Column("ID")] public int id;
    [Column("Title"), Id(nameof(GameDatabaseImpl.language))] public int title;
    [Column("Desc"), Id(nameof(GameDatabaseImpl.language))] public int desc;
}

[Table("ID")]
public class LocalNotificationData
{
    [Column("ID")] public int id;
    [Column("Title")] public int title_id;
    [Localized(nameof(title_id))] public string title = "";
    [Column("Description")] public int desc_id;
    [Localized(nameof(desc_id))] public string desc = "";
}

[Table("ID")]
public class ReportData
{
    [Column("ID")] public int id;
    [Column("Desc")] public string desc = "";
}

[Table("ID")]
public class QuestionData
{
    [Column("ID")] public int id;
    [Column("Desc")] public string name = "";
}
