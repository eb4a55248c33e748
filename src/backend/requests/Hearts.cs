namespace Backend;

/// <summary>The two ways in which hearts go from player to player: the daily present, and a letter of thanks.</summary>
static class Hearts
{
    public const int Heart = (int)KZMType.Heart;
    const int HeartsInPresent = 1;
    const string Arrived = "HEART_LETTER";
    const int MostInLetter = 10, MostLetters = 100, HeartsOfThanks = 2;
    const long QuickestThanks = Calendar.Hour, SlowestThanks = 6 * Calendar.Hour;

    [Migration("hearts", 1)]
    const string Tables = """
        -- What has been given stays when its sender deletes his account.
        CREATE TABLE present (id INTEGER PRIMARY KEY AUTOINCREMENT, sender TEXT REFERENCES player ON DELETE SET NULL,
            receiver TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            day INTEGER NOT NULL, taken INTEGER NOT NULL DEFAULT 0, UNIQUE (sender, day, receiver));
        CREATE INDEX present_receiver ON present (receiver);
        CREATE TABLE letter (id INTEGER PRIMARY KEY AUTOINCREMENT, sender TEXT REFERENCES player ON DELETE SET NULL,
            receiver TEXT NOT NULL REFERENCES player ON DELETE CASCADE, count INTEGER NOT NULL);
        CREATE INDEX letter_sender ON letter (sender);
        CREATE INDEX letter_receiver ON letter (receiver);
        """;

    static List<string> SentToday(Call call) => call.Store.All(
        "SELECT receiver FROM present WHERE sender = ?1 AND day = ?2", row => row.GetString(0),
        call.Me, Calendar.GameDay(call.Date));

    [Event("FRIEND_EVENTS", "LOAD_FRIENDSHIP")]
    static object LoadPresents(Call call, int _count = FriendRules.PresentsListed)
    {
        Neighbours.Advance(call);
        var data = new { Value = new[] { new { id = Heart, count = HeartsInPresent } } };
        return new
        {
            time = call.Now,
            send_list = SentToday(call).ConvertAll(To => new { To }),
            receive_list = call.Store.All(
                "SELECT id FROM present WHERE receiver = ?1 AND NOT taken ORDER BY id LIMIT ?2",
                row => new { id = row.GetString(0), data }, call.Me, Math.Clamp(_count, 0, FriendRules.PresentsListed)),
        };
    }

    [Event("FRIEND_EVENTS", "FRIENDSHIP_SEND")]
    static object SendPresent(Call call, string _receiver)
    {
        Refused.Unless(Friends.AreClose(call, call.Me, _receiver), Refused.Denied);
        var sent = SentToday(call);
        if (sent.Contains(_receiver)) return new { return_code = PresentAnswer.SentAlready };
        if (sent.Count >= FriendRules.PresentsADay) return new { return_code = PresentAnswer.NoneLeft };

        long today = Calendar.GameDay(call.Date);
        // A present that has been taken is kept only to count against its day. A neighbour takes his at once.
        call.Store.Run("DELETE FROM present WHERE receiver = ?1 AND taken AND day < ?2", _receiver, today);
        call.Store.Run("INSERT INTO present VALUES (NULL, ?1, ?2, ?3, ?4)",
            call.Me, _receiver, today, Neighbours.Find(call, _receiver) != null);
        Helpers.Note(call, _receiver, Heart);
        Helpers.Tell(call, _receiver);
        return new { return_code = 0, send_list = new[] { new { To = _receiver } } };
    }

    [Event("FRIEND_EVENTS", "FRIENDSHIP_RECEIVE_LIST")]
    static object ReceivePresents(Call call, List<string> list)
    {
        const string Take = "UPDATE present SET taken = 1 WHERE id = ?1 AND receiver = ?2 AND NOT taken";
        Refused.Unless(list.Count <= FriendRules.PresentsListed, Refused.TooLarge);
        int count = HeartsInPresent * list.Count(id => call.Store.Run(Take, id, call.Me) > 0);
        return new { result = 0, count = HandOut(call, $"presents {list.FirstOrDefault()}", count) };
    }

    /// <summary>Until the receipt has come they may be asked for again: the first reply can have been lost.</summary>
    static int HandOut(Call call, string claim, int hearts)
    {
        if (hearts > 0) Claims.Owe(call, claim, new(Heart, hearts));
        return Claims.CountOf(call, claim);
    }

    [Event("LOAD_HEART")]
    static object LoadLetters(Call call)
    {
        Messages.DropWaiting(call, Arrived);
        var letters = call.Store.All("SELECT id, ifnull(sender, ?2), count FROM letter WHERE receiver = ?1 ORDER BY id",
            row => (Id: row.GetInt64(0), Sender: row.GetString(1), Count: row.GetInt32(2)),
            call.Me, Neighbours.RichFriend);
        var hearts = letters.ConvertAll(letter =>
        {
            var sender = Records.ProfileOf(call, letter.Sender);
            return new { id = letter.Id, auth = letter.Sender, sender.name, sender.exp, count = letter.Count };
        });
        return new { return_code = 0, hearts };
    }

    /// <summary>
    /// A player writes in his own name, or thanks himself in the rich friend's, whom his own game plays.
    /// </summary>
    [Event("HEART_SEND")]
    static object SendLetter(Call call, string _auth_token, string _target_token, int _count)
    {
        Refused.Unless(_count is > 0 and <= MostInLetter);
        Refused.Unless(_auth_token == Neighbours.RichFriend
            ? _target_token == call.Me
            : _auth_token == call.Me && Friends.AreClose(call, call.Me, _target_token), Refused.Denied);
        return new { return_code = Write(call.As(_auth_token), _target_token, _count) ? 0 : -1 };
    }

    /// <summary>False when the receiver's letters fill his beach already.</summary>
    static bool Write(Call call, string receiver, int hearts)
    {
        if (call.Store.Number("SELECT count(*) FROM letter WHERE receiver = ?1", receiver) >= MostLetters) return false;
        if (Neighbours.Find(call, receiver) != null) return true;
        call.Store.Run("INSERT INTO letter VALUES (NULL, ?1, ?2, ?3)", call.Me, receiver, hearts);
        // The game reads all its letters at once.
        Messages.DropWaiting(call.As(receiver), Arrived);
        Messages.Push(call, receiver, Arrived, new { });
        return true;
    }

    sealed record Letters(List<long> list);

    [Event("HEART_COLLECT")]
    static object CollectLetters(Call call, Letters _list)
    {
        const string Take = "DELETE FROM letter WHERE id = ?1 AND receiver = ?2 RETURNING count";
        Refused.Unless(_list.list.Count <= MostLetters, Refused.TooLarge);
        int count = HandOut(call, $"letters {_list.list.FirstOrDefault()}", _list.list.Sum(id => (int)call.Store.Number(Take, id, call.Me)));
        if (count == 0) return new { return_code = LetterAnswer.NothingThere };
        return new { return_code = 0, count };
    }

    [Habit]
    static void SendPresents(Call call, Meanwhile meanwhile)
    {
        foreach (var friend in Neighbours.Among(call, Friends.Of(call, call.Me)))
        {
            foreach (long moment in meanwhile.Moments(2 * Calendar.Day, "present", friend.Id))
                SendPresent(call.As(friend.Id, moment), call.Me);
        }
    }

    /// <summary>A neighbour whose box the player has filled thanks him some hours later.</summary>
    [Habit]
    static void Thank(Call call, Meanwhile meanwhile)
    {
        foreach (var (neighbour, time) in Helpers.NotThanked(call))
            if (time + Luck.Of("thanks", neighbour, time).Between(QuickestThanks, SlowestThanks) <= meanwhile.To)
            {
                Write(call.As(neighbour), call.Me, HeartsOfThanks);
                Helpers.NoteThanks(call, neighbour);
            }
    }

    /// <summary>Once a week one of his friends, or the rich friend, writes to the player without any reason.</summary>
    [Habit]
    static void WriteLetter(Call call, Meanwhile meanwhile)
    {
        foreach (long moment in meanwhile.Moments(Calendar.Week, "letter"))
        {
            var friends = Neighbours.Among(call, Friends.Of(call, call.Me).Append(Neighbours.RichFriend));
            Write(call.As(Luck.Of("writer", call.Me, moment).Pick(friends).Id, moment), call.Me, hearts: 1);
        }
    }
}
