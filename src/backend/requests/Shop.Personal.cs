using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// The three shops whose cards the game draws for one player. The back end keeps the stock and dates it.
/// </summary>
static class PersonalShops
{
    const int Done = 0, Unsold = -1, MostSlots = 20;

    /// <param name="item">What lies in the slot after it has been bought.</param>
    sealed record Change(string op, int index = 0, JsonObject? item = null, JsonObject? value = null);

    [Event("SHOP_OPERATE", "SET_MYSHOP_LOG"), Event("SHOP_OPERATE", "SET_MYSHOP_LOG2")]
    static object Daily(Call call, Change value) => Apply(call, "MyShop", value);

    [Event("SHOP_OPERATE", "SET_SEASON_MYSHOP_LOG")]
    static object Season(Call call, Change value) => Apply(call, "SeasonMyShop", value);

    [Event("SHOP_OPERATE", "SET_SHARDSHOP_LOG")]
    static object Shards(Call call, Change value) => Apply(call, "Shardshop", value);

    static object Apply(Call call, string shop, Change change)
    {
        Refused.Unless(change.op is "reset" or "reset_by_cash" or "open" or "buy");
        var record = Shop.Record(call);
        if (change.op is "reset" or "reset_by_cash") record[shop] = Restocked(call, shop, record[shop], change);
        else if (!ChangeSlot(record[shop]?["list"] as JsonArray ?? [], change)) return new { return_code = Unsold };
        call.Keep(Shop.Kind, record);
        return new { return_code = Done, data = record[shop] };
    }

    static JsonObject Restocked(Call call, string shop, JsonNode? held, Change change)
    {
        Refused.Unless(change.value?["list"] is JsonArray { Count: <= MostSlots } list
            && list.All(slot => slot is JsonObject));
        var stock = change.value!.DeepClone().AsObject();
        // The daily shop replaces one card by sending all with their old time; the season shop always sends its time.
        bool samePeriod = change.op == "reset_by_cash" || shop == "MyShop" && stock.ContainsKey("time");
        stock["time"] = samePeriod && held != null ? Value<long>(held["time"]) : call.Date;
        return stock;
    }

    static bool ChangeSlot(JsonArray slots, Change change)
    {
        if (slots.ElementAtOrDefault(change.index) is not { } slot) return false;
        if (change.op == "open") slot["open"] = true;
        else if (Value<bool>(slot["sold_out"])) return false;
        else if (change.item != null) slots[change.index] = change.item.DeepClone();
        else slot["sold_out"] = true;
        return true;
    }
}
