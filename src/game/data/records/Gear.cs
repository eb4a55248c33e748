using Common;

[Table("ID", Every = true)]
public class CultureData
{
    [Column("ID")] public int id;
    [Column("Rank")] public int rank;
    [Column("Material")] public int material;
    [Column("MaterialCount")] public int material_count;
    [Column("Count")] public int count;
    [Column("Time")] public int time;
    [Column("Cash")] public int cash;
}

[Table("ID")]
public class GemData
{
    [Column("ID")] public int id;
    [Column("Resource")] public string resource = "";
    [Column("Name")] public string name = "";
    [Column("Type")] public int type;
    [Column("Grade")] public int grade;
    [Column("Position")] public int position;
    [Column("Health")] public int health;
    [Column("Weight")] public int weight;
    [Column("Power")] public int power;
    [Column("Combine_Gem", "Combine_Gem_Count", "Combine_Material", "Combine_Material_Count", Read = nameof(Parts))]
    public List<MATERIAL> combine_material = [];
    [Column("Combine_Price")] public int combine_cost;
    [Column("rSkillID")] public int skillID;
    [Column("MinValue")] public int skillMin;
    [Column("MaxValue")] public int skillMax;
    [Column("GoldIntercept")] public int cost;
    [Column("GoldSlope")] public int costSlope;
    [Column("Price")] public int price;

    public class MATERIAL
    {
        public int id, count;
    }

    static List<MATERIAL> Parts(Row row) => [.. new[] { "Combine_Gem", "Combine_Material" }
        .Select(part => new MATERIAL { id = row.GetInt(part), count = row.GetInt(part + "_Count") }).Where(part => part.count > 0)];
}

/// <summary>A linear function of a grade and a level, both counted from 1.</summary>
[Table("ID")]
public class Linear2FuncData
{
    [Column("ID")] public int id;
    [Column("Intercept")] public int intercept;
    [Column("ClassSlope")] public float classSlope;
    [Column("LikeSlope")] public float likeSlope;
    [Column("MultMin")] public float multMin;

    public int Calculate(int currentGrade, int currentLevel) =>
        (int)Math.Round((double)(classSlope * (currentGrade - 1) + intercept + likeSlope * (currentLevel - 1)));

    public int CalculateGemEnchantCost(int currentGemGrade, int currentGemEnchant) => Calculate(currentGemGrade, currentGemEnchant + 1);
    public int CalculateItemEnchantCost(int currentItemGrade, int currentItemEnchant) => Calculate(currentItemGrade, currentItemEnchant + 1);
    public int CalculateRewardNPCGradeUpPercent(int currentNPCGrade, int currentLikeLevel) => Math.Max(0, Calculate(currentNPCGrade, currentLikeLevel));
    public int CalculateReputationRewardCoin(int mapID, int currentReputationLevel) => Math.Max(0, Calculate(mapID, currentReputationLevel));

    public int CalculateNPCRare(int currentNPCRare, int currentLikeLevel, int rareRatio) =>
        (int)Math.Round((double)(rareRatio / 100f * (100 - Math.Max(0, Calculate(currentNPCRare, currentLikeLevel)))));
}

public class FisheryData
{
    public int id, range, start, point;
    public string name = "";
    public int distance_min, distance_max, degree_min, degree_max, degree, width, height, count;
    public bool move;
    public int fish, rate, price, mastery, max;
    public int[] ratePoint = [];
}

public class EquipmentData
{
    public string id = "", icon = "", resource = "", name = "", type = "";
    public int price, weight, distance, power, stamina, cost, group;
}

public class TrapData
{
    public int id;
    public string name = "", resource = "";
    public int damage, dropFish, dropBadFish, speed, buff;
}
