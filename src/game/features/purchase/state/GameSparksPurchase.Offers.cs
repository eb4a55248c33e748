using AzureClient;
using USER;

// What may be bought now, and what is written down after a purchase.
public partial class GameSparksPurchase
{
    const int TimeRushLevel = 10;

    long? BoughtAt(int id)
    {
        foreach (var entry in list) if (entry.id == id) return entry.time;
        return null;
    }

    /// <summary>Not bought in this month.</summary>
    public bool GetPurchasable(int id) => BoughtAt(id) is not { } time || !PackageRules.SameMonth(time, Now);

    public bool GetDailyPurchasable(int id) => gift_days.GetLongOrDefault($"{id}") != DayCount.Day && (BoughtAt(id) is not { } time || DayOf(time) != DayOf(Now));
    public bool CheckWeeklyItem(int id) =>
        BoughtAt(id) is not (> 0 and var time) || !PackageRules.SameWeek(time, Now);
    public bool CheckOnlyOneAble(int id) => !only_one.Contains(id);

    static long DayOf(long tick) => tick / TimeSpan.TicksPerDay;

    public PurchaseData? RushPackage => PackageRules.RushAt(GameDatabase.Instance.time_sale_packages, time_rush.index);

    /// <summary>Whether the day's offer is open. The first question of a day opens it.</summary>
    public bool CheckTimeSalePackage()
    {
        if (UserHelper.GetRank() < TimeRushLevel || RushPackage == null) return false;
        if (!PackageRules.IsRushDue(time_rush.time, Now)) return !time_rush.get && PackageRules.IsRushOn(time_rush.time, Now);
        time_rush.time = Clock.AddHour(1);
        time_rush.get = false;
        SET_TIME_RUSH();
        return true;
    }

    /// <summary>Another is sold only when the last has run out and its tree is gone.</summary>
    public bool CheckSubscribePackage(int id)
    {
        if (GameDatabase.Instance.subscribe_packages.Find(row => row.id == id) is not { } package) return false;
        if (month_subscribes.Find(held => held.id == id) is not { } last) return true;
        return last.CheckBuyable() && !(package.values is [var tree, ..] && User.me.HasBuilding(tree.id));
    }

    public long GetLastPurchaseTime(bool toDateTime) => toDateTime ? Ticks(last_purchase_time) : last_purchase_time;

    long HotTimeOpening => hot_time == null ? 0 : Ticks(hot_time.GetNumberOrDefault("time"));

    public long GetHotTimePopupOpenDay() => DayOf(HotTimeOpening);
    public long GetHotTimePopupOpenCloseTime() => HotTimeOpening + PackageRules.HotTimeHours * TimeSpan.TicksPerHour;
    public bool GetHotTimePopupComplete() => hot_time.GetBooleanOrDefault("complete");
    public int GetHotTimePackageID() => hot_time?.GetInt("package_id") ?? 1;
    public int GetHotTimeItemID() => hot_time?.GetInt("item_id") ?? 1;

    /// <summary>
    /// Notes do not wait for the service to be idle: a dropped one would leave a sold package on offer. One that is
    /// lost does no harm, since the back end notes the same when it books an order.
    /// </summary>
    static void Note(LogEventRequest request) => request.Send(null, NetworkHelper.Patience);

    public void SET_PURCHASE_LOG(int id)
    {
        Note(LogRequest(id));
        Log(id);
    }

    /// <summary>For a gift, which is given only once the back end has written it down.</summary>
    /// <param name="logged">Hears whether to give it now: one that was written down before comes by mail.</param>
    public void SET_PURCHASE_LOG(int id, Item gift, Action<bool> logged)
    {
        long day = DayCount.Day;
        Ask(LogRequest(id).SetEventAttribute("gift_day", day).Gets(gift), reply =>
        {
            gift_days = new AZRequestData(gift_days).AddNumber($"{id}", day);
            Log(id);
            logged(reply.GetIntOrDefault("return_code") == OfferAnswer.Allowed);
        });
    }

    static LogEventRequest LogRequest(int id) => Request("SET_PURCHASE_LOG")
        .SetEventAttribute("PlayerId", Me).SetEventAttribute("Id", id).SetEventAttribute("Time", Now);

    void Log(int id)
    {
        list.RemoveAll(entry => entry.id == id);
        list.Add(new(id, Now));
    }

    public void SET_ONLY_ONE(int id)
    {
        Note(Request("SET_ONLY_ONE").SetEventAttribute("PlayerId", Me).SetEventAttribute("Id", id));
        only_one.AddOnce(id);
    }

    public void SET_TIME_RUSH() => Note(RushRequest());

    LogEventRequest RushRequest() => GameSparksHelpers.Request("SET_TIME_RUSH")
        .SetEventAttribute("PlayerId", Me).SetEventAttribute("Index", time_rush.index)
        .SetEventAttribute("Time", time_rush.time).SetEventAttribute("Get", time_rush.get ? 1 : 0);

    public void SET_HOT_TIME(int package_id, int item_id, bool complete)
    {
        if (complete && hot_time != null) hot_time = new AZRequestData(hot_time).AddBoolean("complete", true);
        GameSparksHelpers.Request("SET_HOT_TIME").SetEventAttribute("player_id", Me)
            .SetEventAttribute("package_id", package_id).SetEventAttribute("item_id", item_id)
            .SetEventAttribute("complete", complete ? 1 : 0)
            .Send(reply =>
            {
                if (reply.HasErrors) return;
                hot_time = reply.ScriptData?.GetObject("HotTime");
                GameEvent.Publish(GameEvent.BEHAVIOUR.CENTER_EVENT_WIDGET_ACTIVE);
            }, NetworkHelper.Patience);
    }

    public void SET_GOLD_DISCOUNT_SALE() => Save(gold_discount_sale);
    public void SET_TIP_DISCOUNT_SALE() => Save(tip_discount_sale);
    public void SET_STAR_DISCOUNT_SALE() => Save(star_discount_sale);

    public void Save(DISCOUNT_SALE sale) => Note(SetProperty(sale.Name, sale.GetData()));

    public void PURCHASE_MONTH_SUBSCRIBE(int id)
    {
        month_subscribes.RemoveAll(held => held.id == id);
        month_subscribes.Add(new(id, Clock.EpochSeconds));
        var times = new AZRequestData();
        foreach (var held in month_subscribes) times.AddNumber($"{held.id}", held.buy_time);
        Note(SetProperty("month_subscribe", times));
    }

    public void PURCHASE_GET_PACKAGE(Action callback) => Fetch("package", result =>
    {
        list = PURCHASE.ReadAll(result);
        callback();
    });

    public void PURCHASE_GET_GOLD_DISCOUNT_SALE(Action callback) => Reload(gold_discount_sale, callback);
    public void PURCHASE_GET_TIP_DISCOUNT_SALE(Action callback) => Reload(tip_discount_sale, callback);
    public void PURCHASE_GET_STAR_DISCOUNT_SALE(Action callback) => Reload(star_discount_sale, callback);

    public void Reload(DISCOUNT_SALE sale, Action callback) => Fetch(sale.Name, result =>
    {
        // One that has opened while the back end was away is news to it.
        if (result.GetNumberOrDefault("time") < sale.time) Save(sale);
        else sale.Setting(result);
        callback();
    });

    void Fetch(string property, Action<AZData> fetched) =>
        Ask(Request("PURCHASE_GET").SetEventAttribute("player_id", Me).SetEventAttribute("property", property), reply =>
        {
            if (reply?.GetObject("result") is { } result) fetched(result);
        });

    public void CHECK_PURCHASE(int id, Action allowed) =>
        Check(Request("CHECK_PURCHASE").SetEventAttribute("_player_id", Me).SetEventAttribute("_item_id", id), allowed);

    public void CHECK_ONLY_ONE(int id, Action allowed) =>
        Check(Request("CHECK_ONLY_ONE").SetEventAttribute("_player_id", Me).SetEventAttribute("_Id", id), allowed);

    /// <summary>The back end hears of the day's offer once more: it may have been away when that opened.</summary>
    public void CHECK_TIMESALE(Action allowed) => Ask(RushRequest(), _ =>
        Check(GameSparksHelpers.Request("CHECK_TIME_RUSH").SetEventAttribute("_player_id", Me), allowed));

    public void CHECK_HOT_TIME(Action allowed) =>
        Check(GameSparksHelpers.Request("CHECK_HOT_TIME").SetEventAttribute("player_id", Me), allowed);

    void Check(LogEventRequest request, Action allowed) => Ask(request, reply =>
    {
        int code = reply.GetIntOrDefault("return_code");
        if (code == OfferAnswer.Allowed) allowed();
        else if (code == OfferAnswer.NotNow) Notice(Localization.Get("707 You cannot buy this now."));
    });

    /// <summary>A request that the player waits for, and so hears about when it fails.</summary>
    void Ask(LogEventRequest request, Action<AZData?> answered) => Send(request, reply =>
    {
        if (reply.HasErrors) Notice(Localization.Get("862 This does not work right now."));
        else answered(reply.ScriptData);
    });
}
