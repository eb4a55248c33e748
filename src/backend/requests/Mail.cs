namespace Backend;

/// <summary>The mailbox. The game books a reward itself when the mail has been taken out here, so that must succeed only once.</summary>
static class Mail
{
    const string Arrived = "REWARD_ADD_TO_QUEUE", Cleared = "mail_cleared";
    const int MostAtOnce = 20, MostKept = 1000, LongestText = 1000;
    public const long UsualLife = 30 * Calendar.Day;

    [Migration("mail", 1)]
    const string Tables = """
        CREATE TABLE mail (id INTEGER PRIMARY KEY AUTOINCREMENT,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            item INTEGER, count INTEGER, npc INTEGER, message INTEGER, text TEXT, date INTEGER, expiry INTEGER);
        CREATE INDEX mail_player ON mail (player);
        """;

    /// <summary>The end of its life by the clock of the waits. One that came while the machine's date stood back is not over when that is put right.</summary>
    [Migration("mail", 2)]
    const string Moments = "ALTER TABLE mail ADD COLUMN moment INTEGER NOT NULL DEFAULT 0";

    /// <summary>Without a text, the game shows that of its mail table's row <paramref name="messageID"/>. Dates are epoch milliseconds.</summary>
    public sealed record Reward(
        int itemID, int value, int npcID = 0, int messageID = 0, string? text = null,
        long activationDate = 0, long expiryDate = 0, string? playerID = null);

    /// <summary>Stores the mail and tells its player, who sees it from its activation on. Gives its id.</summary>
    public static long Send(Call call, string player, Reward reward)
    {
        long date = Math.Max(reward.activationDate, call.Now);
        long expiryDate = reward.expiryDate > 0 ? reward.expiryDate : call.Date + (date - call.Now) + UsualLife;
        var text = reward.text ?? "";
        long id = call.Store.Number("INSERT INTO mail VALUES (NULL, ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9) RETURNING id",
            player, reward.itemID, reward.value, reward.npcID, reward.messageID, text, date, expiryDate, call.MomentOf(expiryDate));
        Messages.Push(call, player, Arrived, due: date, data: new
        {
            rewardID = $"{id}",
            rewardLength = 1,
            itemID = new[] { reward.itemID },
            count = new[] { reward.value },
            npcID = new[] { reward.npcID },
            messageID = new[] { reward.messageID },
            text = new[] { text },
            senderID = "",
            senderName = "",
            senderPhotoID = PostOffice.Photo,
            date,
            expiryDate,
        });
        return id;
    }

    /// <param name="code">What the back end owes under that name is settled by this.</param>
    [Event("REWARD_ADD_TO_QUEUE_02")]
    static void Add(Call call, List<Reward> rewards, string? code = null)
    {
        Refused.Unless(rewards.All(reward => string.IsNullOrEmpty(reward.playerID) || reward.playerID == call.Me), Refused.Denied);
        Refused.Unless(rewards.All(reward => reward is { value: > 0, text: null or { Length: <= LongestText } }
            && reward.activationDate < call.Now + UsualLife));
        long kept = call.Store.Number("SELECT count(*) FROM mail WHERE player = ?1 AND (expiry >= ?2 OR moment >= ?3)", call.Me, call.Date, call.Now);
        Refused.Unless(rewards.Count <= MostAtOnce && kept + rewards.Count <= MostKept, Refused.TooLarge);
        foreach (var reward in rewards) Send(call, call.Me, reward);
        if (code != null) Claims.Settle(call, code);
    }

    [Event("REWARD_GET_ALL_FROM_QUEUE")]
    static object List(Call call)
    {
        // A mail that came by the list and by a message would be listed, and paid, twice.
        Messages.DropWaiting(call, Arrived);
        ClearOut(call);
        var items = call.Store.All("""
            SELECT id, item, count, npc, message, text, date, max(expiry, moment - ?2 + ?3) FROM mail
            WHERE player = ?1 AND date <= ?2 AND (expiry >= ?3 OR moment >= ?2) ORDER BY id LIMIT ?4
            """, row => new
        {
            rewardID = row.GetString(0),
            itemID = row.GetInt32(1),
            value = row.GetInt32(2),
            npcID = row.GetInt32(3),
            messageID = row.GetInt32(4),
            text = row.GetString(5),
            date = row.GetInt64(6),
            expiryDate = row.GetInt64(7),
            senderID = "",
            senderName = "",
            senderPhotoID = PostOffice.Photo,
        }, call.Me, call.Now, call.Date, MostKept);
        return new { items };
    }

    /// <summary>
    /// What has run out is not listed, and goes for good only when a date that was noted a week ago had passed it too. A machine's date may
    /// stand wrong for a day, and the gifts must still be there when it is put right.
    /// </summary>
    static void ClearOut(Call call)
    {
        long noted = (long?)call.Doc(Cleared)?["date"] ?? 0;
        if (noted <= call.Date && call.Date < noted + Calendar.Week) return;
        if (noted <= call.Date) call.Store.Run("DELETE FROM mail WHERE player = ?1 AND expiry < ?2 AND moment < ?3", call.Me, noted, call.Now);
        call.Keep(Cleared, new() { ["date"] = call.Date });
    }

    [Event("REWARD_REMOVE_FROM_QUEUE")]
    static void Take(Call call, List<string> rewardID)
    {
        Refused.Unless(rewardID.Count <= MostKept, Refused.TooLarge);
        int taken = rewardID.Count(id => HandOut(call, id));
        Refused.Unless(taken > 0 || rewardID.Count == 0, Refused.Gone);
    }

    static bool HandOut(Call call, string id)
    {
        var reward = call.Store.One("""
            DELETE FROM mail WHERE id = ?1 AND player = ?2 AND date <= ?3 AND (expiry >= ?4 OR moment >= ?3)
            RETURNING item, count, npc, message, text, expiry
            """, row => new Reward(row.GetInt32(0), row.GetInt32(1), row.GetInt32(2), row.GetInt32(3), row.GetString(4),
                expiryDate: row.GetInt64(5)),
            id, call.Me, call.Now, call.Date);
        if (reward != null) Claims.Owe(call, $"mail {id}", reward);
        return reward != null;
    }
}
