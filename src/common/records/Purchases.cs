using Common;

/// <summary>Something sold for real money.</summary>
[Table("ID")]
public class PurchaseData
{
    [Column("ID")] public int id;
    [Column("Name"), Id("language")] public int name;
    [Column("Package")] public string package = "";
    [Column("Resource"), Icon] public string resource = "";
    [Column("Value")] public List<Item> values = [];
    [Column("ProductID")] public string product_id = "";
    [Column("Price")] public int price;
    [Column("Revenue")] public float revenue;
    [Column("Next_ad_day")] public int next_ad_day;
    /// <summary>The goods come by mail.</summary>
    [Column("Mail")] public bool mail;
}

/// <summary>A month with something every day.</summary>
public class SubscribePurchaseData : PurchaseData
{
    [Column("Fruit_Value")] public Item fruit_value = new();
    [Column("Next")] public int next;
    [Column("Description", Least = 2, Most = 2), Id("language")] public List<string> desc = [];
}

/// <summary>The pass of an event, with something every day.</summary>
public class PassPurchaseData : PurchaseData
{
    [Column("Event")] public int event_id;
    [Column("DailyValue")] public List<Item> daily_values = [];
}

/// <summary>One offer of a seasonal sale.</summary>
public class PackageSetData : PurchaseData;

public class TimeSalePackageData : PackageSetData
{
    public int index, time;
}

public class CurrencyPackageData : PurchaseData;

[Table("Type", Every = true)]
public class PassRewardBonusData
{
    [Column("Type")] public int type;
    [Column("Rate")] public int rate;
    [Column("Reward")] public Item reward = new();
}
