using System.Text.Json;
using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// A player's shop record: what was bought and when, and the offers that are open. The game has it whole from its start
/// on. Its times are the game's ticks or epoch milliseconds, those of the subscriptions epoch seconds.
/// </summary>
static class Shop
{
    public const string Kind = "purchase";
    const int MostOfSale = 20;

    /// <summary>The members of the record, by the names under which the game asks for them.</summary>
    static readonly Dictionary<string, string> Properties = new()
    {
        ["package"] = "Package",
        ["gold_discount_sale"] = "GoldDiscountSale",
        ["tip_discount_sale"] = "TipDiscountSale",
        ["star_discount_sale"] = "StarDiscountSale",
    };

    sealed record Sale(int version, int thresold, long time, int[] list);
    sealed record Pass(int event_id, int reserve_event_id, long time);

    public static JsonObject Record(Call call) => call.Doc(Kind) ?? [];
    public static bool IsPurchaser(Call call) => Record(call).ContainsKey("last_purchase_time");

    public static bool Lists(JsonNode? ids, int id) => ids is JsonArray list && list.GetValues<int>().Contains(id);

    public static void ListOnce(JsonNode owner, string member, int id)
    {
        var list = (owner[member] ??= new JsonArray()).AsArray();
        if (!Lists(list, id)) list.Add(id);
    }

    public static void NoteTime(Call call, JsonObject record, int id) =>
        (record["Package"] ??= new JsonObject())[$"{id}"] = Calendar.GameTicks(call.Date);

    [Event("SHOP_OPERATE", "LOAD_PURCHASE_LOG")]
    static object Log(Call call)
    {
        var record = Record(call);
        record["advertisement"] = Adverts.Schedule(call);
        Islands.DropOldPass(call, record);
        if (Orders.HasUnfinished(call)) record["unfinished_order"] = true;
        return record;
    }

    /// <summary>The time is the back end's, whatever the game sends.</summary>
    /// <param name="gift_day">The day by the game's count, for a gift that comes once a day. Who asks for it again has lost the answer, and finds it in the mail.</param>
    [Event("SHOP_OPERATE", "SET_PURCHASE_LOG")]
    static object SetLog(Call call, int Id, long? gift_day = null)
    {
        if (gift_day != null && (long?)Record(call)["GiftDays"]?[$"{Id}"] == gift_day) return Verdict(false);
        call.Change(Kind, record =>
        {
            NoteTime(call, record, Id);
            if (gift_day != null) (record["GiftDays"] ??= new JsonObject())[$"{Id}"] = gift_day;
        });
        return Verdict(true);
    }

    [Event("SHOP_OPERATE", "SET_ONLY_ONE")]
    static void SetOnlyOne(Call call, int Id) => call.Change(Kind, record => ListOnce(record, "OnlyOne", Id));

    [Event("SHOP_OPERATE", "SET_PURCHASE_DATA")]
    static void SetData(Call call, string property, JsonObject value) => call.Change(Kind, record =>
    {
        if (property == "upgradeable_pass") Islands.NoteAskedPass(call, record, (int)Shaped<Pass>(value)["event_id"]!);
        else if (property == "month_subscribe") NoteSubscriptions(call, record, value);
        else SetSale(record, property, value);
    });

    // Booking has noted the day of those that were paid for.
    static void NoteSubscriptions(Call call, JsonObject record, JsonObject times)
    {
        var known = (record["month_subscribe"] ??= new JsonObject()).AsObject();
        foreach (var (id, _) in times)
        {
            Refused.Unless(int.TryParse(id, out _));
            known.TryAdd(id, $"{call.Date / 1000}");
        }
    }

    static void SetSale(JsonObject record, string property, JsonObject value)
    {
        Refused.Unless(property != "package" && Properties.ContainsKey(property));
        var sale = Shaped<Sale>(value);
        Refused.Unless(sale["list"]!.AsArray().Count <= MostOfSale, Refused.TooLarge);
        // Within one sale nothing that was bought is forgotten.
        if (record[Properties[property]] is { } held && (long?)held["time"] == (long?)sale["time"])
            foreach (int id in held["list"]!.AsArray().GetValues<int>()) ListOnce(sale, "list", id);
        record[Properties[property]] = sale;
    }

    /// <summary>Exactly the members of a record type, each of its kind.</summary>
    static JsonObject Shaped<T>(JsonObject value)
    {
        try { return Wire.ReadStored(Wire.Write(JsonSerializer.Deserialize<T>(value, Wire.Options)!)); }
        catch (JsonException) { throw new Refused(Refused.Malformed); }
    }

    [Event("SHOP_OPERATE", "PURCHASE_GET")]
    static object Get(Call call, string property)
    {
        Refused.Unless(Properties.ContainsKey(property));
        return new { result = Record(call)[Properties[property]] ?? new JsonObject() };
    }

    static object Verdict(bool allowed) => new { return_code = allowed ? OfferAnswer.Allowed : OfferAnswer.NotNow };

    [Event("SHOP_OPERATE", "CHECK_PURCHASE")]
    static object Check(Call call, int _item_id) => Verdict(Offer.Find(call, _item_id)?.IsOpen(call) == true);

    [Event("SHOP_OPERATE", "CHECK_ONLY_ONE")]
    static object CheckOnlyOne(Call call, int _Id) => Verdict(!Lists(Record(call)["OnlyOne"], _Id));

    [Event("CHECK_TIME_RUSH")]
    static object CheckTimeRush(Call call) => Verdict(IsRushOpen(call));

    [Event("CHECK_HOT_TIME")]
    static object CheckHotTime(Call call) => Verdict(IsHotTimeOpen(call));

    public static bool IsRushOpen(Call call) => Record(call)["TimeRush"] is { } rush
        && !Value<bool>(rush["get"]) && PackageRules.IsRushOn(Value<long>(rush["time"]), Calendar.GameTicks(call.Date));

    public static bool IsHotTimeOpen(Call call) => Record(call)["HotTime"] is { } hot && !Value<bool>(hot["complete"])
        && call.Now < Value<long>(hot["time"]) + PackageRules.HotTimeHours * TimeSpan.MillisecondsPerHour;

    /// <summary>Opens the day's offer. Which package it is, and whether it was taken, only a booking changes.</summary>
    [Event("SET_TIME_RUSH")]
    static void SetTimeRush(Call call, long Time) => call.Change(Kind, record =>
    {
        long now = Calendar.GameTicks(call.Date);
        var rush = record["TimeRush"] ??= new JsonObject { ["index"] = 0 };
        if (!PackageRules.IsRushDue(Value<long>(rush["time"]), now)) return;
        rush["time"] = Math.Clamp(Time, now, now + TimeSpan.TicksPerHour);
        rush["get"] = false;
    });

    [Event("SET_HOT_TIME")]
    static object SetHotTime(Call call, int package_id, int item_id, int complete)
    {
        const int FirstMaterial = 40_000, FirstBuilding = 50_000;
        var record = Record(call);
        if (complete != 0) record["HotTime"]?["complete"] = true;
        else
        {
            Refused.Unless(PackageRules.KindOf(package_id) == PackageKind.HotTime);
            Refused.Unless(item_id is >= FirstMaterial and < FirstBuilding);
            record["HotTime"] = new JsonObject
            {
                ["time"] = call.Now,
                ["complete"] = false,
                ["package_id"] = package_id,
                ["item_id"] = item_id,
            };
        }
        call.Keep(Kind, record);
        return new { HotTime = record["HotTime"] };
    }
}
