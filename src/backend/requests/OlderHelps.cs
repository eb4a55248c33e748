namespace Backend;

/// <summary>
/// The help requests of the older airport, each known by its owner and the second in which he made it.
/// </summary>
static class OlderHelps
{
    const string Airport = "airport", Flag = "help_wanted";
    const int Most = 20;

    [Migration("older helps", 1)]
    const string Tables = """
        CREATE TABLE older_help (owner TEXT REFERENCES player ON DELETE CASCADE, time INTEGER,
            line INTEGER, box INTEGER, helper TEXT REFERENCES player ON DELETE SET NULL, PRIMARY KEY (owner, time));
        CREATE INDEX older_help_helper ON older_help (helper);
        """;

    sealed record Place(int _line, int _box);
    sealed record Request(long Time, Place Place, string Helper);

    public static bool IsWantedBy(Call call, string player) =>
        call.As(player).Doc(Flag) != null || RequestsOf(call, player).Exists(request => request.Helper == "");

    public static object TableOf(Call call, string owner) =>
        new { _auth_token = owner, _request = RequestsOf(call, owner).ConvertAll(request => Shown(call, request)) };

    static List<Request> RequestsOf(Call call, string owner) => call.Store.All(
        "SELECT time, line, box, ifnull(helper, '') FROM older_help WHERE owner = ?1 ORDER BY time",
        row => new Request(row.GetInt64(0), new(row.GetInt32(1), row.GetInt32(2)), row.GetString(3)), owner);

    static object Shown(Call call, Request request) => new
    {
        _type = Airport,
        _time = request.Time,
        _helper = request.Helper,
        _data = new
        {
            _type = Airport,
            request.Place._line,
            request.Place._box,
            _helper = request.Helper,
            _helper_name = request.Helper == "" ? "" : Records.ProfileOf(call, request.Helper).name,
            _time = request.Time,
        },
    };

    [Event("HELP_Request")]
    static object Ask(Call call, string _type, Place _data, long _time)
    {
        Refused.Unless(_type == Airport);
        bool added = RequestsOf(call, call.Me).Count < Most && call.Store.Run(
            "INSERT OR IGNORE INTO older_help VALUES (?1, ?2, ?3, ?4, NULL)",
            call.Me, _time, _data._line, _data._box) > 0;
        return new { return_code = added ? 0 : -1, help_info = TableOf(call, call.Me) };
    }

    /// <summary>Here "_helper" names the owner of the box.</summary>
    [Event("HELP_Request_Helper")]
    static object Fill(Call call, string _helper, long _time)
    {
        const int Gone = -2, SomebodyWasFirst = 1;
        Refused.Unless(_helper == call.Me || Friends.AreClose(call, call.Me, _helper), Refused.Denied);
        var request = RequestsOf(call, _helper).Find(request => request.Time == _time);
        if (request?.Helper != "") return new { return_code = request == null ? Gone : SomebodyWasFirst };
        call.Store.Run("UPDATE older_help SET helper = ?3 WHERE owner = ?1 AND time = ?2", _helper, _time, call.Me);
        var help_info = Shown(call, request with { Helper = call.Me });
        Messages.Push(call, _helper, "HELP_Request_Helper", new { _helper = call.Me, _data = help_info });
        return new { return_code = 0, help_info };
    }

    [Event("HELP_Request_Confirm")]
    static object Confirm(Call call, long _time) => new
    {
        helper = call.Store.Text(
            "DELETE FROM older_help WHERE owner = ?1 AND time = ?2 RETURNING ifnull(helper, '')", call.Me, _time) ?? "",
    };

    /// <summary>Asks for help without naming a box.</summary>
    [Event("AddHelp")]
    static void Raise(Call call) => call.Keep(Flag, []);

    /// <summary>Here "_auth_token" names the town's owner.</summary>
    [Event("RemoveHelp")]
    static object Lower(Call call, string _auth_token)
    {
        Refused.Unless(_auth_token == call.Me || Friends.AreClose(call, call.Me, _auth_token), Refused.Denied);
        return new { count = call.Store.Run("DELETE FROM doc WHERE player = ?1 AND kind = ?2", _auth_token, Flag) };
    }
}
