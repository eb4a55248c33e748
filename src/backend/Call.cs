using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>One request while it is answered, inside its transaction.</summary>
sealed class Call(Server server, Store store)
{
    public Server Server => server;
    public Store Store => store;

    /// <summary>Epoch milliseconds: for waits and for the order of events.</summary>
    public long Now { get; private init; } = new DateTimeOffset(server.Clock()).ToUnixTimeMilliseconds();
    /// <summary>The same moment by the calendar: for days, weeks and seasons, and for what expires on a date.</summary>
    public long Date => Now - _lead;
    /// <summary>What <see cref="Now"/> reads when the calendar reaches a moment, for the game to count down to.</summary>
    public long MomentOf(long date) => date + _lead;
    /// <summary>What the calendar reads at a moment of <see cref="Now"/>, for people to read.</summary>
    public long DateOf(long moment) => moment - _lead;
    readonly long _lead = (long)server.Lead().TotalMilliseconds;

    /// <summary>The caller's session; a handler that anybody may ask has none.</summary>
    public Login Login { get; set; } = null!;
    /// <summary>The session's player. An id among the attributes proves nothing.</summary>
    public string Me { get; set; } = "";
    /// <summary>The host has blocked him. He may still save, and hear of it.</summary>
    public bool IsShutOut { get; set; }
    /// <summary>The game's name for the request. No two of a player's have the same.</summary>
    public string Id { get; init; } = "";
    /// <summary>Counts the requests of one run of the game.</summary>
    public long Number { get; init; }
    /// <summary>Goes to the caller with the reply.</summary>
    public string? NewToken { get; set; }
    /// <summary>The game owes a receipt for this reply.</summary>
    public bool IsClaim { get; set; }

    /// <summary>What this call has deleted must leave the database's copy too.</summary>
    public bool RenewsCopy { get; set; }

    /// <summary>The same moment and transaction, as another player. No session stands behind it.</summary>
    public Call As(string player) => new(server, store) { Me = player, Now = Now, Login = new(player) };

    /// <summary>For what a neighbour would have done at an earlier moment.</summary>
    public Call As(string player, long moment) => new(server, store) { Me = player, Now = moment, Login = new(player) };

    /// <summary>Has the handler of an event key answer this call's player, and gives its "scriptData".</summary>
    /// <param name="attributes">An object whose members are the request's attributes.</param>
    public JsonNode Ask(string eventKey, object attributes)
    {
        var request = JsonSerializer.SerializeToElement(attributes, Wire.Options);
        var handler = Handler.Find(eventKey, request) ?? throw new Refused(Refused.Unknown);
        object answer = handler.Answer(this, request);
        while (answer is Aside aside) answer = aside.Work()(this);
        return JsonSerializer.SerializeToNode(answer, Wire.Options)!;
    }

    /// <summary>What the back end keeps of one feature for the caller; null when there is nothing yet.</summary>
    public JsonObject? Doc(string kind) =>
        store.Text("SELECT data FROM doc WHERE player = ?1 AND kind = ?2", Me, kind) is { } json ? Wire.ReadStored(json) : null;

    public void Keep(string kind, JsonObject doc) => store.Run("REPLACE INTO doc VALUES (?1, ?2, ?3)", Me, kind, Limited(doc, 64 << 10));

    public void Change(string kind, Action<JsonObject> change)
    {
        var doc = Doc(kind) ?? [];
        change(doc);
        Keep(kind, doc);
    }

    static string Limited(JsonObject doc, int letters) =>
        Wire.Write(doc) is var json && json.Length <= letters ? json : throw new Refused(Refused.TooLarge);
}
