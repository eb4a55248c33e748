using System.Text.Json;
using Common;
using static QuestAnswer;

namespace Backend;

/// <summary>
/// The boards on which scrolls hang. A board belongs to a clan or, without one, to a single player: its team. Each task of
/// a scroll is worked on by one member at a time.
/// </summary>
static partial class ClanQuests
{
    // The places of a board that are not in `quest` are empty; a rest keeps one so for a while.
    [Migration("quests", 1)]
    const string Tables = """
        CREATE TABLE quest (id INTEGER PRIMARY KEY AUTOINCREMENT, team TEXT NOT NULL, place INTEGER NOT NULL,
            scroll INTEGER NOT NULL, owner TEXT REFERENCES player ON DELETE SET NULL, expiry INTEGER NOT NULL,
            missions TEXT NOT NULL, UNIQUE (team, place));
        CREATE TABLE quest_task (quest INTEGER NOT NULL REFERENCES quest ON DELETE CASCADE, place INTEGER NOT NULL,
            player TEXT REFERENCES player ON DELETE SET NULL, complete INTEGER NOT NULL DEFAULT 0,
            locked INTEGER NOT NULL DEFAULT 0, progress REAL NOT NULL DEFAULT 0, PRIMARY KEY (quest, place));
        CREATE INDEX quest_task_player ON quest_task (player);
        CREATE TABLE quest_loser (quest INTEGER NOT NULL REFERENCES quest ON DELETE CASCADE, task INTEGER NOT NULL,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, PRIMARY KEY (quest, task));
        CREATE TABLE quest_rest (team TEXT NOT NULL, place INTEGER NOT NULL, until INTEGER NOT NULL,
            owner TEXT REFERENCES player ON DELETE SET NULL, ended INTEGER NOT NULL, PRIMARY KEY (team, place));
        CREATE TABLE quest_team (team TEXT PRIMARY KEY, config TEXT, advanced INTEGER NOT NULL DEFAULT 0);
        """;

    const int Places = 6;

    sealed record Config(int required_grade_for_drop, int mission_cancel, int lock_time_for_last_user, int banned_scroll);

    /// <summary>The lowest scroll stands for no limit.</summary>
    static readonly Config Usual = new(30, 40, 0, 99000);

    sealed record Quest(long Id, int Place, int Scroll, string Owner, long Expiry, int[] Missions);

    sealed record Task(int Place, string Player, bool Complete, long Locked, float Progress)
    {
        public bool IsOpenOf(string player) => !Complete && Player == player;
    }

    [Table("ID")]
    sealed class Scroll
    {
        [Column("ID")] public int id = 0;
        [Column("Mission_Count")] public int tasks = 0;
        [Column("Mission_Group")] public int group = 0;
        [Column("Score")] public int score = 0;
        [Column("Upgrade_Id")] public int upgrade = 0;
        [Column("End_Minute")] public int minutes = 0;
    }

    static List<Scroll> Scrolls(Call call) => call.Server.Content.Table<Scroll>("club_scrolls");
    static Scroll? ScrollOf(Call call, int id) => Scrolls(call).Find(scroll => scroll.id == id);

    static string MyTeam(Call call) => Clans.Mine(call)?.Clan ?? call.Me;

    /// <summary>A player alone is his own master.</summary>
    static int MyGrade(Call call) => (int)(Clans.Mine(call)?.Grade ?? Clans.Grade.Master);

    /// <summary>What a clan's master has settled about its quests.</summary>
    public static object ConfigOf(Call call, string? clan) => Settings(call, clan ?? "");

    static Config Settings(Call call, string team) =>
        call.Store.Text("SELECT config FROM quest_team WHERE team = ?1 AND config IS NOT NULL", team) is { } json
            ? JsonSerializer.Deserialize<Config>(json, Wire.Options)! : Usual;

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_CONFIG_UPDATE")]
    static object Configure(Call call, Config config_data)
    {
        string team = MyTeam(call);
        if (Clans.Mine(call, Clans.Grade.Master) == null) return new { result = false };
        Refused.Unless(config_data.lock_time_for_last_user is >= 0 and <= 1800);
        call.Store.Run("""
            INSERT INTO quest_team (team, config) VALUES (?1, ?2) ON CONFLICT DO UPDATE SET config = excluded.config
            """, team, Wire.Write(config_data));
        return new { result = true };
    }

    static List<Quest> All(Call call, string team) => call.Store.All("""
        SELECT id, place, scroll, ifnull(owner, ''), expiry, missions FROM quest WHERE team = ?1 AND expiry > ?2 ORDER BY place
        """, row => new Quest(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), row.GetString(3), row.GetInt64(4),
        JsonSerializer.Deserialize<int[]>(row.GetString(5))!), team, call.Now);

    static Quest? At(Call call, string team, int place) => All(call, team).Find(quest => quest.Place == place);

    /// <summary>The quest that the game has named, if it still hangs there.</summary>
    static Quest? At(Call call, string team, int place, string code) =>
        At(call, team, place) is { } quest && $"{quest.Id}" == code ? quest : null;

    static List<Task> TasksOf(Call call, Quest quest) => call.Store.All("""
        SELECT place, ifnull(player, ''), complete, locked, progress FROM quest_task WHERE quest = ?1 ORDER BY place
        """, row => new Task(row.GetInt32(0), row.GetString(1), row.GetBoolean(2), row.GetInt64(3), row.GetFloat(4)), quest.Id);

    static bool IsBusy(Call call, string team) =>
        All(call, team).Exists(quest => TasksOf(call, quest).Exists(task => task.IsOpenOf(call.Me)));

    /// <summary>Until when nobody can use an empty place; 0 when it is free.</summary>
    static long RestOf(Call call, string team, int place) => call.Store.Number(
        "SELECT until FROM quest_rest WHERE team = ?1 AND place = ?2 AND until > ?3", team, place, call.Now);

    /// <summary>When the caller's last scroll ended at each place, which may be kept from him for a while.</summary>
    static Dictionary<string, long> MyEnds(Call call, string team) => call.Store.All(
        "SELECT place, ended FROM quest_rest WHERE team = ?1 AND owner = ?2",
        row => (row.GetInt32(0), row.GetInt64(1)), team, call.Me).ToDictionary(end => $"{end.Item1}", end => end.Item2);

    static object View(Call call, string team, int place)
    {
        if (At(call, team, place) is not { } quest)
            return new
            {
                id = 0,
                owner = "",
                expire_time = 0L,
                deactivate_time = RestOf(call, team, place),
                selected_indexs = Empty.List,
                task = Empty.List,
                item_id = "",
            };
        var task = TasksOf(call, quest).ConvertAll(task =>
        {
            var who = task.Player == "" ? null : Records.ProfileOf(call, task.Player);
            return new
            {
                index = task.Place,
                player_id = task.Player,
                complete = task.Complete,
                deactivate_time = task.Locked,
                photo = who?.photo ?? 0,
                photo_url = who?.photo_url ?? "",
                name = who?.name ?? "",
                progress = task.Progress,
            };
        });
        return new
        {
            id = quest.Scroll,
            owner = quest.Owner,
            expire_time = quest.Expiry,
            deactivate_time = 0L,
            selected_indexs = quest.Missions,
            task,
            item_id = $"{quest.Id}",
        };
    }

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST")]
    static object Load(Call call, int VIEW = 0)
    {
        string team = MyTeam(call);
        CleanUp(call, team);
        var losers = call.Store.All("""
            SELECT loser.player, quest.place, loser.task FROM quest_loser AS loser JOIN quest ON quest.id = loser.quest WHERE quest.team = ?1
            """, row => (Player: row.GetString(0), Place: row.GetInt32(1), Task: row.GetInt32(2)), team);
        var doc = call.Doc(Kept);
        return new
        {
            list = Enumerable.Range(0, Places).Select(place => View(call, team, place)).ToList(),
            cancelers = losers.ConvertAll(lost =>
            {
                var who = Records.ProfileOf(call, lost.Player);
                return new { player_id = who.player_id, slot = lost.Place, index = lost.Task, who.photo, who.photo_url, who.name };
            }),
            config = Settings(call, team),
            clan_slot_lock_data = MyEnds(call, team),
            task_time = (long?)doc?["task_time"] ?? 0,
            finished = (string?)doc?["finished"],
            purpose_score = GoalScore(call, team),
            failed_item = VIEW != 0 ? TakeFailure(call) : null,
        };
    }

    /// <summary>A scroll that nobody has finished in time leaves its place to rest.</summary>
    static void CleanUp(Call call, string team)
    {
        var ended = call.Store.All("DELETE FROM quest WHERE team = ?1 AND expiry <= ?2 RETURNING place, expiry",
            row => (Place: row.GetInt32(0), Time: row.GetInt64(1)), team, call.Now);
        foreach (var (place, time) in ended) Rest(call, team, place, time + RestTime(call), null, time);
    }

    static long RestTime(Call call) => call.Server.Content.Setting("mission_give_up_cooltime") * Calendar.Minute;

    static void Rest(Call call, string team, int place, long until, string? owner, long ended) =>
        call.Store.Run("REPLACE INTO quest_rest VALUES (?1, ?2, ?3, ?4, ?5)", team, place, until, owner == "" ? null : owner, ended);

    sealed record Hanging(int[] empty_indexs);

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "add")]
    static object Add(Call call, int index, int box_id, int[] selected_indexs, Hanging? data = null)
    {
        string team = MyTeam(call);
        CleanUp(call, team);
        var scroll = ScrollOf(call, box_id) ?? throw new Refused(Refused.Malformed);
        Refused.Unless(selected_indexs.Length == scroll.tasks && selected_indexs.All(at => at is >= 0 and < 100)
            && selected_indexs.Distinct().Count() == selected_indexs.Length);
        var config = Settings(call, team);
        if (box_id < config.banned_scroll) return new { return_code = Forbidden, clan_config = config };

        var ends = MyEnds(call, team);
        bool IsFree(int place) => At(call, team, place) == null && RestOf(call, team, place) == 0
            && ends.GetValueOrDefault($"{place}") + config.lock_time_for_last_user * Calendar.Second <= call.Now;
        int place = index is >= 0 and < Places && IsFree(index) ? index
            : Enumerable.Range(0, Places).Where(IsFree).DefaultIfEmpty(-1).First();
        object? item = index is >= 0 and < Places ? View(call, team, index) : null;
        if (place < 0)
            return new
            {
                return_code = Done,
                index = -1,
                clan_config = config,
                items = (data?.empty_indexs ?? []).Distinct().Where(at => at is >= 0 and < Places).Select(at => View(call, team, at)).ToList(),
            };
        if (WaitingBox(call, box_id) is not { } box) return new { return_code = Changed, item, clan_config = config };

        long expired_time = call.Now + scroll.minutes * Calendar.Minute;
        long id = call.Store.Number("INSERT INTO quest VALUES (NULL, ?1, ?2, ?3, ?4, ?5, ?6) RETURNING id",
            team, place, box_id, call.Me, expired_time, Wire.Write(selected_indexs));
        UseBox(call, box, id);
        Note(call, team, Deed.Add, box_id);
        return new { return_code = Done, index = place, expired_time, item_id = $"{id}", item, clan_config = config };
    }

    sealed record Named(string item_id);

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "remove")]
    static object Remove(Call call, int index, Named data)
    {
        string team = MyTeam(call);
        CleanUp(call, team);
        var config = Settings(call, team);
        if (MyGrade(call) < config.required_grade_for_drop) return new { return_code = Forbidden, clan_config = config };
        if (At(call, team, index, data.item_id) is not { } quest)
            return new { return_code = Changed, item = View(call, team, index), clan_config = config };
        long time = call.Now + RestTime(call);
        TakeDown(call, quest, team, Failure.Destroyed, time);
        Note(call, team, Deed.Remove, quest.Scroll);
        return new { return_code = Done, time, clan_config = config };
    }

    static void TakeDown(Call call, Quest quest, string team, Failure reason, long restUntil)
    {
        foreach (var task in TasksOf(call, quest).Where(task => !task.Complete && task.Player != "" && task.Player != call.Me))
            Fail(call, task.Player, quest, reason);
        call.Store.Run("DELETE FROM quest WHERE id = ?1", quest.Id);
        Rest(call, team, quest.Place, restUntil, null, call.Now);
    }

    /// <summary>Before a member leaves or is removed: his scrolls go with him, and what he was working on becomes free.</summary>
    public static void Release(Call call, Clans.Member member)
    {
        foreach (var quest in All(call, member.Clan))
        {
            if (quest.Owner == member.Player) BringAlong(call, quest, member.Clan);
            else call.Store.Run("DELETE FROM quest_task WHERE quest = ?1 AND player = ?2 AND complete = 0", quest.Id, member.Player);
        }
    }

    /// <summary>Before a player enters a clan: the scrolls of his own board wait for the clan's.</summary>
    public static void Pack(Call call, string player)
    {
        foreach (var quest in All(call, player)) BringAlong(call, quest, player);
    }

    /// <summary>Before an account is deleted: the player's own board goes too.</summary>
    public static void TakeLeave(Call call)
    {
        foreach (string table in (string[])["quest", "quest_rest", "quest_goal"])
            call.Store.Run($"DELETE FROM {table} WHERE team = ?1", call.Me);
    }

    static void BringAlong(Call call, Quest quest, string team)
    {
        call.Store.Run("UPDATE quest_box SET state = ?2, quest = NULL WHERE quest = ?1", quest.Id, Waiting);
        TakeDown(call.As(quest.Owner), quest, team, Failure.OwnerLeft, call.Now);
    }

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK", "unlock_slot")]
    static object Unlock(Call call, int index)
    {
        string team = MyTeam(call);
        CleanUp(call, team);
        if (RestOf(call, team, index) == 0) return new { return_code = Changed, item = View(call, team, index) };
        call.Store.Run("DELETE FROM quest_rest WHERE team = ?1 AND place = ?2", team, index);
        return new { return_code = Done };
    }
}
