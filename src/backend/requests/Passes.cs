using System.Security.Cryptography;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Passes: a name and a pass phrase that open an island from any machine. Signing in gives a short-lived ticket; with
/// that a game links the pass to its island, switches to the pass's island, or moves the pass over.
/// </summary>
static class Passes
{
    /// <summary>Before the id of a pass whose picture its player wears. The games draw it themselves.</summary>
    public const string Pictures = "pass://beach/";

    const int ShortestName = 3, LongestName = 20, ShortestPhrase = 8, LongestPhrase = 100;
    const int HashRounds = 600_000, Tries = 5, MostUnclaimed = 20, RewardCash = 10;
    const long LockedFor = 5 * TimeSpan.MillisecondsPerMinute, TicketLasts = TimeSpan.MillisecondsPerHour;
    const string Usual = "GY", Rewarded = "FB", RewardKind = "pass_reward";

    static readonly string[] Providers = [Usual, Rewarded, "GC", "AP"];

    [Migration("passes", 1)]
    const string Tables = """
        CREATE TABLE pass (id TEXT PRIMARY KEY, provider TEXT NOT NULL, name TEXT NOT NULL,
            salt TEXT NOT NULL, hash TEXT NOT NULL, failures INTEGER NOT NULL DEFAULT 0, tried INTEGER NOT NULL DEFAULT 0,
            ticket TEXT UNIQUE, expiry INTEGER, player TEXT REFERENCES player ON DELETE CASCADE,
            UNIQUE (provider, name), UNIQUE (player, provider));
        """;

    /// <summary>A pass that is unlinked still bears its maker's name, and goes when its last island is deleted.</summary>
    [Migration("passes", 2)]
    const string LastIsland = "ALTER TABLE pass ADD COLUMN last_player TEXT REFERENCES player ON DELETE CASCADE";

    /// <summary>The "return_code" of a sign-in. It is no error, which would undo the count of the tries.</summary>
    enum Outcome { Good, Wrong, Locked, Taken, Short }

    sealed record Pass(string Id, string Provider, string Player);
    sealed record Lock(string Id, string Salt, string Hash, int Failures, long Tried);

    [Event("PASS_SIGN_IN", From = Caller.Anybody)]
    static object SignIn(Call call, string provider, string name, string password, int create = 0)
    {
        Refused.Unless(Providers.Contains(provider) && name.Length <= LongestName && password.Length <= LongestPhrase);
        name = name.Trim().ToLowerInvariant();
        var (outcome, id) = create == 1 ? Create(call, provider, name, password) : Open(call, provider, name, password);
        if (outcome != Outcome.Good) return new { return_code = (int)outcome };
        string token = call.Server.RandomHex(32);
        call.Store.Run("UPDATE pass SET ticket = ?2, expiry = ?3, failures = 0 WHERE id = ?1",
            id, Server.Hash(token), call.Now + TicketLasts);
        return new { return_code = 0, id, token };
    }

    static (Outcome, string?) Create(Call call, string provider, string name, string phrase)
    {
        if (name.Length < ShortestName || phrase.Length < ShortestPhrase) return (Outcome.Short, null);
        if (LockOf(call, provider, name) != null) return (Outcome.Taken, null);
        // Anybody may ask, and each costs a slow hash during which no other player is answered.
        long fresh = call.Store.Number(
            "SELECT count(*) FROM pass WHERE player IS NULL AND tried > ?1", call.Now - LockedFor);
        if (fresh >= MostUnclaimed) return (Outcome.Locked, null);
        string id = call.Server.RandomHex(12), salt = call.Server.RandomHex(16);
        call.Store.Run("INSERT INTO pass (id, provider, name, salt, hash, tried) VALUES (?1, ?2, ?3, ?4, ?5, ?6)",
            id, provider, name, salt, Convert.ToHexString(SlowHash(phrase, salt)), call.Now);
        return (Outcome.Good, id);
    }

    static (Outcome, string?) Open(Call call, string provider, string name, string phrase)
    {
        if (LockOf(call, provider, name) is not { } kept) return (Outcome.Wrong, null);
        int failures = call.Now - kept.Tried < LockedFor ? kept.Failures : 0;
        if (failures >= Tries) return (Outcome.Locked, null);
        if (CryptographicOperations.FixedTimeEquals(SlowHash(phrase, kept.Salt), Convert.FromHexString(kept.Hash)))
            return (Outcome.Good, kept.Id);
        call.Store.Run("UPDATE pass SET failures = ?2, tried = ?3 WHERE id = ?1", kept.Id, failures + 1, call.Now);
        return (Outcome.Wrong, null);
    }

    static Lock? LockOf(Call call, string provider, string name) => call.Store.One(
        "SELECT id, salt, hash, failures, tried FROM pass WHERE provider = ?1 AND name = ?2",
        row => new Lock(row.GetString(0), row.GetString(1), row.GetString(2), row.GetInt32(3), row.GetInt64(4)),
        provider, name);

    static byte[] SlowHash(string phrase, string salt) =>
        Rfc2898DeriveBytes.Pbkdf2(phrase, Convert.FromHexString(salt), HashRounds, HashAlgorithmName.SHA256, 32);

    static Pass Holder(Call call, string? ticket) => call.Store.One(
        "SELECT id, provider, ifnull(player, '') FROM pass WHERE ticket = ?1 AND expiry > ?2",
        row => new Pass(row.GetString(0), row.GetString(1), row.GetString(2)),
        Server.Hash(ticket ?? ""), call.Now) ?? throw new Refused(Refused.Gone);

    /// <summary>
    /// Links a free pass, or opens the island of a taken one. Each provider has its own name for the ticket. A caller
    /// without an island who brings a free pass hears an empty id.
    /// </summary>
    [Event("PASS_CONNECT", From = Caller.Session)]
    static object Connect(
        Call call, string? accessToken = null, string? code = null, string? signature = null,
        string? authorizationCode = null, bool errorOnSwitch = false)
    {
        var pass = Holder(call, accessToken ?? code ?? signature ?? authorizationCode);
        if (pass.Player == "" && call.Me != "") Attach(call, pass);
        else if (pass.Player != call.Me)
        {
            if (errorOnSwitch && call.Me != "") return Conflict(call, pass.Player);
            Accounts.Switch(call, pass.Player);
        }
        return Accounts.SignedIn(call);
    }

    /// <summary>Both steps in one, for a developer's start.</summary>
    [Event("PASS_OPEN", From = Caller.Session)]
    static object OpenAtOnce(Call call, string userName, string password) =>
        (string?)call.Ask("PASS_SIGN_IN", new { provider = Usual, name = userName, password })["token"] is { } ticket
            ? Connect(call, ticket)
            : new WholeReply(new { error = new { error = Refused.Denied } });

    /// <summary>The pass proves that the other island is the caller's too, so he may see its purse.</summary>
    static WholeReply Conflict(Call call, string other)
    {
        long seen = call.Store.Number("SELECT seen FROM player WHERE id = ?1", other);
        return new(new
        {
            error = new { errorOnSwitch = "ACCOUNT_SWITCH" },
            switchSummary = new { id = other, displayName = Records.ProfileOf(call, other).name },
            scriptData = new
            {
                switchSummary_user_info = Records.Part.Load(call, "USER_Info", other)!.Data,
                switchSummary_user_tag = call.Store.Text("SELECT tag FROM player WHERE id = ?1", other),
                switchSummary_last_seen = DateTime.UnixEpoch.AddMilliseconds(seen).Ticks,
            },
        });
    }

    [Event("EXTERNAL_AUTH_TRANSFER")]
    static object Transfer(Call call, string token, string discconected_player_id)
    {
        var pass = Holder(call, token);
        // The player has agreed to take it from that island, and from no other.
        Refused.Unless(pass.Player == discconected_player_id || pass.Player == call.Me, Refused.Gone);
        if (pass.Player != "") Detach(call.As(pass.Player), pass.Provider);
        Attach(call, pass);
        return new { connect = new { scriptData = new { externalIds = Accounts.ExternalIds(call) } } };
    }

    [Event("PASS_DISCONNECT")]
    static object Disconnect(Call call, string systemId)
    {
        Refused.Unless(Providers.Contains(systemId));
        Detach(call, systemId);
        return new { externalIds = Accounts.ExternalIds(call) };
    }

    static void Attach(Call call, Pass pass)
    {
        Detach(call, pass.Provider);
        call.Store.Run("UPDATE pass SET player = ?2, last_player = ?2 WHERE id = ?1", pass.Id, call.Me);
        call.Change(Accounts.Kind, account => account["externalIds"]![pass.Provider] = pass.Id);
    }

    static void Detach(Call call, string provider)
    {
        call.Store.Run("UPDATE pass SET player = NULL WHERE player = ?1 AND provider = ?2", call.Me, provider);
        call.Change(Accounts.Kind, account => account["externalIds"]!.AsObject().Remove(provider));
    }

    /// <summary>The caller's friends who have the rewarded pass. Its own name is half a key, and is not told.</summary>
    [Event("PASS_FRIENDS")]
    static object FriendsWithPass(Call call) => new
    {
        data = Friends.Of(call, call.Me)
            .Select(friend => new { id = PassOf(call, friend), Records.ProfileOf(call, friend).name })
            .Where(friend => friend.id != null).ToList(),
    };

    /// <summary>The towns among the caller's favourites.</summary>
    [Event("PASS_LIKES")]
    static object LikedTowns(Call call) => new
    {
        data = call.Store.All("SELECT owner FROM grade WHERE sender = ?1 AND chosen ORDER BY grade", row => row.GetString(0), call.Me)
            .ConvertAll(town => new { id = town, Records.ProfileOf(call, town).name }),
    };

    static string? PassOf(Call call, string player) =>
        call.Store.Text("SELECT id FROM pass WHERE player = ?1 AND provider = ?2", player, Rewarded);

    public static bool IsRewarded(Call call) => call.Doc(RewardKind) != null;

    /// <summary>Once for each island.</summary>
    [Event("FACEBOOK_GET_REWARD")]
    static object Reward(Call call)
    {
        Refused.Unless(PassOf(call, call.Me) != null, Refused.Gone);
        if (IsRewarded(call)) return new { result = false };
        call.Keep(RewardKind, new JsonObject { ["time"] = call.Now });
        Claims.Owe(call, "pass reward", new((int)KZMType.BlueStone, RewardCash));
        return new { result = true, reward = new { id = (int)KZMType.BlueStone, count = RewardCash } };
    }
}
