using System.Text.Json.Nodes;

namespace Backend;

/// <summary>A player's schedule of adverts: how many were watched today, and when the next may come.</summary>
static class Adverts
{
    const string Kind = "advertisement";

    static readonly string[] Members =
    [
        "version", "reset_time", "delay_time", "cool_time", "data_rank", "data_index", "visit_count", "reward_id",
        "reward_count", "next_ad_time",
    ];

    public static JsonObject? Schedule(Call call) => call.Doc(Kind);

    /// <summary>Until when no interstitial is shown, in epoch milliseconds.</summary>
    public static long NextAdTime(Call call) => (long?)Schedule(call)?["next_ad_time"] ?? 0;

    /// <summary>No interstitial comes for so many days. A longer pause stays.</summary>
    public static void Pause(Call call, int days)
    {
        long until = call.Now + days * Calendar.Day;
        if (days > 0 && until > NextAdTime(call)) call.Change(Kind, schedule => schedule["next_ad_time"] = until);
    }

    /// <summary>What is left out stays: the pause of interstitials is told only once.</summary>
    [Event("SHOP_OPERATE", "SET_ADVERTISEMENT")]
    static void Set(Call call, Dictionary<string, long> advertisement)
    {
        Refused.Unless(advertisement.Keys.All(Members.Contains));
        call.Change(Kind, schedule =>
        {
            foreach (var (member, value) in advertisement) schedule[member] = value;
        });
    }
}
