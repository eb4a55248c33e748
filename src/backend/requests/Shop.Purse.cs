namespace Backend;

/// <summary>The player's vouchers, in cents. Every Monday brings some, as long as there is room for them.</summary>
static class Purse
{
    public const string Kept = "purse";

    [Event("STORE_PURSE")]
    static object Tell(Call call)
    {
        // From the first look on the weeks count, also for whoever buys nothing.
        Pay(call, 0);
        return new { result = ReceiptAnswer.Accepted, cents = Left(call) };
    }

    static int Left(Call call)
    {
        if (call.Doc(Kept) is not { } purse) return VoucherRules.AWeek;
        long weeks = (Calendar.EndOfWeek(call.Date) - (long)purse["until"]!) / Calendar.Week;
        return (int)Math.Min((int)purse["cents"]! + Math.Max(0, weeks) * VoucherRules.AWeek, VoucherRules.Most);
    }

    /// <returns>Whether the vouchers cover the price. If not, none is taken.</returns>
    public static bool Pay(Call call, int cents)
    {
        int left = Left(call) - cents;
        if (left < 0) return false;
        call.Keep(Kept, new() { ["cents"] = left, ["until"] = Calendar.EndOfWeek(call.Date) });
        return true;
    }
}
