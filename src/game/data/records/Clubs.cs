using Common;

/// <summary>The lowest layer of a clan's mark.</summary>
[Table("ID")]
public class ClubMarkStyleData
{
    [Column("ID")] public int id;
    [Column("Resource"), Icon] public string resource = "";
    /// <summary>The clan league that allows it.</summary>
    [Column("Count")] public int count;
}

[Table("ID")]
public class ClubMarkSymbolData
{
    [Column("ID")] public int id;
    [Column("Resource"), Icon] public string resource = "";
}

[Table("ID")]
public class ClubMarkPatternData
{
    [Column("ID")] public int id;
    [Column("Resource"), Icon] public string resource = "";
}

/// <summary>Two places in the clan palette. Clans keep the position of this row, not its id.</summary>
[Table("ID")]
public class ClubMarkColorData
{
    [Column("ID")] public int id;
    [Column("Symbol")] public int symbol_color;
    [Column("Pattern")] public int pattern_color;
}

[Table("ID")]
public class ClubScriptData
{
    [Column("ID")] public int id;
    [Column("Script")] public string script = "";
}

/// <summary>A clan quest.</summary>
[Table("ID")]
public class ClubScrollData
{
    [Column("ID")] public int id;
    [Localized(nameof(id))] public string name = "";
    [Column("Mission_Group"), Id(nameof(GameDatabaseImpl.club_scroll_missions))] public int mission_group;
    [Column("Mission_Count")] public int mission_count;
    [Column("Resource"), Icon] public string resource = "";
    [Column("Score")] public int score;
    /// <summary>What it can be upgraded to.</summary>
    [Column("Upgrade_Id"), Id(nameof(GameDatabaseImpl.club_scrolls))] public int upgrade_id;
    [Column("Upgrade_Cost")] public int upgrade_cost;
    [Column("End_Minute")] public int end_minute;
    public int material;
}

/// <summary>How readily a scroll drops in a band of player levels.</summary>
[Table("ID", Every = true, Sort = "rank")]
public class ClubScrollRateData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.club_scrolls))] public int id;
    [Column("Rank")] public int rank;
    /// <summary>Weights for services, airport and cruise, in a clan and alone.</summary>
    [Column("Club_Rate")] public List<int> club_rate = [];
    [Column("Single_Rate")] public List<int> single_rate = [];
    /// <summary>The chance of any drop; the first row of a band counts.</summary>
    [Column("Service")] public float service;
    [Column("Airport")] public int airport;
    [Column("Cruise")] public int cruise;
}

/// <summary>The missions of a scroll from a player level up.</summary>
[Table("ID", Every = true)]
public class ClubScrollMissionData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int level;
    [Column("Mission"), Id(nameof(GameDatabaseImpl.missions))] public List<int> missions = [];
}

[Table("ID", Every = true)]
public class ClubScrollRewardData
{
    [Column("ID"), Id(nameof(GameDatabaseImpl.club_scrolls))] public int id;
    [Column("Rank")] public int rank;
    [Column("Reward")] public List<REWARD> rewards = [];

    public class REWARD
    {
        [Asset] public int id;
        public int min, max;
    }
}

[Table("Rank")]
public class ClubPurposeRewardData
{
    [Column("Rank")] public int rank;
    [Column("Reward")] public List<Item> rewards = [];
}

[Table("ID")]
public class ClubActivityData
{
    [Column("ID")] public int id;
    [Column("Resource"), Icon] public string resource = "";
    /// <summary>The id of its text, kept as text.</summary>
    [Column("String_ID"), Id(nameof(GameDatabaseImpl.language))] public string string_id = "";
}
