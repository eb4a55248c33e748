namespace Backend;

// How players find each other: by recommendation, by code, and because a neighbour asks.
static partial class Friends
{
    const int Recommended = 8, RealPlayersAtMost = 4, RealPlayersLookedAt = 50;
    /// <summary>The level at which the game shows its friends button.</summary>
    public const int SociableLevel = 5;
    /// <summary>No neighbour asks a player who has so many friends.</summary>
    const int WellKnown = 15;
    const long QuickestAnswer = 20_000, SlowestAnswer = 60_000;
    const long SameListFor = 5 * Calendar.Minute;

    /// <summary>Real players who were here lately and can answer come first, then neighbours of about the level.</summary>
    [Event("FRIEND_EVENTS", "LOAD_Friend_Recommend")]
    static object Recommend(Call call, int _level)
    {
        var real = call.Store.All("""
            SELECT id FROM player WHERE device IS NOT NULL AND id <> ?1 AND seen > ?2
                AND id NOT IN (SELECT other FROM relation WHERE player = ?1)
            ORDER BY seen DESC LIMIT ?3
            """, row => row.GetString(0), call.Me, call.Now - Calendar.Week, RealPlayersLookedAt)
            .Where(id => Records.ProfileOf(call, id) is { name: not "", rank: >= SociableLevel }).Take(RealPlayersAtMost);
        var neighbours = StrangersNear(call, _level, call.Now / SameListFor);
        var strangers = real.Concat(neighbours.Select(neighbour => neighbour.Id));
        var list = strangers.Take(Recommended).Select(id => Entry(call, id, State.None, isNew: false, call.Now));
        return new { list = list.ToList() };
    }

    /// <summary>The nearest first, a little shuffled anew at each moment.</summary>
    static IEnumerable<Neighbour> StrangersNear(Call call, long level, long moment)
    {
        const int Spread = 12;
        return
            from neighbour in Neighbours.All(call)
            where StateOf(call, call.Me, neighbour.Id) == State.None
            orderby Math.Abs(neighbour.level - level) + Luck.Of("near", call.Me, neighbour.Id, moment).Below(Spread)
            select neighbour;
    }

    [Event("FRIEND_EVENTS", "LOAD_FRIEND_SEARCH")]
    static object Search(Call call, string ID)
    {
        string? found = Players.WithTag(call, ID);
        var state = found == null ? SearchRefusal.Nobody
            : found == call.Me ? SearchRefusal.Myself
            : Are(call, call.Me, found) ? SearchRefusal.IsFriend
            : StateOf(call, call.Me, found) switch
            {
                State.Asking => SearchRefusal.AskedAlready,
                State.Asked => SearchRefusal.HeAsked,
                _ => SearchRefusal.None,
            };
        var result = state == SearchRefusal.None ? Entry(call, found!, State.None, false, call.Now) : null;
        return new { return_code = Done, STATE = state, RESULT = result };
    }

    /// <summary>Whoever enters another's code is his friend at once. Each player can do so one time.</summary>
    [Event("FRIEND_INVITE")]
    static object Invite(Call call, string _target)
    {
        const string Kind = "invited";
        const int Listed = 0, Unlisted = 1;
        string? other = Players.WithTag(call, _target);
        var code = other == null ? InviteAnswer.Nobody
            : other == call.Me ? InviteAnswer.Myself
            : Are(call, call.Me, other) ? InviteAnswer.IsFriend
            : call.Doc(Kind) != null ? InviteAnswer.Used
            : IsFull(call, call.Me) ? InviteAnswer.MyListFull
            : IsFull(call, other) ? InviteAnswer.HisListFull
            : InviteAnswer.Accepted;
        if (other == null || code != InviteAnswer.Accepted) return new { return_code = code };

        int type = StateOf(call, call.Me, other) is State.Asking or State.Asked ? Listed : Unlisted;
        call.Keep(Kind, []);
        Befriend(call, other);
        var me = Entry(call, call.Me, State.Friend, isNew: true, call.Now);
        Messages.Push(
            call, other, "FRIEND_INVITE", new { data = new { type, data = me, id = call.Me, last_time = call.Now } });
        return new
        {
            return_code = code,
            return_type = type,
            target_token = other,
            target_last_time = Players.LastSeen(call, other),
            target_data = Entry(call, other, State.Friend, isNew: true, call.Now),
        };
    }

    [Habit]
    static void AcceptRequests(Call call, Meanwhile meanwhile)
    {
        foreach (var neighbour in Neighbours.Among(call, Those(call, call.Me, State.Asking)))
        {
            long asked = call.Store.Number(
                "SELECT since FROM relation WHERE player = ?1 AND other = ?2", call.Me, neighbour.Id);
            long due = asked + Luck.Of("accept", call.Me, neighbour.Id).Between(QuickestAnswer, SlowestAnswer);
            if (due <= meanwhile.To) Accept(call.As(neighbour.Id, due), call.Me);
        }
    }

    [Habit]
    static void AskForFriendship(Call call, Meanwhile meanwhile)
    {
        foreach (long moment in meanwhile.Moments(Calendar.Day, "ask"))
        {
            int level = Records.ProfileOf(call, call.Me).rank;
            if (level < SociableLevel || Of(call, call.Me).Count >= WellKnown) return;
            // Whom the player has refused does not ask again.
            var stranger = StrangersNear(call, level, moment)
                .FirstOrDefault(neighbour => StateOf(call, neighbour.Id, call.Me) == State.None);
            if (stranger != null) Request(call.As(stranger.Id, moment), call.Me);
        }
    }
}
