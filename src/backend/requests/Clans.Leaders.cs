namespace Backend;

// Who of a clan does most. A week's points are counted for each kind of deed; the neighbours' come from a formula.
static partial class Clans
{
    const long StandingLasts = 10 * Calendar.Minute;
    const long StillNews = 2 * Calendar.Day;
    const int MostOnce = 100;

    /// <summary>The rankings of the leader board; the total adds up the others.</summary>
    public enum Deed { Total, Task, Help }

    [Migration("clans", 2)]
    const string Deeds = """
        -- What a member has done for his clan in the week that ends then.
        CREATE TABLE clan_deed (player TEXT REFERENCES player ON DELETE CASCADE, clan TEXT REFERENCES clan ON DELETE CASCADE,
            week INTEGER, deed INTEGER, points INTEGER NOT NULL, PRIMARY KEY (player, clan, week, deed));
        CREATE INDEX clan_deed_clan ON clan_deed (clan, week);
        """;

    /// <summary>What the caller has done for his clan. His game names the points for a filled box, so a deed counts for a hundred at most.</summary>
    public static void AddActivity(Call call, int points, Deed deed)
    {
        if (Find(call, call.Me) is not { } me) return;
        points = Math.Clamp(points, 0, MostOnce);
        call.Store.Run("UPDATE clan_member SET activity_point = activity_point + ?2 WHERE player = ?1", call.Me, points);
        call.Store.Run("""
            INSERT INTO clan_deed VALUES (?1, ?2, ?3, ?4, ?5) ON CONFLICT DO UPDATE SET points = points + ?5
            """, call.Me, me.Clan, Calendar.EndOfWeek(call.Date), (int)deed, points);
    }

    sealed record Standing(string Player, long Score);

    /// <summary>The members who have done something, the best first.</summary>
    static List<Standing> Ranking(Call call, string clan, long week, Deed deed)
    {
        var done = call.Store.All("SELECT player, deed, points FROM clan_deed WHERE clan = ?1 AND week = ?2",
            row => (Player: row.GetString(0), Deed: (Deed)row.GetInt32(1), Points: row.GetInt64(2)), clan, week);
        long ScoreOf(Member member, Deed kind) => OfNeighbour(call, member, week, kind)
            + done.Where(entry => entry.Player == member.Player && entry.Deed == kind).Sum(entry => entry.Points);

        return
        [
            .. from member in MembersOf(call, clan)
               let score = deed == Deed.Total ? ScoreOf(member, Deed.Task) + ScoreOf(member, Deed.Help) : ScoreOf(member, deed)
               where score > 0
               orderby score descending, member.Joined, member.Player
               select new Standing(member.Player, score),
        ];
    }

    /// <summary>The ranking of his clan that a player led last week; null for none.</summary>
    public static Deed? LeadsIn(Call call, string player)
    {
        if (Find(call, player) is not { } member) return null;
        long lastWeek = Calendar.EndOfWeek(call.Date) - Calendar.Week;
        return Enum.GetValues<Deed>().Select(deed => (Deed?)deed)
            .FirstOrDefault(deed => Ranking(call, member.Clan, lastWeek, deed!.Value).FirstOrDefault()?.Player == player);
    }

    /// <summary>After each week the chat says who has led in it, once for all members.</summary>
    [Habit]
    static void NameLeaders(Call call, Meanwhile meanwhile)
    {
        const string Named = "named";
        long week = Calendar.EndOfWeek(call.Date) - Calendar.Week;
        if (Find(call, call.Me)?.Clan is not { } clan || (long?)call.Doc(Kept)?[Named] == week) return;
        call.Change(Kept, doc => doc[Named] = week);
        if (call.Date - week > StillNews || ChatTree.IsTaken(call, ChatTree.Chat(clan, ChatNode.Posts), call.MomentOf(week))) return;
        foreach (var deed in Enum.GetValues<Deed>())
            if (Ranking(call, clan, week, deed).FirstOrDefault() is { } first) ClanChat.NameLeader(call.As(first.Player, call.MomentOf(week)), clan, deed);
    }

    /// <summary>Grows evenly through the week, from the moment at which he joined.</summary>
    static long OfNeighbour(Call call, Member member, long week, Deed deed)
    {
        const int Laziest = 10, Busiest = 60;
        if (Neighbours.Find(call, member.Player) == null) return 0;
        long elapsed = Math.Max(0, Math.Min(call.Date, week) - Math.Max(week - Calendar.Week, member.Joined));
        return Luck.Of("deeds", member.Player, week, (int)deed).Between(Laziest, Busiest) * elapsed / Calendar.Week;
    }

    /// <summary>All that the rankings have had him do since the week before the first in which somebody here won stars.</summary>
    static long AllOfNeighbour(Call call, Member member, Deed deed)
    {
        long now = Calendar.EndOfWeek(call.Date), all = 0;
        long first = call.Store.Number("SELECT min(?2, ifnull(min(period), ?2)) FROM standing WHERE kind = ?1", (int)Standings.Kind.Week, now);
        for (long week = first - Calendar.Week; week <= now; week += Calendar.Week) all += OfNeighbour(call, member, week, deed);
        return all;
    }

    /// <summary>"ranker" leads the last week, "rank" is how this one stands. The leaders are celebrated once.</summary>
    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_SCORE_RANKING")]
    static object Leaders(Call call)
    {
        var me = Require(call);
        long week = Calendar.EndOfWeek(call.Date);
        var ranker =
            from deed in Enum.GetValues<Deed>()
            let first = Ranking(call, me.Clan, week - Calendar.Week, deed).FirstOrDefault()
            where first != null
            let who = Records.ProfileOf(call, first.Player)
            select new { type = deed, id = first.Player, score = first.Score, who.name, level = who.rank, who.photo, who.photo_url };
        var rank = Enum.GetValues<Deed>().Select(deed => new
        {
            type = deed,
            list = Ranking(call, me.Clan, week, deed).Index().Select(one =>
                new { rank = one.Index + 1, id = one.Item.Player, score = one.Item.Score, Records.ProfileOf(call, one.Item.Player).name }),
        });
        var leaders = ranker.ToList();
        bool wasHere = me.Joined < week - Calendar.Week, hasSeen = (long?)call.Doc(Kept)?["leaders"] == week;
        return new
        {
            ranker = leaders,
            rank,
            time = new { ranker_time = call.MomentOf(week), rank_time = Math.Min(call.MomentOf(week), call.Now + StandingLasts) },
            view = leaders.Count > 0 && wasHere && !hasSeen,
        };
    }

    [Event("CLAN_SCORE_RANKING_VIEW")]
    static void SeeLeaders(Call call) => call.Change(Kept, doc => doc["leaders"] = Calendar.EndOfWeek(call.Date));
}
