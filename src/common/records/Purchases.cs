using Common;

/// <summary>Something sold in the store, or for cash.</summary>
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

    /// <summary>
    /// The same offer with other goods. The rows of the tables are shared, so they are never changed.
    /// </summary>
    public PurchaseData WithGoods(IEnumerable<Item> goods)
    {
        var copy = (PurchaseData)MemberwiseClone();
        copy.values = [.. goods];
        return copy;
    }

    /// <summary>The same offer for a player of this level: a pack of gold holds more for him, as everything costs him more.</summary>
    public PurchaseData AtLevel(int level) => values is [{ id: (int)KZMType.Gold, count: var gold }, .. var others]
        ? WithGoods([new(KZMType.Gold, PackageRules.GoldAt(level, gold)), .. others]) : this;
}

/// <summary>What a package is, by its id. That decides how often it can be bought.</summary>
public enum PackageKind { Plain, Cash, DailyGift, Dated, Once, TimeRush, HotTime, GoldSale, TipSale, StarSale, Subscription }

/// <summary>What game and back end agree on about packages.</summary>
public static class PackageRules
{
    /// <summary>How long a hot time lasts, and how many packages it offers. One of them can be had.</summary>
    public const int HotTimeHours = 6, HotTimeSlots = 2;

    /// <summary>The tables of plain <see cref="PurchaseData"/> that the store sells.</summary>
    public static readonly string[] Tables =
    [
        "cash_purchases", "gold_packages", "cash_packages", "time_sale_packages", "start_packages", "weekly_packages",
        "event_packages", "event_bundle_packages", "special_packages", "anniversary_packages",
        "duck_builidng_packages", "theme_builidng_packages", "event_100_package_sets", "event_wedding_package_sets",
        "event_dreamhill_package_sets", "event_summer_package_sets", "event_luxury_package_sets",
        "event_supermoon_package_sets", "event_halloween_package_sets", "event_autumn_camping_package_sets",
        "event_christmaspackage_sets", "event_happynewyear_sets", "event_new_year_sale_sets", "event_valentines_sets",
        "event_flower_sets", "event_ester_agg_sets", "event_fairy_land_sets", "event_music_festival_sets",
        "event_santorini_sets", "event_vacance_sets", "event_mao_sets", "event_zodiac_sets", "shard_packages",
    ];

    const int FirstPass = 230_100;

    public static PackageKind KindOf(int id) => (id / 1000) switch
    {
        230 when id < FirstPass => PackageKind.Cash,
        >= 240 and < 250 => PackageKind.DailyGift,
        >= 250 and < 260 => PackageKind.Dated,
        >= 260 and < 270 => PackageKind.Once,
        270 => PackageKind.TimeRush,
        271 => PackageKind.HotTime,
        272 => PackageKind.GoldSale,
        273 => PackageKind.TipSale,
        274 => PackageKind.StarSale,
        290 => PackageKind.Subscription,
        _ => PackageKind.Plain,
    };

    /// <summary>
    /// The tables tell what a pack of gold holds at level 1. It grows as a resort's earnings do, so that its worth stays the same part of a day's:
    /// much faster, and the weekly vouchers alone would bring more gold than the guests.
    /// </summary>
    const float LevelsToGold = 150;

    /// <summary>In tens.</summary>
    public static int GoldAt(int level, int gold) => (int)MathF.Round(gold * (1 + (level * level - 1) / LevelsToGold) / 10) * 10;

    /// <summary>How many of the missing material come with a hot time's package, by its place in the offer.</summary>
    public static int HotTimeBonus(int slot) => slot == 0 ? 1 : 3;

    /// <summary>The Saturday, 00:00, on which the shop week of a tick ends. Tick 0 is a Monday.</summary>
    public static long EndOfWeek(long tick)
    {
        const long Day = TimeSpan.TicksPerDay;
        return (tick + 2 * Day) / (7 * Day) * (7 * Day) + 5 * Day;
    }

    public static bool SameWeek(long tick, long other) => EndOfWeek(tick) == EndOfWeek(other);
    public static bool SameMonth(long tick, long other) => MonthOf(tick) == MonthOf(other);

    static DateTime MonthOf(long tick)
    {
        var moment = new DateTime(tick);
        return new(moment.Year, moment.Month, 1);
    }

    /// <summary>The day's offer. They stand first in their table and take turns, which begin anew where a newer table has fewer.</summary>
    public static PurchaseData? RushAt(List<PurchaseData> table, int index)
    {
        var offers = table.TakeWhile(package => KindOf(package.id) == PackageKind.TimeRush).ToList();
        return offers.ElementAtOrDefault(index) ?? offers.FirstOrDefault();
    }

    /// <summary>Whether the hour of a day's offer has not run out yet.</summary>
    public static bool IsRushOn(long end, long now) => DateRules.IsOn(RushBegin(end), end, now);

    /// <summary>Whether the day's offer may open. The last one's hour may reach into this day, which has its own all the same.</summary>
    public static bool IsRushDue(long end, long now) =>
        !IsRushOn(end, now) && RushBegin(end) / TimeSpan.TicksPerDay != now / TimeSpan.TicksPerDay;

    static long RushBegin(long end) => end - TimeSpan.TicksPerHour;

    /// <summary>A subscription can be renewed from its last day on. Times are epoch seconds.</summary>
    public static bool HasRunOut(long bought, long now, int days)
    {
        const long Day = TimeSpan.SecondsPerDay;
        return !DateRules.IsOn(bought / Day, bought / Day + days - 1, now / Day);
    }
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
