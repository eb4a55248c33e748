using System.Text.Json;

namespace Backend;

// How a player finds a clan, and a clan finds players.
static partial class Clans
{
    const int MostFound = 30;

    sealed record Row(string Tag, string Name, string Words, int Entrance, int Least, int Language, int[] Icon, string Post, int Preset);

    /// <summary>The lists of the search page. "open_type" and "limit_level" choose among the clans that recommend themselves.</summary>
    [Event("CLAN_EVENTS", "LOAD_CLAN_LIST")]
    static object Lists(Call call, string type, int language = 0, int count = 10, int offset = 0, string? searchID = null,
        int open_type = -1, int limit_level = int.MaxValue)
    {
        Neighbours.Advance(call);
        var friends = Friends.Of(call, call.Me);
        int level = Records.LevelOf(call);
        IEnumerable<Row> rows = Clans.Rows(call, searchID?.Trim());
        rows = type switch
        {
            // Those that take him at his level first; the others he may grow into.
            "LANGUAGE" => rows.OrderBy(row => row.Least > level).Where(row => row.Language == language && IsEnterable(row)),
            "FRIEND" => rows.IntersectBy(friends.Select(friend => Find(call, friend)?.Clan), row => row.Tag),
            "PR" => rows.Where(row => row.Post != "" && row.Language == language && row.Least <= limit_level
                && (open_type < 0 || row.Entrance == open_type)),
            "SCORE" => rows.OrderByDescending(row => ClanLeague.ScoreOf(call, row.Tag)),
            "NAME" or "TAG" when !string.IsNullOrWhiteSpace(searchID) => rows,
            _ => throw new Refused(Refused.Malformed),
        };
        var list = rows.Skip(Math.Max(0, offset)).Take(Math.Clamp(count, 1, MostFound)).Select(row =>
        {
            var friendsIn = FriendsIn(row);
            return new
            {
                tag = row.Tag,
                name = row.Name,
                desc = row.Words,
                pr_message = row.Post,
                pr_message_id = row.Preset,
                limit_level = row.Least,
                open_type = row.Entrance,
                icon = row.Icon,
                member_count = MembersOf(call, row.Tag).Count,
                option = new[] { row.Language == language, friendsIn.Count > 0, false },
                option_value = new { language = row.Language, level = row.Least, friends = friendsIn },
            };
        });
        return new { list = list.ToList() };

        bool IsEnterable(Row row) => (Entrance)row.Entrance != Entrance.Closed && !IsFull(call, row.Tag);
        List<string> FriendsIn(Row row) =>
            [.. MembersOf(call, row.Tag).Select(member => member.Player).Where(friends.Contains)];
    }

    /// <summary>All clans, or those whose name holds a text and the one that has it as its tag; the largest first.</summary>
    static List<Row> Rows(Call call, string? text) => call.Store.All("""
        SELECT tag, name, words, open_type, limit_level, language, icon, CASE WHEN pr_end > ?2 THEN pr_message ELSE '' END, pr_preset
        FROM clan WHERE ?1 IS NULL OR instr(lower(name), lower(?1)) OR tag = upper(?1)
        ORDER BY (SELECT count(*) FROM clan_member WHERE clan = tag) DESC, founded, tag
        """, row => new Row(row.GetString(0), row.GetString(1), row.GetString(2), row.GetInt32(3), row.GetInt32(4), row.GetInt32(5),
            JsonSerializer.Deserialize<int[]>(row.GetString(6))!, row.GetString(7), row.GetInt32(8)), text, call.Now);

    /// <summary>Looks for somebody to invite, by his friend code. The caller's friends stand in another list.</summary>
    [Event("CLAN_EVENTS", "CLAN_FIND_USER")]
    static object FindUser(Call call, string guest_tag)
    {
        const int Nobody = 1, Friend = 3, Myself = 4;
        var me = Require(call, ToInvite);
        if (Players.WithTag(call, guest_tag) is not { } found) return new { result = Nobody };
        if (found == call.Me) return new { result = Myself };
        return new
        {
            result = Friends.Are(call, call.Me, found) ? Friend : Done,
            player_id = found,
            item = new { state = StateOf(call, found, me.Clan), data = Records.ProfileOf(call, found) },
        };
    }
}
