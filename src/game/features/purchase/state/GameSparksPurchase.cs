using AzureClient;
using Engine;
using R3;

/// <summary>
/// The player's shop record as the back end keeps it: loaded at the start, then changed here and there alike. Times are
/// ticks of the date (<see cref="SyncTimeControl.Calendar"/>) unless they say otherwise.
/// </summary>
public partial class GameSparksPurchase : GameSparksItem
{
    const string EventKey = "SHOP_OPERATE";
    const int NewStockReminder = 18, HoursUntilReminder = 6;

    /// <summary>When each dated package was bought last.</summary>
    [Runtime] public List<PURCHASE> list = [];
    /// <summary>The day on which each daily gift was taken last, as <see cref="DayCount"/> has it.</summary>
    [Runtime] public AZData gift_days = new();
    [Runtime] public TIME_RUSH time_rush = new();
    /// <summary>The one-time packages that have been bought.</summary>
    [Runtime] public List<int> only_one = [];
    [Runtime] public AZData? hot_time;
    /// <summary>Epoch milliseconds; 0 for who has never bought anything.</summary>
    [Runtime] public long last_purchase_time;
    /// <summary>The store holds a receipt that was never booked, perhaps paid on another machine.</summary>
    [Runtime] public bool unfinished_order;
    public readonly DISCOUNT_SALE gold_discount_sale = new("gold_discount_sale");
    public readonly DISCOUNT_SALE tip_discount_sale = new("tip_discount_sale");
    public readonly DISCOUNT_SALE star_discount_sale = new("star_discount_sale");
    [Runtime] public List<MONTH_SUBSCRIBE> month_subscribes = [];

    static SyncTimeControl Clock => SyncTimeControl.Calendar;
    static long Now => Clock.date_time_now;
    static string Me => GameSparksHelpers.GetPlayerID();

    public override void Init()
    {
        base.Init();
        list = [];
        time_rush = new();
        only_one = [];
    }

    public override void Load() => LOAD_PURCHASE_LOG();

    protected override void Start()
    {
        base.Start();
        GameEvent.onPostLoadComplete.Where(_ => TOWN.SceneTown.owner).Subscribe(_ => TOWN.LatePassRewards.Resume()).AddTo(this);
    }

    public void LOAD_PURCHASE_LOG() => Send(Request("LOAD_PURCHASE_LOG").SetEventAttribute("PlayerId", Me), reply =>
    {
        if (reply.HasErrors) return;
        IsLoadComplete = true;
        Read(reply.ScriptData ?? new());
    });

    // What is missing starts anew: the record may be that of another island than the last.
    void Read(AZData record)
    {
        last_purchase_time = record.GetNumberOrDefault("last_purchase_time");
        unfinished_order = record.GetBooleanOrDefault("unfinished_order");
        list = PURCHASE.ReadAll(record.GetObject("Package"));
        gift_days = record.GetObject("GiftDays") ?? new();
        time_rush = new(record.GetObject("TimeRush"));
        ReadPersonalShops(record);
        pass = new() { upgradeable = new(record.GetObject("upgradeable_pass")) };
        ReadSchedule(record.GetObject("advertisement"));
        gold_discount_sale.Setting(record.GetObject("GoldDiscountSale") ?? new());
        tip_discount_sale.Setting(record.GetObject("TipDiscountSale") ?? new());
        star_discount_sale.Setting(record.GetObject("StarDiscountSale") ?? new());
        only_one = record.GetIntList("OnlyOne") ?? [];
        hot_time = record.GetObject("HotTime");
        month_subscribes = MONTH_SUBSCRIBE.ReadAll(record.GetObject("month_subscribe"));
    }

    /// <summary>For maintenance. Our own back end refuses it, since it names neither a player nor a right.</summary>
    public void EDIT_PURCHASE(string command, long value)
    {
        var request = new LogEventRequest().SetEventKey("EDIT_PURCHASE")
            .SetEventAttribute("command", command).SetEventAttribute("value", value);
        Send(request, reply =>
        {
            if (reply.HasErrors || reply.ScriptData is not { } data) return;
            if (data.ContainsKey("last_purchase_time"))
                last_purchase_time = data.GetNumberOrDefault("last_purchase_time");
            if (data.ContainsKey("HotTime")) hot_time = data.GetObject("HotTime");
        });
    }

    public void SetNotification()
    {
        if (!IsLoadComplete || my_shop.time <= 0) return;
        long due = SyncTimeControl.MomentOf(Ticks(my_shop.EndTime())) + HoursUntilReminder * TimeSpan.TicksPerHour;
        TOWN.TownReminders.Set(NewStockReminder, due);
    }

    protected override void OnLeave() => SetNotification();

    static long Ticks(long epoch) => TimeControl.toDateTime(epoch) + TimeControl.HOUR_9;

    static LogEventRequest Request(string handler) =>
        GameSparksHelpers.Request(EventKey).SetEventAttribute("handler", handler);

    static LogEventRequest SetProperty(string property, AZData value) => Request("SET_PURCHASE_DATA")
        .SetEventAttribute("player_id", Me).SetEventAttribute("property", property).SetEventAttribute("value", value);

    public class PURCHASE(int id, long time)
    {
        public int id = id;
        public long time = time;

        public static List<PURCHASE> ReadAll(AZData? times) =>
        [
            .. from name in times?.BaseData.Keys ?? []
               let time = times!.GetNumber(name)
               where time != null && int.TryParse(name, out _)
               select new PURCHASE(int.Parse(name), time.Value),
        ];
    }

    /// <summary>The day's offer of one hour.</summary>
    public class TIME_RUSH(AZData? data = null)
    {
        /// <summary>Its row in the table of time sales.</summary>
        public int index = data.GetIntOrDefault("index");
        /// <summary>When it ends.</summary>
        public long time = data.GetNumberOrDefault("time");
        /// <summary>It has been taken.</summary>
        public bool get = data.GetBooleanOrDefault("get");
    }

    /// <param name="name">Of the record on the back end, and of its group of remote settings.</param>
    public class DISCOUNT_SALE(string name)
    {
        public int version, thresold;
        /// <summary>The tick of the server's clock at which it began.</summary>
        public long time;
        /// <summary>The packages bought.</summary>
        public List<int> list = [];

        public string Name => name;

        public void Setting(AZData? data)
        {
            if (data == null) return;
            version = data.GetIntOrDefault("version", 4);
            thresold = data.GetIntOrDefault("thresold");
            time = data.GetNumberOrDefault("time");
            list = data.GetIntList("list") ?? [];
        }

        public AZRequestData GetData() => new AZRequestData().AddNumber("version", version)
            .AddNumber("thresold", thresold).AddNumber("time", time).AddNumberList("list", list);
    }

    public class MONTH_SUBSCRIBE(int id, long buy_time)
    {
        public int id = id;
        /// <summary>Epoch seconds.</summary>
        public long buy_time = buy_time;

        public bool CheckBuyable() => PackageRules.HasRunOut(
            buy_time, Clock.EpochSeconds, TOWN.TownGlobalSetting.Instance.purchase.month_subscribe_max_day);

        public static List<MONTH_SUBSCRIBE> ReadAll(AZData? times)
        {
            List<MONTH_SUBSCRIBE> all = [];
            foreach (var (name, value) in (times ?? new()).BaseData)
                if (int.TryParse(name, out int id) && long.TryParse($"{value}", out long time)) all.Add(new(id, time));
            return all;
        }
    }
}
