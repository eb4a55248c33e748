using System.Text.Json;
using Common;

namespace Backend;

// The clans of the players whom the program plays, and what these do in a player's own clan.
static partial class Clans
{
    const int WantedMembers = 5, FirstNotice = 0, DaysBetweenNotices = 3;
    const long BetweenInvitations = 4 * Calendar.Day, UntilWelcome = 20 * Calendar.Minute;
    const long QuickestAnswer = 10 * Calendar.Minute, SlowestAnswer = 3 * Calendar.Hour;

    /// <summary>A row of content/neighbours/clans.tsv; its members are the neighbours that name it.</summary>
    [Table("ID")]
    internal sealed class NeighboursClan
    {
        [Column("ID")] public int id = 0;
        [Column("Name")] public string name = "";
        [Column("Words")] public string words = "";
        [Column("Language")] public int language = 0;
        [Column("Open_Type")] public int open_type = 0;
        [Column("Limit_Level")] public int limit_level = 0;
        [Column("Icon")] public List<int> icon = [];
        /// <summary>With a text, it recommends itself.</summary>
        [Column("Post")] public string post = "";

        public string Tag => Server.Hash($"clan {id}")[..6].ToUpperInvariant();
    }

    static readonly Grade[] ByLevel = [Grade.Master, Grade.SemiMaster, Grade.Great];

    /// <summary>Founds those that the database does not know, and gives their number. The highest neighbour leads.</summary>
    public static int MoveIn(Store store, Content content)
    {
        int all = 0;
        foreach (var clan in content.NeighboursClans)
        {
            int founded = store.Run("""
                INSERT OR IGNORE INTO clan (tag, name, words, open_type, limit_level, language, icon, founded, pr_message, pr_end)
                VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, 0, ?8, ?9)
                """, clan.Tag, clan.name, clan.words, clan.open_type, clan.limit_level, clan.language,
                JsonSerializer.Serialize(clan.icon), clan.post, clan.post == "" ? 0 : long.MaxValue);
            if (founded == 0) continue;
            all++;
            var members = content.Neighbours.Values.Where(neighbour => neighbour.clan == clan.id).OrderByDescending(neighbour => neighbour.level);
            foreach (var (place, member) in members.Index())
                store.Run("INSERT OR IGNORE INTO clan_member (player, clan, grade, joined, activity_point) VALUES (?1, ?2, ?3, 0, ?4)",
                    member.Id, clan.Tag, (int)(place < ByLevel.Length ? ByLevel[place] : Grade.Normal), member.level * 3);
        }
        return all;
    }

    /// <summary>One who lost his place in the table since the clan was founded leaves it.</summary>
    public static void MoveOut(Call call)
    {
        const long AtTheFounding = 0;
        foreach (var neighbour in call.Server.Content.Neighbours.Values.Where(neighbour => neighbour.clan == 0))
            if (Find(call, neighbour.Id) is { Joined: AtTheFounding } member) Depart(call.As(neighbour.Id), member);
    }

    [Habit]
    static void AnswerRequests(Call call, Meanwhile meanwhile)
    {
        var asked = call.Store.All("SELECT clan, time FROM clan_request WHERE player = ?1",
            row => (Clan: row.GetString(0), Time: row.GetInt64(1)), call.Me);
        foreach (var (clan, time) in asked.Where(request => request.Time + Calendar.Minute <= meanwhile.To))
            if (NeighbourLeading(call, clan) is { } master)
                call.As(master, time + Calendar.Minute).Ask("CLAN_EVENTS",
                    new { handler = "CLAN_Join", _operator = "accept_request", _clan_id = clan, _member_id = call.Me });
    }

    static string? MasterOf(Call call, string clan) =>
        MembersOf(call, clan).Find(member => member.Grade == Grade.Master)?.Player;

    /// <summary>Null when a real player leads the clan.</summary>
    static string? NeighbourLeading(Call call, string clan) =>
        MasterOf(call, clan) is { } master && Neighbours.Find(call, master) != null ? master : null;

    /// <summary>That of the caller's game; null until it has told.</summary>
    static int? LanguageOf(Call call) => (int?)call.Doc(Kept)?[Language];

    /// <summary>Who plays alone is invited now and then, by those who speak as he does. A closed clan takes the friends of those who may invite.</summary>
    [Habit]
    static void InvitePlayer(Call call, Meanwhile meanwhile)
    {
        if (Find(call, call.Me) != null) return;
        foreach (long moment in meanwhile.Moments(BetweenInvitations, "clan invitation"))
        {
            var friends = Friends.Of(call, call.Me);
            var clans = Rows(call, text: null).Where(clan => clan.Language == LanguageOf(call)).ToDictionary(clan => clan.Tag);
            var hosts = Neighbours.All(call).FindAll(one => Find(call, one.Id) is { Grade: >= ToInvite } member
                && clans.GetValueOrDefault(member.Clan) is { } clan
                && (friends.Contains(one.Id) || (Entrance)clan.Entrance != Entrance.Closed)
                && !IsFull(call, clan.Tag) && StateOf(call, call.Me, clan.Tag) == InviteState.Sent);
            if (hosts.FindAll(host => friends.Contains(host.Id)) is { Count: > 0 } known) hosts = known;
            if (hosts.Count == 0) return;
            string host = Luck.Of("host", call.Me, moment).Pick(hosts).Id;
            call.As(host, moment).Ask("CLAN_EVENTS",
                new { handler = "CLAN_MESSAGE_ADD", type = MessageType.Invite, receiverIdList = new[] { call.Me } });
        }
    }

    /// <summary>A neighbour whom the player's clan has invited thinks it over, and comes.</summary>
    [Habit]
    static void AcceptInvitations(Call call, Meanwhile meanwhile)
    {
        if (Find(call, call.Me)?.Clan is not { } clan) return;
        var invited = call.Store.All("SELECT player, time FROM clan_message WHERE clan = ?1 AND type = ?2",
            row => (Player: row.GetString(0), Time: row.GetInt64(1)), clan, (int)MessageType.Invite);
        foreach (var (player, time) in invited.Where(one => Neighbours.Find(call, one.Player) != null))
        {
            long due = time + Luck.Of("answer", player, time).Between(QuickestAnswer, SlowestAnswer);
            if (due <= meanwhile.To)
                call.As(player, due).Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _operator = "accept", _clan_id = clan });
        }
    }

    /// <summary>A neighbour who leads the player's clan writes to all: when somebody new has come, and every few days.</summary>
    [Habit]
    static void WriteNotices(Call call, Meanwhile meanwhile)
    {
        if (Find(call, call.Me) is not { } me || NeighbourLeading(call, me.Clan) is not { } master) return;
        var lines = call.Server.Content.ClanNotices;
        if (lines.Count == 0) return;
        // Each day has the next one: by lot, the same came twice within a day.
        var others = lines.FindAll(line => line.id != FirstNotice);
        var moments = ClanLife.Moments(meanwhile, me.Clan, "notice")
            .Where(moment => Luck.Of("writes", me.Clan, moment).Below(DaysBetweenNotices) == 0)
            .Select(moment => (Moment: moment, Line: others[(int)(moment / Calendar.Day % others.Count)]));
        long welcome = call.MomentOf(me.Joined) + UntilWelcome;
        if (welcome > meanwhile.From && welcome <= meanwhile.To)
            moments = moments.Append((welcome, lines.Find(line => line.id == FirstNotice)!));
        foreach (var (moment, line) in moments.OrderBy(notice => notice.Moment))
            call.As(master, moment).Ask("CLAN_EVENTS",
                new { handler = "CLAN_MESSAGE_ADD", type = MessageType.Notice, message = line.In(SpeaksKorean(call, me.Clan)) });
    }

    /// <summary>After a week in which he has done something for them, the player may invite others too.</summary>
    [Habit]
    static void HonourPlayer(Call call, Meanwhile _)
    {
        if (Find(call, call.Me) is { Grade: Grade.Normal, Activity: > 0 } me && me.Joined + Calendar.Week <= call.Date
            && NeighbourLeading(call, me.Clan) is { } master)
            call.As(master).Ask("CLAN_EVENTS", new { handler = "CLAN_CHANGE_GRADE", memberId = call.Me, targetGrade = ToInvite });
    }

    /// <summary>
    /// A clan that a player leads finds its first members among the neighbours: one an hour, however many play in it. One also comes to many
    /// players, who win too few scrolls to have always something to do. Where these have sent one away, they want none.
    /// </summary>
    [Habit]
    static void JoinPlayersClan(Call call, Meanwhile meanwhile)
    {
        if (Find(call, call.Me) is not { Grade: Grade.Master } me) return;
        var (entrance, least) = call.Store.One("SELECT open_type, limit_level FROM clan WHERE tag = ?1",
            row => ((Entrance)row.GetInt32(0), row.GetInt32(1)), me.Clan);
        if (entrance == Entrance.Closed) return;
        foreach (long moment in meanwhile.Moments(Calendar.Hour, "clan"))
        {
            long waiting = call.Store.Number("SELECT count(*) FROM clan_request WHERE clan = ?1", me.Clan);
            var members = MembersOf(call, me.Clan);
            bool isAmongPlayers = waiting == 0 && !IsFull(call, me.Clan)
                && members.TrueForAll(member => Neighbours.Find(call, member.Player) == null);
            if (members.Count + waiting >= WantedMembers && (!isAmongPlayers || HasSentAway(call, me.Clan))) return;
            var free = Neighbours.All(call).FindAll(one => one.level >= least && IsFree(call, one.Id) && !HasAsked(call, one.Id, me.Clan));
            if (free.Count == 0) return;
            var neighbour = call.As(Luck.Of("clan", call.Me, moment).Pick(free).Id, moment);
            if (Find(call, neighbour.Me) != null) neighbour.Ask("CLAN_EVENTS", new { handler = "CLAN_Leave" });
            neighbour.Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = me.Clan, _open_type = entrance });
        }
    }

    /// <summary>Whether a neighbour was turned down or expelled there.</summary>
    static bool HasSentAway(Call call, string clan) => call.Store.All("SELECT player FROM clan_message WHERE clan = ?1 AND type IN (?2, ?3)",
        row => row.GetString(0), clan, (int)MessageType.Refusal, (int)MessageType.Exile).Exists(player => Neighbours.Find(call, player) != null);

    /// <summary>He has no clan, or would hardly be missed in one of the neighbours' own.</summary>
    static bool IsFree(Call call, string neighbour) => Find(call, neighbour) is not { } member
        || member.Grade == Grade.Normal && MembersOf(call, member.Clan).TrueForAll(mate => Neighbours.Find(call, mate.Player) != null);
}
