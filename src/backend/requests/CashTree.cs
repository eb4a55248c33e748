using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>The daily fruit of a subscription's tree.</summary>
static class CashTree
{
    const string Ledger = "currency_tree";
    const long Day = Calendar.Day / 1000;

    sealed record Tree(long index);

    /// <summary>
    /// The tree must stand in the caller's town, and the amount must be its package's. The days that were picked are noted beside the
    /// record, since the game can overwrite that. The game itself turns a spent tree into its decoration.
    /// </summary>
    [Event("CASH_OBTAIN")]
    static object Obtain(Call call, int cash, string key, Tree data)
    {
        Refused.Unless(key is "CURRENCY_TREE" or "CURRENCY_TREE_COMPLETE");
        var work = Part.Load(call, "USER_Work");
        var items = (work?.Data["list"] as JsonArray ?? []).OfType<JsonObject>();
        if (items.FirstOrDefault(item => Value<long>(item["id"]) == data.index)?["data"] is not JsonObject tree
            || !Bearing(call, cash).Any(building => Stands(call, building, data.index)))
            return new { return_code = -1 };

        long now = call.Date / 1000, start_time = Value<long>(tree["start_time"]);
        long today = now / Day, lastDay = start_time / Day + call.Server.Content.Setting("month_subscribe_max_day") - 1;
        List<long> picked = [.. Periods.Read(call.Doc(Ledger)?[$"{data.index}"], Day), Value<long>(tree["obtain_time"]) / Day];
        // A day that lies ahead was picked while the machine's date stood wrong: it counts on that day alone.
        if (picked.Exists(day => day == today || day >= lastDay && day < today)) return new { return_code = -2 };

        long held = Claims.CashOf(call), total = Math.Min(held, int.MaxValue - cash) + cash;
        tree["obtain_time"] = now;
        work!.Save(call);
        Claims.Owe(call, KZMType.BlueStone, cash);
        call.Change(Ledger, ledger => ledger[$"{data.index}"] = Periods.Write(picked.Append(today)));
        return new { return_code = 0, start_time, obtain_time = now, cash = total, need_save = false };
    }

    /// <summary>The buildings that bear this much cash a day.</summary>
    static IEnumerable<int> Bearing(Call call, int cash) =>
        from package in call.Server.Content.Table<SubscribePurchaseData>("subscribe_packages")
        where package.fruit_value.id == (int)KZMType.BlueStone && package.fruit_value.count == cash
        from building in package.values.Take(1)
        select building.id;

    static bool Stands(Call call, int building, long index) => ((string[])["USER_Town2", "USER_Town3"]).Any(town =>
        Part.Load(call, town)?.Data["data"] is JsonObject layout && layout[$"{building}"] is JsonObject copies && copies.ContainsKey($"{index}"));
}
