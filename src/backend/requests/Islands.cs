using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// What a player has of the event islands: the settled rewards and the pass. An island comes back, and then starts anew.
/// </summary>
static class Islands
{
    const string Account = "account", Rewards = "event_reward", Pass = "upgradeable_pass", Noted = "noted_passes";
    const int Given = 0, GivenBefore = 1, KeptPasses = 4;

    static DateTime Today(Call call) => DateTime.UnixEpoch.AddMilliseconds(call.Date);

    /// <summary>The event rewards of the present runs.</summary>
    public static JsonArray RewardsOf(Call call) => [.. (call.Doc(Account)?[Rewards] as JsonArray ?? [])
        .Where(reward => IsOfRun(call, reward!, Value<int>(reward!["id"]), call.Date)).Select(reward => reward!.DeepClone())];

    /// <summary>Whether a reward was given for the run that was the last to begin at a time.</summary>
    static bool IsOfRun(Call call, JsonNode reward, int event_id, long time) =>
        Value<int>(reward["id"]) == event_id && RunAt(call, event_id, Value<long>(reward["time"])) == RunAt(call, event_id, time);

    static DateTime? RunAt(Call call, int event_id, long time) =>
        call.Server.Content.EventCalendar.LastBegin(event_id, DateTime.UnixEpoch.AddMilliseconds(time));

    /// <param name="run">When the run began in which the reward was earned; 0 for the last one. Whoever was away settles it later.</param>
    [Event("SET_EVENT_REWARD")]
    static object SetReward(Call call, string id, int reward, long run = 0)
    {
        Refused.Unless(int.TryParse(id, out int event_id) && event_id > 0);
        long time = run > 0 ? Math.Min(run, call.Date) : call.Date;
        var settled = call.Doc(Account)?[Rewards]?.DeepClone() as JsonArray ?? [];
        if (settled.Any(one => IsOfRun(call, one!, event_id, time))) return new { result = GivenBefore, event_reward = RewardsOf(call) };
        // Without a building nothing is settled: it may be a wrong date that has ended the run.
        if (reward <= 0) return new { result = Given, event_reward = RewardsOf(call) };
        settled.Add(new JsonObject { ["id"] = event_id, ["value"] = 1, ["reward"] = reward, ["time"] = time });
        call.Change(Account, account => account[Rewards] = settled);
        Claims.Owe(call, reward, 1);
        return new { result = Given, event_reward = RewardsOf(call) };
    }

    /// <summary>Of every island, the pass that was noted last.</summary>
    static IEnumerable<JsonNode> PassesOf(JsonObject shop) => (shop[Noted] as JsonArray ?? [shop[Pass]?.DeepClone()]).OfType<JsonNode>();

    /// <summary>
    /// Shows the pass of the open island, also when another was noted since, while the date stood wrong. That of an earlier run is taken out of the
    /// shop record.
    /// </summary>
    public static void DropOldPass(Call call, JsonObject shop)
    {
        if (PassesOf(shop).FirstOrDefault(one => call.Server.Content.EventCalendar.IsOpen(Value<int>(one["event_id"]), Today(call))) is { } open)
            shop[Pass] = open.DeepClone();
        if (shop[Pass] is not { } pass) return;
        int event_id = Value<int>(pass["event_id"]);
        var begin = call.Server.Content.EventCalendar.LastBegin(event_id, Today(call));
        if (begin != null && new DateTime(Value<long>(pass["time"])).AddHours(-9) < begin) shop.Remove(Pass);
    }

    /// <summary>The pass is sold while its island is open, once.</summary>
    public static bool IsOnSale(Call call, int event_id)
    {
        var shop = Shop.Record(call);
        DropOldPass(call, shop);
        return call.Server.Content.EventCalendar.IsOpen(event_id, Today(call)) && Value<int>(shop[Pass]?["event_id"]) != event_id;
    }

    /// <summary>The game may ask for a pass that is a present or that was reserved; any other is noted when it is paid for.</summary>
    public static void NoteAskedPass(Call call, JsonObject shop, int event_id)
    {
        DropOldPass(call, shop);
        if (Value<int>(shop[Pass]?["event_id"]) == event_id) return;
        Refused.Unless(Value<int>(shop[Pass]?["reserve_event_id"]) == event_id
            || call.Server.Content.EventCalendar.IsPresent(event_id, Today(call)));
        NotePass(call, shop, event_id);
    }

    /// <summary>A pass that is paid for is the player's, whether or not the game lives to say so.</summary>
    public static void NotePass(Call call, JsonObject shop, int event_id)
    {
        var pass = new JsonObject
        {
            ["event_id"] = event_id,
            ["reserve_event_id"] = event_id,
            ["time"] = Calendar.GameTicks(call.Date),
        };
        shop[Noted] = new JsonArray([.. PassesOf(shop).Where(other => Value<int>(other["event_id"]) != event_id).Append(pass)
            .TakeLast(KeptPasses).Select(one => one.DeepClone())]);
        shop[Pass] = pass;
    }
}
