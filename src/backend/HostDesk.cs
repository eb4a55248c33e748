using System.Globalization;

namespace Backend;

/// <summary>
/// What whoever hosts a shared back end can do to it, also from another process while it answers the players. A player is named by his friend
/// code; who has none of that code is "nobody", and then nothing happens.
/// </summary>
public sealed class HostDesk(Server server)
{
    const long Recently = 5 * Calendar.Minute;
    const string Leave = "SERVER_OFF", ShutOut = "USER_BANNED";
    internal const string TakeAnotherName = "USER_FORCE_SET_NAME";

    /// <summary>Nobody comes in from now on. Those who play are told, and can still save.</summary>
    public void Close() => server.InTurn(call =>
    {
        HouseRules.Set(call, HouseRules.Closed, "yes");
        return TellAll(call, Leave, new { });
    });

    /// <summary>Who has not heard yet that he must leave can stay.</summary>
    public void Open() => server.InTurn(call =>
    {
        HouseRules.Set(call, HouseRules.Closed, "");
        return call.Store.Run("DELETE FROM push WHERE code = ?1", Leave);
    });

    /// <summary>Runs a line over the screens of those who play now, and gives their number.</summary>
    public int Say(string message, int count) => server.InTurn(call =>
        TellAll(call, "GAME_SYSTEM_MESSAGE", new { message, count, interval = 1 }));

    static int TellAll(Call call, string code, object data)
    {
        var present = call.Store.All("SELECT id FROM player WHERE device IS NOT NULL AND seen > ?1", row => row.GetString(0), call.Now - Recently);
        foreach (string player in present) Messages.Push(call, player, code, data);
        return present.Count;
    }

    /// <summary>Shuts a player out for so many days. His island stays as it is.</summary>
    /// <returns>Until when, UTC; null for nobody.</returns>
    public DateTime? Block(string code, int days) => About(code, (call, player) =>
    {
        long until = call.Now + days * Calendar.Day;
        call.Store.Run("REPLACE INTO block VALUES (?1, ?2)", player, until);
        Messages.Push(call, player, ShutOut, new { });
        return (DateTime?)DateTime.UnixEpoch.AddMilliseconds(call.DateOf(until));
    });

    /// <summary>False for nobody.</summary>
    public bool Unblock(string code) => About(code, (call, player) =>
    {
        Messages.DropWaiting(call.As(player), ShutOut);
        return call.Store.Run("DELETE FROM block WHERE player = ?1", player) >= 0;
    });

    /// <summary>Has a player choose another name before he goes on. Until then nobody else reads it.</summary>
    /// <returns>The name that must go; null for nobody.</returns>
    public string? BanName(string code) => About(code, (call, player) =>
    {
        string name = Records.NameOf(call, player);
        call.Store.Run("REPLACE INTO banned_name VALUES (?1, ?2)", player, name);
        ChatTree.HideName(call, name);
        Friends.Tell(call, player);
        Messages.Push(call, player, TakeAnotherName, new { });
        return name;
    });

    /// <summary>The oldest version of the game that is let in, and the one that players are advised to get; "" ends the rule.</summary>
    /// <returns>Whether it reads like 1.2.3.</returns>
    public bool Require(string rule, string version) => (version == "" || Version.TryParse(version, out _)) && server.InTurn(call =>
    {
        HouseRules.Set(call, rule == "oldest" ? HouseRules.Oldest : HouseRules.Newest, version);
        return true;
    });

    /// <summary>How things stand, a line each.</summary>
    public List<string> State() => server.InTurn(call =>
    {
        List<string> lines = [HouseRules.Get(call, HouseRules.Closed) == "" ? "open" : "closed: nobody comes in"];
        foreach (string rule in (string[])[HouseRules.Oldest, HouseRules.Newest])
            if (HouseRules.Get(call, rule) is { Length: > 0 } version) lines.Add($"{rule} version {version}");
        lines.AddRange(call.Store.All("SELECT tag, id, until FROM block JOIN player ON id = player WHERE until > ?1 ORDER BY until", row =>
            $"{row.GetString(0)} {Records.NameOf(call, row.GetString(1))} is shut out until {Moment(call.DateOf(row.GetInt64(2)))}", call.Now));
        return lines;
    });

    /// <summary>What players have reported of each other, a line each, the newest last.</summary>
    public List<string> Reports(int most) => server.InTurn(call =>
    {
        var lines = Visits.Reports(call, most).ConvertAll(report =>
            $"{Moment(call.DateOf(report.Time))}  {Named(report.Target)}: {report.Reason}, says {Named(report.Sender)}"
                + string.Concat(report.Lines.Select(line => $"\n    \"{line}\"")));
        lines.Reverse();
        return lines;

        string Named(string player) => $"{call.Store.Text("SELECT tag FROM player WHERE id = ?1", player)} {Records.NameOf(call, player)}";
    });

    static string Moment(long epoch) =>
        DateTime.UnixEpoch.AddMilliseconds(epoch).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture) + " UTC";

    T? About<T>(string code, Func<Call, string, T> work) => server.InTurn(call =>
        Players.WithTag(call, code) is { } player && Neighbours.Find(call, player) == null ? work(call, player) : default);
}

/// <summary>The rules that the host has set. They are read with each request, since another process may have changed them.</summary>
static class HouseRules
{
    public const string Closed = "closed", Oldest = "oldest", Newest = "newest";
    /// <summary>Whatever the host says: what older games repeat after a lost answer would count twice.</summary>
    static readonly Version OldestThatFits = new(1, 1);
    /// <summary>What others read in place of a banned name.</summary>
    public const string HiddenName = "?";

    [Migration("house rules", 1)]
    const string Tables = """
        CREATE TABLE house_rule (name TEXT PRIMARY KEY, value TEXT NOT NULL);
        -- Who may not come in, and until when.
        CREATE TABLE block (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, until INTEGER NOT NULL);
        -- Counts while its player still bears it.
        CREATE TABLE banned_name (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, name TEXT NOT NULL);
        """;

    public static string Get(Call call, string rule) => call.Store.Text("SELECT value FROM house_rule WHERE name = ?1", rule) ?? "";
    public static int Set(Call call, string rule, string value) => call.Store.Run("REPLACE INTO house_rule VALUES (?1, ?2)", rule, value);

    /// <summary>Why the caller may not come in; null when he may.</summary>
    public static WholeReply? Refuse(Call call)
    {
        if (Get(call, Closed) != "") return Blocked(call, new { type = "server" });
        long until = call.Store.Number("SELECT until FROM block WHERE player = ?1", call.Me);
        return until > call.Now ? Blocked(call, new { type = "personal", end = call.DateOf(until) }) : null;
    }

    static WholeReply Blocked(Call call, object BLOCKED) => new(new
    {
        error = new { BLOCKED },
        scriptData = new { private_tag = call.Store.Text("SELECT tag FROM player WHERE id = ?1", call.Me) ?? "" },
    });

    public static bool IsNameBanned(Call call, string player, string name) =>
        call.Store.Text("SELECT name FROM banned_name WHERE player = ?1", player) == name;

    /// <summary>The versions as the game compares them: each part has three digits.</summary>
    public static Dictionary<string, int> Versions(Call call)
    {
        Version? Rule(string name) => Get(call, name) is { Length: > 0 } text ? Version.Parse(text) : null;
        return new[] { (Key: "googleplay", Version: new[] { Rule(Oldest), OldestThatFits }.Max()), (Key: "googleplay-newest", Version: Rule(Newest)) }
            .Where(one => one.Version != null).ToDictionary(one => one.Key,
                one => (one.Version!.Major * 1000 + one.Version.Minor) * 1000 + Math.Max(0, one.Version.Build));
    }
}
