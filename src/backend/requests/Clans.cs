using System.Text.Json;

namespace Backend;

/// <summary>
/// Clans and who is in which. This file is what every feature may ask; who joins, leaves and leads stands in the file
/// Membership, what members are told in Messages, how clans are found in Finding.
/// </summary>
static partial class Clans
{
    [Migration("clans", 1)]
    const string Tables = """
        CREATE TABLE clan (tag TEXT PRIMARY KEY, name TEXT NOT NULL UNIQUE COLLATE NOCASE, words TEXT NOT NULL,
            open_type INTEGER NOT NULL, limit_level INTEGER NOT NULL, language INTEGER NOT NULL, icon TEXT NOT NULL,
            founded INTEGER NOT NULL, notice_time INTEGER NOT NULL DEFAULT 0,
            -- The post that recommends it: until when it shows, and when the next may follow.
            pr_message TEXT NOT NULL DEFAULT '', pr_preset INTEGER NOT NULL DEFAULT 0,
            pr_end INTEGER NOT NULL DEFAULT 0, next_pr_time INTEGER NOT NULL DEFAULT 0);
        CREATE TABLE clan_member (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE,
            clan TEXT NOT NULL REFERENCES clan ON DELETE CASCADE, grade INTEGER NOT NULL, joined INTEGER NOT NULL,
            help_count INTEGER NOT NULL DEFAULT 0, activity_point INTEGER NOT NULL DEFAULT 0);
        CREATE INDEX clan_member_clan ON clan_member (clan);
        -- Who asks to be taken in.
        CREATE TABLE clan_request (player TEXT REFERENCES player ON DELETE CASCADE,
            clan TEXT REFERENCES clan ON DELETE CASCADE, time INTEGER NOT NULL, PRIMARY KEY (player, clan));
        CREATE INDEX clan_request_clan ON clan_request (clan);
        -- What a player is told about clans: "about" is whom it names.
        CREATE TABLE clan_message (player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL,
            type INTEGER NOT NULL, clan TEXT NOT NULL REFERENCES clan ON DELETE CASCADE,
            about TEXT NOT NULL REFERENCES player ON DELETE CASCADE, grade INTEGER NOT NULL, message TEXT NOT NULL,
            PRIMARY KEY (player, time));
        CREATE INDEX clan_message_clan ON clan_message (clan);
        CREATE INDEX clan_message_about ON clan_message (about);
        """;

    public enum Grade { None = -1, Normal = 10, Great = 20, SemiMaster = 30, Master = 40 }

    /// <summary>The lowest grade that may do each of these.</summary>
    public const Grade ToInvite = Grade.Great, ToManage = Grade.SemiMaster, ToRename = Grade.Master;

    enum Entrance { Open, Closed, OnRequest }

    public sealed record Member(string Player, string Clan, Grade Grade, long Joined, int Helps, int Activity)
    {
        /// <summary>A master manages everybody, his deputies those below them.</summary>
        public bool MayManage(Member other) => Clan == other.Clan
            && (Grade == Grade.Master || Grade == Grade.SemiMaster && other.Grade < Grade.SemiMaster);
    }

    /// <summary>
    /// The caller's place in his clan; null when he is in none, or of a lower grade than the request needs. Every request about a clan
    /// begins here: a clan or a grade that it names itself proves nothing.
    /// </summary>
    public static Member? Mine(Call call, Grade least = Grade.Normal) =>
        Find(call, call.Me) is { } me && me.Grade >= least ? me : null;

    /// <summary>The same for requests that have no word for a refusal.</summary>
    public static Member Require(Call call, Grade least = Grade.Normal) =>
        Mine(call, least) ?? throw new Refused(Refused.Denied);

    /// <summary>A player's place in his clan; null without one.</summary>
    public static Member? Find(Call call, string player) =>
        Members(call, "player = ?1", player) is [var member] ? member : null;

    /// <summary>In the order in which they joined.</summary>
    public static List<Member> MembersOf(Call call, string clan) => Members(call, "clan = ?1", clan);

    static List<Member> Members(Call call, string which, string key) => call.Store.All(
        $"SELECT player, clan, grade, joined, help_count, activity_point FROM clan_member WHERE {which} ORDER BY joined, player",
        row => new Member(row.GetString(0), row.GetString(1), (Grade)row.GetInt32(2), row.GetInt64(3), row.GetInt32(4), row.GetInt32(5)),
        key);

    /// <summary>The other members of a player's clan.</summary>
    public static List<string> MatesOf(Call call, string player) => call.Store.All("""
        SELECT other.player FROM clan_member me JOIN clan_member other ON other.clan = me.clan AND other.player <> me.player
        WHERE me.player = ?1 ORDER BY other.joined, other.player
        """, row => row.GetString(0), player);

    /// <summary>The four numbers of a player's clan mark; null without a clan.</summary>
    public static int[]? IconOf(Call call, string player) =>
        call.Store.Text("SELECT icon FROM clan JOIN clan_member ON clan = tag WHERE player = ?1", player) is { } icon
            ? JsonSerializer.Deserialize<int[]>(icon) : null;

    const int Korean = 0;

    /// <summary>The language in which the neighbours of a clan write.</summary>
    public static bool SpeaksKorean(Call call, string clan) =>
        call.Store.Number("SELECT language FROM clan WHERE tag = ?1", clan) == Korean;

    public static string? NameOf(Call call, string player) =>
        call.Store.Text("SELECT name FROM clan JOIN clan_member ON clan = tag WHERE player = ?1", player);

    /// <summary>Pushes a message to all members but one.</summary>
    public static void Tell(Call call, string clan, string extCode, object data, string? except = null)
    {
        foreach (var member in MembersOf(call, clan).Where(member => member.Player != except))
            Messages.Push(call, member.Player, extCode, data);
    }

    /// <summary>Whether the caller can invite a player whom he visits: 0 no, 1 yes, 2 he has.</summary>
    public static int InvitationCode(Call call, string player) =>
        Mine(call, ToInvite) is not { } me ? 0 : StateOf(call, player, me.Clan) switch
        {
            InviteState.Sent => 1,
            InviteState.Invited => 2,
            _ => 0,
        };

    /// <summary>The caller has filled a box or given goods. Gives his count of helps when that was for a clan mate, else null.</summary>
    public static int? CountHelp(Call call, string owner, int activityPoints)
    {
        if (!MatesOf(call, call.Me).Contains(owner)) return null;
        AddActivity(call, activityPoints, Deed.Help);
        return (int)call.Store.Number(
            "UPDATE clan_member SET help_count = help_count + 1 WHERE player = ?1 RETURNING help_count", call.Me);
    }

    /// <summary>A clan as its own members and others see it; null when there is none with this tag.</summary>
    public static object? Shown(Call call, string clan) => call.Store.One(
        "SELECT tag, name, words, open_type, limit_level, language, icon, next_pr_time FROM clan WHERE tag = ?1",
        row => new
        {
            tag = row.GetString(0),
            name = row.GetString(1),
            desc = row.GetString(2),
            open_type = row.GetInt32(3),
            limit_level = row.GetInt32(4),
            language = row.GetInt32(5),
            icon = JsonSerializer.Deserialize<int[]>(row.GetString(6)),
            next_pr_time = row.GetInt64(7),
            members = MembersOf(call, clan).ConvertAll(member => Shown(call, member)),
        }, clan);

    static object Shown(Call call, Member member)
    {
        var profile = Records.ProfileOf(call, member.Player);
        long given = AllOfNeighbour(call, member, Deed.Help);
        return new
        {
            id = member.Player,
            profile.name,
            level = profile.rank,
            profile.town_rank,
            profile.photo,
            profile.photo_url,
            grade = member.Grade,
            time = Players.LastSeen(call, member.Player),
            tier = League.TierOf(call, member.Player),
            help_count = member.Helps + given,
            activity_point = member.Activity + given + AllOfNeighbour(call, member, Deed.Task),
        };
    }
}
