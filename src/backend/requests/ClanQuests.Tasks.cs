using System.Text.Json.Nodes;
using Common;
using static QuestAnswer;

namespace Backend;

// The members' tasks, the record of what they did, and what they hear when a task is lost.
static partial class ClanQuests
{
    [Migration("quests", 2)]
    const string Logs = """
        CREATE TABLE quest_log (team TEXT NOT NULL, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            type INTEGER NOT NULL, item INTEGER NOT NULL, time INTEGER NOT NULL);
        CREATE INDEX quest_log_team ON quest_log (team, player, time);
        """;

    const string Kept = "quests", Failed = "quest_failed";
    const long LogsKept = 14 * Calendar.Day;

    enum Deed { Add, Remove, Cancel, Finish }

    enum Failure { Destroyed, OwnerLeft }

    [Table("EventID")]
    sealed class Mission
    {
        [Column("EventID")] public int id = 0;
        [Column("ClubActivity")] public int activity = 0;
        [Column("Reward")] public List<Item> rewards = [];
    }

    sealed record Taking(string item_id, bool is_use_cash = false);

    /// <summary>How many tasks a team's tier lets a member take without paying, and the seconds in which one take comes back.</summary>
    static (int Count, long Interval) FreeTakes(Call call, string team)
    {
        var tiers = call.Server.Content.SettingList("task_counts").ToList();
        int tier = ClanLeague.TierOf(call, team);
        var row = tiers.Find(one => (int?)one.Attribute("tier") == tier) ?? tiers[0];
        return ((int)row.Attribute("count")!, (int)row.Attribute("interval_minute")! * 60L);
    }

    /// <summary>Two members who want one task come one after the other: the second finds it held.</summary>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "take")]
    static object Take(Call call, int index, int task_index, Taking data)
    {
        string team = MyTeam(call);
        CleanUp(call, team);
        long now = call.Now / 1000, allBack = Math.Max(now, (long?)call.Doc(Kept)?["task_time"] ?? 0);
        var (count, interval) = data.is_use_cash ? default : FreeTakes(call, team);
        bool mayTake = data.is_use_cash || allBack - now <= (count - 1) * interval;
        if (!mayTake || At(call, team, index, data.item_id) is not { } quest || task_index < 0 || task_index >= quest.Missions.Length
            || IsBusy(call, team) || !Hold(call, quest, task_index))
            return new { return_code = Changed, item = View(call, team, index) };
        // What is still to be told about a task that he has lost must not be taken for news of this one.
        TakeFailure(call);
        if (data.is_use_cash) return new { return_code = Done };
        long task_time = allBack + interval;
        call.Change(Kept, doc =>
        {
            doc["task_time"] = task_time;
            doc["taken"] = ((int?)doc["taken"] ?? 0) + 1;
            doc["taken_at"] = call.Now;
        });
        return new { return_code = Done, task_time };
    }

    static bool Hold(Call call, Quest quest, int task) => call.Store.Run("""
        INSERT INTO quest_task (quest, place, player) VALUES (?1, ?2, ?3)
        ON CONFLICT DO UPDATE SET player = excluded.player, locked = 0, progress = 0
        WHERE player IS NULL AND complete = 0 AND locked <= ?4
        """, quest.Id, task, call.Me, call.Now) > 0;

    sealed record Progress(float progress);

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "update_progress")]
    static void Report(Call call, int index, int task_index, Progress data)
    {
        Refused.Unless(data.progress is >= 0 and <= 1);
        if (At(call, MyTeam(call), index) is not { } quest) return;
        call.Store.Run("UPDATE quest_task SET progress = ?4 WHERE quest = ?1 AND place = ?2 AND player = ?3 AND complete = 0",
            quest.Id, task_index, call.Me, data.progress);
    }

    sealed record Ending(string item_id, int log_id = 0);

    /// <summary>Gives up the caller's own task or, with the right to do so, cancels another member's.</summary>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "cancel")]
    static object Cancel(Call call, int index, int task_index, Ending data)
    {
        string team = MyTeam(call);
        CleanUp(call, team);
        var quest = At(call, team, index, data.item_id);
        var task = quest == null ? null : TasksOf(call, quest).Find(task => task.Place == task_index);
        if (task is not { Complete: false, Player: not "" } || task.Player != call.Me && MyGrade(call) < Settings(call, team).mission_cancel)
            return new { return_code = Changed, item = View(call, team, index) };
        long time = call.Now + call.Server.Content.Setting("task_give_up_cooltime") * Calendar.Minute;
        call.Store.Run("UPDATE quest_task SET player = NULL, locked = ?3, progress = 0 WHERE quest = ?1 AND place = ?2",
            quest!.Id, task_index, time);
        call.Store.Run("REPLACE INTO quest_loser VALUES (?1, ?2, ?3)", quest.Id, task_index, task.Player);
        if (task.Player != call.Me) Messages.Push(call, task.Player, "CLAN_TASK_FAILED", new { });
        Note(call.As(task.Player), team, Deed.Cancel, data.log_id > 0 ? data.log_id : MissionsAt(call, quest, task_index).FirstOrDefault());
        return new { return_code = Done, time };
    }

    /// <summary>Until the receipt of its reward has come it may be asked again: the first reply can have been lost.</summary>
    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "finish")]
    static object Finish(Call call, int index, int task_index, Ending data)
    {
        string team = MyTeam(call), claim = $"quest {data.item_id} task {task_index}";
        CleanUp(call, team);
        var config = Settings(call, team);
        var hanging = At(call, team, index, data.item_id);
        if (Claims.IsOwed(call, claim))
            return new { return_code = Done, complete = hanging == null, clan_slot_lock_data = MyEnds(call, team), clan_config = config };
        if (hanging is not { } quest || call.Store.Run("""
            UPDATE quest_task SET complete = 1, progress = 1 WHERE quest = ?1 AND place = ?2 AND player = ?3 AND complete = 0
            """, quest.Id, task_index, call.Me) == 0)
            return new { return_code = Changed, item = View(call, team, index), clan_config = config };
        // The mission behind a task depends on the player's level, which the game knows.
        int done = MissionsAt(call, quest, task_index) is var missions && missions.Contains(data.log_id) ? data.log_id : missions.FirstOrDefault();
        Note(call, team, Deed.Finish, done);
        var mission = call.Server.Content.Table<Mission>("missions").Find(mission => mission.id == done);
        Clans.AddActivity(call, mission?.activity ?? 0, Clans.Deed.Task);
        if (Neighbours.Find(call, call.Me) == null)
        {
            foreach (var item in mission?.rewards ?? []) Claims.Owe(call, claim, new(item.id, item.count));
            call.Change(Kept, doc => doc["finished"] = claim);
        }
        var tasks = TasksOf(call, quest);
        bool complete = tasks.Count(task => task.Complete) == quest.Missions.Length;
        if (complete) Complete(call, team, quest, tasks);
        return new { return_code = Done, complete, clan_slot_lock_data = MyEnds(call, team), clan_config = config };
    }

    /// <summary>All who took part, and the one whose scroll it was, find its reward in their storage.</summary>
    static void Complete(Call call, string team, Quest quest, List<Task> tasks)
    {
        AddToGoal(call, team, ScrollOf(call, quest.Scroll)?.score ?? 0);
        var workers = tasks.Where(task => task.Player != "").CountBy(task => task.Player).ToDictionary();
        if (quest.Owner != "") workers.TryAdd(quest.Owner, 0);
        foreach (string worker in workers.Keys.Where(worker => Neighbours.Find(call, worker) == null))
        {
            RewardBox(call.As(worker), quest, workers);
            // The one who has just finished it sees so for himself.
            if (worker != call.Me) Messages.Push(call, worker, "CLAN_TASK_FINISH", new { score = GoalScore(call, team) });
        }
        call.Store.Run("DELETE FROM quest WHERE id = ?1", quest.Id);
        Rest(call, team, quest.Place, 0, quest.Owner, call.Now);
    }

    static void Fail(Call call, string player, Quest quest, Failure reason)
    {
        call.As(player).Keep(Failed, new()
        {
            ["name"] = Records.ProfileOf(call, call.Me).name,
            ["id"] = quest.Scroll,
            ["name_owner"] = quest.Owner == "" ? "" : Records.ProfileOf(call, quest.Owner).name,
            ["reason"] = (int)reason,
        });
        Messages.Push(call, player, "CLAN_TASK_FAILED", new { });
    }

    /// <summary>Why the caller has lost his task, told once.</summary>
    static JsonObject? TakeFailure(Call call)
    {
        Messages.DropWaiting(call, "CLAN_TASK_FAILED");
        var failure = call.Doc(Failed);
        call.Store.Run("DELETE FROM doc WHERE player = ?1 AND kind = ?2", call.Me, Failed);
        return failure;
    }

    static void Note(Call call, string team, Deed deed, int item)
    {
        call.Store.Run("DELETE FROM quest_log WHERE team = ?1 AND time < ?2", team, call.Now - LogsKept);
        call.Store.Run("INSERT INTO quest_log VALUES (?1, ?2, ?3, ?4, ?5)", team, call.Me, (int)deed, item, call.Now);
    }

    /// <param name="player_id">For the details: whose.</param>
    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_TASK_LOG")]
    static object Log(Call call, string type, string player_id)
    {
        string team = MyTeam(call);
        if (type == "detail")
            return new
            {
                list = call.Store.All("SELECT item, type, time FROM quest_log WHERE team = ?1 AND player = ?2 ORDER BY time DESC LIMIT 200",
                    row => new { id = row.GetInt32(0), type = row.GetInt32(1), ts = row.GetInt64(2) }, team, player_id),
            };
        var counts = call.Store.All("SELECT player, type, count(*) FROM quest_log WHERE team = ?1 GROUP BY player, type",
            row => (Player: row.GetString(0), Deed: row.GetInt32(1), Count: row.GetInt32(2)), team).ToLookup(row => row.Player);
        var members = Clans.MatesOf(call, call.Me).Prepend(call.Me).Union(counts.Select(one => one.Key));
        return new
        {
            list = members.Select(id => new
            {
                id,
                data = Enum.GetValues<Deed>().Select(deed => counts[id].FirstOrDefault(row => row.Deed == (int)deed).Count),
            }),
        };
    }
}
