using Common;

/// <summary>What the alchemy gives from so many points up.</summary>
[Table("Point")]
public class AlchemyData
{
    [Column("Point")] public int point;
    [Column("Star")] public int[] star = [];
    /// <summary>Ids of reward groups with their weights. The last is the sure one.</summary>
    [Column("Reward"), Id(nameof(GameDatabaseImpl.alchemy_rewards))] public List<Item> rewards = [];
    /// <summary>The number of the colour and the effect.</summary>
    [Column("Resource")] public int resource;
    [Column("Chance")] public bool chance;
}

[Table("Rank", Then = nameof(Compare))]
public class AlchemyRankData
{
    [Column("Rank")] public int rank;
    [Column("Exp")] public int exp;
    /// <summary>From this rank to the next; 0 at the last.</summary>
    public int exp_max;
    /// <summary>Of the alchemy shop.</summary>
    [Column("Slot")] public int slot;
    [Column("MaxEventCount")] public int event_item_max;
    [Column("Currency")] public Item currency = new();
    [Column("Currency_Pot")] public Item currency_pot = new();

    public static void Compare(List<AlchemyRankData> ranks)
    {
        foreach (var (rank, next) in ranks.Zip(ranks.Skip(1))) rank.exp_max = next.exp - rank.exp;
    }
}

/// <summary>A reward group: a tier is drawn by its weight, then any item of it.</summary>
[Table("ID")]
public class AlchemyRewardData
{
    [Column("ID")] public int id;
    [Column("Rate")] public int[] rate = [];
    [Column("Reward#", To = 5)] public List<ITEM> rewards = [];

    public class ITEM
    {
        public List<Item> list = [];
    }
}

/// <summary>What the pot gives from so many points up; type 1 when its special mark is reached.</summary>
[Table("Type", Every = true)]
public class AlchemyCardData
{
    [Column("Type")] public int type;
    [Column("Point")] public int point;
    /// <summary>Weights of an ordinary and an event result.</summary>
    [Column("Rate", Least = 2, Most = 2)] public List<int> rate = [];
    /// <summary>The fewest and the most daily coins.</summary>
    [Column("Star", Least = 2, Most = 2)] public List<int> star = [];
    /// <summary>Weights of the four kinds of cards.</summary>
    [Column("Rate_Reward", Least = 4, Most = 4)] public List<int> rate_reward = [];
    [Column("Count")] public int count;
}

[Table("ID")]
public class GachaData
{
    [Column("ID")] public int id;
    [Rows, Column("Goods", "Count", "Rate")] public List<MATERIAL> materials = [];

    public class MATERIAL
    {
        [Asset] public int item;
        public int count, rate;
    }
}

/// <summary>A box that gives several draws, from a player level up.</summary>
[Table("ID", Every = true)]
public class RandomBoxData
{
    [Column("ID")] public int id;
    [Column("Count")] public int count;
    /// <summary>Seconds until it opens free again.</summary>
    [Column("FreeTime")] public int free_time;
    [Column("show_item_rate")] public int show_item_rate;
    [Column("Title")] public string title_id = "";
    [Column("Cost")] public List<CostData> cost = [];
    [Column("Reset")] public List<CostData> reset = [];
    [Column("Rank")] public int rank;
    [Column("Reward")] public List<REWARD> reward = [];

    /// <summary>One item of a box, by the weights there, in a count between two limits.</summary>
    public class REWARD
    {
        [Id(nameof(GameDatabaseImpl.item_boxs))] public int id;
        public int min, max, rate, item_rate;
    }
}

/// <summary>One thing that a box may hold; the rows of an id are the box.</summary>
[Table("ID", Every = true)]
public class ItemBoxData
{
    [Column("ID")] public int id;
    [Column("Name"), Localized(nameof(id))] public string name = "";
    [Column("Resource"), Icon] public string resource = "";
    [Column("Reward"), Asset] public int item_id;
    [Column("Rate")] public int rate;
    [Column("Count")] public int count;
}
