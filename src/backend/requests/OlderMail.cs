using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// The mailbox of older games: rewards only, which stay in the list once collected. What a player collects is owed until
/// his game has saved it.
/// </summary>
static class OlderMail
{
    const string Kind = "older_mail", Letters = "list", Received = "_is_receive";
    const int MostKept = 50, MostRewards = 10_000;
    const long Lifetime = 30 * TimeSpan.MillisecondsPerDay;

    /// <summary>The "return_code" of a receipt.</summary>
    enum Outcome { Good, Again, Gone, Expired }

    static JsonArray ListOf(JsonObject box) => (JsonArray)(box[Letters] ??= new JsonArray());

    [Event("LOAD_Mail")]
    static object Load(Call call) => new { data = new { _list = ListOf(call.Doc(Kind) ?? []) } };

    [Event("SEND_MAIL")]
    static object Send(Call call, int _reward_id, int _reward_count)
    {
        Refused.Unless(_reward_count is > 0 and <= MostRewards);
        JsonObject mail = [];
        call.Change(Kind, box =>
        {
            var list = ListOf(box);
            if (list.Count >= MostKept) list.RemoveAt(0);
            long index = (long?)list.LastOrDefault()?["_index"] + 1 ?? 1;
            mail = new()
            {
                ["_index"] = index,
                ["_npc_id"] = PostOffice.Sender,
                ["_type"] = PostOffice.Greeting,
                ["_time"] = call.Date,
                ["_moment"] = call.Now,
                ["_reward_id"] = _reward_id,
                ["_reward_count"] = _reward_count,
                [Received] = false,
            };
            list.Add(mail);
        });
        Messages.Push(call, call.Me, "SEND_MAIL", mail);
        return new { mail };
    }

    [Event("RECEIVE_MAIL")]
    static object Receive(Call call, long _index)
    {
        var outcome = Outcome.Gone;
        call.Change(Kind, box => outcome = Take(call, box, _index));
        return new { return_code = (int)outcome };
    }

    [Event("RECEIVE_MAIL_ALL")]
    static object ReceiveAll(Call call, List<long> _index_list)
    {
        Refused.Unless(_index_list.Count <= MostKept, Refused.TooLarge);
        List<long> success_list = [];
        call.Change(Kind, box => success_list = _index_list.FindAll(index => Take(call, box, index) == Outcome.Good));
        return new { return_code = 0, success_list };
    }

    static Outcome Take(Call call, JsonObject box, long index)
    {
        if (ListOf(box).FirstOrDefault(mail => (long)mail!["_index"]! == index) is not { } letter) return Outcome.Gone;
        if ((bool)letter[Received]!) return Outcome.Again;
        // One that came while the date stood back is not over when that is put right.
        if ((long)letter["_time"]! < call.Date - Lifetime && ((long?)letter["_moment"] ?? 0) < call.Now - Lifetime) return Outcome.Expired;
        letter[Received] = true;
        Claims.Owe(call, $"letter {index}", new((int)letter["_reward_id"]!, (int)letter["_reward_count"]!));
        return Outcome.Good;
    }

    /// <summary>The goals of the week, as older games ask for them. There is no other property.</summary>
    [Event("PROPERTY_GET")]
    static WholeReply Property(Call call, string propertyShortCode)
    {
        Refused.Unless(propertyShortCode == "WEEKLY_EVENT", Refused.Gone);
        var day = DateTimeOffset.FromUnixTimeMilliseconds(call.Date).Date;
        var monday = day.AddDays(-((int)day.DayOfWeek + 6) % 7);
        return new(new
        {
            property = new
            {
                id = 1,
                count = (int[])[20, 50, 100],
                reward = (object[])[new { id = 10002, count = 500 }, new { id = 40101, count = 3 }, new { id = 10001, count = 5 }],
                time = new DateTimeOffset(monday, TimeSpan.Zero).ToUnixTimeMilliseconds(),
            },
        });
    }
}
