using AzureClient;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>One of the three discount sales: its record and its group of the remote settings.</summary>
public sealed class DiscountSale(
    Func<GameSparksPurchase, GameSparksPurchase.DISCOUNT_SALE> record, Func<AZData?> settings)
{
    const int UsualSeconds = 21_600;

    public static readonly DiscountSale
        Gold = new(shop => shop.gold_discount_sale, () => NetEventFirebaseRemoteConfig.gold_discount_sale),
        Tip = new(shop => shop.tip_discount_sale, () => NetEventFirebaseRemoteConfig.tip_discount_sale),
        Star = new(shop => shop.star_discount_sale, () => NetEventFirebaseRemoteConfig.star_discount_sale);

    public GameSparksPurchase.DISCOUNT_SALE Record => record(GameSparksContents.Instance.purchase);
    public AZData? Settings => settings();
    public long EndTime => Record.time + (Settings?.GetInt("duration") ?? UsualSeconds) * TimeSpan.TicksPerSecond;
}

/// <summary>
/// Opens a discount sale when the player has used a currency in a certain way and then rested a while.
/// </summary>
public abstract class ActionDiscountSale(DiscountSale sale) : ActionBase
{
    const int UsualThreshold = 20_000;

    /// <summary>What has been counted, and when last.</summary>
    protected int use;
    protected long use_last_time;
    /// <summary>Ascending. Empty when the settings cannot be used.</summary>
    protected List<int> thresolds = [];

    bool enable;
    int rank;
    /// <summary>Seconds.</summary>
    int delay, next_check_time_after_no_purchase, next_check_time_after_purchase, check_time_after_last_purchase;

    static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;
    static long Now => SyncTimeControl.Instance.date_time_now;

    protected bool IsWatching => SceneTown.done && SceneTown.owner && enable && UserHelper.GetRank() >= rank;

    protected override void Awake() => SceneTownActions.Instance.Register(this);

    protected override void Start()
    {
        if (sale.Settings is not { } settings) return;
        enable = settings.GetBooleanOrDefault("enable");
        rank = settings.GetIntOrDefault("rank", 15);
        delay = settings.GetIntOrDefault("delay", 300);
        check_time_after_last_purchase = settings.GetIntOrDefault("check_time_after_last_purchase", 86_400);
        if (settings.GetIntList("next_check_time") is not [int afterNone, int afterPurchase, ..]) return;
        next_check_time_after_no_purchase = afterNone;
        next_check_time_after_purchase = afterPurchase;
        var tiers = settings.GetGSDataList("list") ?? [];
        thresolds = [.. tiers.Select(tier => tier.GetIntOrDefault("thresold", UsualThreshold)).Distinct().Order()];
    }

    public long GetTime() => sale.Record.time;

    /// <summary>Before this tick the last sale keeps the next away.</summary>
    public long GetEndTime() => GetTime()
        + Ticks(sale.Record.list.Count > 0 ? next_check_time_after_purchase : next_check_time_after_no_purchase);

    static long Ticks(int seconds) => seconds * TimeSpan.TicksPerSecond;

    public void Clear() => use_last_time = use = 0;

    protected void Count(int total)
    {
        use = total;
        use_last_time = Now;
        if (GetEndTime() >= Now) Clear();
    }

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (use < 1 || !IsWatching || !Shop.IsWait()) return;
        bool rested = tick >= Shop.GetLastPurchaseTime(true) + Ticks(check_time_after_last_purchase);
        if (rested && GetEndTime() < tick) RegisterEvent(tick);
        else Clear();
    }

    /// <summary>The threshold of the sale that the count has earned; 0 for none.</summary>
    protected abstract int Tier();

    public void RegisterEvent(long tick)
    {
        if (tick < use_last_time + Ticks(delay) || Tier() is not (> 0 and var tier)) return;
        var record = sale.Record;
        record.version = 1;
        record.thresold = tier;
        record.time = tick;
        record.list = [];
        Shop.Save(record);
        Clear();
        GameEvent.Publish(CENTER_EVENT_WIDGET_ACTIVE);
    }
}

/// <summary>A sale for who has spent much.</summary>
public abstract class ActionSpendingSale(DiscountSale sale, GameEvent.BEHAVIOUR spending) : ActionDiscountSale(sale)
{
    const int QuietMilliseconds = 500;

    protected override void Start()
    {
        base.Start();
        GameEvent.Receive(spending).Where(_ => IsWatching).Bursts(QuietMilliseconds)
            .Subscribe(batch => Count(batch.Aggregate(use, (sum, spent) => AssetHelper.Sum(sum, spent.count))))
            .AddTo(this);
    }

    protected override int Tier()
    {
        int reached = 0;
        foreach (int threshold in thresolds) if (threshold <= use) reached = threshold;
        return reached;
    }
}

public class ActionGoldDiscountSale() : ActionSpendingSale(DiscountSale.Gold, GOLD_USE);
public class ActionTipDiscountSale() : ActionSpendingSale(DiscountSale.Tip, CLOVER_USE);

/// <summary>A sale for who leaves the alchemist's shop with few daily coins.</summary>
public class ActionStarDiscountSale() : ActionDiscountSale(DiscountSale.Star)
{
    protected override void Start()
    {
        base.Start();
        GameEvent.Receive(POPUP_MAO_SHOP_CLOSE).Where(_ => IsWatching)
            .Subscribe(_ => Count(USER.User.me.info.DailyCoin <= Tier() ? USER.User.me.info.DailyCoin : 0)).AddTo(this);
    }

    protected override int Tier() => thresolds.LastOrDefault();
}

/// <summary>Offers a material of which one to three are missing for a parcel or for the barn's next level.</summary>
public class ActionHotTimeSale : ActionBase
{
    const int FirstTimePackage = 271001, LaterPackage = 271003;
    const int DaysAfterPurchase = 7, DaysBetween = 3, MostMissing = 3;

    /// <summary>The popup whose closing is still to be looked into.</summary>
    GameEvent.BEHAVIOUR behaviour;

    static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;

    protected override void Awake() => SceneTownActions.Instance.Register(this);

    protected override void Start() => GameEvent.Receive(POPUP_LAND_CLOSE, POPUP_STORAGE_CLOSE)
        .Where(_ => SceneTown.done && SceneTown.owner && behaviour == NONE)
        .Subscribe(closed => behaviour = closed.behaviour).AddTo(this);

    public void Clear() => behaviour = NONE;

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (behaviour == NONE || !SceneTown.owner || UserHelper.GetRank() < EventHelper.RANK_HOT_TIME || !Shop.IsWait())
            return;
        bool due = tick >= Shop.GetLastPurchaseTime(true) + DaysAfterPurchase * TimeSpan.TicksPerDay
            && Shop.GetHotTimePopupOpenCloseTime() < tick
            && tick / TimeSpan.TicksPerDay >= Shop.GetHotTimePopupOpenDay() + DaysBetween;
        if (due) RegisterEvent();
        Clear();
    }

    public void RegisterEvent()
    {
        if (behaviour == POPUP_LAND_CLOSE) RegisterEventLand();
        else if (behaviour == POPUP_STORAGE_CLOSE) RegisterEventStorage();
        Clear();
    }

    public static void RegisterEventLand() => OfferOneOf(SceneTown.Instance.land.GetAllBelow<Land>()
        .Where(land => land.Data is { view: true } && !land.open && !land.IsClosed())
        .Where(land => UserHelper.GetLand().FindWork(land.ID) == null)
        .SelectMany(land => land.Data!.material));

    public static void RegisterEventStorage()
    {
        if (SceneTown.Instance.FindBuildingWork<BuildingWorkBarn>(BuildingIds.Barn) is not { } barn || barn.IsLast()) return;
        OfferOneOf(barn.GetNext()!.material.Select(material => new Item(material.id, material.count)));
    }

    static void OfferOneOf(IEnumerable<Item> needs)
    {
        var shuffle = needs.Where(need => need.id.IsIDType(KZMType.Material))
            .Where(need => need.count - AssetHelper.GetCount(need.id) is >= 1 and <= MostMissing).ToList();
        if (shuffle.Count > 0) RegisterEventData(shuffle[Dice.Range(0, shuffle.Count)].id);
    }

    public static void RegisterEventData(int item)
    {
        Shop.SET_HOT_TIME(Shop.GetLastPurchaseTime(false) < 1 ? FirstTimePackage : LaterPackage, item, complete: false);
        LogEventHelper.KPI_HotTimeOpen();
    }
}
