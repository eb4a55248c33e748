using AzureClient;
using Engine;
using TOWN;

/// <summary>
/// Fetches the groups of settings that can be changed from afar. One that the server does not send is the game's own,
/// in
/// content/remote. Without an answer the start goes on, and readers fall back.
/// </summary>
public class NetEventFirebaseRemoteConfig : NetEventBase
{
    const string Beta = "beta_";

    static AZData? fetched;
    static DateTime fetch_time;

    public static AZData? global_event_data, event_packages;
    public static AZData? sns_notice_data, advertisement, notice, facebook_notice, market, myshop;
    public static AZData? gold_discount_sale, tip_discount_sale, star_discount_sale;

    static NetEventFirebaseRemoteConfig() => World.Emptied += static () =>
    {
        fetched = null;
        ReadGroups();
    };

    static AZData? AdvertisementGuest => advertisement?.GetObject("guest");
    static TownGlobalSetting Setting => TownGlobalSetting.Instance;

    public static bool AdvertisementGuestExtraEnable() => AdvertisementGuest?.GetBoolean("extra_enable") ?? false;
    public static int AdvertisementGuestExtraCoolTime() => AdvertisementGuest?.GetInt("extra_cool_time") ?? 7200;
    public static int AdvertisementGuestExtraWasteTime() => AdvertisementGuest?.GetInt("extra_waste_time") ?? 14400;
    public static int AdvertisementGuestNoFillTime() => AdvertisementGuest?.GetInt("no_fill_time") ?? 30;
    public static int MarketExchangeRefreshTime() => market?.GetInt("exchange_refresh_time") ?? Setting.market.exchange_refresh_time;
    public static int MyshopRefreshMaxCount() => myshop?.GetInt("refresh_max_count") ?? Setting.purchase.my_shop_max_refresh_count;
    public static int MyshopRefreshBaseCost() => myshop?.GetInt("refresh_base_cost") ?? Setting.purchase.my_shop_refresh_base_cost;
    public static int MyshopRefreshIncreaseCost() => myshop?.GetInt("refresh_increase_cost") ?? Setting.purchase.my_shop_refresh_increase_cost;

    public static bool IsBeta => AzureSettings.PreviewBuild || Auth.isBeta;

    public static string GetKey(string key) => IsBeta ? Beta + key : key;
    public static TimeSpan GetCacheExpiration() => IsBeta ? TimeSpan.FromMinutes(1) : TimeSpan.FromHours(1);

    /// <summary>A group as JSON text; empty when there is none.</summary>
    public static string GetValue(string key) => (fetched?.GetObject(key) ?? Default(key))?.JSON ?? "";

    /// <summary>The game's own value. A beta key without a file has that of its live twin.</summary>
    public static AZData? Default(string key) => Resources.Text("remote/" + key, ".json") is { } json
        ? new AZRequestData(json)
        : key.StartsWith(Beta, StringComparison.Ordinal) ? Default(key[Beta.Length..]) : null;

    public override void Enter()
    {
        base.Enter();
        if (fetched != null && Time.UtcNow - fetch_time < GetCacheExpiration())
        {
            ReadGroups();
            Succeed();
        }
        else new LogEventRequest().SetEventKey("LOAD_REMOTE_SETTINGS").Send(OnFetched, NetworkHelper.Patience);
    }

    void OnFetched(LogEventResponse reply)
    {
        Succeed();
        if (reply.HasErrors) return;
        fetched = reply.ScriptData?.GetObject("groups") ?? new();
        fetch_time = Time.UtcNow;
        ReadGroups();
    }

    static void ReadGroups()
    {
        sns_notice_data = Group("sns_notice");
        advertisement = Group("advertisement");
        notice = Group("notice");
        facebook_notice = Group("facebook_notice");
        market = Group("market");
        myshop = Group("myshop");
        gold_discount_sale = Group("gold_discount_sale");
        tip_discount_sale = Group("tip_discount_sale");
        star_discount_sale = Group("star_discount_sale");
        global_event_data = Group("global_events");
        event_packages = Group("event_packages");
    }

    static AZRequestData? Group(string key) => fetched != null ? new(GetValue(GetKey(key))) : null;
}
