using Common;

/// <summary>One stage of a fishing run.</summary>
[Table("PointId")]
public class PointData
{
    public static readonly int COUNT_PER_POINT = 8, COUNT_PER_FARMING = 3, COUNT_PER_PAGE = COUNT_PER_POINT * COUNT_PER_FARMING;

    [Column("PointId")] public int id;
    [Column("Type")] public int type;
    [Column("Name")] public string name = "";
    [Column("Desc")] public string desc = "";
    [Column("Resource")] public string resource = "";
    [Column("Drop#", "Ratio#", To = 3)] public ITEM[] drop = [];
    public List<REWARD> reward = [];
    [Column("Exp")] public int EXP;
    [Column("CrewExp")] public int npcEXP;
    [Column("Mode")] public int mode_id;
    [Column("ModeValue")] public int mode_value;
    [Column("Start")] public int script_start;
    [Column("End")] public int script_end;
    [Column("Distance")] public int distance;
    [Column("Enter")] public string scene_enter = "";
    [Column("Exit")] public string scene_exit = "";
    [Column("BigFish")] public int big_fish_rate;
    [Column("Sushi")] public int drop_sushi_rate;
    [Column("MeshCapacity")] public int mesh_capacity;
    [Column("MeshCatch")] public int mesh_catch;
    [Column("MeshCost")] public int mesh_cost;
    [Column("Ground")] public string ground = "";
    [Column("Sky")] public string sky = "";
    [Column("Tip")] public string tip = "";
    [Join("point_develop", "ID", By = "PointId"), Rows] public List<DEVELOP> develop = [];
    [Join("point_modes", "PointID", By = "PointId")] public PointModeData? mode;
    [Join("point_missions", "ID", By = "PointId"), Rows] public PointMissionData[] mission = [];
    [Join("point_fish", "PointId")] public PointFishData? fish;
    [Join("point_fish_buffs", "ID", By = "PointId")] public PointFishBuffData? @object;
    public PointFishStageData? stage;
    [Column("Star#", To = 3)] public int[] star = [];
    [Column("Stamina")] public int stamina;
    [Column("Cost")] public int cost;
    [Column("Level")] public int level;
    [Column("Gold")] public int gold;

    public class ITEM
    {
        public int id, value;
    }

    public class REWARD
    {
        public RewardData item = new();
        public bool clear;
        public int rate;
    }

    public class DEVELOP
    {
        [Column("Level")] public int level;
        [Column("Count")] public int count;
        [Column("Cost")] public int cost;
    }

    public DEVELOP? GetDevelop(int level) => develop.Find(step => step.level == level);

    static PointData? null_object;
    /// <summary>What <see cref="GameDatabase.findPoint"/> answers when there is no such point.</summary>
    public static PointData Null() => null_object ??= new() { tip = "0" };
}

public class PointFishData
{
    [Column("PointId")] public int id;
    [Column("Common")] public int common;
    [Column("Uncommon")] public int uncommon;
    [Column("Rare")] public int rare;
    [Column("Epic")] public int epic;
    [Column("Abyss")] public int abyss;
    [Column("Bad#", To = 3)] public int[] bad = [];
    [Column("Buff#", To = 5)] public int[] buff = [];
    [Column("Obstacle#", To = 5)] public int[] obstacle = [];
    [Column("ComCount")] public int nextCommonCount;
    [Column("UncomCount")] public int nextUncommonCount;
    [Column("RareCount")] public int nextRareCount;
    [Column("EpicCount")] public int nextEpicCount;

    static PointFishData? null_object;
    public static PointFishData Null() => null_object ??= new();
}

public class PointFishBuffData
{
    [Column("ID")] public int id;
    [Column("Bad#", "Bad#_Rate", To = 3)] public RATE[] bad = [];
    [Column("Obstacle#", "Obstacle#_Rate", To = 5)] public RATE[] obstacle = [];

    public class RATE
    {
        public int id, rate;
    }
}

/// <summary>
/// What stands where on the course of a point. Its table has a row for each step of the way, with nine lanes side by side; a cell such as
/// "2/0/7" holds one thing above the other, and 0 leaves a gap.
/// </summary>
public class PointFishStageData
{
    const int Lanes = 9, Middle = 5;

    public int id, step, distance;
    public List<DATA> datas = [];
    public List<BEND> bends = [];

    public record struct DATA(int id, int x, int y, int z);

    /// <summary>From this distance on the course bends so much.</summary>
    public record struct BEND(int distance, int value);

    public static PointFishStageData Load(int point, FileTable table)
    {
        var stage = new PointFishStageData { id = point, bends = [new(0, 0)] };
        int? bend = null;
        foreach (var row in table.By("Index").Select(rows => rows[0]))
        {
            int distance = row.GetInt("Index"), now = row.GetInt("Bend");
            for (int lane = 1; lane <= Lanes; lane++) stage.Place(row[$"Point{lane}"], lane - Middle, distance);
            if (now != bend) stage.bends.Add(new(distance, now));
            (bend, stage.distance) = (now, Math.Max(stage.distance, distance));
        }
        stage.bends.Add(new(stage.distance, bend ?? 0));
        return stage;
    }

    void Place(string cell, int x, int y)
    {
        if (cell == "") return;
        foreach (var (z, id) in cell.Split('/').Select(int.Parse).Index()) if (id > 0) datas.Add(new(id, x, y, z));
    }

    static PointFishStageData? null_object;
    public static PointFishStageData Null() => null_object ??= new();
}

public class PointModeData
{
    [Column("PointID")] public int id;
    [Column("GotoLobby")] public bool gotoLobby;
    [Column("GotoNext")] public bool gotoNext;
    [Column("Fishing")] public bool fishing;
    [Column("Slice")] public bool slice;
    [Column("Mode")] public int type;
    [Column("Speed")] public int speed;
    [Column("Potion")] public int potion;
    [Column("ComCount")] public int comCount;
    [Column("UncomCount")] public int uncomCount;
    [Column("RareCount")] public int rareCount;
    [Column("EpicCount")] public int epicCount;
    [Column("Bad1Count")] public int bad1Count;
    [Column("Bad2Count")] public int bad2Count;
    [Column("Bad3Count")] public int bad3Count;
    [Column("Obstacle1Count")] public int obstacle1Count;
    [Column("Obstacle2Count")] public int obstacle2Count;
    [Column("Obstacle3Count")] public int obstacle3Count;
    [Column("CoinCount")] public int coinCount;
    [Column("ScoreCount")] public int scoreCount;
    [Column("EndLine")] public int endLine;
    [Column("Arg#", To = 7)] public int[] args = [];
}

public class PointMissionData
{
    [Column("ID")] public int id;
    [Column("Behaviour")] public string behaviour = "";
    [Column("Target")] public int target;
    [Column("Count")] public int count;
}
