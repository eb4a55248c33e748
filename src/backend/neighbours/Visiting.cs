using Common;

namespace Backend;

/// <summary>The neighbours come to look at the player's town, give it stars and sign its guest book.</summary>
static class Visiting
{
    const int MostVisitsADay = 3, FewestStars = 3, EntryPresets = 2, PresetsPerBlock = 1000;
    /// <summary>A town is left in peace until its owner can open his guest book.</summary>
    const int FirstLevel = 7;

    [Table("ID")]
    sealed class Sentence
    {
        [Column("ID")] public int id = 0;
    }

    /// <summary>The ids of the ready-made sentences of one kind.</summary>
    public static List<int> Presets(Call call, int block) => [.. call.Server.Content.Table<Sentence>("sentense")
        .Select(sentence => sentence.id).Where(id => id / PresetsPerBlock == block)];

    static bool IsWorthAVisit(Call call) =>
        Neighbours.All(call).Count > 0 && Records.ProfileOf(call, call.Me).rank >= FirstLevel;

    static Call Somebody(Call call, long moment) =>
        call.As(Luck.Of("visitor", call.Me, moment).Pick(Neighbours.All(call)).Id, moment);

    /// <summary>One a day, and two more by the toss of a coin each. Every second gives stars.</summary>
    [Habit]
    static void Visit(Call call, Meanwhile meanwhile)
    {
        var moments = Enumerable.Range(0, MostVisitsADay).SelectMany(turn => meanwhile
            .Moments(Calendar.Day, "visit", turn).Where(moment => turn == 0 || Luck.Of("comes", moment).Below(2) == 0));
        foreach (long moment in moments.Where(_ => IsWorthAVisit(call)))
        {
            var visitor = Somebody(call, moment);
            visitor.Ask("VISIT_REGISTER_VISITER", new { ID = call.Me });
            bool hasScored = (bool)visitor.Ask("VISIT_LOAD_LIKE2", new { ownerId = call.Me })["giveScore"]!;
            if (hasScored || Luck.Of("scores", moment).Below(2) == 0) continue;
            long score = Luck.Of("stars", moment).Between(FewestStars, FriendRules.MostStars);
            visitor.Ask("LIKE_SEND2", new { receiverID = call.Me, score });
        }
    }

    [Habit]
    static void SignGuestBook(Call call, Meanwhile meanwhile)
    {
        foreach (long moment in meanwhile.Moments(2 * Calendar.Day, "guest book").Where(_ => IsWorthAVisit(call)))
        {
            var presets = Presets(call, EntryPresets);
            if (presets.Count == 0) return;
            // His entry stands above those that real players have made since.
            var writer = call.As(Somebody(call, moment).Me, Math.Clamp(GuestBook.NewestTime(call, call.Me) + 1, moment, call.Now));
            // Nobody repeats what the last few have written.
            var fresh = presets.Except(GuestBook.NewestPresets(call, call.Me, presets.Count / 2)).ToList();
            int messageId = Luck.Of("words", moment).Pick(fresh);
            writer.Ask("VISIT_REGISTER_VISITER", new { ID = call.Me });
            writer.Ask("GUEST_BOOK_EVENTS",
                new { handler = "GUEST_BOOK_ADD", receiverId = call.Me, message = "", messageId });
        }
    }

    /// <summary>
    /// The votes, by grade, that a neighbour's town had before any player came. A real player has none.
    /// </summary>
    public static int[] VotesOfOthers(Call call, string owner)
    {
        int level = Neighbours.Find(call, owner)?.level ?? 0;
        return [.. Enumerable.Range(0, FriendRules.MostStars).Select(grade => (int)Luck.Of("votes", owner, grade)
            .Between(0, level >> grade))];
    }
}
