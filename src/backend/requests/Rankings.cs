using System.Xml.Linq;
using static Backend.Standings;

namespace Backend;

/// <summary>What a town's stars bring it apart from its rivals: the rewards of the week's gauge, and attention.</summary>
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

    static Period Week(Call call) => Period.At(Kind.Week, call.Now);

    /// <summary>The best of the weeks since the last whose rewards were taken, so that being away loses nothing.</summary>
    static long LastScore(Call call) => call.Store.Number(
        "SELECT ifnull(max(score), 0) FROM standing WHERE player = ?1 AND kind = ?2 AND period > ?3 AND period <= ?4",
        call.Me, (int)Kind.Week, (long?)call.Doc(Gauge)?["paid"] ?? 0, call.Now);

    [Event("LOAD_LIKE_WEELKY_SCORE")]
    static object WeeklyScore(Call call)
    {
        League.CatchUp(call);
        var week = Week(call);
        var gauge = call.Doc(Gauge);
        long score = ScoreOf(call, week, call.Me);
        long seen = (long?)gauge?["week"] == week.End ? (long)gauge!["seen"]! : 0;
        return new { lastScore = LastScore(call), receivedScore = score - seen, score, end = week.End };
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
        long score = LastScore(call);
        Refused.Unless(score > 0 || Claims.IsOwed(call, Gauge), Refused.Gone);
        if (score == 0) return;
        call.Change(Gauge, gauge => gauge["paid"] = Week(call).Start);
        int tier = League.TierOf(call, call.Me);
        var row = call.Server.Content.SettingList("popular_resort_reward").Last(one => (int)one.Attribute("id")! <= tier);
        var reached = row.Element("rewards")!.Elements()
            .Where(step => MathF.Floor((float)step.Attribute("value")! * (int)row.Attribute("max")!) <= score);
        foreach (var item in reached.Elements("list").Elements())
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
        return new { result = new { list, refreshTime = call.Now - call.Now % Calendar.Hour + Calendar.Hour } };
    }
}
