using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Posts that invite others to score a town. A post has run its course when enough scores have come since it was made,
/// and the neighbours see to it that they come within two hours.
/// </summary>
static class Promotions
{
    const string Ended = "PR_END", Received = "promotions";
    const int LongestMessage = 60, FewestStars = 3, PresetBlock = 1;
    const long RunningTime = 2 * Calendar.Hour;

    [Migration("promotions", 1)]
    const string Tables = """
        -- A player's last post; its cap is 0 once he has closed it.
        CREATE TABLE post (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, time INTEGER NOT NULL,
            free_time INTEGER NOT NULL, cap INTEGER NOT NULL, message TEXT NOT NULL, preset INTEGER NOT NULL);
        CREATE INDEX post_time ON post (time);
        """;

    sealed record Post(long Time = 0, long FreeTime = 0, int Cap = 0);
    sealed record Answer(string Sender, long Time);
    sealed record Invitation(string playerId, string message, int messageId);
    /// <summary>The posts of others that a player has been handed, and since when he has had them.</summary>
    sealed record Window(long start, List<Invitation> posts);

    static JsonNode Rules(Call call) => call.Server.Content.RemoteGroups["promotion"]!;
    static long Minutes(Call call, string name) => (long)Rules(call)["list"]!["time"]![name]! * Calendar.Minute;

    static Post PostOf(Call call) => call.Store.One("SELECT time, free_time, cap FROM post WHERE player = ?1",
        row => new Post(row.GetInt64(0), row.GetInt64(1), row.GetInt32(2)), call.Me) ?? new();

    static List<Answer> Answers(Call call, Post post) => call.Store.All(
        "SELECT sender, time FROM score WHERE owner = ?1 AND time > ?2 ORDER BY time LIMIT ?3",
        row => new Answer(row.GetString(0), row.GetInt64(1)), call.Me, post.Time, post.Cap);

    /// <summary>Whether the sender has scored that town on the day of the call, or since a given time.</summary>
    static bool HasScored(Call call, string sender, string owner, long since = long.MaxValue) => call.Store.Number(
        "SELECT count(*) FROM score WHERE owner = ?1 AND sender = ?2 AND (day = ?3 OR time >= ?4)",
        owner, sender, Calendar.GameDay(call.Date), since) > 0;

    static IEnumerable<string> Shuffled(Call call, long time) => Neighbours.All(call)
        .Select(neighbour => neighbour.Id).OrderBy(id => Luck.Of("promotion", id, call.Me, time).Bits);

    /// <summary>Has neighbours give the answers that the caller's post is short of by now.</summary>
    public static void Advance(Call call)
    {
        var post = PostOf(call);
        for (int answer = Answers(call, post).Count + 1; answer <= post.Cap; answer++)
        {
            long moment = post.Time + RunningTime * answer / post.Cap;
            if (moment > call.Now) return;
            long score = Luck.Of("stars", call.Me, moment).Between(FewestStars, FriendRules.MostStars);
            var visitor = Shuffled(call, post.Time).Select(id => call.As(id, moment))
                .FirstOrDefault(one => !HasScored(one, one.Me, call.Me));
            visitor?.Ask("VISIT_REGISTER_VISITER", new { ID = call.Me });
            visitor?.Ask("LIKE_SEND2", new { receiverID = call.Me, score });
        }
    }

    [Habit]
    static void AnswerPost(Call call, Meanwhile _) => Advance(call);

    static IEnumerable<object> History(Call call, Post post) =>
        from answer in Answers(call, post)
        let who = Records.ProfileOf(call, answer.Sender)
        select new { ts = answer.Time, data = who, who.name, playerID = who.player_id, who.photo, who.photo_url };

    [Event("PR_UPDATE")]
    static object Progress(Call call)
    {
        Advance(call);
        var post = PostOf(call);
        var history = History(call, post).ToList();
        return new
        {
            history,
            freeTs = post.FreeTime,
            cap = post.Cap,
            count = post.Cap - history.Count,
            charge = 0,
            ts = post.Time,
        };
    }

    [Event("LOAD_PR")]
    static object Own(Call call) => new { mine = Progress(call) };

    [Event("LOAD_PR_HISTORY")]
    static object Answered(Call call)
    {
        Advance(call);
        return new { list = History(call, PostOf(call)).ToList() };
    }

    /// <summary>How many a post reaches depends on the tier, whatever the request says.</summary>
    [Event("PR_SEND")]
    static object Send(Call call, string message, int isFree, int messageId = 0)
    {
        message = PublicText.Clean(message, LongestMessage);
        Refused.Unless(message.Trim() != "");
        Refused.Unless(messageId == 0 || Visiting.Presets(call, PresetBlock).Contains(messageId));
        League.CatchUp(call);
        if (League.HasPrizeWaiting(call)) return new { return_code = PromotionAnswer.PrizeFirst, rejectcode = PromotionAnswer.PrizeFirst };

        var last = PostOf(call);
        var rules = Rules(call)["start"]!;
        bool isCool = call.Now >= last.Time + (long)rules["cool_time"]! * Calendar.Minute;
        bool isFreeDue = FriendRules.IsPromotionFree(last.FreeTime / Calendar.Day, call.Date / Calendar.Day, (long)rules["free_refresh_day"]!);
        if (last.Cap > 0 || !isCool || isFree == 1 && !isFreeDue) return new { return_code = PromotionAnswer.NotDue, rejectcode = PromotionAnswer.NotDue };

        var prices = rules["price"]!.AsArray();
        int tier = League.TierOf(call, call.Me);
        int reach = (int)(prices.FirstOrDefault(price => (int)price!["id"]! == tier) ?? prices[0]!)["count"]!;
        call.Store.Run("REPLACE INTO post VALUES (?1, ?2, ?3, ?4, ?5, ?6)",
            call.Me, call.Now, isFree == 1 ? call.Date : last.FreeTime, reach, message, messageId);
        Messages.Push(call, call.Me, Ended, new { }, due: call.Now + RunningTime);
        return new { rejectcode = PromotionAnswer.Accepted, data = Progress(call) };
    }

    /// <summary>A post that is still running stays open.</summary>
    [Event("PR_END")]
    static object Close(Call call)
    {
        Advance(call);
        var post = PostOf(call);
        var list = History(call, post).ToList();
        if (list.Count < post.Cap) return new { list };
        call.Store.Run("UPDATE post SET cap = 0 WHERE player = ?1", call.Me);
        call.Store.Run("DELETE FROM push WHERE player = ?1 AND code = ?2", call.Me, Ended);
        return new { list };
    }

    /// <summary>The times are the back end's own, so that no new list, with its hearts, comes early.</summary>
    [Event("LOAD_PR_LIST")]
    static object OfOthers(Call call, string @operator)
    {
        var kept = call.Doc(Received)?.Deserialize<Window>(Wire.Options) ?? new(0, []);
        var window = kept with { posts = kept.posts.FindAll(post => Players.Exists(call, post.playerId)) };
        bool IsScored(Invitation post) => HasScored(call, call.Me, post.playerId, window.start);

        if (@operator == "reset" && call.Now >= window.start + Minutes(call, "end") + Minutes(call, "next"))
            window = Filled(call, new(call.Now, []));
        else if (@operator == "get" && call.Now < window.start + Minutes(call, "refresh"))
            window = Filled(call, window);
        else if (@operator == "clear" && window.posts.TrueForAll(IsScored))
            window = window with { start = Math.Min(window.start, call.Now - Minutes(call, "end")) };
        if (@operator != "load") call.Keep(Received, JsonSerializer.SerializeToNode(window, Wire.Options)!.AsObject());

        var list = window.posts.ConvertAll(post => new
        {
            post.playerId,
            post.message,
            post.messageId,
            giveScore = IsScored(post),
            data = new { Data = Records.ProfileOf(call, post.playerId) },
        });
        return new { list, ts = window.start == 0 ? 0 : Calendar.GameTicks(window.start) };
    }

    /// <summary>Running posts of real players come first. A town scored today is passed over.</summary>
    static Window Filled(Call call, Window window)
    {
        int wanted = (int)Rules(call)["list"]!["view_count"]!;
        var ofPlayers = call.Store.All("""
            SELECT player, message, preset FROM post WHERE cap > 0 AND time > ?1 AND player <> ?2
            ORDER BY time DESC LIMIT ?3
            """, row => new Invitation(row.GetString(0), row.GetString(1), row.GetInt32(2)),
            call.Now - RunningTime, call.Me, wanted);
        var presets = Visiting.Presets(call, PresetBlock);
        int first = Luck.Of("post", window.start).Below(presets.Count);
        var ofNeighbours = Shuffled(call, window.start)
            .Select((id, place) => new Invitation(id, "", presets[(first + place) % presets.Count]));
        var more = ofPlayers.Concat(ofNeighbours).Where(post => !HasScored(call, call.Me, post.playerId));
        return window with { posts = [.. window.posts.Concat(more).DistinctBy(post => post.playerId).Take(wanted)] };
    }
}
