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
    const int HashRounds = 600_000, MostUnclaimed = 20, RewardCash = 10;
    /// <summary>Of one device; of one device with the right phrase too; and of all together that have never opened the pass.</summary>
    const int Guesses = 5, Tries = 20, GuessesOfStrangers = 50;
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

    /// <summary>
    /// Who has tried a pass since a moment. A machine that has made it or opened it once is known to it, and no stranger's guesses lock it out.
    /// </summary>
    [Migration("passes", 3)]
    const string Machines = """
        CREATE TABLE pass_machine (pass TEXT REFERENCES pass ON DELETE CASCADE, device TEXT, known INTEGER NOT NULL DEFAULT 0,
            since INTEGER NOT NULL, tries INTEGER NOT NULL, guesses INTEGER NOT NULL, PRIMARY KEY (pass, device));
        """;

    sealed record Pass(string Id, string Provider, string Player);
    sealed record Lock(string Id, string Salt, string Hash);

    /// <param name="deviceUniqueIdentifier">The secret of the installation, which may have no session yet.</param>
    [Event("PASS_SIGN_IN", From = Caller.Anybody)]
    static object SignIn(Call call, string provider, string name, string password, int create = 0, string deviceUniqueIdentifier = "")
    {
        Refused.Unless(Providers.Contains(provider));
        string device = Server.Hash(deviceUniqueIdentifier);
        return create == 1 ? Create(call, device, provider, Plain(name, password), password)
            : Open(call, device, provider, name, password, EnterOr(PassAnswer.Wrong));
    }

    static Func<Call, string?, object> EnterOr(int refusal) => (call, pass) => pass == null ? Fail(refusal) : Enter(call, pass);

    static string Plain(string name, string phrase)
    {
        Refused.Unless(name.Length <= LongestName && phrase.Length <= LongestPhrase);
        return name.Trim().ToLowerInvariant();
    }

    static object Enter(Call call, string pass) => new { return_code = PassAnswer.Good, id = pass, token = NewTicket(call, pass) };

    /// <summary>It is no error, which would undo the count of the tries.</summary>
    static object Fail(int answer) => new { return_code = answer };

    static string NewTicket(Call call, string pass)
    {
        string token = call.Server.RandomHex(32);
        call.Store.Run("UPDATE pass SET ticket = ?2, expiry = ?3 WHERE id = ?1", pass, Server.Hash(token), call.Now + TicketLasts);
        return token;
    }

    static object Create(Call call, string device, string provider, string name, string phrase)
    {
        if (name.Length < ShortestName || phrase.Length < ShortestPhrase) return Fail(PassAnswer.Short);
        // One that was never finished, since the back end was killed meanwhile.
        call.Store.Run("DELETE FROM pass WHERE hash = '' AND tried < ?1", call.Now - LockedFor);
        if (LockOf(call, provider, name) is { } kept)
        {
            // Whoever has made it and heard no answer asks once more.
            bool isOwn = kept.Hash != "" && IsKnown(call, kept.Id, device);
            return isOwn ? Open(call, device, provider, name, phrase, EnterOr(PassAnswer.Taken)) : Fail(PassAnswer.Taken);
        }
        // Any device may ask, and each costs a slow hash.
        long fresh = call.Store.Number("SELECT count(*) FROM pass WHERE player IS NULL AND tried > ?1", call.Now - LockedFor);
        if (fresh >= MostUnclaimed) return Fail(PassAnswer.Locked);
        string id = call.Server.RandomHex(12), salt = call.Server.RandomHex(16);
        call.Store.Run("INSERT INTO pass (id, provider, name, salt, hash, tried) VALUES (?1, ?2, ?3, ?4, '', ?5)", id, provider, name, salt, call.Now);
        call.Store.Run("INSERT INTO pass_machine VALUES (?1, ?2, 1, ?3, 0, 0)", id, device, call.Now);
        return new Aside(() =>
        {
            string hash = Convert.ToHexString(SlowHash(phrase, salt));
            return after =>
            {
                after.Store.Run("UPDATE pass SET hash = ?2 WHERE id = ?1", id, hash);
                return Enter(after, id);
            };
        });
    }

    /// <param name="answer">Gets the id of the pass, or null when the phrase was wrong.</param>
    static object Open(Call call, string device, string provider, string name, string phrase, Func<Call, string?, object> answer)
    {
        if (LockOf(call, provider, Plain(name, phrase)) is not { Hash: not "" } kept) return Fail(PassAnswer.Wrong);
        if (!MayTry(call, kept.Id, device)) return Fail(PassAnswer.Locked);
        return new Aside(() =>
        {
            bool isRight = CryptographicOperations.FixedTimeEquals(SlowHash(phrase, kept.Salt), Convert.FromHexString(kept.Hash));
            return after =>
            {
                if (!isRight) return answer(after, null);
                after.Store.Run("UPDATE pass_machine SET known = 1, guesses = 0 WHERE pass = ?1 AND device = ?2", kept.Id, device);
                return answer(after, kept.Id);
            };
        });
    }

    static bool IsKnown(Call call, string pass, string device) =>
        call.Store.Number("SELECT count(*) FROM pass_machine WHERE pass = ?1 AND device = ?2 AND known", pass, device) > 0;

    /// <summary>Counts the try before it is known to be right, since others may come at the same time.</summary>
    static bool MayTry(Call call, string pass, string device)
    {
        long since = call.Now - LockedFor;
        call.Store.Run("DELETE FROM pass_machine WHERE pass = ?1 AND since < ?2 AND NOT known", pass, since);
        call.Store.Run("UPDATE pass_machine SET since = ?2, tries = 0, guesses = 0 WHERE pass = ?1 AND since < ?3", pass, call.Now, since);
        var (known, tries, guesses) = call.Store.One("SELECT known, tries, guesses FROM pass_machine WHERE pass = ?1 AND device = ?2",
            row => (row.GetBoolean(0), row.GetInt32(1), row.GetInt32(2)), pass, device);
        long ofStrangers = call.Store.Number("SELECT ifnull(sum(guesses), 0) FROM pass_machine WHERE pass = ?1 AND NOT known", pass);
        if (guesses >= Guesses || tries >= Tries || !known && ofStrangers >= GuessesOfStrangers) return false;
        call.Store.Run("""
            INSERT INTO pass_machine VALUES (?1, ?2, 0, ?3, 1, 1)
            ON CONFLICT DO UPDATE SET tries = tries + 1, guesses = guesses + 1
            """, pass, device, call.Now);
        return true;
    }

    static Lock? LockOf(Call call, string provider, string name) => call.Store.One(
        "SELECT id, salt, hash FROM pass WHERE provider = ?1 AND name = ?2",
        row => new Lock(row.GetString(0), row.GetString(1), row.GetString(2)), provider, name);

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
    static object OpenAtOnce(Call call, string userName, string password)
    {
        var denied = new WholeReply(new { error = new { error = Refused.Denied } });
        object answer = Open(call, call.Login.Device, Usual, userName, password,
            (after, pass) => pass == null ? denied : Connect(after, NewTicket(after, pass)));
        return answer is Aside ? answer : denied;
    }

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

    /// <summary>Whether an address names the portrait of a pass, which every game has itself.</summary>
    public static bool IsPicture(string address) =>
        address.StartsWith(Pictures, StringComparison.Ordinal) && Files.IsPlainPath(address[Pictures.Length..]);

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
