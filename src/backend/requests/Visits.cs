using System.Text.Json;
using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>Looking at another player's town, the trace that this leaves, his daily gift, and reporting him.</summary>
static class Visits
{
    const int ListedVisitors = 50, KeptReports = 100, LongestReport = 4000, Failed = -1;
    const string TakeKind = "take";

    /// <summary>All that a visitor gets of a record, whatever he asks for.</summary>
    static readonly string[] ShownParts =
        ["USER_Town", "USER_Town2", "USER_Town3", "USER_Work", "USER_Land", "USER_Land2", "USER_Map", "USER_DecoSlots"];

    [Migration("visits", 1)]
    const string Tables = """
        CREATE TABLE visit (owner TEXT REFERENCES player ON DELETE CASCADE,
            visitor TEXT REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL, new INTEGER NOT NULL,
            PRIMARY KEY (owner, visitor));
        CREATE INDEX visit_visitor ON visit (visitor);
        -- For the operator to read.
        CREATE TABLE report (id INTEGER PRIMARY KEY, sender TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            target TEXT NOT NULL REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL, data TEXT NOT NULL);
        CREATE INDEX report_sender ON report (sender);
        CREATE INDEX report_target ON report (target);
        """;

    /// <summary>Refuses what is aimed at the caller himself, or at nobody.</summary>
    public static void CheckAnother(Call call, string player)
    {
        Refused.Unless(player != call.Me);
        Refused.Unless(Players.Exists(call, player), Refused.Gone);
    }

    [Event("VISIT_TOWN_2"), Event("VISIT_TOWN_3"), Event("VISIT_TOWN_4")]
    static object MainMap(Call call, string _auth_token) => Town(call, _auth_token);

    /// <summary>Who sees the stalls and the work center is decided here, not by the visitor's wishes.</summary>
    [Event("VISIT_TOWN_5")]
    static object Town(Call call, string visitTargetID, int _town_index = 0)
    {
        if (!Players.Exists(call, visitTargetID)) return new { return_code = Failed };
        var owner = ProfileOf(call, visitTargetID);
        var parts = ShownParts.Select(key => Part.Load(call, key, visitTargetID)).OfType<Part>().ToList();
        var votes = Likes.CountsOf(call, visitTargetID);
        bool trades = visitTargetID != Neighbours.RichFriend && Friends.AreClose(call, call.Me, visitTargetID);
        var stalls = trades ? Market.StallsOf(call, visitTargetID) : default;
        return new
        {
            return_code = 0,
            info = new
            {
                _id = owner.player_id,
                _name = owner.name,
                _rank = owner.rank,
                _town_rank = owner.town_rank,
                _town_rank2 = owner.town_rank2,
                _photo = owner.photo,
                _photo_url = owner.photo_url,
                _town_index = _town_index == 1 && HasSecondMap(parts) ? 1 : 0,
                _lastActiveHour = Players.LastSeen(call, visitTargetID),
                _score_board_tier = League.TierOf(call, visitTargetID),
                _datas = parts.Select(part => new { key = part.Key, data = part.Data }),
            },
            followerCount = Follows.CountOf(call, visitTargetID),
            invitation_code = Clans.InvitationCode(call, visitTargetID),
            clan_icons = Clans.IconOf(call, visitTargetID),
            clan_name = Clans.NameOf(call, visitTargetID),
            clan_activity_ranker = Clans.LeadsIn(call, visitTargetID),
            likes = votes,
            likes_data = votes,
            market = trades ? new { data = stalls.Public } : null,
            market_private = trades ? new { data = stalls.Private } : null,
            work_center = Friends.Are(call, call.Me, visitTargetID) ? WorkCenter.Of(call.As(visitTargetID)) : null,
        };
    }

    static bool HasSecondMap(List<Part> parts) =>
        parts.Find(part => part.Key == "USER_Map")?.Data["map_states"] is JsonArray maps
        && maps.OfType<JsonObject>().Any(map => Value<int>(map["id"]) == 1 && Value<bool>(map["opened"]));

    [Event("VISIT_REGISTER_VISITER")]
    static void Register(Call call, string ID)
    {
        CheckAnother(call, ID);
        call.Store.Run("REPLACE INTO visit VALUES (?1, ?2, ?3, 1)", ID, call.Me, call.Now);
    }

    /// <summary>Those who may still be in a player's town.</summary>
    public static List<string> GuestsOf(Call call, string player) => call.Store.All(
        "SELECT visitor FROM visit WHERE owner = ?1 AND time > ?2", row => row.GetString(0), player, call.Now - Calendar.Hour);

    [Event("LOAD_VISITOR")]
    static object Visitors(Call call)
    {
        Neighbours.Advance(call);
        var visits = call.Store.All("SELECT visitor, time, new FROM visit WHERE owner = ?1 ORDER BY time DESC LIMIT ?2",
            row => (Visitor: row.GetString(0), Time: row.GetInt64(1), New: row.GetBoolean(2)), call.Me, ListedVisitors);
        var list = visits.ConvertAll(visit => new
        {
            _token = visit.Visitor,
            _time = visit.Time,
            _new = visit.New,
            _info = new { Data = ProfileOf(call, visit.Visitor) },
            _like = Likes.CountsOf(call, visit.Visitor).Sum(),
            clan_icon = Clans.IconOf(call, visit.Visitor),
        });
        return new { list };
    }

    [Event("VISITOR_ALL_NEW_VIEW")]
    static void SeeVisitors(Call call) => call.Store.Run("UPDATE visit SET new = 0 WHERE owner = ?1", call.Me);

    sealed record Taken(List<string?> list);

    [Event("LOAD_TAKE")]
    static object LoadTaken(Call call) => new { data = new Taken(TakenToday(call)) };

    /// <summary>The game sends its whole list. Only the last id is news; the others may be yesterday's.</summary>
    [Event("TAKE_TOWN_ITEM")]
    static object Take(Call call, Taken _data)
    {
        if (_data.list is not [.., { } giver]) throw new Refused(Refused.Malformed);
        var taken = TakenToday(call);
        long today = Calendar.GameDay(call.Date);
        if (taken.Contains(giver) || !Friends.Are(call, call.Me, giver)) return new { return_code = Failed };
        taken.Add(giver);
        call.Keep(TakeKind, new()
        {
            ["days"] = Periods.Write(TakingDays(call).Append(today)),
            ["list"] = JsonSerializer.SerializeToNode(taken),
        });
        return new { return_code = 0, data = new Taken(taken) };
    }

    /// <summary>When the date is set back to a day that had its gifts, the list goes on until a new day comes.</summary>
    static List<string?> TakenToday(Call call) =>
        TakingDays(call).Contains(Calendar.GameDay(call.Date)) ? call.Doc(TakeKind)!["list"].Deserialize<List<string?>>()! : [];

    static IEnumerable<long> TakingDays(Call call) => Periods.Read(call.Doc(TakeKind) is { } doc ? doc["days"] ?? doc["day"] : null);

    [Event("REPORT")]
    static object Report(Call call, string TARGET_ID, JsonObject DATA)
    {
        CheckAnother(call, TARGET_ID);
        Refused.Unless(DATA.ContainsKey("reason"));
        string data = Wire.Write(DATA);
        Refused.Unless(data.Length <= LongestReport, Refused.TooLarge);
        call.Store.Run("INSERT INTO report VALUES (NULL, ?1, ?2, ?3, ?4)", call.Me, TARGET_ID, call.Now, data);
        call.Store.Run("""
            DELETE FROM report
            WHERE id IN (SELECT id FROM report WHERE sender = ?1 ORDER BY id DESC LIMIT -1 OFFSET ?2)
            """, call.Me, KeptReports);
        return new { return_code = 0, time = call.Now / 1000 };
    }

    /// <param name="Lines">What the target has written, as the sender's game quotes it.</param>
    public sealed record Reported(string Sender, string Target, long Time, string Reason, List<string> Lines);

    /// <summary>The newest first.</summary>
    public static List<Reported> Reports(Call call, int most)
    {
        // In the order of the game's list.
        string[] reasons = ["bad language", "spam", "unsuitable town"];
        return call.Store.All("SELECT sender, target, time, data FROM report ORDER BY id DESC LIMIT ?1", row =>
        {
            var data = Wire.ReadStored(row.GetString(3));
            var lines = (data["messages"] as JsonArray ?? []).Select(line => PublicText.Clean(Value<string>(line), LongestReport));
            return new Reported(row.GetString(0), row.GetString(1), row.GetInt64(2),
                reasons.ElementAtOrDefault(Value<int>(data["reason"])) ?? "another reason", [.. lines]);
        }, most);
    }
}
