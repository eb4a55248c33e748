using static Backend.Records;

namespace Backend;

/// <summary>Gold, tips and VIP coins for cash. Price and amount are those of the tables.</summary>
static class Exchange
{
    /// <param name="Member">Where the player's record keeps the currency.</param>
    sealed record Counter(string Table, string Member);

    static readonly Dictionary<KZMType, Counter> Counters = new()
    {
        [KZMType.Gold] = new("gold_purchases", "coin"),
        [KZMType.Clover] = new("tip_purchases", "clover"),
        [KZMType.VipCoin] = new("vip_coin_purchases", "vip_coin"),
    };

    static List<PurchaseData> Packages(Call call, KZMType currency) =>
        call.Server.Content.Table<PurchaseData>(Counters[currency].Table);

    /// <summary>As the tables have them: how much gold is in them, the game reckons from the player's level.</summary>
    [Event("SHOP_OPERATE", "PURCHASE_CURRENCY", "load")]
    static object Load(Call call) => new
    {
        gold_packages = Packages(call, KZMType.Gold).Select(Written),
        tip_packages = Packages(call, KZMType.Clover).Select(Written),
        vip_packages = Packages(call, KZMType.VipCoin).Select(Written),
    };

    static object Written(PurchaseData package) => new
    {
        ID = package.id,
        Name = package.name,
        Package = package.package,
        Resource = package.resource,
        ProductID = package.product_id,
        Price = package.price,
        Revenue = package.revenue,
        Next_ad_day = package.next_ad_day,
        Value = package.values.Select(item => new { ID = item.id, Count = item.count }),
    };

    /// <param name="price">What the player was asked for. The host may have changed the offer since his game read it.</param>
    /// <param name="shown">How much he was to get for it.</param>
    /// <returns>As "cost" the cash that is left, as "currency" the new balance.</returns>
    [Event("SHOP_OPERATE", "PURCHASE_CURRENCY", "purchase")]
    static object Purchase(Call call, KZMType currency, int id, int price = int.MaxValue, int shown = 0)
    {
        Refused.Unless(Counters.ContainsKey(currency));
        string member = Counters[currency].Member;
        var info = Part.Load(call, Info)!;
        long cash = Value<long>(info.Data["cash"]), balance = Value<long>(info.Data[member]);
        var package = Packages(call, currency).Find(row => row.id == id);
        int amount = package?.AtLevel(LevelOf(call)).values[0].count ?? 0;
        if (package == null || package.price > Math.Min(cash, price) || amount < shown)
            return new { result = false, cost = cash, currency = balance };
        cash -= package.price;
        balance = Math.Min(balance, int.MaxValue - amount) + amount;
        info.Data["cash"] = cash;
        info.Data[member] = balance;
        info.Save(call);
        return new { result = true, cost = cash, currency = balance };
    }
}
