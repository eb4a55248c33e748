using Common;

/// <summary>Something the player is asked to do, counted by its subjects.</summary>
[Table("EventID")]
public class MissionData
{
    [Column("Type")] public TYPE type;
    [Column("EventID")] public int id;
    /// <summary>The player level from which it is offered.</summary>
    [Column("Rank")] public int requireRank;
    [Column("FrontMission"), Id(nameof(GameDatabaseImpl.missions))] public int frontMission;
    /// <summary>Those that name this one as their front mission.</summary>
    public List<int> nextMission = [];
    [Column("RewardGold")] public int coin;
    [Column("RewardExp")] public int exp;
    [Column("Npc"), Id(nameof(GameDatabaseImpl.npcs))] public int npc;
    [Localized(nameof(id))] public string title = "";
    [Column("Resource")] public string resource = "";
    /// <summary>The faces with which it starts and ends.</summary>
    [Column("Quest Face1")] public string npc_start = "";
    [Column("Quest Face2")] public string npc_end = "";
    [Column("ScriptID"), Id(nameof(GameDatabaseImpl.scripts))] public int @event;
    [Column("End ScriptID"), Id(nameof(GameDatabaseImpl.scripts))] public int end_script;
    [Column("ClubActivity")] public int club_activity_point;
    /// <summary>A bit for each map on which it runs.</summary>
    [Column("Map", Read = nameof(Maps))] public int map;
    [Column("Subject", Pieces = "title_id,reference,behaviour,target,count,cash,icon,short_cut,operator,quick,icon2,map,use_map_move", Short = 8)]
    public List<SUBJECT> subjects = [];
    /// <summary>Gold and experience first.</summary>
    [Column("Reward", "RewardGold", "RewardExp", Read = nameof(Rewards))] public List<RewardData> rewards = [];

    public enum TYPE { EVENT = 1, NORMAL, CHAPTER, CLAN, EVENT_UPGRADABLEBUILDING, BINGO }
    public enum REFERENCE { ADD = 1, REFERENCE, MIX }
    public enum OPERFATOR { EQUAL = 1, GRATER_EQUAL }

    /// <summary>One counted condition on what happens in the game.</summary>
    public class SUBJECT
    {
        public int id;
        [Icon] public string icon = "", icon2 = "";
        [Localized(nameof(title_id))] public string title = "";
        public int title_id;
        /// <summary>How <see cref="target"/> is compared with the id of an event.</summary>
        public OPERFATOR @operator;
        /// <summary>Whether the progress is measured from the town (REFERENCE) or added up.</summary>
        public REFERENCE reference;
        public GameEvent.BEHAVIOUR behaviour;
        /// <summary>The id that counts; below 1, any does.</summary>
        public int target;
        public int count;
        public int cash;
        public List<RewardData> reward = [];
        /// <summary>The kind of short cut offered; 0 offers none.</summary>
        public int short_cut;
        public bool quick;
        /// <summary>The map, or 999 for any.</summary>
        public int map;
        /// <summary>The short cut leads to that map.</summary>
        public bool use_map_move;

        public SUBJECT() { }

        public SUBJECT(SUBJECT from)
        {
            id = from.id;
            icon = from.icon;
            icon2 = from.icon2;
            title = from.title;
            title_id = from.title_id;
            @operator = from.@operator;
            reference = from.reference;
            behaviour = from.behaviour;
            target = from.target;
            count = from.count;
            cash = from.cash;
            reward = from.reward;
            short_cut = from.short_cut;
            quick = from.quick;
            map = from.map;
            use_map_move = from.use_map_move;
        }
    }

    static int Maps(string cell) => BuildingData.Maps(cell);

    static List<RewardData> Rewards(Row row)
    {
        var rewards = StringUtility.Deserialize(row["Reward"], pieces => new RewardData(int.Parse(pieces[0]), int.Parse(pieces[1]), 0));
        if (row.GetInt("RewardExp") is > 0 and var exp) rewards.Insert(0, new(KZMType.Exp, exp));
        if (row.GetInt("RewardGold") is > 0 and var gold) rewards.Insert(0, new(KZMType.Gold, gold));
        return rewards;
    }
}

/// <summary>One grade of an achievement. The next has the next id.</summary>
[Table("EventID")]
public class AchievementData
{
    public const int TYPE_ACHIEVEMENT = 1, TYPE_MYINFO = 2;

    [Column("EventID")] public int id;
    [Column("RewardExp")] public int exp;
    [Column("Grade")] public int grade;
    [Localized(nameof(title_id))] public string title = "";
    [Column("Title")] public int title_id;
    [Column("View")] public bool view;
    /// <summary>On the way to the next grade the progress is 1 cleared, 2 measured anew, else kept.</summary>
    [Column("Reset")] public int reset;
    [Column("Type")] public int type;
    /// <summary>1 never moves on.</summary>
    [Column("AccessType")] public int access_type;
    [Column("Subject", Pieces = "title_id,reference,behaviour,target,count,cash,icon,operator,map,use_map_move")]
    public List<MissionData.SUBJECT> subjects = [];
    [Column("Reward")] public List<RewardData> rewards = [];
    [Column("OverlapID", Read = nameof(Others))] public List<string> overlapID = [];

    static List<string> Others(string cell) => [.. StringUtility.ConvertToStringArray(cell).SelectMany(group => group.Split(',')).Where(id => id != "0")];
}

/// <summary>The tasks of a day or a week from a player level up; the rows of an id add their subjects.</summary>
[Table("EventID")]
public class DailyMissionData
{
    [Column("EventID")] public int id;
    public int index;
    [Column("Rank")] public int rank;
    /// <summary>So many subjects are enough.</summary>
    [Column("Complete")] public int complete;
    [Rows, Column("Subject", "Index", Read = nameof(Subjects))] public List<SUBJECT> subjects = [];
    [Column("Reward", Read = nameof(Rewards))] public List<RewardData> rewards = [];

    public class SUBJECT : MissionData.SUBJECT
    {
        public string desc = "";
    }

    static List<RewardData> Rewards(string cell) => StringUtility.Deserialize(cell, pieces => new RewardData(int.Parse(pieces[0]), int.Parse(pieces[1]), 1));

    // title, icon, reference, behaviour, target, count, -, two rewards of id and count, operator, -, map
    static List<SUBJECT> Subjects(Row row) => StringUtility.Deserialize(row["Subject"], pieces =>
    {
        if (pieces.Length < 14) throw new FormatException($"\"{string.Join(',', pieces)}\" needs 14 values.");
        int Piece(int at) => int.Parse(pieces[at]);
        return new SUBJECT
        {
            id = row.GetInt("Index"),
            title_id = Piece(0),
            icon = pieces[1],
            reference = (MissionData.REFERENCE)Piece(2),
            behaviour = Enum.Parse<GameEvent.BEHAVIOUR>(pieces[3]),
            target = Piece(4),
            count = Piece(5),
            reward = [.. new[] { 7, 9 }.Where(at => Piece(at) > 0).Select(at => new RewardData(Piece(at), Piece(at + 1), 1))],
            @operator = (MissionData.OPERFATOR)Piece(11),
            map = Piece(13),
            short_cut = 1,
        };
    });
}

/// <summary>Missions that may stand on a bingo board.</summary>
[Table("Type", Every = true)]
public class BingoMissionData
{
    [Column("Type")] public int type;
    [Column("Rank")] public int rank;
    [Column("Mission"), Id(nameof(GameDatabaseImpl.missions))] public List<int> missions = [];
}

[Table("Index")]
public class BingoRewardData
{
    [Column("Index")] public int id;
    [Column("Rank")] public int rank;
    [Column("Type")] public int type;
    [Column("Bundle")] public int bundle;
    [Column("Reward")] public List<RewardData> reward = [];
    [Column("Unique")] public int unique;
}

[Table("ID")]
public class WeekMissionData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Title")] public string title = "";
    [Column("Script")] public string script = "";
    [Column("Resource")] public string resource = "";
    [Column("Behaviour")] public int behaviour;
    [Column("Reward")] public List<REWARD> rewards = [];

    public class REWARD
    {
        public int value;
        [Asset] public int id;
        public int count;
    }
}

[Table("ID")]
public class RandomMissionData
{
    [Column("ID")] public int id;
    [Column("Mission"), Id(nameof(GameDatabaseImpl.missions))] public int[] values = [];
}
