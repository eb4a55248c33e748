namespace Backend;

/// <summary>What the back end has to tell a player waits here until a later poll shows that he has it.</summary>
static class Messages
{
    [Migration("messages", 1)]
    const string Tables = """
        CREATE TABLE push (id INTEGER PRIMARY KEY AUTOINCREMENT,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            code TEXT NOT NULL, data TEXT NOT NULL, due INTEGER NOT NULL, handed INTEGER NOT NULL DEFAULT 0);
        CREATE INDEX push_player ON push (player);
        """;

    [Migration("messages", 2)]
    const string Senders = "ALTER TABLE push ADD COLUMN sender TEXT REFERENCES player ON DELETE SET NULL";

    const int Most = 10, PauseAlone = 30, PauseInCompany = 5;
    const long Recently = 120_000, NeighboursPause = 20_000;

    /// <param name="due">Epoch milliseconds before which it is held back.</param>
    public static void Push(Call call, string player, string extCode, object data, long due = 0)
    {
        // A neighbour never polls.
        if (Neighbours.Find(call, player) != null) return;
        call.Store.Run("INSERT INTO push (player, code, data, due, sender) VALUES (?1, ?2, ?3, ?4, ?5)",
            player, extCode, Wire.Write(data), due, call.Me == "" ? null : call.Me);
    }

    /// <summary>What the caller has undone need not be told any more, if it has not been told yet.</summary>
    /// <param name="about">Stands in the message.</param>
    public static void TakeBack(Call call, string player, string extCode, string about = "") => call.Store.Run(
        "DELETE FROM push WHERE player = ?1 AND sender = ?2 AND code = ?3 AND handed = 0 AND instr(data, ?4)", player, call.Me, extCode, about);

    /// <summary>For a caller who is loading afresh what the messages, or those of one kind, would tell him.</summary>
    public static void DropWaiting(Call call, string? extCode = null) =>
        call.Store.Run("DELETE FROM push WHERE player = ?1 AND due <= ?2 AND code = ifnull(?3, code)", call.Me, call.Now, extCode);

    /// <summary>What still waits to be told about the caller holds his name, his picture and his words.</summary>
    public static void DropAbout(Call call) => call.Store.Run("DELETE FROM push WHERE instr(data, ?1)", call.Me);

    // The game's first poll names the present moment, so a message bears the time at which it is handed out, not the one at which it was made.
    [Event("MESSAGE_SYNC", From = Caller.ShutOut)]
    static object Poll(Call call, long lastSyncTime, int count = Most)
    {
        Refused.Unless(lastSyncTime < long.MaxValue / 2 && count > 0);
        Players.NoteSeen(call);
        Neighbours.Advance(call, NeighboursPause);
        call.Store.Run("DELETE FROM push WHERE player = ?1 AND handed BETWEEN 1 AND ?2", call.Me, lastSyncTime);
        // Each sender's first message goes before anybody's second: who sends many delays only his own.
        var waiting = call.Store.All("""
            SELECT id, code, data FROM push WHERE player = ?1 AND due <= ?2
            ORDER BY row_number() OVER (PARTITION BY sender ORDER BY id), id LIMIT ?3
            """,
            row => (Id: row.GetInt64(0), Code: row.GetString(1), Data: Wire.ReadStored(row.GetString(2))), call.Me, call.Now, Math.Min(count, Most));
        waiting.Sort((one, other) => one.Id.CompareTo(other.Id));
        long when = Math.Max(call.Now, lastSyncTime);
        var messageList = waiting.ConvertAll(message =>
        {
            call.Store.Run("UPDATE push SET handed = ?2 WHERE id = ?1", message.Id, ++when);
            return new { extCode = message.Code, data = message.Data, when, messageId = $"{message.Id}" };
        });
        bool company = call.Server.Logins.Any(other => other != call.Login && other.Seen > call.Now - Recently);
        return new { messageList, interval = company || waiting.Count == Most ? PauseInCompany : PauseAlone };
    }
}
