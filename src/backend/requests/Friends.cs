namespace Backend;

/// <summary>
/// Who is whose friend, or has asked to be. Each of two players has a row of his own about the other.
/// </summary>
static partial class Friends
{
    const int MostWaitingRequests = 30;
    const int Done = 0;

    [Migration("friends", 1)]
    const string Tables = """
        CREATE TABLE relation (player TEXT REFERENCES player ON DELETE CASCADE,
            other TEXT REFERENCES player ON DELETE CASCADE,
            state INTEGER NOT NULL, is_new INTEGER NOT NULL, since INTEGER NOT NULL, PRIMARY KEY (player, other));
        CREATE INDEX relation_other ON relation (other);
        """;

    /// <summary>A refusal stays with the one who asked until he has read it.</summary>
    enum State { None = -3, Refused = -2, Friend = 0, Asking = 1, Asked = 2 }

    sealed record Row(string Other, State State, bool IsNew, long Since);

    /// <summary>The rich friend is everybody's.</summary>
    public static bool Are(Call call, string player, string other) =>
        player == Neighbours.RichFriend || other == Neighbours.RichFriend
            || StateOf(call, player, other) == State.Friend;

    /// <summary>Without the rich friend.</summary>
    public static List<string> Of(Call call, string player) => Those(call, player, State.Friend);

    /// <summary>Friends and clan mates: those who may help a player and send him presents.</summary>
    public static List<string> CloseTo(Call call, string player) =>
        [.. Of(call, player).Union(Clans.MatesOf(call, player))];

    public static bool AreClose(Call call, string player, string other) => CloseTo(call, player).Contains(other);

    static List<string> Those(Call call, string player, State state) => call.Store.All(
        "SELECT other FROM relation WHERE player = ?1 AND state = ?2 ORDER BY since, other",
        row => row.GetString(0), player, (int)state);

    /// <summary>All who have a player on their list, as a friend or with a request.</summary>
    static List<string> Knowing(Call call, string player) =>
        call.Store.All("SELECT player FROM relation WHERE other = ?1", row => row.GetString(0), player);

    static State StateOf(Call call, string player, string other) => call.Store.One(
        "SELECT state FROM relation WHERE player = ?1 AND other = ?2",
        row => (State?)row.GetInt32(0), player, other) ?? State.None;

    // A neighbour has room for everybody who plays here.
    static bool IsFull(Call call, string player) =>
        Neighbours.Find(call, player) == null && Of(call, player).Count >= call.Server.Content.Setting("total_friend");

    static void Relate(Call call, string player, string other, State state) => call.Store.Run(
        "REPLACE INTO relation VALUES (?1, ?2, ?3, ?4, ?5)",
        player, other, (int)state, state != State.Asking, call.Now);

    static void Befriend(Call call, string other)
    {
        ForgetRequest(call, other);
        Relate(call, call.Me, other, State.Friend);
        Relate(call, other, call.Me, State.Friend);
    }

    /// <summary>The caller has answered, and may not have heard of the request yet: told afterwards, it would stand in his list again.</summary>
    static void ForgetRequest(Call call, string other) => Messages.TakeBack(call.As(other), call.Me, "FRIEND_REQUEST");

    /// <summary>How a player stands in somebody's list.</summary>
    static object Entry(Call call, string player, State state, bool isNew, long since) => new
    {
        state,
        help = Helps.IsWantedBy(call, player),
        isNew,
        last_time = Players.LastSeen(call, player),
        ts = since,
        info = Records.ProfileOf(call, player),
        clan_icon = Clans.IconOf(call, player),
    };

    [Event("FRIEND_EVENTS", "LOAD_FRIEND")]
    static object Load(Call call)
    {
        Neighbours.Advance(call);
        var rows = call.Store.All(
            "SELECT other, state, is_new, since FROM relation WHERE player = ?1 ORDER BY since, other",
            row => new Row(row.GetString(0), (State)row.GetInt32(1), row.GetBoolean(2), row.GetInt64(3)), call.Me);
        var list = rows.ConvertAll(row => Entry(call, row.Other, row.State, row.IsNew, row.Since));
        return new { return_code = Done, list };
    }

    /// <param name="players">Those that the caller's game shows; without them, his friends.</param>
    [Event("FRIEND_EVENTS", "LOAD_FRIEND_TIME_REFRESH")]
    static object Refresh(Call call, List<string>? players = null)
    {
        Refused.Unless(players is not { Count: > Recommended }, Refused.TooLarge);
        return new { list = PresentOf(call, players?.FindAll(id => Players.Exists(call, id)) ?? Of(call, call.Me)) };
    }

    /// <summary>How these players are now. What a game has loaded of them may be hours old.</summary>
    public static IEnumerable<object> PresentOf(Call call, List<string> players) => players.ConvertAll(ID => new
    {
        ID,
        time = Players.LastSeen(call, ID),
        info = Records.ProfileOf(call, ID),
        clan_icon = Clans.IconOf(call, ID),
    });

    /// <summary>A player has another name, face, level or clan, or a box to fill: those who may see that at this moment hear of it.</summary>
    public static void Tell(Call call, string player)
    {
        const string Changed = "PLAYER_CHANGED";
        if (Neighbours.Find(call, player) != null) return;
        var his = call.As(player);
        var (present, clan_name, isWanted) = (PresentOf(call, [player]).Single(), Clans.NameOf(call, player), Helps.IsWantedBy(call, player));
        var (close, guests) = (CloseTo(call, player), Visits.GuestsOf(call, player));
        // Who has asked him, or has been asked, has him on his list.
        foreach (string other in close.Union(guests).Union(Knowing(call, player)))
        {
            bool has_help = isWanted && close.Contains(other);
            int? invitation_code = guests.Contains(other) ? Clans.InvitationCode(call.As(other), player) : null;
            int invitation_state = Clans.StateForMine(call.As(other), player);
            Messages.TakeBack(his, other, Changed);
            Messages.Push(his, other, Changed, new { present, clan_name, has_help, invitation_code, invitation_state });
        }
    }

    /// <summary>Type 1 means the friends, 0 all other entries, any other type both.</summary>
    [Event("FRIEND_EVENTS", "FRIEND_ALL_NEW_VIEW")]
    static void SeeAll(Call call, int _type) => call.Store.Run(
        "UPDATE relation SET is_new = 0 WHERE player = ?1 AND (?2 NOT IN (0, 1) OR (state = 0) = ?2)", call.Me, _type);

    [Event("FRIEND_MAKE_EVENTS", "FRIEND_REQUEST")]
    static object Request(Call call, string _receiver)
    {
        var code = Judge(call, _receiver);
        if (code != FriendRequestAnswer.Sent) return new { return_code = code };
        Relate(call, call.Me, _receiver, State.Asking);
        Relate(call, _receiver, call.Me, State.Asked);
        var requester = Entry(call, call.Me, State.Asked, isNew: true, call.Now);
        Messages.Push(call, _receiver, "FRIEND_REQUEST", new { requester });
        return new { return_code = code, receiver = Entry(call, _receiver, State.Asking, isNew: false, call.Now) };
    }

    static int Judge(Call call, string receiver)
    {
        if (receiver == call.Me || !Players.Exists(call, receiver)) return FriendRequestAnswer.Nobody;
        if (Are(call, call.Me, receiver)) return FriendRequestAnswer.IsFriend;
        var state = StateOf(call, call.Me, receiver);
        if (state == State.Asking) return FriendRequestAnswer.AskedAlready;
        if (state == State.Asked) return FriendRequestAnswer.HeAsked;
        if (IsFull(call, call.Me)) return FriendRequestAnswer.MyListFull;
        if (Those(call, call.Me, State.Asking).Count >= FriendRules.MostOpenRequests) return FriendRequestAnswer.IHaveTooMany;
        if (IsFull(call, receiver)) return FriendRequestAnswer.HisListFull;
        if (!IsNeighbour(receiver) && Those(call, receiver, State.Asked).Count(IsOfMyKind) >= MostWaitingRequests) return FriendRequestAnswer.HeHasTooMany;
        return FriendRequestAnswer.Sent;

        bool IsNeighbour(string player) => Neighbours.Find(call, player) != null;
        // The neighbours ask every day, and must not keep players away.
        bool IsOfMyKind(string asking) => IsNeighbour(asking) == IsNeighbour(call.Me);
    }

    [Event("FRIEND_MAKE_EVENTS", "FRIEND_ACCEPT")]
    static object Accept(Call call, string _requester)
    {
        if (StateOf(call, call.Me, _requester) != State.Asked) return new { return_code = FriendAnswer.Gone };
        if (IsFull(call, _requester)) return new { return_code = FriendAnswer.HisListFull };
        if (IsFull(call, call.Me)) return new { return_code = FriendAnswer.MyListFull };
        Befriend(call, _requester);
        Messages.Push(
            call, _requester, "FRIEND_ACCEPT", new { receiver = call.Me, last_time = call.Now, ts = call.Now });
        return new { return_code = Done, data = new { last_time = Players.LastSeen(call, _requester), ts = call.Now } };
    }

    [Event("FRIEND_MAKE_EVENTS", "FRIEND_REFUSAL")]
    static object Refuse(Call call, string _requester)
    {
        if (!Part(call, _requester, State.Asked)) return new { return_code = FriendAnswer.Gone };
        ForgetRequest(call, _requester);
        Relate(call, _requester, call.Me, State.Refused);
        Messages.Push(call, _requester, "FRIEND_REFUSAL", new { receiver = call.Me });
        return new { return_code = Done };
    }

    [Event("FRIEND_MAKE_EVENTS", "FRIEND_REMOVE")]
    static object Remove(Call call, string _friend) =>
        PartAndTell(call, _friend, State.Friend, "FRIEND_REMOVE", new { friend = call.Me });

    [Event("FRIEND_MAKE_EVENTS", "FRIEND_REQUEST_CANCEL")]
    static object Cancel(Call call, string _receiver)
    {
        const string Told = "FRIEND_REQUEST_CANCEL";
        Messages.TakeBack(call, _receiver, "FRIEND_REQUEST");
        Messages.TakeBack(call, _receiver, Told);
        // His game may have the request from his list already.
        return PartAndTell(call, _receiver, State.Asking, Told, new { requester = call.Me });
    }

    [Event("FRIEND_REFUSAL_CHECK")]
    static object ReadRefusal(Call call, string _receiver) =>
        PartAndTell(call, _receiver, State.Refused, "FRIEND_REFUSAL_CHECK", new { requester = call.Me });

    /// <summary>Takes the caller off the lists in the games that are running; the rows go with his account.</summary>
    public static void TakeLeave(Call call)
    {
        foreach (string other in Knowing(call, call.Me)) Messages.Push(call, other, "FRIEND_REMOVE", new { friend = call.Me });
    }

    static object PartAndTell(Call call, string other, State state, string extCode, object message)
    {
        if (!Part(call, other, state)) return new { return_code = FriendAnswer.Gone };
        Messages.Push(call, other, extCode, message);
        return new { return_code = Done };
    }

    /// <summary>Deletes both rows, if the caller's is in this state.</summary>
    static bool Part(Call call, string other, State state) => StateOf(call, call.Me, other) == state && call.Store.Run(
        "DELETE FROM relation WHERE player = ?1 AND other = ?2 OR player = ?2 AND other = ?1", call.Me, other) > 0;
}
