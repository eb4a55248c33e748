using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// What a player has of the event islands: the settled rewards and the pass. An island comes back, and then starts anew.
/// </summary>
static class Islands
{
    const string Account = "account", Rewards = "event_reward", Pass = "upgradeable_pass";
    const int Given = 0, GivenBefore = 1;

    static DateTime Now(Call call) => DateTime.UnixEpoch.AddMilliseconds(call.Now);

    /// <summary>The event rewards of the present runs.</summary>
    public static JsonArray RewardsOf(Call call) => [.. (call.Doc(Account)?[Rewards] as JsonArray ?? [])
        .Where(reward => IsOfThisRun(call, Value<int>(reward!["id"]), Value<long>(reward["time"]))).Select(reward => reward!.DeepClone())];

    static bool IsOfThisRun(Call call, int event_id, long time) =>
        call.Server.Content.EventCalendar.LastBegin(event_id, Now(call)) is not { } begin
            || DateTime.UnixEpoch.AddMilliseconds(time) >= begin;

    [Event("SET_EVENT_REWARD")]
    static object SetReward(Call call, string id, int reward)
    {
        Refused.Unless(int.TryParse(id, out int event_id) && event_id > 0);
        var settled = RewardsOf(call);
        if (settled.Any(one => Value<int>(one!["id"]) == event_id)) return new { result = GivenBefore, event_reward = settled };
        settled.Add(new JsonObject { ["id"] = event_id, ["value"] = 1, ["reward"] = reward, ["time"] = call.Now });
        call.Change(Account, account => account[Rewards] = settled.DeepClone());
        if (reward > 0) Claims.Owe(call, reward, 1);
        return new { result = Given, event_reward = settled };
    }

    /// <summary>Takes the pass of an earlier run out of the shop record.</summary>
    public static void DropOldPass(Call call, JsonObject shop)
    {
        if (shop[Pass] is not { } pass) return;
        int event_id = Value<int>(pass["event_id"]);
        var begin = call.Server.Content.EventCalendar.LastBegin(event_id, Now(call));
        if (begin != null && new DateTime(Value<long>(pass["time"])).AddHours(-9) < begin) shop.Remove(Pass);
    }

    /// <summary>The pass is sold while its island is open, once.</summary>
    public static bool IsOnSale(Call call, int event_id)
    {
        var shop = Shop.Record(call);
        DropOldPass(call, shop);
        return call.Server.Content.EventCalendar.IsOpen(event_id, Now(call)) && Value<int>(shop[Pass]?["event_id"]) != event_id;
    }

    /// <summary>The game may ask for a pass that is a present or that was reserved; any other is noted when it is paid for.</summary>
    public static void NoteAskedPass(Call call, JsonObject shop, int event_id)
    {
        DropOldPass(call, shop);
        if (Value<int>(shop[Pass]?["event_id"]) == event_id) return;
        Refused.Unless(Value<int>(shop[Pass]?["reserve_event_id"]) == event_id
            || call.Server.Content.EventCalendar.IsPresent(event_id, Now(call)));
        NotePass(call, shop, event_id);
    }

    /// <summary>A pass that is paid for is the player's, whether or not the game lives to say so.</summary>
    public static void NotePass(Call call, JsonObject shop, int event_id) => shop[Pass] = new JsonObject
    {
        ["event_id"] = event_id,
        ["reserve_event_id"] = event_id,
        ["time"] = Calendar.GameTicks(call.Now),
    };
}
