using System.Text.Json;
using Common;

namespace Backend;

// The clans of the players whom the program plays, and what these do in a player's own clan.
static partial class Clans
{
    const int WantedMembers = 5;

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

    [Habit]
    static void AnswerRequests(Call call, Meanwhile meanwhile)
    {
        var asked = call.Store.All("SELECT clan, time FROM clan_request WHERE player = ?1",
            row => (Clan: row.GetString(0), Time: row.GetInt64(1)), call.Me);
        foreach (var (clan, time) in asked.Where(request => request.Time + Calendar.Minute <= meanwhile.To))
            if (MasterOf(call, clan) is { } master && Neighbours.Find(call, master) != null)
                call.As(master, time + Calendar.Minute).Ask("CLAN_EVENTS",
                    new { handler = "CLAN_Join", _operator = "accept_request", _clan_id = clan, _member_id = call.Me });
    }

    static string? MasterOf(Call call, string clan) =>
        MembersOf(call, clan).Find(member => member.Grade == Grade.Master)?.Player;

    /// <summary>A clan that a player leads finds its first members among the neighbours.</summary>
    [Habit]
    static void JoinPlayersClan(Call call, Meanwhile meanwhile)
    {
        if (Find(call, call.Me) is not { } me || MasterOf(call, me.Clan) is not { } master || Neighbours.Find(call, master) != null)
            return;
        var (entrance, least) = call.Store.One("SELECT open_type, limit_level FROM clan WHERE tag = ?1",
            row => ((Entrance)row.GetInt32(0), row.GetInt32(1)), me.Clan);
        if (entrance == Entrance.Closed) return;
        foreach (long moment in meanwhile.Moments(Calendar.Hour, "clan"))
        {
            long waiting = call.Store.Number("SELECT count(*) FROM clan_request WHERE clan = ?1", me.Clan);
            if (MembersOf(call, me.Clan).Count + waiting >= WantedMembers) return;
            var free = Neighbours.All(call).FindAll(one => one.level >= least && IsFree(call, one.Id) && !HasAsked(call, one.Id, me.Clan));
            if (free.Count == 0) return;
            var neighbour = call.As(Luck.Of("clan", call.Me, moment).Pick(free).Id, moment);
            if (Find(call, neighbour.Me) != null) neighbour.Ask("CLAN_EVENTS", new { handler = "CLAN_Leave" });
            neighbour.Ask("CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = me.Clan, _open_type = entrance });
        }
    }

    /// <summary>He has no clan, or would hardly be missed in one of the neighbours' own.</summary>
    static bool IsFree(Call call, string neighbour) => Find(call, neighbour) is not { } member
        || member.Grade == Grade.Normal && MembersOf(call, member.Clan).TrueForAll(mate => Neighbours.Find(call, mate.Player) != null);
}
