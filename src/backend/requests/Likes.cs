namespace Backend;

/// <summary>
/// What visitors think of a town. A grade is one visitor's lasting vote, from 0 (five stars) to 4; a score is given at
/// most once a day and adds up over the week.
/// </summary>
static class Likes
{
    const int ListedFavourites = 500;

    [Migration("likes", 1)]
    const string Tables = """
        -- A score counts as a grade too, until its sender chooses one for his favourites.
        CREATE TABLE grade (owner TEXT REFERENCES player ON DELETE CASCADE,
            sender TEXT REFERENCES player ON DELETE CASCADE, grade INTEGER NOT NULL, chosen INTEGER NOT NULL,
            PRIMARY KEY (owner, sender));
        CREATE INDEX grade_sender ON grade (sender);
        CREATE TABLE score (owner TEXT REFERENCES player ON DELETE CASCADE,
            sender TEXT REFERENCES player ON DELETE CASCADE, day INTEGER, score INTEGER NOT NULL,
            time INTEGER NOT NULL, PRIMARY KEY (owner, sender, day));
        CREATE INDEX score_sender ON score (sender);
        """;

    /// <summary>The votes for a town, by grade.</summary>
    public static int[] CountsOf(Call call, string owner)
    {
        var counts = Visiting.VotesOfOthers(call, owner);
        var votes = call.Store.All("SELECT grade, count(*) FROM grade WHERE owner = ?1 GROUP BY grade",
            row => (Grade: row.GetInt32(0), Count: row.GetInt32(1)), owner);
        foreach (var vote in votes) counts[vote.Grade] += vote.Count;
        return counts;
    }

    /// <summary>As the game shows it: five votes of one star weigh on every town, so that few cannot lead.</summary>
    public static float AverageOf(int[] counts)
    {
        int stars = counts.Select((count, grade) => count * (FriendRules.MostStars - grade)).Sum();
        return stars == 0 ? 0 : (stars + FriendRules.MostStars) / (float)(counts.Sum() + FriendRules.MostStars);
    }

    public static bool HasScoredToday(Call call, string owner) => call.Store.Number(
        "SELECT count(*) FROM score WHERE owner = ?1 AND sender = ?2 AND day = ?3",
        owner, call.Me, Calendar.GameDay(call.Date)) > 0;

    [Event("LOAD_Like")]
    static object Own(Call call)
    {
        Neighbours.Advance(call);
        var counts = CountsOf(call, call.Me);
        return new { likes = counts, likes_data = counts };
    }

    [Event("VISIT_LOAD_LIKE")]
    static object OfTownByGrades(Call call, string ID) => OfTown(call, ID);

    [Event("VISIT_LOAD_LIKE2")]
    static object OfTown(Call call, string ownerId)
    {
        Refused.Unless(Players.Exists(call, ownerId), Refused.Gone);
        var counts = CountsOf(call, ownerId);
        int? mine = call.Store.One<int?>("SELECT grade FROM grade WHERE owner = ?1 AND sender = ?2 AND chosen",
            row => row.GetInt32(0), ownerId, call.Me);
        return new
        {
            giveScore = HasScoredToday(call, ownerId) || ownerId == call.Me,
            score = Standings.ScoreOf(call, Standings.Period.At(Standings.Kind.Week, call.Date), ownerId),
            likes = counts,
            likes_data = counts,
            my_like = mine ?? -1,
            followerCount = Follows.CountOf(call, ownerId),
        };
    }

    /// <summary>The towns that the caller has graded himself: his favourites.</summary>
    [Event("LOAD_LIKE_LIST")]
    static object Favourites(Call call) => new
    {
        list = call.Store.All("SELECT owner, grade FROM grade WHERE sender = ?1 AND chosen LIMIT ?2",
            row => (Owner: row.GetString(0), Grade: row.GetInt32(1)), call.Me, ListedFavourites).ConvertAll(town => new
            {
                grade = town.Grade,
                time = Players.LastSeen(call, town.Owner),
                info = Records.ProfileOf(call, town.Owner),
            }),
    };

    [Event("LIKE_SEND")]
    static object Grade(Call call, string _receiver, int _index)
    {
        Refused.Unless(_index is >= 0 and < FriendRules.MostStars);
        Visits.CheckAnother(call, _receiver);
        call.Store.Run("REPLACE INTO grade VALUES (?1, ?2, ?3, 1)", _receiver, call.Me, _index);
        return new { return_code = 0 };
    }

    /// <summary>A second score on one day is refused, so that the game pays no heart for it.</summary>
    [Event("LIKE_SEND2")]
    static void Score(Call call, string receiverID, int score)
    {
        Refused.Unless(score is >= 0 and <= FriendRules.MostStars);
        Visits.CheckAnother(call, receiverID);
        int added = call.Store.Run("INSERT OR IGNORE INTO score VALUES (?1, ?2, ?3, ?4, ?5)",
            receiverID, call.Me, Calendar.GameDay(call.Date), score, call.Now);
        Refused.Unless(added == 1, Refused.Repeated);
        if (score == 0) return;
        League.Score(call, receiverID, score);
        call.Store.Run(
            "INSERT INTO grade VALUES (?1, ?2, ?3, 0) ON CONFLICT DO UPDATE SET grade = ?3 WHERE NOT chosen",
            receiverID, call.Me, FriendRules.MostStars - score);
    }

    [Event("LIKE_REMOVE")]
    static void Withdraw(Call call, string receiver) =>
        call.Store.Run("DELETE FROM grade WHERE owner = ?1 AND sender = ?2", receiver, call.Me);
}
