using System.Text.Json.Nodes;

namespace Backend;

/// <summary>One request while it is answered, inside its transaction.</summary>
sealed class Call(Server server, Store store)
{
    public Server Server => server;
    public Store Store => store;

    /// <summary>Epoch milliseconds.</summary>
    public long Now { get; } = new DateTimeOffset(server.Clock()).ToUnixTimeMilliseconds();

    /// <summary>The caller's session; a handler that anybody may ask has none.</summary>
    public Login Login { get; set; } = null!;
    /// <summary>The session's player. An id among the attributes proves nothing.</summary>
    public string Me { get; set; } = "";
    /// <summary>Counts the requests of one run of the game.</summary>
    public long Number { get; init; }
    /// <summary>Goes to the caller with the reply.</summary>
    public string? NewToken { get; set; }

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
