using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>
/// Everybody may write in a town's guest book and answer its entries. A text is changed only by its writer, and removed
/// by him or by the book's owner.
/// </summary>
static class GuestBook
{
    const string Family = "GUEST_BOOK_EVENTS", Update = "GUEST_BOOK_UPDATE";
    const int MostEntries = 200, LargestPage = 20;
    /// <summary>The same words in the same place are, for this long, the same line sent again after a lost answer.</summary>
    const long RepeatedWithin = Calendar.Minute;

    [Migration("guestbook", 1)]
    const string Tables = """
        -- A reply names its entry as root.
        CREATE TABLE guestbook (id INTEGER PRIMARY KEY AUTOINCREMENT,
            owner TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            writer TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            root INTEGER REFERENCES guestbook ON DELETE CASCADE,
            text TEXT NOT NULL, preset INTEGER NOT NULL, ts INTEGER NOT NULL,
            edited INTEGER NOT NULL DEFAULT 0, new INTEGER NOT NULL);
        CREATE INDEX guestbook_owner ON guestbook (owner, root);
        CREATE INDEX guestbook_root ON guestbook (root);
        CREATE INDEX guestbook_writer ON guestbook (writer);
        """;

    const string Select = "SELECT id, writer, root, text, preset, ts, edited, new FROM guestbook ";

    sealed record Line(long Id, string Writer, long? Root, string Text, int Preset, long Time, long Edited, bool New);

    static Line Read(SqliteDataReader row) => new(
        row.GetInt64(0), row.GetString(1), row.IsDBNull(2) ? null : row.GetInt64(2), row.GetString(3),
        row.GetInt32(4), row.GetInt64(5), row.GetInt64(6), row.GetBoolean(7));

    static long IdOf(string text) => long.TryParse(text, out long id) ? id : throw new Refused(Refused.Malformed);

    static Line? Find(Call call, string owner, string id, string? root = null) => call.Store.One(
        Select + "WHERE id = ?1 AND owner = ?2 AND root IS ?3", Read, IdOf(id), owner,
            root == null ? null : IdOf(root));

    static List<Line> RepliesTo(Call call, long entry) =>
        call.Store.All(Select + "WHERE root = ?1 ORDER BY id", Read, entry);

    /// <summary>The ready-made sentences of a town's newest entries.</summary>
    public static List<int> NewestPresets(Call call, string owner, int count) => call.Store.All(
        "SELECT preset FROM guestbook WHERE owner = ?1 AND root IS NULL ORDER BY id DESC LIMIT ?2", row => row.GetInt32(0), owner, count);

    public static long NewestTime(Call call, string owner) =>
        call.Store.Number("SELECT ifnull(max(ts), 0) FROM guestbook WHERE owner = ?1 AND root IS NULL", owner);

    /// <summary>The newest entries that are older than "itemID". Only the owner hears what is new.</summary>
    [Event(Family, "GUEST_BOOK_GET")]
    static object Page(Call call, string playerID, int count = LargestPage, string itemID = "")
    {
        Refused.Unless(count is > 0 and <= LargestPage);
        bool own = playerID == call.Me;
        if (own) Neighbours.Advance(call);
        var entries = call.Store.All(Select + "WHERE owner = ?1 AND root IS NULL AND id < ?2 ORDER BY id DESC LIMIT ?3",
            Read, playerID, itemID == "" ? long.MaxValue : IdOf(itemID), count + 1);
        bool isLast = entries.Count <= count;
        bool newOnBottom = own && !isLast && call.Store.Number(
            "SELECT count(*) FROM guestbook WHERE owner = ?1 AND new AND ifnull(root, id) <= ?2",
            call.Me, entries[count].Id) > 0;
        var list = entries.Take(count).Select(entry => Shown(call, entry, RepliesTo(call, entry.Id), own)).ToList();
        return new { list, isLast, newOnBottom };
    }

    [Event(Family, "GUEST_BOOK_GET_REPLY")]
    static object Replies(Call call, string playerID, string itemID)
    {
        var entry = Find(call, playerID, itemID) ?? throw new Refused(Refused.Gone);
        return new
        {
            list = RepliesTo(call, entry.Id)
            .ConvertAll(reply => Shown(call, reply, [], playerID == call.Me))
        };
    }

    static object Shown(Call call, Line line, List<Line> replies, bool toOwner) => new
    {
        id = $"{line.Id}",
        data = Records.ProfileOf(call, line.Writer),
        message = line.Text,
        messageId = line.Preset,
        ts = line.Time,
        lastTs = line.Edited,
        isNew = toOwner && line.New,
        hasNewReply = toOwner && replies.Exists(reply => reply.New),
        reply = replies.ConvertAll(reply => Shown(call, reply, [], toOwner)),
    };

    [Event(Family, "GUEST_BOOK_ADD")]
    static object Add(Call call, string receiverId, string message, int messageId = TextRules.FreeText)
    {
        Refused.Unless(Players.Exists(call, receiverId), Refused.Gone);
        var result = Write(call, receiverId, null, message, messageId);
        MakeRoom(call, receiverId);
        return new { result };
    }

    // Whoever has written most gives way, so that nobody can push the others out of a book.
    static void MakeRoom(Call call, string owner)
    {
        const string Entries = "FROM guestbook WHERE owner = ?1 AND root IS NULL";
        if (call.Store.Number($"SELECT count(*) {Entries}", owner) <= MostEntries) return;
        var (id, writer) = call.Store.One($"""
            DELETE FROM guestbook
            WHERE id = (SELECT min(id) {Entries} GROUP BY writer ORDER BY count(*) DESC, min(id) LIMIT 1) RETURNING id, writer
            """, row => (row.GetInt64(0), row.GetString(1)), owner);
        TakeBackNews(call.As(writer!), owner, id);
    }

    static void TakeBackNews(Call call, string owner, long id) => Messages.TakeBack(call, owner, Update, $"\"ID\":\"{id}\"");

    /// <summary>The "result" is 1 when the entry has gone or takes no more replies.</summary>
    [Event(Family, "GUEST_BOOK_REPLY_ADD")]
    static object AddReply(Call call, string receiverId, string itemId, string message, int messageId = TextRules.FreeText)
    {
        if (Find(call, receiverId, itemId) is not { } entry || RepliesTo(call, entry.Id).Count >= TextRules.MostReplies)
            return new { result = 1 };
        return new { result = 0, item = Write(call, receiverId, entry.Id, message, messageId) };
    }

    static object Write(Call call, string owner, long? root, string message, int preset)
    {
        // Every reader sees a preset in his own language.
        string text = preset > 0 ? PublicText.Clean(message, TextRules.LongestEntry) : Checked(message);
        preset = preset > 0 ? preset : TextRules.FreeText;
        var repeated = call.Store.One(Select + """
            WHERE id = (SELECT max(id) FROM guestbook WHERE writer = ?1)
            AND owner = ?2 AND root IS ?3 AND text = ?4 AND preset = ?5 AND ts > ?6
            """, Read, call.Me, owner, root, text, preset, call.Now - RepeatedWithin);
        if (repeated != null) return new { id = $"{repeated.Id}", ts = repeated.Time };
        long id = call.Store.Number("""
            INSERT INTO guestbook (owner, writer, root, text, preset, ts, new)
            VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7) RETURNING id
            """, owner, call.Me, root, text, preset, call.Now, owner != call.Me);
        Tell(call, owner, isWrite: true, id, root);
        return new { id = $"{id}", ts = call.Now };
    }

    static string Checked(string message)
    {
        string text = PublicText.Clean(message.Trim(), TextRules.LongestEntry);
        Refused.Unless(text != "" && message.Trim().Length <= TextRules.LongestEntry);
        return text;
    }

    static void Tell(Call call, string owner, bool isWrite, long id, long? root)
    {
        if (owner == call.Me) return;
        var news = new { isWrite, ID = $"{id}", isReply = root != null, rootID = $"{root}" };
        Messages.Push(call, owner, Update, news);
    }

    [Event(Family, "GUEST_BOOK_MODIFY")]
    static object Edit(Call call, string playerID, string itemID, string message) =>
        new { result = Rewrite(call, Find(call, playerID, itemID), message) };

    [Event(Family, "GUEST_BOOK_REPLY_MODIFY")]
    static object EditReply(Call call, string receiverId, string itemId, string replyId, string message) =>
        new { result = 0, last_ts = Rewrite(call, Find(call, receiverId, replyId, itemId), message) };

    static long Rewrite(Call call, Line? line, string message)
    {
        if (line == null) throw new Refused(Refused.Gone);
        Refused.Unless(line.Writer == call.Me, Refused.Gone);
        call.Store.Run("UPDATE guestbook SET text = ?2, preset = ?3, edited = ?4 WHERE id = ?1",
            line.Id, Checked(message), TextRules.FreeText, call.Now);
        return call.Now;
    }

    [Event(Family, "GUEST_BOOK_REMOVE")]
    static object Remove(Call call, string playerID, string itemID) =>
        Erase(call, playerID, Find(call, playerID, itemID));

    [Event(Family, "GUEST_BOOK_REPLY_REMOVE")]
    static object RemoveReply(Call call, string receiverId, string itemId, string replyId) =>
        Erase(call, receiverId, Find(call, receiverId, replyId, itemId));

    static object Erase(Call call, string owner, Line? line)
    {
        if (line == null) throw new Refused(Refused.Gone);
        Refused.Unless(line.Writer == call.Me || owner == call.Me, Refused.Gone);
        call.Store.Run("DELETE FROM guestbook WHERE id = ?1", line.Id);
        TakeBackNews(call.As(line.Writer), owner, line.Id);
        Tell(call, owner, isWrite: false, line.Id, line.Root);
        return new { result = true };
    }

    /// <summary>Before an account is deleted: what its player has written goes too, and nobody is to look for it.</summary>
    public static void TakeLeave(Call call)
    {
        var unread = call.Store.All("SELECT owner, id, root FROM guestbook WHERE writer = ?1 AND new",
            row => (Owner: row.GetString(0), Id: row.GetInt64(1), Root: row.IsDBNull(2) ? (long?)null : row.GetInt64(2)), call.Me);
        foreach (var line in unread)
        {
            TakeBackNews(call, line.Owner, line.Id);
            Tell(call, line.Owner, isWrite: false, line.Id, line.Root);
        }
    }

    /// <summary>The caller has seen the entries of his book down to "oldest" or, with an id, one entry and its replies.</summary>
    [Event(Family, "GUEST_BOOK_CLEAR_NEW")]
    static void ClearNew(Call call, string itemID, string oldest = "")
    {
        const string Clear = "UPDATE guestbook SET new = 0 WHERE owner = ?1 AND ";
        if (itemID == "") call.Store.Run(Clear + "root IS NULL AND id >= ?2", call.Me, oldest == "" ? 0 : IdOf(oldest));
        else call.Store.Run(Clear + "ifnull(root, id) = ?2", call.Me, IdOf(itemID));
    }
}
