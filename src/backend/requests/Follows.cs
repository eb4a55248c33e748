namespace Backend;

/// <summary>Following a town needs no consent.</summary>
static class Follows
{
    [Migration("follows", 1)]
    const string Tables = """
        CREATE TABLE follow (player TEXT REFERENCES player ON DELETE CASCADE,
            target TEXT REFERENCES player ON DELETE CASCADE, PRIMARY KEY (player, target));
        CREATE INDEX follow_target ON follow (target);
        """;

    /// <summary>How many follow a player.</summary>
    public static long CountOf(Call call, string player) =>
        call.Store.Number("SELECT count(*) FROM follow WHERE target = ?1", player);

    static List<string> Followed(Call call) =>
        call.Store.All("SELECT target FROM follow WHERE player = ?1 ORDER BY rowid", row => row.GetString(0), call.Me);

    static object Outcome(Call call, bool result) => new { result, followerCount = CountOf(call, call.Me) };

    [Event("FOLLOWER", "load")]
    static object Load(Call call) => new
    {
        result = true,
        list = Followed(call).ConvertAll(id =>
            new { playerId = id, data = Records.ProfileOf(call, id), clan_icon = Clans.IconOf(call, id) }),
        followerCount = CountOf(call, call.Me),
    };

    [Event("FOLLOWER", "getCount")]
    static object Count(Call call) => Outcome(call, true);

    [Event("FOLLOWER", "add")]
    static object Add(Call call, string targetID)
    {
        var followed = Followed(call);
        // Whom he follows already he names again when the answer got lost.
        bool possible = followed.Contains(targetID)
            || targetID != call.Me && Players.Exists(call, targetID) && followed.Count < FriendRules.MostFollowed;
        if (possible) call.Store.Run("INSERT OR IGNORE INTO follow VALUES (?1, ?2)", call.Me, targetID);
        return Outcome(call, possible);
    }

    /// <summary>Succeeds also when the other's account is gone, so that his card can be put away.</summary>
    [Event("FOLLOWER", "remove")]
    static object Remove(Call call, string targetID)
    {
        call.Store.Run("DELETE FROM follow WHERE player = ?1 AND target = ?2", call.Me, targetID);
        return Outcome(call, true);
    }

    [Habit]
    static void FollowTown(Call call, Meanwhile meanwhile)
    {
        if (Records.ProfileOf(call, call.Me).rank < Friends.SociableLevel) return;
        foreach (long moment in meanwhile.Moments(3 * Calendar.Day, "follow"))
            Add(call.As(Luck.Of("follower", call.Me, moment).Pick(Neighbours.All(call)).Id, moment), call.Me);
    }
}
