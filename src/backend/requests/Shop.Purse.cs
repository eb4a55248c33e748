using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>The player's vouchers, in cents. Every Monday brings some, as long as there is room for them.</summary>
static class Purse
{
    public const string Kept = "purse";
    const string Weeks = "weeks";

    [Event("STORE_PURSE")]
    static object Tell(Call call)
    {
        // From the first look on the weeks count, also for whoever buys nothing.
        Pay(call, 0);
        return new { result = ReceiptAnswer.Accepted, cents = Left(call) };
    }

    static int Left(Call call)
    {
        var purse = call.Doc(Kept);
        return Math.Min(Value<int>(purse?["cents"]) + Due(call, purse).Count() * VoucherRules.AWeek, VoucherRules.Most);
    }

    /// <summary>The weeks that have brought vouchers.</summary>
    static IEnumerable<long> Paid(JsonNode? purse) => Periods.Read(purse?[Weeks] ?? purse?["until"], Calendar.Week);

    /// <summary>
    /// This week, and those since the last one that has paid, as far as there is room for them: after a date that stood ahead, the others still come.
    /// </summary>
    static IEnumerable<long> Due(Call call, JsonNode? purse)
    {
        long week = Calendar.EndOfWeek(call.Date) / Calendar.Week;
        if (Paid(purse).Contains(week)) return [];
        long passed = week - Paid(purse).Where(paid => paid < week).DefaultIfEmpty(week - 1).Max();
        int room = (VoucherRules.Most - Value<int>(purse?["cents"])) / VoucherRules.AWeek;
        return Enumerable.Range(0, (int)Math.Clamp(passed, 1, Math.Max(1, room))).Select(back => week - back);
    }

    /// <returns>Whether the vouchers cover the price. If not, none is taken.</returns>
    public static bool Pay(Call call, int cents)
    {
        int left = Left(call) - cents;
        if (left < 0) return false;
        var purse = call.Doc(Kept);
        call.Keep(Kept, new() { ["cents"] = left, [Weeks] = Periods.Write(Paid(purse).Concat(Due(call, purse))) });
        return true;
    }
}
