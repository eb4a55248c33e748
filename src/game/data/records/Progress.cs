using Common;

/// <summary>Something that a player level grants or unlocks.</summary>
[Table("Rank", Every = true)]
public class PlayerLevelData
{
    [Column("Rank")] public int level;
    [Column("Building"), Asset] public int id;
    [Column("Count")] public int count;
    [Column("Show")] public bool show;
    [Column("Add")] public int add;

    public int building => IDHelper.TypeIs(id, KZMType.Building) ? id : 0;
}

/// <summary>A player level: the experience that reaches it and the limits that grow with it.</summary>
[Table("Rank", Then = nameof(Compare))]
public class PlayerRankData
{
    [Column("Rank")] public int rank;
    [Column("Exp")] public int exp;
    /// <summary>From this level to the next; 0 at the last.</summary>
    public int exp_total;
    [Column("Order")] public int order;
    [Column("DailyBonus")] public int daily_bonus;
    public Range guest_count = new();
    [Column("Time")] public int time;
    public float time_per_exp;
    [Column("Service_Open_Level")] public int service_open_level;
    [Column("Service_Level")] public int[] service_level = [];
    public List<int> service_building_close_sales = [];
    /// <summary>The most service fee that counts.</summary>
    [Column("BonusLimit")] public int bonus_limit;
    [Column("AirportRecipeTimeConst")] public int[] airport_delivery_times = [];
    public int calc_bonus_limit;

    public static void Compare(List<PlayerRankData> ranks)
    {
        foreach (var rank in ranks) rank.calc_bonus_limit = (int)MathF.Floor(rank.bonus_limit * .3f);
        foreach (var (rank, next) in ranks.Zip(ranks.Skip(1)))
        {
            rank.exp_total = next.exp - rank.exp;
            rank.time_per_exp = next.time_per_exp = (float)rank.time / rank.exp_total;
        }
    }
}

[Table("Tier", Every = true, Sort = "tier,step", Then = nameof(Part))]
public class TownRankData
{
    [Column("Tier")] public int tier;
    [Column("Step")] public int step;
    [Column("Name")] public string name = "";
    [Column("Resource")] public string resource = "";
    [Column("Guest")] public int guest;
    [Column("Script", Read = nameof(Lines))] public string script = "";
    [Column("Image")] public string image = "";
    [Join("town_rank_subjects", "Tier"), Rows] public List<SUBJECT> subject = [];
    [Column("Reward")] public List<Item> reward = [];

    [Column("Subject", Pieces = "id,title,behaviour,target,reference,count,icon")]
    public class SUBJECT : MissionData.SUBJECT
    {
        [Column("Step")] public int step;
        [Column("Category")] public int category;
        [Column("Index")] public int index;
    }

    static string Lines(string cell) => StringUtility.ReplaceAuto(cell);

    // The rows of a tier belong to its steps.
    public static void Part(List<TownRankData> ranks)
    {
        foreach (var rank in ranks) rank.subject = [.. rank.subject.Where(subject => subject.step == rank.step).OrderBy(subject => subject.category)];
    }
}

[Table("Level")]
public class LevelupRewardData
{
    [Column("Level")] public int level;
    [Column("Reward")] public List<Item> rewards = [];
}
