using System.Text.Json;

namespace Backend;

/// <summary>
/// The weekly league of the clans, by the scores of their finished scrolls. A clan takes part from the moment when one of
/// its players looks; what has ended is settled when he is next heard of. The neighbours' clans fill the other places.
/// </summary>
static class ClanLeague
{
    const int GroupSize = 10, PlayersClansInGroup = 5, HallSize = 30, RememberedSeasons = 24;
    const double SlowestClan = 90, StepBetweenClans = 1.19, StepBetweenTiers = 1.45;

    [Migration("clan_league", 1)]
    const string Tables = """
        -- A season is named by its end. Those of one tier and pool compete. The rank is written when it has been settled.
        CREATE TABLE clan_season (clan TEXT REFERENCES clan ON DELETE CASCADE, season INTEGER, tier INTEGER NOT NULL,
            pool INTEGER NOT NULL, head_start INTEGER NOT NULL, rank INTEGER, next_tier INTEGER, PRIMARY KEY (clan, season));
        CREATE INDEX clan_season_pool ON clan_season (season, tier, pool);
        -- What a member has earned and not taken.
        CREATE TABLE clan_prize (player TEXT REFERENCES player ON DELETE CASCADE, season INTEGER,
            clan TEXT NOT NULL REFERENCES clan ON DELETE CASCADE, PRIMARY KEY (player, season));
        CREATE INDEX clan_prize_clan ON clan_prize (clan);
        """;

    /// <summary>The rank whose prize a member has taken; 0 while it waits for him. Until now such rows were deleted.</summary>
    [Migration("clan_league", 2)]
    const string Paid = "ALTER TABLE clan_prize ADD COLUMN paid INTEGER NOT NULL DEFAULT 0";

    /// <param name="HeadStart">What a neighbours' clan had when its first player came.</param>
    sealed record Entry(string Clan, long Season, int Tier, int Pool, long HeadStart, int Rank, int NextTier);

    sealed record Place(string id, string name, int rank, long score, int[] icon);

    static List<League.Tier> Tiers(Call call) => call.Server.Content.Table<League.Tier>("club_challenges");
    static int TopTier(Call call) => Tiers(call)[^1].id;

    static List<Entry> Entries(Call call, string condition, params object?[] values) => call.Store.All($"""
        SELECT clan, season, tier, pool, head_start, ifnull(rank, 0), ifnull(next_tier, 0) FROM clan_season
        WHERE {condition} ORDER BY season, clan
        """, row => new Entry(row.GetString(0), row.GetInt64(1), row.GetInt32(2), row.GetInt32(3), row.GetInt64(4),
        row.GetInt32(5), row.GetInt32(6)), values);

    static Entry? EntryOf(Call call, string clan, long season) =>
        Entries(call, "clan = ?1 AND season = ?2", clan, season).FirstOrDefault();

    /// <summary>What a clan has earned this season.</summary>
    public static long ScoreOf(Call call, string clan) => ScoreOf(call, clan, Calendar.EndOfWeek(call.Date), LeagueRules.LowestClanTier);

    static long ScoreOf(Call call, string clan, long season, int tier) => EntryOf(call, clan, season) is { } entry
        ? entry.HeadStart + ClanQuests.GoalScore(call, clan, season)
        : ScoreOfNeighbours(call, clan, season, tier);

    static List<string> NeighboursClans(Call call) => [.. call.Server.Content.NeighboursClans.Select(clan => clan.Tag).Order(StringComparer.Ordinal)];

    /// <summary>Each of their clans is a fifth keener than the one before, and all are keener in a higher tier.</summary>
    static long ScoreOfNeighbours(Call call, string clan, long season, int tier)
    {
        int place = NeighboursClans(call).IndexOf(clan);
        if (place < 0) return 0;
        double played = 1 - (double)Math.Max(0, season - call.Date) / Calendar.Week;
        double form = Luck.Of("clan form", clan, season).Between(85, 115) / 100.0;
        double pace = Math.Pow(StepBetweenClans, place) * Math.Pow(StepBetweenTiers, tier - LeagueRules.LowestClanTier);
        return (long)(SlowestClan * pace * form * played);
    }

    public static int TierOf(Call call, string clan) => TierIn(call, clan, Calendar.EndOfWeek(call.Date));

    /// <summary>It follows from the season before. A clan that was never in one begins at the bottom.</summary>
    static int TierIn(Call call, string clan, long season) =>
        Entries(call, "clan = ?1 AND season < ?2", clan, season).LastOrDefault() is { } last
            ? last.Rank > 0 ? last.NextTier : last.Tier
            : LeagueRules.LowestClanTier;

    static Entry Enter(Call call, string clan)
    {
        Settle(call, clan);
        return Seat(call, clan, Calendar.EndOfWeek(call.Date));
    }

    /// <summary>Puts a clan into a group of its tier. If a date that stood ahead has entered it, the tier can be another by now.</summary>
    static Entry Seat(Call call, string clan, long season)
    {
        int tier = TierIn(call, clan, season);
        if (EntryOf(call, clan, season) is { } entered && entered.Tier == tier) return entered;
        long ahead = call.Store.Number("SELECT count(*) FROM clan_season WHERE season = ?1 AND tier = ?2", season, tier);
        // What its members have done while no player looked counts already.
        long headStart = Math.Max(0, ScoreOfNeighbours(call, clan, season, tier) - ClanQuests.GoalScore(call, clan, season));
        call.Store.Run("""
            INSERT INTO clan_season (clan, season, tier, pool, head_start) VALUES (?1, ?2, ?3, ?4, ?5)
            ON CONFLICT DO UPDATE SET tier = excluded.tier, pool = excluded.pool
            """, clan, season, tier, ahead / PlayersClansInGroup, headStart);
        return EntryOf(call, clan, season)!;
    }

    /// <summary>A clan has earned something this season. Whether or not that has been settled before, its end settles it anew.</summary>
    public static void GoOn(Call call, string clan) => call.Store.Run(
        "UPDATE clan_season SET rank = NULL, next_tier = NULL WHERE clan = ?1 AND season = ?2", clan, Calendar.EndOfWeek(call.Date));

    static List<Place> Group(Call call, Entry entry)
    {
        var players = Entries(call, "season = ?1 AND tier = ?2 AND pool = ?3", entry.Season, entry.Tier, entry.Pool)
            .ConvertAll(one => one.Clan);
        var rivals = NeighboursClans(call).Where(tag => EntryOf(call, tag, entry.Season) == null)
            .TakeLast(GroupSize - players.Count);
        return Ranked(call, [.. players, .. rivals], entry.Season, entry.Tier);
    }

    static List<Place> Ranked(Call call, List<string> clans, long season, int tier) =>
    [
        .. clans.Select(clan => (Tag: clan, Score: ScoreOf(call, clan, season, tier)))
            .OrderByDescending(clan => clan.Score).ThenBy(clan => clan.Tag, StringComparer.Ordinal)
            .Select((clan, index) => PlaceOf(call, clan.Tag, index + 1, clan.Score)),
    ];

    static Place PlaceOf(Call call, string clan, int rank, long score) => call.Store.One(
        "SELECT name, icon FROM clan WHERE tag = ?1",
        row => new Place(clan, row.GetString(0), rank, score, JsonSerializer.Deserialize<int[]>(row.GetString(1))!), clan)!;

    /// <summary>Gives a clan its ranks in the seasons that have ended, and a prize to each player who was there in time.</summary>
    static void Settle(Call call, string clan)
    {
        foreach (var ended in Entries(call, "clan = ?1 AND rank IS NULL AND season <= ?2", clan, call.Date))
        {
            var entry = Seat(call, clan, ended.Season);
            var group = Group(call, entry);
            var (rank, score) = group.Find(place => place.id == clan) is { } own ? (own.rank, own.score) : default;
            int tier = Math.Clamp(entry.Tier + Move(call, entry.Tier, rank, group.Count), LeagueRules.LowestClanTier, TopTier(call));
            call.Store.Run("UPDATE clan_season SET rank = ?3, next_tier = ?4 WHERE clan = ?1 AND season = ?2",
                clan, entry.Season, rank, tier);
            // Like the towns' league, it pays nothing to those who did nothing.
            foreach (var member in score > 0 ? Clans.MembersOf(call, clan) : [])
                if (IsInTime(member, entry.Season) && Neighbours.Find(call, member.Player) == null)
                    Award(call.As(member.Player), entry with { Rank = rank });
        }
    }

    /// <summary>If a prize was taken while the date stood ahead, a better rank at the true end brings the rest by mail.</summary>
    static void Award(Call call, Entry entry)
    {
        call.Store.Run("""
            INSERT INTO clan_prize (player, season, clan) VALUES (?1, ?2, ?3)
            ON CONFLICT DO UPDATE SET clan = excluded.clan WHERE clan_prize.paid = 0
            """, call.Me, entry.Season, entry.Clan);
        int paid = (int)call.Store.Number("SELECT paid FROM clan_prize WHERE player = ?1 AND season = ?2", call.Me, entry.Season);
        if (paid <= entry.Rank) return;
        Clans.MailEarnings(call, League.Beyond(PrizeOf(call, entry), PrizeOf(call, entry with { Rank = paid })));
        NotePaid(call, entry);
    }

    static List<Item> PrizeOf(Call call, Entry entry) => League.Rewards(Tiers(call), entry.Tier, entry.Rank);

    static void NotePaid(Call call, Entry entry) =>
        call.Store.Run("UPDATE clan_prize SET paid = ?3 WHERE player = ?1 AND season = ?2", call.Me, entry.Season, entry.Rank);

    /// <summary>Who joins on the last day takes part from the next season on, or a prize could be had by hopping.</summary>
    static bool IsInTime(Clans.Member member, long season) => member.Joined <= season - Calendar.Day;

    static int Move(Call call, int tier, int rank, int count) =>
        LeagueRules.MoveOf(rank, count, tier == TopTier(call) ? LeagueRules.ClansFallingFromTop : LeagueRules.Moving);

    /// <summary>The oldest of the caller's prizes that wait.</summary>
    static Entry? Prize(Call call) => call.Store.One("""
        SELECT clan, season FROM clan_prize JOIN clan_season USING (clan, season)
        WHERE player = ?1 AND NOT paid AND rank NOT NULL AND season <= ?2 ORDER BY season LIMIT 1
        """, row => EntryOf(call, row.GetString(0), row.GetInt64(1)), call.Me, call.Date);

    /// <summary>What a prize consists of. It waits no longer.</summary>
    static List<Item> HandOut(Call call, Entry prize)
    {
        NotePaid(call, prize);
        return PrizeOf(call, prize);
    }

    /// <summary>Only members see their prizes. To one who leaves or is removed they come by mail.</summary>
    public static void MailPrizes(Call call, Clans.Member leaving)
    {
        Settle(call, leaving.Clan);
        MailPrizes(call);
    }

    static void MailPrizes(Call call)
    {
        while (Prize(call) is { } prize) Clans.MailEarnings(call, HandOut(call, prize));
    }

    static object? Summary(Call call, Entry? prize)
    {
        if (prize == null) return null;
        var group = Group(call, prize);
        var mine = group.Find(place => place.id == prize.Clan)! with { rank = prize.Rank };
        return new { tier = prize.Tier, period = prize.Season, mine, rankers = group.Take(LeagueRules.OnPodium) };
    }

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_LEAGUE")]
    static object Load(Call call)
    {
        long finishTime = call.MomentOf(Calendar.EndOfWeek(call.Date));
        if (Clans.Mine(call) is not { } me)
        {
            MailPrizes(call);
            return new { return_code = ClanLeagueAnswer.NoClan, tier = LeagueRules.LowestClanTier, isDeep = true, list = Empty.List, finishTime };
        }
        var entry = Enter(call, me.Clan);
        var prize = Prize(call);
        return new
        {
            return_code = IsInTime(me, entry.Season) ? ClanLeagueAnswer.Running : ClanLeagueAnswer.JoinedTooLate,
            tier = entry.Tier,
            isDeep = true,
            list = Group(call, entry),
            finishTime,
            reward = Summary(call, prize),
            tierChange = prize?.Clan == me.Clan ? new { from = prize.Tier, to = prize.NextTier } : null,
        };
    }

    /// <summary>Until its receipt has come it may be asked again: the first reply can have been lost.</summary>
    [Event("CLAN_TASK_EVENTS", "CLAN_QUEST_LEAGUE_REMOVE_REWARD")]
    static void TakePrize(Call call, long period)
    {
        string claim = $"clan_league {period}";
        if (Prize(call) is { } prize && prize.Season == period)
        {
            foreach (var item in HandOut(call, prize)) Claims.Owe(call, claim, new(item.id, item.count));
        }
        else Refused.Unless(Claims.IsOwed(call, claim), Refused.Gone);
    }

    sealed record Podium(int Tier, int Rank);

    /// <summary>How often a clan came first, second or third.</summary>
    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_LEAGUE_LOG")]
    static object Past(Call call, string tag)
    {
        bool isNeighbours = NeighboursClans(call).Contains(tag);
        var entries = Entries(call, "clan = ?1", tag);
        // A neighbours' clan plays wherever the caller's does.
        int tier = isNeighbours && entries.Count == 0 && Clans.Mine(call) is { } me ? TierOf(call, me.Clan) : TierOf(call, tag);
        var podiums = entries.Where(entry => entry.Rank is >= 1 and <= LeagueRules.OnPodium).Select(entry => new Podium(entry.Tier, entry.Rank));
        if (isNeighbours) podiums = podiums.Concat(PastOfNeighbours(tag, tier));
        var list = podiums.GroupBy(podium => podium.Tier).OrderBy(one => one.Key).Select(one => new
        {
            id = one.Key,
            count = one.CountBy(podium => podium.Rank).Select(places => new { rank = places.Key, count = places.Value }),
        });
        return new { tier, list };
    }

    /// <summary>Before any player was there to see it.</summary>
    static IEnumerable<Podium> PastOfNeighbours(string clan, int tier) => Enumerable.Range(0, RememberedSeasons)
        .Select(season => new Podium(
            (int)Luck.Of("clan's past tier", clan, season).Between(LeagueRules.LowestClanTier, tier),
            (int)Luck.Of("clan's past rank", clan, season).Between(1, GroupSize)))
        .Where(podium => podium.Rank <= LeagueRules.OnPodium);

    /// <summary>The best clans of the last season, of all tiers.</summary>
    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_HALL_OF_FAME")]
    static object HallOfFame(Call call)
    {
        long season = Calendar.EndOfWeek(call.Date) - Calendar.Week;
        var clans = Entries(call, "season = ?1", season).Select(entry => entry.Clan)
            .Union(NeighboursClans(call));
        // A neighbours' clan has played wherever the caller's did, or his league's result would tell of other scores.
        int tier = Clans.Mine(call) is { } me ? TierIn(call, me.Clan, season) : LeagueRules.LowestClanTier;
        return new { ranking = new { detail = Ranked(call, [.. clans], season, tier).Take(HallSize) } };
    }
}
