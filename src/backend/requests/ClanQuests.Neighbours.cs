using Common;

namespace Backend;

// What the neighbours do for the quests of a clan in which a real player is.
static partial class ClanQuests
{
    const long Pace = 3 * Calendar.Hour;
    /// <summary>Time enough for the neighbours to finish a scroll of which several players have done little.</summary>
    const long LastCall = 30 * Calendar.Hour;
    const int MostHanging = 3;

    [Table("ID", Every = true)]
    sealed class Missions
    {
        [Column("ID")] public int id = 0;
        [Column("Mission")] public List<int> missions = [];
    }

    static List<int> MissionsOf(Call call, Scroll scroll) =>
        call.Server.Content.Table<Missions>("club_scroll_missions").Find(row => row.id == scroll.group)?.missions ?? [];

    /// <summary>
    /// Twice a day one of them hangs up a scroll, and every three hours one finishes a task and the next begins. Two real
    /// players in a clan see the same neighbours, so what has been caught up with is noted for the clan.
    /// </summary>
    [Habit]
    static void WorkOnQuests(Call call, Meanwhile meanwhile)
    {
        if (Clans.Mine(call) is not { Clan: var clan }) return;
        long last = call.Store.Number("SELECT advanced FROM quest_team WHERE team = ?1", clan);
        call.Store.Run("""
            INSERT INTO quest_team (team, advanced) VALUES (?1, ?2) ON CONFLICT DO UPDATE SET advanced = excluded.advanced
            """, clan, call.Now);
        var members = Neighbours.Among(call, Clans.MatesOf(call, call.Me));
        if (members.Count == 0) return;
        // They go on while the players are away, for longer than any scroll hangs. A clan that none of them knew yesterday has done the work of a day.
        long known = Clans.MembersOf(call, clan).Where(member => Neighbours.Find(call, member.Player) == null).Min(member => member.Joined);
        long longest = call.Date - known < Calendar.Day ? Calendar.Day : Calendar.Week;
        var since = new Meanwhile(clan, Math.Max(last, call.Now - longest), meanwhile.To);
        var deeds = since.Moments(Calendar.Day / 2, "scroll").Select(moment => (moment, Act: (Action<Call, string, long>)HangUp))
            .Concat(since.Moments(Pace, "task").Select(moment => (moment, Act: (Action<Call, string, long>)Work)));
        foreach (var (moment, act) in deeds.OrderBy(deed => deed.moment))
            act(call.As(Luck.Of("member", clan, moment).Pick(members).Id, moment), clan, moment);
    }

    static void HangUp(Call member, string clan, long moment)
    {
        if (All(member, clan).Count >= MostHanging) return;
        int least = Settings(member, clan).banned_scroll;
        var choices = Scrolls(member).FindAll(scroll => scroll.id >= least && MissionsOf(member, scroll).Count >= scroll.tasks);
        if (choices.Count == 0) return;
        // Of two drawn the lower: the better ones are rarer.
        int best = Math.Min(Luck.Of("scroll", clan, moment).Below(choices.Count), Luck.Of("or", clan, moment).Below(choices.Count));
        var scroll = choices[best];
        int[] selected_indexs = [.. Enumerable.Range(0, MissionsOf(member, scroll).Count)
            .OrderBy(at => Luck.Of("mission", clan, moment, at).Bits).Take(scroll.tasks)];
        AddBox(member, scroll.id, Waiting);
        member.Ask("CLAN_TASK_EVENTS", new { handler = "CLAN_TASK", @operator = "add", index = -1, box_id = scroll.id, selected_indexs });
        ClanChat.Announce(member, clan, ClanChat.ScrollAdded, new { item_id = scroll.id });
    }

    static void Work(Call member, string clan, long moment)
    {
        foreach (var quest in All(member, clan))
            foreach (var task in TasksOf(member, quest).Where(task => !task.Complete && Neighbours.Find(member, task.Player) != null))
                Finish(member.As(task.Player, moment), clan, quest, task);

        // What would run out first is finished first.
        if (All(member, clan).OrderBy(quest => quest.Expiry).Select(quest => (Quest: quest, Free: FreeTasks(member, quest)))
            .FirstOrDefault(one => one.Free.Count > 0)
            is not { Quest: { } next } found) return;
        // One neighbour alone would do nearly all that hangs there, and leave several players nothing.
        if (next.Expiry > moment + LastCall && IsAmongPlayers(member, clan, moment)) return;
        int place = Luck.Of("choice", clan, moment).Pick(found.Free);
        member.Ask("CLAN_TASK_EVENTS", Deal("take", next, place));
        float progress = Luck.Of("progress", clan, moment).Between(1, 3) / 4f;
        member.Ask("CLAN_TASK_EVENTS", new
        {
            handler = "CLAN_TASK",
            @operator = "update_progress",
            index = next.Place,
            task_index = place,
            data = new { progress },
        });
    }

    /// <summary>Whether several players have been there lately.</summary>
    static bool IsAmongPlayers(Call member, string clan, long moment) => Clans.MembersOf(member, clan).Count(one =>
        Neighbours.Find(member, one.Player) == null && Players.LastSeen(member, one.Player) > moment - 2 * Calendar.Day) > 1;

    static void Finish(Call worker, string clan, Quest quest, Task task)
    {
        if ((bool?)worker.Ask("CLAN_TASK_EVENTS", Deal("finish", quest, task.Place))["complete"] == true)
            ClanChat.Announce(worker, clan, ClanChat.ScrollOpened, new { item_id = quest.Scroll });
    }

    /// <summary>Luck decides how much the neighbours do, not the count of free takes.</summary>
    static object Deal(string @operator, Quest quest, int task_index) => new
    {
        handler = "CLAN_TASK",
        @operator,
        index = quest.Place,
        task_index,
        data = new { item_id = $"{quest.Id}", is_use_cash = true },
    };

    static List<int> FreeTasks(Call call, Quest quest)
    {
        var touched = TasksOf(call, quest).FindAll(task => task.Complete || task.Player != "" || task.Locked > call.Now);
        return [.. Enumerable.Range(0, quest.Missions.Length).Except(touched.Select(task => task.Place))];
    }

    /// <summary>The missions that a task stands for, from the lowest level up.</summary>
    static List<int> MissionsAt(Call call, Quest quest, int task) => ScrollOf(call, quest.Scroll) is not { } scroll ? []
        : [.. call.Server.Content.Table<Missions>("club_scroll_missions").Where(row => row.id == scroll.group)
            .Select(row => row.missions.ElementAtOrDefault(quest.Missions[task])).Where(id => id > 0)];
}
