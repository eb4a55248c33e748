using System.Collections;
using AzureClient;
using Engine;
using TOWN;

/// <summary>Fetches the settings that could be changed from afar. A group that nobody has set is absent, and its readers fall back.</summary>
public class NetEventFirebaseRemoteConfig : NetEventBase
{
    static readonly Dictionary<string, string> Defaults = new()
    {
        ["notice"] = """{"version":1,"notices":[],"timestamp":0}""",
        ["advertisement"] = """{"guest":{"extra_enable":true,"extra_cool_time":3600,"extra_waste_time":7200}}""",
    };

    public static AZData? sns_notice_data, advertisement, notice, facebook_notice, market, myshop;
    public static AZData? gold_discount_sale, tip_discount_sale, star_discount_sale;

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

    public static string GetKey(string key) => AzureSettings.PreviewBuild || Auth.isBeta ? "beta_" + key : key;

    public override void Enter()
    {
        base.Enter();
        RemoteSettings.SetDefaults(Defaults.ToDictionary(group => GetKey(group.Key), group => group.Value));
        StartRoutine(Fetch());
    }

    IEnumerator Fetch()
    {
        var fetch = RemoteSettings.Fetch();
        yield return fetch;
        Succeed();
        if (!fetch.Result) yield break;
        (sns_notice_data, notice, facebook_notice) = (Group("sns_notice"), Group("notice"), Group("facebook_notice"));
        (advertisement, market, myshop) = (Group("advertisement"), Group("market"), Group("myshop"));
        (gold_discount_sale, tip_discount_sale, star_discount_sale) =
            (Group("gold_discount_sale"), Group("tip_discount_sale"), Group("star_discount_sale"));
    }

    static AZData? Group(string key) => RemoteSettings.Text(GetKey(key)) is { Length: > 0 } json ? new AZRequestData(json) : null;
}
