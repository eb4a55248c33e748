using Common;
using static Backend.Standings;

namespace Backend;

/// <summary>
/// The weekly league and the ranking of the month, both by the stars that a town is given. What has ended is settled
/// when its player is next heard of; a period in which he got no star does not count.
/// </summary>
static class League
{
    const int GroupSize = 30, PlayersInGroup = 10;
    const int Listed = 100, MonthlyRow = 0, MonthsRemembered = 6;

    /// <summary>A tier of the towns' league or of the clans', with the rewards of each band of ranks.</summary>
    [Table("ID")]
    internal sealed class Tier
    {
        [Column("ID")] public int id = 0;
        [Rows] public List<Band> bands = [];

        [Column("Ranking", Pieces = "start,end")]
        public sealed class Band
        {
            public int start = 0, end = 0;
            [Column("Reward")] public List<Item> rewards = [];
        }
    }

    /// <param name="Paid">The rank whose prize has been taken; 0 for none.</param>
    sealed record Result(Period Period, int Tier, int Pool, long Score, int Rank, int NextTier, int Paid);

    static List<Tier> Rows(Call call) => call.Server.Content.Table<Tier>("star_challenges");
    static int Steps(Call call) => Math.Max(0, Rows(call).Count(row => row.id >= LeagueRules.LowestTier) - 1);

    public static int TierOf(Call call, string player)
    {
        var neighbours = call.Server.Content.Neighbours;
        if (player == Neighbours.RichFriend) return LeagueRules.LowestTier + Steps(call);
        if (neighbours.IndexOf(player) is >= 0 and var place)
            return LeagueRules.LowestTier + place * (Steps(call) + 1) / neighbours.Count;
        return TierIn(call, player, Period.At(Kind.Week, call.Date));
    }

    /// <summary>
    /// The tier of a player's week follows from the one before it, and is noted nowhere else: a week that was settled while the date stood
    /// ahead moves nobody until it is over.
    /// </summary>
    static int TierIn(Call call, string player, Period week) => (int)Math.Max(LeagueRules.LowestTier, call.Store.Number("""
        SELECT ifnull(next_tier, tier) FROM standing WHERE player = ?1 AND kind = ?2 AND period < ?3 ORDER BY period DESC LIMIT 1
        """, player, (int)Kind.Week, week.End));

    /// <summary>Counts stars for the week and the month. A player's first of a week put him into a group.</summary>
    public static void Score(Call call, string player, int stars)
    {
        var week = Period.At(Kind.Week, call.Date);
        bool competes = Neighbours.Find(call, player) == null;
        if (competes && ScoreOf(call, week, player) == 0) Settle(call.As(player));
        Add(call, week, player, stars);
        Add(call, Period.At(Kind.Month, call.Date), player, stars);
        if (competes) Seat(call, player, week);
    }

    /// <summary>Puts a player into a group of his tier. If a date that stood ahead has begun his week, the tier can be another by now.</summary>
    static void Seat(Call call, string player, Period week) => call.Store.Run("""
        UPDATE standing SET tier = ?4,
            pool = (SELECT count(*) FROM standing WHERE kind = ?2 AND period = ?3 AND tier = ?4) / ?5
        WHERE player = ?1 AND kind = ?2 AND period = ?3 AND tier <> ?4
        """, player, (int)Kind.Week, week.End, TierIn(call, player, week), PlayersInGroup);

    /// <summary>The players of a pool, and neighbours for the other places: the keener, the higher the tier.</summary>
    static List<Place> Group(Call call, Period week, int tier, int pool)
    {
        var players = call.Store.All(
            "SELECT player FROM standing WHERE kind = ?1 AND period = ?2 AND tier = ?3 AND pool = ?4",
            row => row.GetString(0), (int)Kind.Week, week.End, tier, pool).Union([call.Me]).ToList();
        var neighbours = Neighbours.All(call);
        int spare = Math.Max(0, neighbours.Count - (GroupSize - 1));
        int tooKeen = spare - spare * (tier - LeagueRules.LowestTier) / Math.Max(1, Steps(call));
        var rivals = neighbours.SkipLast(tooKeen).TakeLast(GroupSize - players.Count);
        return Ranked(call, week, players.Concat(rivals.Select(neighbour => neighbour.Id)), GroupSize);
    }

    /// <summary>The caller's periods of one kind that fit a condition, the oldest first.</summary>
    static List<Result> Results(Call call, Kind kind, string condition) => call.Store.All($"""
        SELECT period, tier, pool, score, ifnull(rank, 0), ifnull(next_tier, 0), paid FROM standing
        WHERE player = ?1 AND kind = ?2 AND {condition} ORDER BY period
        """, row => new Result(Period.Ending(kind, row.GetInt64(0)), row.GetInt32(1), row.GetInt32(2), row.GetInt64(3),
        row.GetInt32(4), row.GetInt32(5), row.GetInt32(6)), call.Me, (int)kind);

    static List<Result> Over(Call call, Kind kind, string condition) =>
        Results(call, kind, condition).FindAll(result => result.Period.End <= call.Date);

    static Result? Unpaid(Call call, Kind kind) => Over(call, kind, "rank NOT NULL AND NOT paid").FirstOrDefault();
    public static bool HasPrizeWaiting(Call call) => Unpaid(call, Kind.Week) != null;

    /// <summary>Brings in the stars that fell due since the caller last looked, and then settles what has ended.</summary>
    public static void CatchUp(Call call)
    {
        Promotions.Advance(call);
        Neighbours.Advance(call);
        Settle(call);
    }

    static void Settle(Call call)
    {
        foreach (var ended in Over(call, Kind.Week, "rank IS NULL"))
        {
            Seat(call, call.Me, ended.Period);
            var week = Results(call, Kind.Week, "rank IS NULL").Find(one => one.Period == ended.Period)!;
            var group = Group(call, week.Period, week.Tier, week.Pool);
            int rank = group.Find(place => place.id == call.Me)!.rank;
            int tier = Math.Clamp(week.Tier + LeagueRules.MoveOf(rank, group.Count), LeagueRules.LowestTier, LeagueRules.LowestTier + Steps(call));
            Close(call, week, rank, tier);
        }
        foreach (var month in Over(call, Kind.Month, "rank IS NULL"))
            Close(call, month, Own(call, month.Period, Best(call, month.Period, Listed)).rank, MonthlyRow);
    }

    /// <summary>If a prize was taken while the date stood ahead, a better rank at the true end brings the rest by mail.</summary>
    static void Close(Call call, Result ended, int rank, int nextTier)
    {
        var prize = Rewards(call, ended.Tier, rank);
        int paid = ended.Paid > 0 ? Math.Min(ended.Paid, rank) : prize.Count == 0 ? rank : 0;
        if (ended.Paid > rank)
            foreach (var item in Beyond(prize, Rewards(call, ended.Tier, ended.Paid))) Mail.Send(call, call.Me, new(item.id, item.count, messageID: Claims.Found));
        Note(call, ended.Period, rank, nextTier, paid);
    }

    static void Note(Call call, Period period, int rank, int nextTier, int paid) => call.Store.Run(
        "UPDATE standing SET rank = ?4, next_tier = ?5, paid = ?6 WHERE player = ?1 AND kind = ?2 AND period = ?3",
        call.Me, (int)period.Kind, period.End, rank, nextTier, paid);

    /// <summary>What a prize holds more than the one that has been taken.</summary>
    public static IEnumerable<Item> Beyond(List<Item> prize, List<Item> taken) => prize
        .Select(item => new Item(item.id, item.count - taken.Where(same => same.id == item.id).Sum(same => same.count)))
        .Where(item => item.count > 0);

    static List<Item> Rewards(Call call, int tier, int rank) => Rewards(Rows(call), tier, rank);

    public static List<Item> Rewards(List<Tier> tiers, int tier, int rank) => tiers.Find(row => row.id == tier)?.bands
        .Find(band => band.start <= rank && rank <= band.end)?.rewards ?? [];

    static object? Summary(Call call, Result? result) => result == null ? null : new
    {
        tier = result.Tier,
        period = result.Period.End,
        mine = PlaceOf(call, call.Me, result.Rank, result.Score),
        rankers = result.Period.Kind == Kind.Week
            ? Group(call, result.Period, result.Tier, result.Pool).Take(LeagueRules.OnPodium)
            : Best(call, result.Period, LeagueRules.OnPodium),
    };

    [Event("LOAD_LIKE_RANKING3")]
    static object ThisWeek(Call call)
    {
        const int NoPoolYet = -1;
        CatchUp(call);
        var week = Period.At(Kind.Week, call.Date);
        var weeks = Results(call, Kind.Week, "true");
        var prize = Unpaid(call, Kind.Week);
        int tier = TierOf(call, call.Me);
        return new
        {
            result = 0,
            tier,
            isDeep = true,
            list = Group(call, week, tier, weeks.Find(one => one.Period == week)?.Pool ?? NoPoolYet),
            finishTime = call.MomentOf(week.End),
            reward = Summary(call, prize),
            tierChange = prize == null ? null : new { from = prize.Tier, to = prize.NextTier },
            prevGroup = Summary(call, weeks.FindLast(one => one.Rank > 0 && one.Period.End <= call.Date)),
        };
    }

    /// <summary>The game puts its player into a list that is not full.</summary>
    [Event("LOAD_LIKE_RANKING2")]
    static object ThisMonth(Call call)
    {
        CatchUp(call);
        var month = Period.At(Kind.Month, call.Date);
        var best = Best(call, month, Listed);
        return new
        {
            result = true,
            list = best.Where(place => best.Count == Listed || place.id != call.Me),
            mine = Own(call, month, best),
            ver = call.Now,
            finishTime = call.MomentOf(month.End),
            reward = Summary(call, Unpaid(call, Kind.Month)),
        };
    }

    /// <summary>Until its receipt has come it may be asked again: the first reply can have been lost.</summary>
    [Event("LIKE_RANKING_REMOVE_REWARD")]
    static object TakePrize(Call call, string ranking, long period)
    {
        var kind = ranking == "month" ? Kind.Month : Kind.Week;
        string claim = $"{ranking} {period}";
        var prize = Results(call, kind, "rank NOT NULL").Find(result => result.Period.End == period);
        if (prize is { Paid: 0 })
        {
            Note(call, prize.Period, prize.Rank, prize.NextTier, paid: prize.Rank);
            foreach (var item in Rewards(call, prize.Tier, prize.Rank)) Claims.Owe(call, claim, new(item.id, item.count));
        }
        else Refused.Unless(prize != null && Claims.IsOwed(call, claim), Refused.Gone);
        return new { result = true };
    }

    static IEnumerable<Period> PastMonths(Call call) => Enumerable.Range(1, MonthsRemembered)
        .Select(back => Period.At(Kind.Month, Calendar.StartOfMonth(call.Date, later: -back)));

    static DateTimeOffset DateOf(Period month) => DateTimeOffset.FromUnixTimeMilliseconds(month.Start);
    static string NameOf(Period month) => $"{DateOf(month).Year}-{DateOf(month).Month:00}";

    [Event("LOAD_HALL_OF_FAME_INDEX")]
    static object Months(Call call) =>
        new { list = PastMonths(call).Select(month => new { id = NameOf(month), title = $"{DateOf(month).Month}" }) };

    /// <param name="length">Asks for so many of last week's best, instead of a month's.</param>
    [Event("LOAD_HALL_OF_FAME")]
    static object HallOfFame(Call call, string id = "", int length = 0)
    {
        Refused.Unless(length is >= 0 and <= Listed);
        CatchUp(call);
        if (length > 0)
            return new { ranking = new { id, detail = Best(call, Period.At(Kind.Week, call.Date).Before, length) } };
        var month = PastMonths(call).FirstOrDefault(past => NameOf(past) == id) ?? PastMonths(call).First();
        return new { ranking = new { id = NameOf(month), detail = Best(call, month, Listed) } };
    }
}
