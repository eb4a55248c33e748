using System.Xml.Linq;
using static Backend.Standings;

namespace Backend;

/// <summary>What a town's stars bring apart from the league: the rewards of the week's gauge, and attention.</summary>
static class Rankings
{
    const string Gauge = "gauge";
    const int MostTrending = 10;

    [Event("TOWN_RANKING_UPDATE")]
    static void ReportScore(Call call, int map_id, long score)
    {
        Refused.Unless(map_id is 0 or 1 && score >= 0);
        call.Change("score", scores => scores[$"{map_id}"] = score);
    }

    [Event("RANKING_UPDATE_DATA")]
    static void ReportMainScore(Call call, long score) => ReportScore(call, 0, score);

    /// <summary>No board ranks the wins at the prize machine, so they are heard and not kept.</summary>
    [Event("MINIGAME_SLOT_EVENT")]
    static void ReportSlotWins(Call call, long SCORE) => Refused.Unless(SCORE >= 0);

    static Period Week(Call call) => Period.At(Kind.Week, call.Date);

    /// <param name="Tier">The one it was played in: its gauge is the one that the player saw being filled.</param>
    /// <param name="Paid">The score whose rewards have been taken already, while the date stood ahead and the week seemed to be over.</param>
    sealed record PastWeek(long Score, int Tier, long Paid);

    /// <summary>
    /// The best of the weeks for which the gauge has not paid, so that its rewards wait for one who is away. One that reaches a new step goes first.
    /// </summary>
    static PastWeek LastWeek(Call call)
    {
        var weeks = call.Store.All("""
            SELECT score, tier, gauge FROM standing WHERE player = ?1 AND kind = ?2 AND score > gauge AND period <= ?3
            ORDER BY score - gauge DESC
            """, row => new PastWeek(row.GetInt64(0), row.GetInt32(1), row.GetInt64(2)), call.Me, (int)Kind.Week, call.Date);
        return weeks.Find(week => UnpaidSteps(call, week).Any()) ?? weeks.FirstOrDefault() ?? new(0, LeagueRules.LowestTier, 0);
    }

    static IEnumerable<XElement> UnpaidSteps(Call call, PastWeek week)
    {
        var row = call.Server.Content.SettingList("popular_resort_reward").Last(one => (int)one.Attribute("id")! <= week.Tier);
        return row.Element("rewards")!.Elements()
            .Where(step => MathF.Floor((float)step.Attribute("value")! * (int)row.Attribute("max")!) is var stars && stars > week.Paid && stars <= week.Score);
    }

    [Event("LOAD_LIKE_WEELKY_SCORE")]
    static object WeeklyScore(Call call)
    {
        League.CatchUp(call);
        var week = Week(call);
        var gauge = call.Doc(Gauge);
        long score = ScoreOf(call, week, call.Me);
        long seen = (long?)gauge?["week"] == week.End ? (long)gauge!["seen"]! : 0;
        var last = LastWeek(call);
        return new { lastScore = last.Score, lastTier = last.Tier, lastPaid = last.Paid, receivedScore = score - seen, score, end = call.MomentOf(week.End) };
    }

    [Event("LIKE_WEEKLY_SUB_UNRECEIVED_SCORE")]
    static object SeeScore(Call call)
    {
        call.Change(Gauge, gauge =>
        {
            gauge["week"] = Week(call).End;
            gauge["seen"] = ScoreOf(call, Week(call), call.Me);
        });
        return new { result = true };
    }

    [Event("LIKE_CLEAR_RECEIVED_SCORE")]
    static void SeeScoreOfMonth(Call call) => SeeScore(call);

    /// <summary>Until its receipt has come it may be asked again: the first reply can have been lost.</summary>
    [Event("LIKE_WEEKLY_CLEAR_LAST_SCORE")]
    static void TakeGaugeRewards(Call call)
    {
        var last = LastWeek(call);
        Refused.Unless(last.Score > 0 || Claims.IsOwed(call, Gauge), Refused.Gone);
        if (last.Score == 0) return;
        // The game heard no answer about an earlier week, and now asks for this one.
        Claims.MailUnsettled(call, Gauge);
        call.Store.Run("UPDATE standing SET gauge = score WHERE player = ?1 AND kind = ?2 AND period <= ?3", call.Me, (int)Kind.Week, call.Date);
        foreach (var item in UnpaidSteps(call, last).Elements("list").Elements())
            Claims.Owe(call, Gauge, new((int)item.Attribute("id")!, (int)item.Attribute("count")!));
    }

    [Event("LOAD_TRENDING_UP2")]
    static object Trending(Call call, int count)
    {
        Refused.Unless(count is > 0 and <= MostTrending);
        var list = Best(call, Week(call), count + 1).Where(place => place.id != call.Me).Take(count).Select(place => new
        {
            data = Records.ProfileOf(call, place.id),
            place.score,
            giveScore = Likes.HasScoredToday(call, place.id),
            map = 0,
        });
        return new { result = new { list, refreshTime = Calendar.EndOfHour(call.Now) } };
    }
}
