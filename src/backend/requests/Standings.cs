namespace Backend;

/// <summary>
/// The points of each player in each period, of which every ranking is made. A period is named by its end. The
/// neighbours' points follow from the time that has passed, and what players give them comes on top.
/// </summary>
static class Standings
{
    public enum Kind { Week, Month, Sales, Contest }

    const double SlowestWeek = 8, StepBetweenNeighbours = 1.105, GoldOfPoint = 400;
    const int LeastForm = 80, BestForm = 120;

    [Migration("standings", 1)]
    const string Tables = """
        -- Those of one tier and pool compete in the league. The rank is written when the period has been settled.
        CREATE TABLE standing (player TEXT REFERENCES player ON DELETE CASCADE, kind INTEGER, period INTEGER,
            score INTEGER NOT NULL, tier INTEGER NOT NULL DEFAULT 0, pool INTEGER NOT NULL DEFAULT 0,
            rank INTEGER, next_tier INTEGER, paid INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (player, kind, period));
        CREATE INDEX standing_best ON standing (kind, period, score DESC);
        CREATE INDEX standing_pool ON standing (kind, period, tier, pool);
        """;

    /// <summary>
    /// "gauge" is the score for which a week's gauge has paid: until now, one date stood for all the weeks before it. "paid" is the rank whose prize
    /// has been taken; it only said whether one had been.
    /// </summary>
    [Migration("standings", 2)]
    const string Gauge = """
        ALTER TABLE standing ADD COLUMN gauge INTEGER NOT NULL DEFAULT 0;
        UPDATE standing SET paid = rank WHERE paid AND rank NOT NULL;
        UPDATE standing SET gauge = score WHERE kind = 0
            AND period <= (SELECT data ->> 'paid' FROM doc WHERE doc.player = standing.player AND doc.kind = 'gauge');
        """;

    public sealed record Period(Kind Kind, long Start, long End)
    {
        public Period Before => At(Kind, Start - 1);

        public static Period At(Kind kind, long time) => kind switch
        {
            Kind.Week => new(kind, Calendar.EndOfWeek(time) - Calendar.Week, Calendar.EndOfWeek(time)),
            Kind.Month => new(kind, Calendar.StartOfMonth(time), Calendar.StartOfMonth(time, later: 1)),
            _ => new(kind, time - time % Calendar.Day, time - time % Calendar.Day + Calendar.Day),
        };

        public static Period Ending(Kind kind, long end) => At(kind, end - 1);
    }

    public sealed record Place(string id, string name, int rank, long score, int userRank, int townRank)
    {
        public string playerId => id;
    }

    /// <summary>Gives a player points in a period. Whether or not that has been settled before, its end settles it anew.</summary>
    public static void Add(Call call, Period period, string player, long score) => call.Store.Run("""
        INSERT INTO standing (player, kind, period, score) VALUES (?1, ?2, ?3, ?4)
        ON CONFLICT DO UPDATE SET score = score + ?4, rank = NULL, next_tier = NULL
        """, player, (int)period.Kind, period.End, score);

    public static long ScoreOf(Call call, Period period, string player) =>
        Stored(call, period, player) + Played(call, period, player);

    static long Stored(Call call, Period period, string player) => call.Store.Number(
        "SELECT score FROM standing WHERE player = ?1 AND kind = ?2 AND period = ?3",
        player, (int)period.Kind, period.End);

    /// <summary>Each neighbour is a tenth keener than the one before him in their table. A real player gets 0.</summary>
    static long Played(Call call, Period period, string player)
    {
        int place = call.Server.Content.Neighbours.IndexOf(player);
        if (place < 0 || player == Neighbours.RichFriend) return 0;
        // The days of sales are those of the waits' clock, which may lead the date.
        var (time, unit) = period.Kind is Kind.Week or Kind.Month ? (call.Date, 1) : (call.Now, GoldOfPoint);
        double weeks = (double)(Math.Min(time, period.End) - period.Start) / Calendar.Week;
        double form = Luck.Of("form", player, period.End).Between(LeastForm, BestForm) / 100.0;
        return (long)(SlowestWeek * Math.Pow(StepBetweenNeighbours, place - 1) * weeks * form * unit);
    }

    /// <summary>These players from the best down; of two with the same points the same one is always ahead.</summary>
    public static List<Place> Ranked(Call call, Period period, IEnumerable<string> players, int most) =>
    [
        .. players.Distinct().Select(player => (Id: player, Score: ScoreOf(call, period, player)))
            .OrderByDescending(player => player.Score).ThenByDescending(player => player.Id, StringComparer.Ordinal)
            .Take(most).Select((player, index) => PlaceOf(call, player.Id, index + 1, player.Score)),
    ];

    public static Place PlaceOf(Call call, string player, int rank, long score)
    {
        var who = Records.ProfileOf(call, player);
        return new(player, who.name, rank, score, who.rank, who.town_rank);
    }

    /// <summary>The best of all players.</summary>
    public static List<Place> Best(Call call, Period period, int most)
    {
        var leaders = call.Store.All("""
            SELECT player FROM standing WHERE kind = ?1 AND period = ?2 AND player <> ?3 ORDER BY score DESC LIMIT ?4
            """, row => row.GetString(0), (int)period.Kind, period.End, Neighbours.RichFriend, most);
        return Ranked(call, period, leaders.Concat(Neighbours.All(call).Select(neighbour => neighbour.Id)), most);
    }

    /// <summary>The caller among all players, also when he is not one of the best.</summary>
    public static Place Own(Call call, Period period, List<Place> best)
    {
        if (best.Find(place => place.id == call.Me) is { } listed) return listed;
        long score = ScoreOf(call, period, call.Me);
        long ahead = call.Store.Number("SELECT count(*) FROM standing WHERE kind = ?1 AND period = ?2 AND score > ?3 AND player <> ?4",
            (int)period.Kind, period.End, score, Neighbours.RichFriend);
        ahead += Neighbours.All(call).Count(neighbour =>
            Stored(call, period, neighbour.Id) <= score && ScoreOf(call, period, neighbour.Id) > score);
        return PlaceOf(call, call.Me, (int)Math.Max(ahead, best.Count) + 1, score);
    }
}
