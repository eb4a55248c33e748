using System.Text.Json;
using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// A package as the tables or the operator's sales have it, and the rule of how often it can be bought.
/// </summary>
sealed record Offer(PurchaseData Package, PackageKind Kind, bool Weekly = false)
{
    /// <summary>The operator's settings that hold the details of sales and anniversaries.</summary>
    public const string OperatorGroup = "offers";

    int Id => Package.id;

    /// <summary>Null for what the store does not sell.</summary>
    public static Offer? Find(Call call, int id) =>
        All(call.Server.Content).FirstOrDefault(offer => offer.Id == id && offer.Package.product_id != "");

    /// <summary>In cents. The operator's sales only name a product, whose price the tables know.</summary>
    public int Price(Call call)
    {
        float dollars = All(call.Server.Content).Select(offer => offer.Package)
            .FirstOrDefault(other => other.product_id == Package.product_id && other.revenue > 0)?.revenue ?? 0;
        return (int)MathF.Round(dollars * 100);
    }

    static IEnumerable<Offer> All(Content content)
    {
        foreach (string table in PackageRules.Tables)
            foreach (var package in content.Table<PurchaseData>(table))
                yield return new(
                    package, PackageRules.KindOf(package.id), table is "weekly_packages" or "event_mao_sets");
        foreach (var package in content.Table<SubscribePurchaseData>("subscribe_packages"))
            yield return new(package, PackageKind.Subscription);
        foreach (var package in content.Table<PassPurchaseData>("pass_packages"))
            yield return new(package, PackageKind.Plain);
        foreach (var offer in OfSales(content.RemoteGroups)) yield return offer;
    }

    sealed record Sale(Bundle[]? bundles = null);
    sealed record Bundle(int id, string product_id, Line[] items, bool once = true);
    sealed record Line(int id, int count);

    /// <exception cref="JsonException">A bundle lacks something.</exception>
    public static IEnumerable<Offer> OfSales(JsonObject groups) =>
        from sale in groups[OperatorGroup].Deserialize<Dictionary<string, Sale>>(Wire.Options) ?? []
        from bundle in sale.Value.bundles ?? []
        let package = new PurchaseData
        {
            id = bundle.id,
            product_id = bundle.product_id,
            values = [.. bundle.items.Select(item => new Item(item.id, item.count))],
        }
        select new Offer(package, bundle.once ? PackageKind.Once : PackageKind.Plain);

    public bool IsOpen(Call call)
    {
        var record = Shop.Record(call);
        return Kind switch
        {
            PackageKind.Dated => (long?)record["Package"]?[$"{Id}"] is not { } bought || IsNewPeriod(call, bought),
            PackageKind.Once => !Shop.Lists(record["OnlyOne"], Id),
            PackageKind.TimeRush =>
                Shop.IsRushOpen(call) && PackageRules.RushAt(RushTable(call), Value<int>(record["TimeRush"]!["index"])) == Package,
            PackageKind.HotTime => Shop.IsHotTimeOpen(call) && HotTimeSlot(record) is >= 0 and < PackageRules.HotTimeSlots,
            PackageKind.Subscription => (string?)record["month_subscribe"]?[$"{Id}"] is not { } since
                || PackageRules.HasRunOut(long.Parse(since), call.Date / 1000, SubscriptionDays(call)),
            _ when SaleMember != null => record[SaleMember] is { } sale && !Shop.Lists(sale["list"], Id),
            _ when Package is PassPurchaseData pass => Islands.IsOnSale(call, pass.event_id),
            _ => true,
        };
    }

    /// <summary>What the player gets for it now.</summary>
    public List<Item> Goods(Call call)
    {
        if (Kind != PackageKind.HotTime) return Package.AtLevel(LevelOf(call)).values;
        var record = Shop.Record(call);
        var bonus = new Item(Value<int>(record["HotTime"]!["item_id"]), PackageRules.HotTimeBonus(HotTimeSlot(record)));
        return [.. Package.values, bonus];
    }

    /// <summary>The game tells the same afterwards, but it may not live to.</summary>
    public void NoteBought(Call call) => call.Change(Shop.Kind, record =>
    {
        record["last_purchase_time"] = call.Now;
        switch (Kind)
        {
            case PackageKind.Dated or PackageKind.Cash:
                Shop.NoteTime(call, record, Id);
                break;
            case PackageKind.Once:
                Shop.ListOnce(record, "OnlyOne", Id);
                break;
            case PackageKind.TimeRush:
                record["TimeRush"]!["get"] = true;
                record["TimeRush"]!["index"] = NextRushIndex(call);
                break;
            case PackageKind.HotTime:
                record["HotTime"]!["complete"] = true;
                break;
            case PackageKind.Subscription:
                (record["month_subscribe"] ??= new JsonObject())[$"{Id}"] = $"{call.Date / 1000}";
                break;
            case var _ when Package is PassPurchaseData pass:
                Islands.NotePass(call, record, pass.event_id);
                break;
            case var _ when SaleMember != null:
                Shop.ListOnce(record[SaleMember]!, "list", Id);
                break;
        }
    });

    string? SaleMember => Kind switch
    {
        PackageKind.GoldSale => "GoldDiscountSale",
        PackageKind.TipSale => "TipDiscountSale",
        PackageKind.StarSale => "StarDiscountSale",
        _ => null,
    };

    bool IsNewPeriod(Call call, long bought) => Weekly
        ? !PackageRules.SameWeek(bought, Calendar.GameTicks(call.Date))
        : !PackageRules.SameMonth(bought, Calendar.GameTicks(call.Date));

    static int SubscriptionDays(Call call) => call.Server.Content.Setting("month_subscribe_max_day");

    int HotTimeSlot(JsonObject record) => Id - Value<int>(record["HotTime"]!["package_id"]);

    static List<PurchaseData> RushTable(Call call) => call.Server.Content.Table<PurchaseData>("time_sale_packages");

    int NextRushIndex(Call call)
    {
        var table = RushTable(call);
        return table.IndexOf(PackageRules.RushAt(table, table.IndexOf(Package) + 1)!);
    }
}
