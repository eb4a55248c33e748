using static QuestAnswer;

namespace Backend;

// Each player's storage of scrolls. What finds no room waits on a shelf for a while.
static partial class ClanQuests
{
    // `until` is the end of a box's wait on the shelf; 0 in the storage. `code` was the game's name for one gain, and is no longer written.
    [Migration("quests", 3)]
    const string BoxTables = """
        CREATE TABLE quest_box (id INTEGER PRIMARY KEY AUTOINCREMENT,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, scroll INTEGER NOT NULL, state INTEGER NOT NULL,
            seen INTEGER NOT NULL DEFAULT 0, until INTEGER NOT NULL DEFAULT 0, quest INTEGER, code TEXT, UNIQUE (player, code));
        CREATE TABLE quest_worker (box INTEGER NOT NULL REFERENCES quest_box ON DELETE CASCADE,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, tasks INTEGER NOT NULL, owns INTEGER NOT NULL,
            PRIMARY KEY (box, player));
        """;

    const int Waiting = 0, InUse = 1, Rewarding = 2, Full = 1, MostAtOnce = 20, MostKinds = 30, MostOnShelf = 200;
    const long ScrollWaits = Calendar.Day, RewardWaits = Calendar.Week;

    sealed record Box(long Id, int Scroll, int State, bool Seen, long Until);

    static List<Box> BoxesOf(Call call, bool shelf) => call.Store.All(
        "SELECT id, scroll, state, seen, until FROM quest_box WHERE player = ?1 AND (until > 0) = ?2 ORDER BY id",
        row => new Box(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), row.GetBoolean(3), row.GetInt64(4)), call.Me, shelf);

    static int CapacityOf(Call call) =>
        (int?)call.Doc(Kept)?["capacity"] ?? call.Server.Content.Setting("box_storage_start_count");

    static long? WaitingBox(Call call, int scroll) =>
        BoxesOf(call, shelf: false).Find(box => box.Scroll == scroll && box.State == Waiting)?.Id;

    static void UseBox(Call call, long box, long quest) =>
        call.Store.Run("UPDATE quest_box SET state = ?2, quest = ?3 WHERE id = ?1", box, InUse, quest);

    /// <summary>Puts a box where there is room for it.</summary>
    static long AddBox(Call call, int scroll, int state)
    {
        DropSpent(call);
        bool full = BoxesOf(call, shelf: false).Count >= CapacityOf(call);
        long until = full ? call.Now + (state == Rewarding ? RewardWaits : ScrollWaits) : 0;
        return call.Store.Number(
            "INSERT INTO quest_box (player, scroll, state, until) VALUES (?1, ?2, ?3, ?4) RETURNING id", call.Me, scroll, state, until);
    }

    /// <summary>The scroll's owner has its box; the others get one.</summary>
    static void RewardBox(Call call, Quest quest, Dictionary<string, int> workers)
    {
        long box = call.Store.Number("SELECT id FROM quest_box WHERE player = ?1 AND quest = ?2", call.Me, quest.Id);
        if (box == 0) box = AddBox(call, quest.Scroll, Rewarding);
        call.Store.Run("UPDATE quest_box SET state = ?2, quest = NULL, seen = 0 WHERE id = ?1", box, Rewarding);
        foreach (var (worker, tasks) in workers)
            call.Store.Run("INSERT INTO quest_worker VALUES (?1, ?2, ?3, ?4)", box, worker, tasks, worker == quest.Owner);
    }

    static object View(Call call, Box box) => new
    {
        id = box.Scroll,
        state = box.State,
        is_new = !box.Seen,
        isChecked = box.Seen,
        expired_time = box.Until,
        box_id = box.State == Rewarding ? $"{box.Id}" : null,
        members = box.State == Rewarding ? WorkersOf(call, box) : null,
    };

    static List<object> WorkersOf(Call call, Box box) => call.Store.All(
        "SELECT player, tasks, owns FROM quest_worker WHERE box = ?1 ORDER BY tasks DESC, player",
        row => (Player: row.GetString(0), Tasks: row.GetInt32(1), Owns: row.GetBoolean(2)), box.Id).ConvertAll<object>(worker =>
        {
            var who = Records.ProfileOf(call, worker.Player);
            return new { id = who.player_id, who.name, who.photo, who.photo_url, count = worker.Tasks, is_use_member = worker.Owns };
        });

    /// <summary>What has waited too long on the shelf, and scrolls that were taken down or not finished in time.</summary>
    static void DropSpent(Call call)
    {
        call.Store.Run("DELETE FROM quest_box WHERE player = ?1 AND until BETWEEN 1 AND ?2", call.Me, call.Now);
        call.Store.Run("""
            DELETE FROM quest_box WHERE player = ?1 AND state = ?2
                AND NOT EXISTS (SELECT 1 FROM quest WHERE quest.id = quest_box.quest AND quest.expiry > ?3)
            """, call.Me, InUse, call.Now);
    }

    /// <param name="VIEW">The player looks at his storage: what he sees now is new no longer.</param>
    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_BOX_STORAGE")]
    static object LoadBoxes(Call call, int VIEW = 0)
    {
        DropSpent(call);
        List<object> Views(bool shelf) => BoxesOf(call, shelf).ConvertAll(box => View(call, box));
        var (list, temp_list) = (Views(shelf: false), Views(shelf: true));
        if (VIEW != 0)
        {
            call.Store.Run("UPDATE quest_box SET seen = 1 WHERE player = ?1", call.Me);
            // What has been finished just now is among them: word of it would count it as new once more.
            Messages.DropWaiting(call, "CLAN_TASK_FINISH");
        }
        var doc = call.Doc(Kept);
        var chance = new { count = (int?)doc?["taken"] ?? 0, ts = (long?)doc?["taken_at"] ?? 0 };
        return new { list, temp_list, chance, cap = CapacityOf(call) };
    }

    /// <summary>Adds scrolls, or with a negative count deletes one that waits.</summary>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "change_count")]
    static object ChangeCount(Call call, int itemID, int count)
    {
        Refused.Unless(ScrollOf(call, itemID) != null && count is -1 or (>= 1 and <= MostAtOnce));
        if (count < 0)
        {
            if (WaitingBox(call, itemID) is { } deleted) call.Store.Run("DELETE FROM quest_box WHERE id = ?1", deleted);
            return new { return_code = Done };
        }
        Refused.Unless(BoxesOf(call, shelf: true).Count <= MostOnShelf, Refused.TooLarge);
        long id = 0;
        for (int i = 0; i < count; i++) id = AddBox(call, itemID, Waiting);
        var box = BoxesOf(call, shelf: false).Concat(BoxesOf(call, shelf: true)).First(box => box.Id == id);
        return new { return_code = box.Until > 0 ? Full : Done, new_item = View(call, box) };
    }

    /// <summary>Makes a scroll that waits into the next better one. The game charges it.</summary>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "change_type")]
    static void Upgrade(Call call, int itemID, int itemID_to)
    {
        Refused.Unless(ScrollOf(call, itemID)?.upgrade == itemID_to && itemID_to > 0);
        long box = WaitingBox(call, itemID) ?? throw new Refused(Refused.Gone);
        call.Store.Run("UPDATE quest_box SET scroll = ?2 WHERE id = ?1", box, itemID_to);
    }

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "add_cap")]
    static object Enlarge(Call call)
    {
        int capacity = CapacityOf(call);
        if (capacity >= call.Server.Content.Setting("box_storage_max_count")) return new { return_code = Changed };
        call.Change(Kept, doc => doc["capacity"] = capacity + 1);
        return new { return_code = Done };
    }

    /// <summary>Moves a box from the shelf into the storage.</summary>
    /// <param name="itemID">Its place on the shelf, as the game was last told.</param>
    /// <param name="itemID_to">The scroll that makes way for it; -1 for an empty place.</param>
    /// <param name="expired_time">The end of its wait, by which a shelf that has changed is noticed.</param>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "receive_temp_item")]
    static object Move(Call call, int itemID, int itemID_to, long expired_time)
    {
        var box = BoxesOf(call, shelf: true).ElementAtOrDefault(itemID);
        var replaced = WaitingBox(call, itemID_to);
        bool hasRoom = itemID_to < 0 ? BoxesOf(call, shelf: false).Count < CapacityOf(call) : replaced != null;
        if (box == null || box.Until != expired_time || box.Until <= call.Now || !hasRoom) return new { return_code = -1 };
        call.Store.Run("DELETE FROM quest_box WHERE id = ?1", replaced);
        call.Store.Run("UPDATE quest_box SET until = 0 WHERE id = ?1", box.Id);
        return new { return_code = Done };
    }

    sealed record Gain(int id, int count);

    sealed record Opening(string box_id, Gain[]? rewards = null);

    /// <summary>Until its receipt has come it may be asked again: the first reply can have been lost.</summary>
    /// <param name="data">With what the game has drawn, which is owed until it is booked.</param>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "receive_reward")]
    static object Open(Call call, Opening data)
    {
        string claim = $"scroll {data.box_id}";
        if (!long.TryParse(data.box_id, out long id)
            || call.Store.Run("DELETE FROM quest_box WHERE id = ?1 AND player = ?2 AND state = ?3", id, call.Me, Rewarding) == 0
            && !Claims.IsOwed(call, claim))
            return new { success = 0 };
        Owe(call, claim, data.rewards);
        return new { success = 1 };
    }

    /// <summary>A repeated claim comes with what the game has drawn this time.</summary>
    static void Owe(Call call, string claim, Gain[]? rewards)
    {
        Claims.Settle(call, claim);
        Refused.Unless(rewards?.Length is null or <= MostKinds && (rewards ?? []).All(item => item.count > 0));
        foreach (var item in rewards ?? []) Claims.Owe(call, claim, new(item.id, item.count));
    }
}
