using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// The tree in which the chats of the clans lie, and what is told to one player alone. Entries are JSON objects below a
/// path; their keys rise with their times, and no two in one chat have the same time.
/// </summary>
static class ChatTree
{
    [Migration("chat", 1)]
    const string Tables = """
        -- Each change gives an entry a new seq, so that whoever watches a path learns what came since he last asked.
        -- What was removed stays for a while, to be told.
        CREATE TABLE chat (seq INTEGER PRIMARY KEY AUTOINCREMENT, path TEXT NOT NULL, key TEXT NOT NULL,
            time INTEGER NOT NULL, born INTEGER, value TEXT NOT NULL, gone INTEGER, UNIQUE (path, key));
        CREATE INDEX chat_news ON chat (path, seq);
        CREATE INDEX chat_gone ON chat (gone) WHERE gone IS NOT NULL;
        """;

    const string Chats = "team_chat", Logs = "private_log/7", Own = "users";
    const int MostKept = 200, MostWatched = 16, LongestPath = 96;
    const long RemovalTold = 2 * Calendar.Day;

    public sealed record Entry(string Path, string Key, long Time, long Born, JsonObject Value, bool Gone);

    /// <summary>One node of a clan's chat.</summary>
    public static string Chat(string clan, ChatNode node) =>
        $"{Chats}/{clan}/{(node == ChatNode.Posts ? "default" : $"{(int)node}")}";

    public static string LogOf(string player) => $"{Logs}/{player}";

    /// <summary>What the back end tells one player.</summary>
    public static string WordsFor(string player) => $"{Own}/{player}";

    /// <summary>Paths are built of ids, and whoever names another's gets nothing.</summary>
    static bool MayRead(Call call, string path) =>
        path == LogOf(call.Me) || path == WordsFor(call.Me)
        || Clans.Mine(call)?.Clan is { } clan && path.StartsWith($"{Chats}/{clan}/", StringComparison.Ordinal);

    /// <summary>Adds an entry at its "timestamp", or as soon after it as the chat has no other.</summary>
    /// <returns>The key.</returns>
    public static string Add(Call call, string path, JsonObject value)
    {
        long time = (long)value["timestamp"]!;
        while (IsTaken(call, path, time)) time++;
        value["timestamp"] = time;
        string key = $"{time:x16}";
        Put(call, path, key, value);
        MakeRoom(call, path);
        return key;
    }

    // Whoever has said most gives way, so that nobody can push the others out of a chat.
    static void MakeRoom(Call call, string path)
    {
        const string There = "FROM chat WHERE path = ?1 AND gone IS NULL", Gone = "FROM chat WHERE path = ?1 AND gone IS NOT NULL";
        if (call.Store.Number($"SELECT count(*) {There}", path) > MostKept)
            Remove(call, Read(call, $"path = ?1 AND key = (SELECT min(key) {There} GROUP BY value ->> 'user_id' ORDER BY count(*) DESC, min(key) LIMIT 1)",
                path)[0]);
        call.Store.Run("DELETE FROM chat WHERE gone < ?1", call.Now - RemovalTold);
        call.Store.Run($"DELETE {Gone} AND seq <= (SELECT seq {Gone} ORDER BY seq DESC LIMIT 1 OFFSET ?2)", path, MostKept);
    }

    /// <summary>All nodes of a clan's chat share their times.</summary>
    public static bool IsTaken(Call call, string path, long time) => call.Store.Number("""
        SELECT count(*) FROM chat WHERE key = ?1 AND path IN (?2, ?3 || 'default', ?3 || '1', ?3 || '4', ?3 || '5')
        """, $"{time:x16}", path, path[..(path.LastIndexOf('/') + 1)]) > 0;

    /// <summary>Sets the entry of a key, which may be new.</summary>
    public static void Put(Call call, string path, string key, JsonObject value) => call.Store.Run("""
        REPLACE INTO chat (path, key, time, value, born) VALUES (?1, ?2, ?3, ?4,
            (SELECT ifnull(born, seq) FROM chat WHERE path = ?1 AND key = ?2 AND gone IS NULL))
        """, path, key, (long?)value["timestamp"] ?? call.Now, Wire.Write(value));

    public static void Remove(Call call, Entry entry) => call.Store.Run(
        "REPLACE INTO chat (path, key, time, value, born, gone) VALUES (?1, ?2, ?3, ?4, ?5, ?6)",
        entry.Path, entry.Key, entry.Time, Wire.Write(entry.Value), entry.Born, call.Now);

    public static Entry? Find(Call call, string path, string key) =>
        Read(call, "path = ?1 AND key = ?2 AND gone IS NULL", path, key).FirstOrDefault();

    public static List<Entry> All(Call call, string path) => Read(call, "path = ?1 AND gone IS NULL ORDER BY key", path);

    static List<Entry> Read(Call call, string which, params ReadOnlySpan<object?> values) => call.Store.All(
        $"SELECT path, key, time, ifnull(born, seq), value, gone IS NOT NULL FROM chat WHERE {which}",
        row => new Entry(row.GetString(0), row.GetString(1), row.GetInt64(2), row.GetInt64(3), Wire.ReadStored(row.GetString(4)), row.GetBoolean(5)),
        values);

    /// <summary>A dissolved clan leaves no chat.</summary>
    public static void DropChat(Call call, string clan)
    {
        foreach (var node in Enum.GetValues<ChatNode>())
            call.Store.Run("DELETE FROM chat WHERE path = ?1", Chat(clan, node));
    }

    /// <summary>Whatever names the caller, who deletes his account. Open chats hear that it has gone, and nothing of what it said.</summary>
    public static void DropAbout(Call call)
    {
        call.Store.Run("DELETE FROM chat WHERE instr(path, ?1)", call.Me);
        foreach (var entry in Read(call, "instr(value, ?1)", call.Me)) Remove(call, entry with { Value = [] });
    }

    /// <summary>Takes a name that the host has banned out of what stands in the chats.</summary>
    public static void HideName(Call call, string name) => Rename(call, name, HouseRules.HiddenName, about: "");

    /// <summary>What stands in the chats by or about a player follows his name, also in open ones.</summary>
    /// <param name="about">The player; without one it concerns everybody of that name.</param>
    public static void Rename(Call call, string name, string to, string about)
    {
        // All members that hold a name end in "name": somebody may have written the same word, or only "?".
        if (name != "") call.Store.Run("""
            REPLACE INTO chat (path, key, time, value, born, gone)
            SELECT path, key, time, replace(value, 'name":' || ?1, 'name":' || ?2), ifnull(born, seq), gone FROM chat
            WHERE instr(value, 'name":' || ?1) AND (?3 = '' OR instr(value, ?3)) ORDER BY seq
            """, Wire.Write(name), Wire.Write(to), about);
    }

    /// <summary>The last entries of a path, in the order of their times. Both bounds are included.</summary>
    [Event("TREE", "query")]
    static object Query(Call call, string path, long start_at = 0, long end_at = long.MaxValue, int last = MostKept)
    {
        Refused.Unless(path.Length <= LongestPath && last > 0);
        Refused.Unless(MayRead(call, path), Refused.Denied);
        var found = Read(call, "path = ?1 AND gone IS NULL AND time BETWEEN ?2 AND ?3 ORDER BY key DESC LIMIT ?4",
            path, start_at, end_at, last);
        found.Reverse();
        return new { list = found.ConvertAll(entry => new { key = entry.Key, value = entry.Value }) };
    }

    /// <param name="since">The seq of the last reply; null for a path that is watched anew.</param>
    /// <param name="last">How many of the entries that are there already are told to who watches anew.</param>
    sealed record Watch(string path, long? since = null, int last = 0);

    /// <summary>What has happened below each path since the caller last asked.</summary>
    [Event("TREE", "watch")]
    static object Changes(Call call, List<Watch> list)
    {
        Refused.Unless(list.Count <= MostWatched && list.TrueForAll(watch => watch.path.Length <= LongestPath));
        var changes = list.Where(watch => MayRead(call, watch.path)).SelectMany(watch => watch.since is { } since
            ? Read(call, "path = ?1 AND seq > ?2 ORDER BY seq", watch.path, since).Select(entry => Told(entry, since))
            : Read(call, "path = ?1 AND gone IS NULL ORDER BY key DESC LIMIT ?2", watch.path, Math.Max(0, watch.last))
                .Select(entry => Told(entry, since: 0)).Reverse());
        return new
        {
            changes = changes.ToList(),
            seq = call.Store.Number("SELECT ifnull(max(seq), 0) FROM sqlite_sequence WHERE name = 'chat'"),
        };
    }

    static object Told(Entry entry, long since) => new
    {
        path = entry.Path,
        key = entry.Key,
        value = entry.Value,
        kind = entry.Gone ? "removed" : entry.Born > since ? "added" : "changed",
    };
}

/// <summary>The nodes of a clan's chat bear the numbers of what lies in them.</summary>
enum ChatNode { Posts = 0, Goods = 1, Joining = 4, Help = 5 }
