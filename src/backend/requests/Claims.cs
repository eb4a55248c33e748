using System.Text.Json;

namespace Backend;

/// <summary>
/// Rewards that the back end has let go of and the game books itself. Each stays owed until its receipt arrives, in the
/// same transaction as the saved parts that hold it. A game that ends in between finds it in the mailbox at its next start.
/// </summary>
static class Claims
{
    /// <summary>A game that settles nothing gets the rest at its later starts.</summary>
    const int MostAtOnce = 500;

    [Migration("claims", 1)]
    const string Tables = """
        CREATE TABLE claim (player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, name TEXT NOT NULL, reward TEXT NOT NULL);
        CREATE INDEX claim_player ON claim (player, name);
        """;

    /// <param name="name">What the game can name without the reply, which may be lost: "mail 12".</param>
    public static void Owe(Call call, string name, Mail.Reward reward) =>
        call.Store.Run("INSERT INTO claim VALUES (?1, ?2, ?3)", call.Me, name, Wire.Write(reward));

    public static bool IsOwed(Call call, string name) =>
        call.Store.Number("SELECT count(*) FROM claim WHERE player = ?1 AND name = ?2", call.Me, name) > 0;

    public static void Settle(Call call, string name) =>
        call.Store.Run("DELETE FROM claim WHERE player = ?1 AND name = ?2", call.Me, name);

    /// <summary>For the moment when the game loads the record: it has sent all that it had by then.</summary>
    public static void MailUnsettled(Call call)
    {
        var owed = call.Store.All("""
            DELETE FROM claim WHERE rowid IN (SELECT rowid FROM claim WHERE player = ?1 ORDER BY rowid LIMIT ?2) RETURNING reward
            """, row => row.GetString(0), call.Me, MostAtOnce);
        foreach (var reward in owed) Mail.Send(call, call.Me, JsonSerializer.Deserialize<Mail.Reward>(reward, Wire.Options)!);
    }
}
