namespace Backend;

/// <summary>Who has helped a player in the last week, and how: by a building's id, or by that of the heart.</summary>
static class Helpers
{
    [Migration("helpers", 1)]
    const string Tables = """
        CREATE TABLE helper (player TEXT REFERENCES player ON DELETE CASCADE,
            helper TEXT REFERENCES player ON DELETE CASCADE,
            kind INTEGER, time INTEGER NOT NULL, is_new INTEGER NOT NULL, PRIMARY KEY (player, helper, kind));
        CREATE INDEX helper_helper ON helper (helper);
        """;

    sealed record Deed(string Helper, int Kind, long Time, bool IsNew);

    /// <summary>The caller has helped.</summary>
    public static void Note(Call call, string player, int kind) =>
        call.Store.Run("REPLACE INTO helper VALUES (?1, ?2, ?3, ?4, 1)", player, call.Me, kind, call.Now);

    /// <summary>The neighbours whose boxes the caller has filled, and when, until they thank him. Only a player looks at what is new.</summary>
    public static List<(string Neighbour, long Time)> NotThanked(Call call) => call.Store.All("""
        SELECT player, max(time) FROM helper JOIN player AS owner ON owner.id = player
        WHERE helper = ?1 AND is_new AND kind <> ?2 AND device IS NULL GROUP BY player
        """, row => (row.GetString(0), row.GetInt64(1)), call.Me, Hearts.Heart);

    public static void NoteThanks(Call call, string neighbour) =>
        call.Store.Run("UPDATE helper SET is_new = 0 WHERE player = ?1 AND helper = ?2", neighbour, call.Me);

    /// <summary>Sends a player the caller's whole entry, in the place of one that he has not heard yet: he may be away for years.</summary>
    public static void Tell(Call call, string player)
    {
        const string Helped = "HELPER_ADD";
        Messages.TakeBack(call, player, Helped);
        Messages.Push(call, player, Helped, Entry(Deeds(call, player).Where(deed => deed.Helper == call.Me)));
    }

    static List<Deed> Deeds(Call call, string player) => call.Store.All(
        "SELECT helper, kind, time, is_new FROM helper WHERE player = ?1 AND time > ?2 ORDER BY time",
        row => new Deed(row.GetString(0), row.GetInt32(1), row.GetInt64(2), row.GetBoolean(3)),
        player, call.Now - Calendar.Week);

    static object Entry(IEnumerable<Deed> deeds) => new
    {
        p1 = deeds.Last().Helper,
        time = deeds.Last().Time,
        isNew = deeds.Any(deed => deed.IsNew),
        build = deeds.LastOrDefault(deed => deed.Kind != Hearts.Heart)?.Kind ?? 0,
        heart = deeds.Any(deed => deed.Kind == Hearts.Heart),
        helps = deeds.Select(deed => new { id = deed.Kind, ts = deed.Time }),
    };

    [Event("HELP_EVENTS", "LOAD_HELPER")]
    static object Load(Call call) => new { list = Deeds(call, call.Me).GroupBy(deed => deed.Helper).Select(Entry) };

    [Event("HELP_EVENTS", "HELPER_ALL_NEW_VIEW")]
    static void SeeAll(Call call) => call.Store.Run("UPDATE helper SET is_new = 0 WHERE player = ?1", call.Me);
}
