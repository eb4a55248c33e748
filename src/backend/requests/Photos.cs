using System.Text.Json.Nodes;
using Common;

namespace Backend;

/// <summary>
/// The photo contests of the running themes: who has entered a picture, who has seen it and what he made of it. The pictures lie with
/// the other files. What a like and a first entry pay stays owed until the game has saved it.
/// </summary>
static class Photos
{
    /// <summary>The pictures of the contests lie here, each theme's in its own folder.</summary>
    public const string Folder = "events/";

    const string Kind = "photos";
    const int MostTags = 3, FirstNeighbours = 6;
    /// <summary>Older ones are forgotten. By their number, since no date is sure to be later than another.</summary>
    const int MostRuns = 10;
    const long Minute = 60_000, LookEvery = Calendar.Day / 6;

    /// <summary>The counts that end in "new" are those that the owner has not seen yet.</summary>
    [Migration("photos", 1)]
    const string Tables = """
        CREATE TABLE photo (event INTEGER, player TEXT REFERENCES player ON DELETE CASCADE, tags TEXT NOT NULL, ts INTEGER NOT NULL,
            score INTEGER NOT NULL DEFAULT 0, score_new INTEGER NOT NULL DEFAULT 0, visit INTEGER NOT NULL DEFAULT 0,
            visit_new INTEGER NOT NULL DEFAULT 0, view INTEGER NOT NULL DEFAULT 0, view_new INTEGER NOT NULL DEFAULT 0,
            PRIMARY KEY (event, player));
        CREATE TABLE photo_seen (event INTEGER, owner TEXT, viewer TEXT REFERENCES player ON DELETE CASCADE,
            liked INTEGER NOT NULL DEFAULT 0, visited INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (event, owner, viewer),
            FOREIGN KEY (event, owner) REFERENCES photo (event, player) ON DELETE CASCADE);
        """;

    /// <summary>
    /// Each run of a theme has its own entries: a date that stood ahead, and is right again, finds them as they were. In which run older ones
    /// came shows when that opens.
    /// </summary>
    [Migration("photos", 2)]
    const string Runs = """
        CREATE TABLE photo_entry (event INTEGER, run INTEGER, player TEXT REFERENCES player ON DELETE CASCADE, tags TEXT NOT NULL, ts INTEGER NOT NULL,
            score INTEGER NOT NULL DEFAULT 0, score_new INTEGER NOT NULL DEFAULT 0, visit INTEGER NOT NULL DEFAULT 0,
            visit_new INTEGER NOT NULL DEFAULT 0, view INTEGER NOT NULL DEFAULT 0, view_new INTEGER NOT NULL DEFAULT 0,
            PRIMARY KEY (event, run, player));
        CREATE TABLE photo_look (event INTEGER, run INTEGER, owner TEXT, viewer TEXT REFERENCES player ON DELETE CASCADE,
            liked INTEGER NOT NULL DEFAULT 0, visited INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (event, run, owner, viewer),
            FOREIGN KEY (event, run, owner) REFERENCES photo_entry (event, run, player) ON DELETE CASCADE ON UPDATE CASCADE);
        INSERT INTO photo_entry SELECT event, 0, player, tags, ts, score, score_new, visit, visit_new, view, view_new FROM photo;
        INSERT INTO photo_look SELECT event, 0, owner, viewer, liked, visited FROM photo_seen;
        DROP TABLE photo_seen;
        DROP TABLE photo;
        """;

    sealed record Photo(string id, int event_id, int[] tags, long ts, int score, int score_new, int visit, int visit_new, int view, int view_new)
    {
        public string name { get; init; } = "";
        public int photo { get; init; }
        public string photo_url { get; init; } = "";
        /// <summary>Each entry is a new picture.</summary>
        public long version => ts;
        /// <summary>A neighbour's is in content/neighbours/pictures, under this name; a player's is among the files.</summary>
        public string picture { get; init; } = "";
    }

    [Table("ID")]
    sealed class Tag
    {
        [Column("ID")] public int id = 0;
        [Column("Event")] public int event_id = 0;
    }

    /// <summary>The tags that fit a contest.</summary>
    static List<int> TagsOf(Call call, int contest) => [.. call.Server.Content.Table<Tag>("event_themeshare_tags")
        .Where(tag => tag.event_id == 0 || tag.event_id == contest).Select(tag => tag.id)];

    static long ChangeInterval(Call call) => call.Server.Content.Setting("photo_change_interval") * Minute;

    static EventCalendar.Run? Running(Call call, int contest) =>
        call.Server.Content.EventCalendar.Running("theme", contest, DateTime.UnixEpoch.AddMilliseconds(call.Date));

    /// <summary>The beginning of the run in which a contest stands; of one that is over, the last.</summary>
    static long RunOf(Call call, int contest) => Running(call, contest) is { } run
        ? new DateTimeOffset(run.Begin).ToUnixTimeMilliseconds()
        : call.Store.Number("SELECT COALESCE(MAX(run), 0) FROM photo_entry WHERE event = ?1 AND run <= ?2", contest, call.Date);

    // Entries used to have no run. Those since the running one began are its own.
    static void Adopt(Call call, int contest, long begin) =>
        call.Store.Run("UPDATE OR IGNORE photo_entry SET run = ?2 WHERE event = ?1 AND run = 0 AND ts >= ?3", contest, begin, call.MomentOf(begin));

    /// <summary>Refuses a contest that does not run, and has the neighbours enter.</summary>
    static void Open(Call call, int contest, int container)
    {
        var run = Running(call, contest);
        Refused.Unless(run != null, Refused.Gone);
        Refused.Unless(ContestRules.ContainerOf(run!.Row.GetInt("Index")) == container);
        long begin = RunOf(call, contest);
        Adopt(call, contest, begin);
        call.Store.Run("""
            DELETE FROM photo_entry WHERE event = ?1 AND run NOT IN (SELECT DISTINCT run FROM photo_entry WHERE event = ?1 ORDER BY run DESC LIMIT ?2)
            """, contest, MostRuns);
        EnterNeighbours(call, contest, begin);
    }

    /// <summary>Some on the first day, and another one each day.</summary>
    static void EnterNeighbours(Call call, int contest, long begin)
    {
        int days = (int)((call.Date - begin) / Calendar.Day);
        var entrants = Neighbours.All(call).OrderBy(one => Luck.Of("photo", contest, begin, one.Id).Bits).Take(FirstNeighbours + days);
        // Of the tags, only those of the theme itself are sure to fit.
        var tags = call.Server.Content.Table<Tag>("event_themeshare_tags").FindAll(tag => tag.event_id == contest).ConvertAll(tag => tag.id);
        foreach (var (place, neighbour) in entrants.Index())
        {
            var luck = Luck.Of("entry", contest, begin, neighbour.Id);
            int likes = luck.Below(neighbour.level + 1);
            int[] chosen = [.. tags.OrderBy(tag => Luck.Of("tag", begin, neighbour.Id, tag).Bits).Take(1 + luck.Below(MostTags))];
            call.Store.Run("INSERT OR IGNORE INTO photo_entry (event, run, player, tags, ts, score, visit, view) VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8)",
                contest, begin, neighbour.Id, string.Join(',', chosen), begin + Math.Max(0, place + 1 - FirstNeighbours) * Calendar.Day, likes, likes / 2, likes * 3);
        }
    }

    static Photo? Find(Call call, int contest, string? owner)
    {
        var found = call.Store.One("""
                SELECT tags, ts, score, score_new, visit, visit_new, view, view_new FROM photo_entry
                    WHERE event = ?1 AND run = ?3 AND player = ?2
                """,
            row => new Photo(owner!, contest, [.. row.GetString(0).Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)], row.GetInt64(1),
                row.GetInt32(2), row.GetInt32(3), row.GetInt32(4), row.GetInt32(5), row.GetInt32(6), row.GetInt32(7)), contest, owner ?? "",
            RunOf(call, contest));
        if (found == null) return null;
        var profile = Records.ProfileOf(call, owner!);
        return found with { name = profile.name, photo = profile.photo, photo_url = profile.photo_url, picture = Neighbours.Find(call, owner!)?.PictureFor(contest) ?? "" };
    }

    /// <summary>The picture that the caller was last shown in a contest, and when; none after its owner has replaced it.</summary>
    static (string? Owner, long Time) Shown(Call call, int contest)
    {
        var shown = call.Doc(Kind)?[$"{contest}"];
        string? owner = Records.Value<string>(shown?["owner"]);
        return Seen(call, contest, owner) == null ? default : (owner, Records.Value<long>(shown!["time"]));
    }

    static (bool Liked, bool Visited)? Seen(Call call, int contest, string? owner) => call.Store.One<(bool, bool)?>(
        """
        SELECT liked, visited FROM photo_look WHERE event = ?1 AND run = ?4 AND owner = ?2 AND viewer = ?3
        """,
        row => (row.GetBoolean(0), row.GetBoolean(1)), contest, owner ?? "", call.Me, RunOf(call, contest));

    /// <summary>Pictures of real players that few have seen come first.</summary>
    static string? Unseen(Call call, int contest, int allow_load_count) => call.Store.All("""
            SELECT player, view FROM photo_entry WHERE event = ?1 AND run = ?3 AND player <> ?2
                AND NOT EXISTS (SELECT 1 FROM photo_look WHERE event = ?1 AND run = ?3 AND owner = player AND viewer = ?2)
            """, row => (Owner: row.GetString(0), Views: row.GetInt32(1)), contest, call.Me, RunOf(call, contest))
        .OrderBy(one => Neighbours.Find(call, one.Owner) != null || one.Views >= allow_load_count)
        .ThenBy(one => Luck.Of("shown", contest, call.Me, one.Owner).Bits).Select(one => one.Owner).FirstOrDefault();

    sealed record Wish(long load_ts = 0, int allow_load_count = 0);

    [Event("PHOTOGRAPHY_EVENT", "load")]
    static object Load(Call call, int index, int event_id, Wish data)
    {
        Neighbours.Advance(call);
        Open(call, event_id, index);
        var (owner, time) = Shown(call, event_id);
        bool old = time + ChangeInterval(call) < call.Now, more = Unseen(call, event_id, data.allow_load_count) != null;
        return new
        {
            data = new
            {
                id = $"{index}",
                event_id,
                give_score = Seen(call, event_id, owner)?.Liked ?? false,
                give_score_ts = 0,
                load_ts = time,
                load_data = Find(call, event_id, owner),
                photo_data = Find(call, event_id, call.Me),
            },
            new_photo = old && more,
            more,
        };
    }

    /// <summary>Asked too early it is the same again, since the first answer may have been lost.</summary>
    [Event("PHOTOGRAPHY_EVENT", "get_new_photo")]
    static object Next(Call call, int index, int event_id, Wish data)
    {
        Open(call, event_id, index);
        var (owner, time) = Shown(call, event_id);
        if (owner == null || time + ChangeInterval(call) < call.Now)
        {
            owner = Unseen(call, event_id, data.allow_load_count);
            if (owner == null) return new { result = false, more = false };
            time = call.Now;
            call.Store.Run("INSERT INTO photo_look (event, run, owner, viewer) VALUES (?1, ?2, ?3, ?4)", event_id, RunOf(call, event_id), owner, call.Me);
            Count(call, event_id, RunOf(call, event_id), owner, "view");
            call.Change(Kind, shown => shown[$"{event_id}"] = new JsonObject { ["owner"] = owner, ["time"] = time });
        }
        return new { result = true, data = Find(call, event_id, owner), load_ts = time, more = Unseen(call, event_id, data.allow_load_count) != null };
    }

    static void Count(Call call, int contest, long run, string owner, string what) =>
        call.Store.Run($"UPDATE photo_entry SET {what} = {what} + 1, {what}_new = {what}_new + 1 WHERE event = ?1 AND run = ?2 AND player = ?3",
            contest, run, owner);

    sealed record Entry(int[] tags);

    [Event("PHOTOGRAPHY_EVENT", "register")]
    static object Enter(Call call, int index, int event_id, Entry data)
    {
        Open(call, event_id, index);
        Refused.Unless(data.tags is { Length: > 0 and <= MostTags } && data.tags.Distinct().Count() == data.tags.Length
            && data.tags.All(TagsOf(call, event_id).Contains));
        Refused.Unless(Files.HasPublished(call, $"{Folder}{event_id}/"), Refused.Gone);
        var earlier = Find(call, event_id, call.Me);
        if (earlier != null && earlier.ts + call.Server.Content.Setting("photo_register_interval") * Minute >= call.Now) return new { result = false };
        // Nobody has seen the new picture yet.
        long run = RunOf(call, event_id);
        call.Store.Run("DELETE FROM photo_entry WHERE event = ?1 AND run = ?2 AND player = ?3", event_id, run, call.Me);
        call.Store.Run("INSERT INTO photo_entry (event, run, player, tags, ts) VALUES (?1, ?2, ?3, ?4, ?5)", event_id, run, call.Me, string.Join(',', data.tags), call.Now);
        if (earlier == null) Claims.Owe(call, $"photo entry {event_id}", call.Server.Content.Reward("event_join_reward"));
        return new { result = true, data = Find(call, event_id, call.Me) };
    }

    [Event("PHOTOGRAPHY_EVENT", "give_score")]
    static object Like(Call call, int event_id)
    {
        var owner = Shown(call, event_id).Owner;
        Refused.Unless(owner != null, Refused.Gone);
        string claim = $"photo like {event_id} {owner}";
        if (Seen(call, event_id, owner)!.Value.Liked)
        {
            Refused.Unless(Claims.IsOwed(call, claim), Refused.Gone);
            return new { result = true };
        }
        Mark(call, event_id, owner!, "liked");
        Count(call, event_id, RunOf(call, event_id), owner!, "score");
        Claims.Owe(call, claim, call.Server.Content.Reward("like_reward"));
        return new { result = true };
    }

    [Event("PHOTOGRAPHY_EVENT", "visit")]
    static object Visit(Call call, int event_id)
    {
        var owner = Shown(call, event_id).Owner;
        if (owner == null) return new { result = false };
        if (!Seen(call, event_id, owner)!.Value.Visited)
        {
            Mark(call, event_id, owner, "visited");
            Count(call, event_id, RunOf(call, event_id), owner, "visit");
        }
        return new { result = true };
    }

    static void Mark(Call call, int contest, string owner, string what) =>
        call.Store.Run($"UPDATE photo_look SET {what} = 1 WHERE event = ?1 AND run = ?2 AND owner = ?3 AND viewer = ?4", contest, RunOf(call, contest), owner, call.Me);

    [Event("PHOTOGRAPHY_EVENT", "clear_new_count")]
    static void Read(Call call, int event_id) =>
        call.Store.Run("UPDATE photo_entry SET score_new = 0, visit_new = 0, view_new = 0 WHERE event = ?1 AND run = ?2 AND player = ?3",
            event_id, RunOf(call, event_id), call.Me);

    /// <summary>Neighbours look at the player's pictures; every second likes what he sees, and every fourth comes to visit.</summary>
    [Habit]
    static void Look(Call call, Meanwhile meanwhile)
    {
        call.Store.All("SELECT event FROM photo_entry WHERE player = ?1 AND run = 0", row => row.GetInt32(0), call.Me)
            .ForEach(contest => Adopt(call, contest, RunOf(call, contest)));
        var entered = call.Store.All("SELECT event, ts, run FROM photo_entry WHERE player = ?1",
            row => (Contest: row.GetInt32(0), Time: row.GetInt64(1), Run: row.GetInt64(2)), call.Me);
        foreach (var (contest, time, run) in entered)
        {
            var moments = meanwhile.Moments(LookEvery, "photo", contest).Where(moment => moment > time).ToList();
            if (moments.Count == 0 || run != RunOf(call, contest)) continue;
            foreach (long moment in moments)
            {
                int mood = Luck.Of("looks", contest, moment).Below(4);
                Count(call, contest, run, call.Me, "view");
                if (mood % 2 == 0) Count(call, contest, run, call.Me, "score");
                if (mood == 0) Count(call, contest, run, call.Me, "visit");
            }
        }
    }
}
