namespace Backend;

/// <summary>What any feature may ask about a player, real or played by the program.</summary>
static class Players
{
    const long Round = 8 * Calendar.Hour;

    public static bool Exists(Call call, string player) =>
        call.Store.Text("SELECT id FROM player WHERE id = ?1", player) != null;

    /// <summary>The player with a friend code; null when there is none.</summary>
    public static string? WithTag(Call call, string tag) =>
        call.Store.Text("SELECT id FROM player WHERE tag = ?1", tag.Trim().ToUpperInvariant());

    /// <summary>Epoch milliseconds. A neighbour looks in three times a day, and whenever he has something to say to his clan.</summary>
    public static long LastSeen(Call call, string player)
    {
        long noted = call.Store.Number("SELECT seen FROM player WHERE id = ?1", player);
        if (Neighbours.Find(call, player) == null) return noted;
        return Math.Max(noted, call.Now - (call.Now + Luck.Of("seen", player).Between(0, Round)) % Round);
    }

    /// <summary>Only now and then, since each note is a write to the disk. A game that stood open on a machine that slept has been away, too.</summary>
    public static void NoteSeen(Call call)
    {
        if (call.Store.Number("SELECT seen FROM player WHERE id = ?1", call.Me) >= call.Now - Calendar.Minute) return;
        Accounts.WelcomeBack(call);
        call.Store.Run("UPDATE player SET seen = ?2 WHERE id = ?1", call.Me, call.Now);
    }
}
