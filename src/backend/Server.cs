using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>
/// The back end without its socket: the text of a request in, the text of its reply out. One request at a time, each in one transaction
/// that is on the disk before the reply is given; what is slow in it happens <see cref="Aside"/>. Callable from any thread.
/// </summary>
/// <param name="database">Its file, opened at the first request; null keeps everything in memory.</param>
/// <param name="content">The game's content folder.</param>
public sealed partial class Server(string? database, string content) : IDisposable
{
    const int MostStrangers = 200, SweepEvery = 50;

    readonly Lock _turn = new();
    readonly SemaphoreSlim _apart = new(2);
    readonly Dictionary<string, Login> _logins = [];
    Store? _store;
    string? _trouble;
    int _strangers;

    /// <summary>What waits are measured against. It may lead the date, but never runs back.</summary>
    public Func<DateTime> Clock { get; init; } = static () => DateTime.UtcNow;
    /// <summary>By how much <see cref="Clock"/> leads the date.</summary>
    public Func<TimeSpan> Lead { get; init; } = static () => TimeSpan.Zero;
    /// <summary>Hears at the opening when somebody was last here. On a machine that has no notes of it, <see cref="Clock"/> may stand earlier.</summary>
    public Action<DateTime> Reach { get; init; } = static _ => { };
    /// <summary>Where ids and tokens come from. Only a game that must repeat exactly hands in another source.</summary>
    public Action<Span<byte>> Chance { get; init; } = RandomNumberGenerator.Fill;
    /// <summary>Hears what went wrong in the back end itself, and of changes that it had to drop. Never a body or a token.</summary>
    public Action<string> Report { get; init; } = Console.Error.WriteLine;
    /// <summary>The file of content/players with which a new player begins.</summary>
    public string StartingRecord { get; set; } = "level1";
    /// <summary>It is a game's own: whoever signs in with an unknown secret is its player, who has lost his login.</summary>
    public bool HasOneOwner { get; set; }
    /// <summary>Players of this one may pretend things that would be cheating elsewhere.</summary>
    public bool IsForDevelopers { get; init; }

    /// <summary>The host's own settings, which take the place of those of content/remote/operator.</summary>
    public string? SettingsFolder { get; set; }

    internal Content Content => field ??= new(content, Downloads?.FolderOf(Downloads.Tables), Report) { Settings = new(content, SettingsFolder, Report) };
    internal IEnumerable<Login> Logins => _logins.Values;

    Store Store => _store ??= OpenStore();

    Store OpenStore()
    {
        var store = Store.Open(database);
        try
        {
            Reach(DateTime.UnixEpoch.AddMilliseconds(store.Number("SELECT ifnull(max(seen), 0) FROM player")));
            store.Transact(() =>
            {
                Neighbours.MoveIn(store, Content);
                int founded = Clans.MoveIn(store, Content);
                Clans.MoveOut(new(this, store));
                return founded;
            });
            return store;
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    /// <summary>Opens the database now, not at the first request, and shows whether it takes changes.</summary>
    public void Open()
    {
        lock (_turn) _ = Store;
    }

    /// <summary>Has the host hear of a slip in his settings when he has saved them, not when the next game asks.</summary>
    public void ReadSettings()
    {
        lock (_turn) _ = Content.RemoteGroups;
    }

    /// <summary>Never throws: whatever is wrong with a request, it gets an error reply and changes nothing.</summary>
    public string Answer(string eventKey, string body)
    {
        var (kind, id) = (".LogEventResponse", "");
        try
        {
            Refused.Unless(body.Length <= Wire.Largest, Refused.TooLarge);
            var request = Wire.ReadRequest(body) ?? throw new Refused(Refused.Malformed);
            id = request.Text("requestId") is { Length: <= 64 } given ? given : "";
            if (request.Text("@class") is { Length: <= 64 } asked && asked.EndsWith("Request")) kind = asked[..^"Request".Length] + "Response";
            var handler = Handler.Find(eventKey, request) ?? throw new Refused(Refused.Unknown);
            Refused.Unless(long.TryParse(id.AsSpan(id.LastIndexOf('_') + 1), out long number) && request.Text("eventKey") == eventKey);
            Refused.Unless(body.Length <= handler.Longest, Refused.TooLarge);
            return CarryOut(handler, request, id, number, kind);
        }
        catch (Refused refused) { return Wire.Reply(kind, id, "error", new { error = refused.Message }); }
        catch (Exception e)
        {
            if (e is SqliteException barred && Store.IsBarred(barred)) NoteTrouble(e.Message);
            else Report($"The back end could not answer {eventKey}: {e}");
            // The record in the new file counts from then on: what this game still sends would make a mixture of the two.
            return Wire.Reply(kind, id, "error", new { error = Store.IsReplaced(e) ? Refused.Denied : "failed" });
        }
    }

    /// <summary>Says once that the database takes no changes, be it for a full disk or for another program, and once that it does again.</summary>
    void NoteTrouble(string? trouble)
    {
        if (Interlocked.Exchange(ref _trouble, trouble) == trouble) return;
        Report(trouble == null ? $"{Clock():u} Changes are stored again." : $"{Clock():u} Nothing can be stored. {trouble}");
    }

    string CarryOut(Handler handler, JsonElement request, string id, long number, string kind)
    {
        Func<Call, object> step = call => Once.Answer(call, request, handler);
        while (true)
        {
            Aside? aside;
            lock (_turn)
            {
                var call = new Call(this, Store) { Id = id, Number = number };
                (string text, aside) = Store.Transact<(string, Aside?)>(() =>
                {
                    if (handler.From != Caller.Anybody) Identify(call, request.Text("__accessToken") ?? "");
                    Refused.Unless(handler.From < Caller.ShutOut || call.Me != "", Refused.Denied);
                    Refused.Unless(handler.From <= Caller.ShutOut || !call.IsShutOut, Refused.Denied);
                    object answer = step(call);
                    if (answer is Aside slow) return ("", slow);
                    Claims.OweBooked(call, request, answer);
                    return (Wire.Answer(kind, call, answer), null);
                });
                NoteTrouble(null);
                if (aside == null)
                {
                    call.Login?.Done(number, call.Now);
                    if (call.RenewsCopy) RenewCopySoon();
                    return text;
                }
            }
            step = Apart(aside.Work);
        }
    }

    /// <summary>Does something slow while others are answered. Two at a time leave them the processors.</summary>
    T Apart<T>(Func<T> work)
    {
        _apart.Wait();
        try { return work(); }
        finally { _apart.Release(); }
    }

    void Identify(Call call, string token)
    {
        const string Whose = """
            SELECT device, ifnull(id, ''), ifnull(until, 0) > ?2 FROM session
            LEFT JOIN player USING (device) LEFT JOIN block ON block.player = id WHERE token = ?1
            """;
        (var device, call.Me, call.IsShutOut) = Store.One(Whose, row => (row.GetString(0), row.GetString(1), row.GetBoolean(2)), Hash(token), call.Now);
        if (device == null) throw new Refused(Refused.Denied);
        call.Login = _logins.GetValueOrDefault(device) ?? (_logins[device] = new(device));
        Refused.Unless(!call.Login.HasDone(call.Number), Refused.Repeated);
    }

    /// <summary>A device has one session: a new one ends the one before, so that two games never write one record.</summary>
    internal void OpenSession(Call call, string secret)
    {
        (call.NewToken, call.Login) = (RandomHex(32), new(Hash(secret)) { Secret = secret });
        Store.Run("REPLACE INTO session VALUES (?1, ?2)", call.Login.Device, Hash(call.NewToken));
        _logins[call.Login.Device] = call.Login;
    }

    /// <summary>Whoever signs in and never becomes a player leaves a session. Only the newest of those are kept.</summary>
    internal void DropStrangers()
    {
        if (_strangers++ % SweepEvery != 0) return;
        var dropped = Store.All("""
            DELETE FROM session WHERE device IN (
                SELECT device FROM session WHERE NOT EXISTS (SELECT 1 FROM player WHERE player.device = session.device)
                ORDER BY rowid DESC LIMIT -1 OFFSET ?1)
            RETURNING device
            """, row => row.GetString(0), MostStrangers);
        foreach (string device in dropped) _logins.Remove(device);
    }

    /// <summary>Puts a reward into the mailbox of everybody who plays, and says how many those are.</summary>
    /// <param name="text">"title;description"</param>
    public int MailEverybody(int item, int count, string text) => InTurn(call =>
        call.Store.All("SELECT id FROM player WHERE device IS NOT NULL", row => row.GetString(0))
            .ConvertAll(player => Mail.Send(call, player, new(item, count, text: text)))).Count;

    /// <summary>The best of each ranking that is slow to find, and until when they count.</summary>
    internal Dictionary<string, (long Until, List<string> Players)> Leaders { get; } = [];

    /// <summary>Acts for a player without his session, as the back end's own people do.</summary>
    public JsonNode ActAs(string player, string eventKey, object attributes) => InTurn(call => call.As(player).Ask(eventKey, attributes));

    internal T InTurn<T>(Func<Call, T> work)
    {
        lock (_turn) return Store.Transact(() => work(new(this, Store)));
    }

    /// <summary>A digest of everything stored: equal exactly when nothing has changed.</summary>
    public string Fingerprint() => Hash(Everything());

    /// <summary>Whether a text stands in any table.</summary>
    public bool Mentions(string text) => Everything().Contains(text);

    string Everything()
    {
        lock (_turn)
        {
            var tables = Store.All("SELECT name FROM sqlite_schema WHERE type = 'table'", row => row.GetString(0));
            var rows = tables.SelectMany(table =>
                Store.All($"SELECT * FROM {table}", row => string.Join('\t', Enumerable.Range(0, row.FieldCount).Select(row.GetValue))));
            return string.Join('\n', rows);
        }
    }

    internal string RandomHex(int bytes)
    {
        Span<byte> drawn = stackalloc byte[bytes];
        Chance(drawn);
        return Convert.ToHexStringLower(drawn);
    }

    internal static string Hash(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    public void Dispose()
    {
        // A copy that falls due meanwhile waits, and then finds the database closed.
        lock (_copying)
        {
            FinishCopy();
            lock (_turn)
            {
                SetAsideReplaced();
                _store?.Dispose();
                _store = null;
            }
        }
    }
}
