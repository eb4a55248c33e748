using System.Text.Json;

namespace Backend;

/// <summary>
/// What the game itself books of a deed that is done here: rewards and, with a negative count, prices. Each stays owed until its
/// receipt arrives, in the same transaction as the saved parts that hold it. When a game ends in between, the next start finds the
/// rewards in the mailbox and pays the prices.
/// </summary>
static class Claims
{
    const int MostBooked = 40;
    /// <summary>The row of the mail table for rewards that bear no words of their own.</summary>
    public const int Found = 10031;
    /// <summary>A game that settles nothing gets the rest at its later starts.</summary>
    const int MostAtOnce = 500;

    [Migration("claims", 1)]
    const string Tables = """
        CREATE TABLE claim (player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, name TEXT NOT NULL, reward TEXT NOT NULL);
        CREATE INDEX claim_player ON claim (player, name);
        """;

    /// <summary>For what the game books in the very callback of the reply. It then sends the receipt by itself.</summary>
    public static void Owe(Call call, int item, int count)
    {
        // A neighbour has no game that books.
        if (call.Id == "") return;
        Owe(call, call.Id, new(item, count));
        call.IsClaim = true;
    }

    public static void Owe(Call call, KZMType currency, int count) => Owe(call, (int)currency, count);

    /// <summary>For what is booked later, or may be asked for again. The game sends the receipt when it has booked it.</summary>
    /// <param name="name">What the game can name without the reply, which may be lost: "mail 12".</param>
    /// <param name="reward">With a count of 0 it only marks what may be asked for again.</param>
    public static void Owe(Call call, string name, Mail.Reward reward) =>
        call.Store.Run("INSERT INTO claim VALUES (?1, ?2, ?3)", call.Me, name, Wire.Write(reward));

    sealed record Line(int id, int count);

    /// <summary>
    /// Any request may say what the game books if it is granted: a price that only the game knows, goods that it has drawn. A
    /// "return_code" other than 0 refuses it.
    /// </summary>
    public static void OweBooked(Call call, JsonElement request, object answer)
    {
        if (!request.TryGetProperty("__books", out var books) || call.Me == "") return;
        Line[] lines;
        try { lines = books.Deserialize<Line[]>(Wire.Options) ?? []; }
        catch (JsonException) { throw new Refused(Refused.Malformed); }
        Refused.Unless(lines.Length <= MostBooked && lines.All(line => line != null));
        if (JsonSerializer.SerializeToNode(answer, Wire.Options)?["return_code"] is { } code && Records.Value<int>(code) != 0) return;
        foreach (var line in lines) Owe(call, line.id, line.count);
    }

    public static bool IsOwed(Call call, string name) =>
        call.Store.Number("SELECT count(*) FROM claim WHERE player = ?1 AND name = ?2", call.Me, name) > 0;

    /// <summary>How much is owed under a name that stands for one kind of thing.</summary>
    public static int CountOf(Call call, string name) => (int)call.Store.Number(
        "SELECT ifnull(sum(reward ->> 'value'), 0) FROM claim WHERE player = ?1 AND name = ?2", call.Me, name);

    public static void Settle(Call call, string name) =>
        call.Store.Run("DELETE FROM claim WHERE player = ?1 AND name = ?2", call.Me, name);

    /// <summary>What the caller can still pay with.</summary>
    public static long CashOf(Call call)
    {
        const string Unpaid = "SELECT ifnull(sum(reward ->> 'value'), 0) FROM claim WHERE player = ?1 AND reward ->> 'itemID' = ?2 AND reward ->> 'value' < 0";
        return Records.Value<long>(Records.Part.Load(call, Records.Info)!.Data["cash"])
            + call.Store.Number(Unpaid, call.Me, (int)KZMType.BlueStone);
    }

    /// <summary>For the moment when the game loads the record: it has sent all that it had by then.</summary>
    /// <param name="name">What is owed under another stays.</param>
    public static void MailUnsettled(Call call, string? name = null)
    {
        var owed = call.Store.All("""
            DELETE FROM claim WHERE rowid IN (SELECT rowid FROM claim WHERE player = ?1 AND reward ->> 'value' > 0
                AND name = ifnull(?3, name) ORDER BY rowid LIMIT ?2)
            RETURNING reward
            """, row => row.GetString(0), call.Me, MostAtOnce, name);
        foreach (var json in owed)
        {
            var reward = JsonSerializer.Deserialize<Mail.Reward>(json, Wire.Options)!;
            if (reward is { messageID: 0, text: null or "" }) reward = reward with { messageID = Found };
            // As long as it had, but never less than a new one: it may have been owed for weeks.
            Mail.Send(call, call.Me, reward with { expiryDate = Math.Max(reward.expiryDate, call.Date + Mail.UsualLife) });
        }
    }

    /// <summary>The prices that the record does not show yet. The game takes them off it, and then sends their receipts.</summary>
    public static object Unpaid(Call call) => call.Store.All(
        "SELECT name, reward ->> 'itemID', reward ->> 'value' FROM claim WHERE player = ?1 AND reward ->> 'value' < 0",
        row => new { claim = row.GetString(0), id = row.GetInt32(1), count = row.GetInt32(2) }, call.Me);
}
