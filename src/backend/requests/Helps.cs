using System.Text.Json.Nodes;
using static Backend.Records;

namespace Backend;

/// <summary>
/// Boxes of the airport, the cruise ship and the heliport that a player asks his friends and clan to fill.
/// </summary>
static class Helps
{
    const int MostBoxes = 32, MostGoods = 9999;
    /// <summary>Where the airport stands in every town's record.</summary>
    const int AirportIndex = 4;
    const long QuickestHelp = 5 * Calendar.Minute, SlowestHelp = 15 * Calendar.Minute;

    [Migration("helps", 1)]
    const string Tables = """
        -- A box stays filled when its helper deletes his account.
        CREATE TABLE help (id INTEGER PRIMARY KEY AUTOINCREMENT,
            owner TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            building INTEGER, building_index INTEGER, box INTEGER, item INTEGER, count INTEGER,
            time INTEGER, expiry INTEGER, helper TEXT REFERENCES player ON DELETE SET NULL, helped INTEGER);
        CREATE INDEX help_owner ON help (owner);
        CREATE INDEX help_helper ON help (helper);
        """;

    [Migration("helps", 2)]
    const string Collecting = "ALTER TABLE help ADD COLUMN collected INTEGER NOT NULL DEFAULT 0";

    [Migration("helps", 3)]
    const string Guests = """
        -- The rich friend has a box for each player, and shows it to him alone. Before, one was everybody's.
        ALTER TABLE help ADD COLUMN guest TEXT REFERENCES player ON DELETE CASCADE;
        CREATE INDEX help_guest ON help (guest);
        DELETE FROM help WHERE owner = '000000000000000000000001';
        """;

    sealed record Box(int building_id, long building_index, int request_index, int request_id, int request_count);

    /// <param name="expiry_time">In ticks of the game's clock; it counts for the cruise ship only.</param>
    sealed record Wish(long expiry_time, Box data);

    /// <param name="Helper">Null while the box is open.</param>
    sealed record Request(string Id, Box Box, long Time, long Expiry, string? Helper, long? Helped)
    {
        public bool IsOpen(Call call) =>
            Helper == null && (Box.building_id != BuildingIds.Cruise || Calendar.GameTicks(call.Now) < Expiry);
    }

    public static bool IsWantedBy(Call call, string player) =>
        RequestsOf(call, player).Exists(request => request.IsOpen(call)) || OlderHelps.IsWantedBy(call, player);

    /// <summary>Those that the caller may see.</summary>
    static List<Request> RequestsOf(Call call, string owner) => call.Store.All("""
        SELECT id, building, building_index, box, item, count, time, expiry, ifnull(helper, ?2), helped
        FROM help WHERE owner = ?1 AND ifnull(guest, ?3) = ?3
            AND (NOT collected OR EXISTS (SELECT 1 FROM claim WHERE player = help.owner AND name = 'help ' || help.id)) ORDER BY id
        """, row => new Request(row.GetString(0),
            new(row.GetInt32(1), row.GetInt64(2), row.GetInt32(3), row.GetInt32(4), row.GetInt32(5)),
            row.GetInt64(6), row.GetInt64(7),
            Helper: row.IsDBNull(9) ? null : row.GetString(8), Helped: row.IsDBNull(9) ? null : row.GetInt64(9)),
        owner, Neighbours.RichFriend, call.Me);

    [Event("HELP_EVENTS", "LOAD_HELP_SOCIAL")]
    static object WhoNeedsHelp(Call call)
    {
        Neighbours.Advance(call);
        var close = Friends.CloseTo(call, call.Me);
        List<string> id = [Neighbours.RichFriend, .. close];
        return new { id, has_help = id.ConvertAll(player => IsWantedBy(call, player)), present = Friends.PresentOf(call, close) };
    }

    /// <summary>Here "_auth_token" names the town's owner.</summary>
    [Event("HELP_EVENTS", "LOAD_Help")]
    static object Load(Call call, string? _auth_token = null)
    {
        string owner = _auth_token ?? call.Me;
        Refused.Unless(owner == call.Me || MayHelp(call, owner), Refused.Denied);
        Neighbours.Advance(call);
        var _list = RequestsOf(call, owner).ConvertAll(request => new
        {
            _id = request.Id,
            _time = request.Time / Calendar.Second,
            _expiry_time = request.Expiry,
            _time_help = request.Helped,
            _helper = request.Helper == null ? null : Records.ProfileOf(call, request.Helper),
            _data = request.Box,
        });
        return new
        {
            _list,
            info = OlderHelps.TableOf(call, owner),
            rich_friend = owner == call.Me ? WishOfRichFriend(call) : null,
            boxes = owner == call.Me || Neighbours.Find(call, owner) != null ? null : BoxesOf(call, owner),
        };
    }

    /// <summary>How the boxes of a player's ports stand by now. A guest has the order that was there when he came.</summary>
    static List<JsonObject> BoxesOf(Call call, string owner) => PortsOf(call, owner, "boxs");

    /// <summary>The records of the ports that keep boxes, or boats.</summary>
    public static List<JsonObject> PortsOf(Call call, string owner, string what) =>
    [
        .. (Part.Load(call, "USER_Work", owner)?.Data["list"] as JsonArray ?? []).OfType<JsonObject>()
            .Where(item => item["data"] is JsonObject record && record.ContainsKey(what)),
    ];

    static bool MayHelp(Call call, string owner) =>
        owner == Neighbours.RichFriend || call.Me == Neighbours.RichFriend || Friends.AreClose(call, call.Me, owner);

    /// <summary>The player's record keeps it.</summary>
    static object? WishOfRichFriend(Call call) => RequestsOf(call, Neighbours.RichFriend).FirstOrDefault() is { } wish
        ? new { id = wish.Box.request_id, total = wish.Box.request_count, helper = wish.Helper ?? "" } : null;

    /// <summary>
    /// The airport and the heliport have one request each, the ship one for each box. A new one replaces it.
    /// </summary>
    [Event("HELP_EVENTS", "HELP_ADD")]
    static object Add(Call call, Wish _help)
    {
        var box = _help.data;
        Refused.Unless(box is
        {
            building_id: BuildingIds.Airport or BuildingIds.Cruise or BuildingIds.Heliport,
            request_index: >= 0 and < MostBoxes,
            request_id: > 0,
            request_count: > 0 and <= MostGoods,
        });
        Forget(call, box.building_id, box.building_id == BuildingIds.Cruise ? box.request_index : null);
        string _id = Put(call, _help, guest: null);
        return new { add = new { _id } };
    }

    /// <param name="guest">The only one to whom the caller shows it; null for all.</param>
    static string Put(Call call, Wish wish, string? guest)
    {
        var box = wish.data;
        string id = call.Store.Text(
            "INSERT INTO help VALUES (NULL, ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, NULL, NULL, 0, ?9) RETURNING id",
            call.Me, box.building_id, box.building_index, box.request_index, box.request_id, box.request_count,
            call.Now, wish.expiry_time, guest)!;
        Show(call, call.Me);
        return id;
    }

    /// <summary>The clan's chat and the friends' lists say whether a player has a box to fill.</summary>
    static void Show(Call call, string owner)
    {
        ClanChat.ShowHelp(call, owner);
        Friends.Tell(call, owner);
    }

    /// <summary>Takes back the caller's requests, and the marks by which a filled box could be collected again.</summary>
    static void Forget(Call call, int building, int? box = null, string? guest = null)
    {
        const string Those = "FROM help WHERE owner = ?1 AND building = ?2 AND box = ifnull(?3, box) AND guest IS ?4";
        call.Store.Run($"DELETE FROM claim WHERE player = ?1 AND name IN (SELECT 'help ' || id {Those})", call.Me, building, box, guest);
        call.Store.Run($"DELETE {Those}", call.Me, building, box, guest);
    }

    /// <summary>The helper's game gives up his goods only when the reply has no "error_code".</summary>
    [Event("HELP_EVENTS", "HELP_ASSIST")]
    static object Assist(Call call, string _requester, string _item_id, int _activity_point = 0)
    {
        Refused.Unless(MayHelp(call, _requester), Refused.Denied);
        var request = RequestsOf(call, _requester).Find(request => request.Id == _item_id);
        if (request?.Helper is { } first)
            return new { return_code = 1, error_code = HelpError.SomebodyWasFirst, helper_info = Records.ProfileOf(call, first) };
        if (request?.IsOpen(call) != true) return new { return_code = 1, error_code = HelpError.Gone };

        call.Store.Run("UPDATE help SET helper = ?2, helped = ?3 WHERE id = ?1", request.Id, call.Me, call.Now);
        Helpers.Note(call, _requester, request.Box.building_id);
        Show(call, _requester);
        Messages.Push(call, _requester, "HELP_Assist", new
        {
            requester = _requester,
            assister = call.Me,
            itemID = request.Id,
            b_id = request.Box.building_id,
            time = call.Now,
            info = Records.ProfileOf(call, call.Me),
        });
        return new { return_code = 0, clan_help_count = Clans.CountHelp(call, _requester, _activity_point) };
    }

    /// <summary>What a friend has put into a box can be collected until the game has saved that it is full.</summary>
    /// <param name="_withdraw">1 when the owner fills the box himself, which is too late once a friend has.</param>
    [Event("HELP_EVENTS", "HELP_REMOVE")]
    static object Remove(Call call, string _item_id, int _withdraw = 0)
    {
        string claim = $"help {_item_id}";
        if (RequestsOf(call, call.Me).Find(request => request.Id == _item_id) is not { } request) return new { return_code = HelpAnswer.Ended };
        if (_withdraw == 1 && request.Helper is { } first)
            return new { return_code = HelpAnswer.Ended, error_code = HelpError.SomebodyWasFirst, helper_info = Records.ProfileOf(call, first), time = request.Helped };
        if (request.Helper == null) call.Store.Run("DELETE FROM help WHERE id = ?1", _item_id);
        else if (!Claims.IsOwed(call, claim))
        {
            call.Store.Run("UPDATE help SET collected = 1 WHERE id = ?1", _item_id);
            Claims.Owe(call, claim, new(request.Box.request_id, 0));
        }
        Show(call, call.Me);
        return new { return_code = 0 };
    }

    [Event("HELP_EVENTS", "HELP_CLEAR")]
    static object Clear(Call call, int _building_id)
    {
        Forget(call, _building_id);
        Show(call, call.Me);
        return new { result = 0 };
    }

    /// <summary>
    /// The rich friend stands in for whoever has no neighbour to ask, as other players may be away for days. She does not carry boxes to the ship.
    /// </summary>
    [Habit]
    static void FillBoxes(Call call, Meanwhile meanwhile)
    {
        var helpers = Neighbours.Among(call, Friends.CloseTo(call, call.Me));
        bool alone = helpers.Count == 0;
        if (alone) helpers = Neighbours.Among(call, [Neighbours.RichFriend]);
        foreach (var request in RequestsOf(call, call.Me).Where(request => request.Helper == null))
        {
            if (alone && request.Box.building_id == BuildingIds.Cruise) continue;
            long due = request.Time + Luck.Of("fill", call.Me, request.Id).Between(QuickestHelp, SlowestHelp);
            var helper = Luck.Of("helper", call.Me, request.Id).Pick(helpers);
            if (due <= meanwhile.To) Assist(call.As(helper.Id, due), call.Me, request.Id);
        }
    }

    /// <summary>
    /// Each day a third of them, the rich friend among them, have a box at the airport, for goods that the player can make. Hers is for him
    /// alone.
    /// </summary>
    [Habit]
    static void AskForHelp(Call call, Meanwhile meanwhile)
    {
        const int OneIn = 3, MostWanted = 4;
        long today = Calendar.GameDay(meanwhile.To);
        List<ClanGoods.Good>? goods = null;
        foreach (var neighbour in Neighbours.Among(call, Friends.CloseTo(call, call.Me).Append(Neighbours.RichFriend)))
        {
            if (RequestsOf(call, neighbour.Id).Exists(request => Calendar.GameDay(request.Time) == today)) continue;
            var his = call.As(neighbour.Id);
            string? guest = neighbour.Id == Neighbours.RichFriend ? call.Me : null;
            Forget(his, BuildingIds.Airport, guest: guest);
            Show(his, his.Me);
            if ((today + neighbour.number) % OneIn != 0) continue;
            // A player who has not begun yet cannot make anything.
            if ((goods ??= ClanGoods.Attainable(call)).Count == 0) return;
            int count = (int)Luck.Of("how many", neighbour.Id, today).Between(2, MostWanted);
            int wanted = Luck.Of("wanted", neighbour.Id, today).Pick(goods).id;
            Put(his, new(expiry_time: -1, new(BuildingIds.Airport, AirportIndex, request_index: 0, wanted, count)), guest);
        }
    }
}
