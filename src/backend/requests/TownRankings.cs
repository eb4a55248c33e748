namespace Backend;

/// <summary>
/// The best towns, by style and by the visitors' votes. They are counted when somebody asks. No earlier ranking is kept, so nobody is said
/// to have risen or fallen.
/// </summary>
static class TownRankings
{
    const int Listed = 100, Unchanged = 1;

    sealed record Place(string id, string name, int userRank, int townRank, int townExp, int count, float score)
    {
        public int rank { get; init; }
    }

    static long EndOfHour(Call call) => Calendar.EndOfHour(call.Now);

    /// <summary>Who is worth listing. A crowd is searched for them only once an hour; a few are counted every time.</summary>
    static IEnumerable<string> Leaders(Call call, string ranking, Func<List<string>> search)
    {
        var known = call.Server.Leaders;
        if (known.TryGetValue(ranking, out var kept) && kept.Until == EndOfHour(call) && kept.Players.Count >= Listed)
            return kept.Players.Where(player => Players.Exists(call, player));
        return (known[ranking] = (EndOfHour(call), search())).Players;
    }

    static Place PlaceOf(Call call, string player, int map = 0)
    {
        var (who, votes) = (Records.ProfileOf(call, player), Likes.CountsOf(call, player));
        return new(player, who.name, who.rank, map == 0 ? who.town_rank : who.town_rank2,
            map == 0 ? who.town_exp : who.town_exp2, votes.Sum(), Likes.AverageOf(votes));
    }

    static List<Place> Numbered(IEnumerable<Place> ordered) =>
        [.. ordered.Select((place, index) => place with { rank = index + 1 })];

    static IEnumerable<string> WithNeighbours(Call call, IEnumerable<string> players) =>
        players.Union(Neighbours.All(call).Select(neighbour => neighbour.Id));

    [Event("LOAD_TOWN_RANKING2")]
    static object ByStyle(Call call, int map)
    {
        Refused.Unless(map is 0 or 1);
        var best = Leaders(call, $"style {map}", () => call.Store.All("""
            SELECT player FROM part WHERE key = ?1 AND json_type(data, ?2) = 'integer'
            ORDER BY json_extract(data, ?2) DESC LIMIT ?3
            """, row => row.GetString(0), Records.Info, map == 0 ? "$.town_exp" : "$.town_exp2", Listed));
        var places = Numbered(WithNeighbours(call, [.. best, call.Me]).Select(player => PlaceOf(call, player, map))
            .Where(place => place.townExp > 0)
            .OrderByDescending(place => place.townExp).ThenByDescending(place => place.userRank));
        return new
        {
            mine = places.Find(place => place.id == call.Me),
            list = places.Where(place => place.id != call.Me).Take(Listed),
            update_interval = 1,
            next_update_time = EndOfHour(call),
        };
    }

    /// <summary>The older form, which knows the main map alone.</summary>
    [Event("LOAD_TOWN_RANKING")]
    static object ByStyleOfMainMap(Call call, long VER = -1)
    {
        if (VER == EndOfHour(call)) return new { result = Unchanged };
        var ranking = call.Ask("LOAD_TOWN_RANKING2", new { map = 0 });
        ranking["result"] = 0;
        ranking["ver"] = EndOfHour(call);
        ranking["time"] = EndOfHour(call);
        return ranking;
    }

    static Dictionary<int, List<Place>> Grouped(Call call, IEnumerable<string> players) => WithNeighbours(call, players)
        .Where(player => player != Neighbours.RichFriend)
        .Select(player => PlaceOf(call, player)).Where(place => place.count > 0)
        .OrderByDescending(place => place.score).ThenByDescending(place => place.count)
        .ThenByDescending(place => place.userRank)
        .GroupBy(place => (place.townRank - 1) / LeagueRules.TownRanksInGroup + 1).ToDictionary(group => group.Key, Numbered);

    /// <summary>As <see cref="Grouped"/> orders them. The database is much quicker in a crowd.</summary>
    static List<string> BestOfEachGroup(Call call) => call.Store.All("""
        SELECT owner FROM (
            SELECT owner, row_number() OVER (
                PARTITION BY (max(1, ifnull(data ->> 'town_rank', 1)) - 1) / ?1
                ORDER BY (stars + ?2) / (votes + ?2) DESC, votes DESC, data ->> 'rank' DESC) AS place
            FROM (SELECT owner, sum(?2 - grade) AS stars, count(*) AS votes FROM grade GROUP BY owner)
            JOIN part ON player = owner AND key = ?3)
        WHERE place <= ?4
        """, row => row.GetString(0), LeagueRules.TownRanksInGroup, (double)FriendRules.MostStars, Records.Info, Listed);

    [Event("LOAD_LIKE_RANKING")]
    static object ByVotes(Call call, int GROUP, long VER = -1)
    {
        var best = Leaders(call, "votes", () => BestOfEachGroup(call));
        var groups = Grouped(call, [.. best, call.Me]);
        var mine = groups.Values.SelectMany(places => places).FirstOrDefault(place => place.id == call.Me);
        List<Place> list = [.. groups.GetValueOrDefault(GROUP, []).Where(place => place.id != call.Me).Take(Listed)];
        long ver = VersionOf([mine, .. list]);
        if (VER == ver) return new { result = Unchanged };
        return new
        {
            result = 0,
            mine,
            list,
            ver,
            time = EndOfHour(call),
            update_interval = 1,
        };
    }

    // Also another name makes it another one.
    static long VersionOf(List<Place?> places)
    {
        var hash = new HashCode();
        places.ForEach(hash.Add);
        return (uint)hash.ToHashCode();
    }

    /// <summary>A ranking is never in the middle of being counted.</summary>
    [Event("LIKE_RANKING_VERSION_CHECK_AFTER_UPDATE")]
    static object IsReady(Call call) => new { return_code = 0 };
}
