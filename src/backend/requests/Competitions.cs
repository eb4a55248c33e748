using System.Text.Json.Nodes;
using static Backend.Standings;

namespace Backend;

/// <summary>The two older contests for a day's sales. They pay nothing but the rank.</summary>
static class Competitions
{
    const string Joined = "competition", Type = "normal";
    const int Listed = 10, MostAtOnce = 10_000_000;
    const int Done = 0, Over = 1, NotJoined = 1, NotOver = 2;

    static Period? JoinedBy(Call call) =>
        (long?)call.Doc(Joined)?["end"] is { } end ? Period.Ending(Kind.Sales, end) : null;

    static List<Place> Members(Call call, Period day)
    {
        var best = Best(call, day, Listed);
        return [.. best.Union([Own(call, day, best)])];
    }

    static JsonObject Describe(Call call, Period day) => new()
    {
        ["_id"] = $"{day.End}",
        ["_id.$oid"] = $"{day.End}",
        ["type"] = Type,
        ["start_date"] = day.Start / Calendar.Second,
        ["end_date"] = day.End / Calendar.Second,
        ["members"] = new JsonArray([.. Members(call, day).Select(place => new JsonObject
        {
            ["_auth_token"] = place.id,
            ["_name"] = place.name,
            ["_score"] = place.score,
            ["_rank"] = place.rank,
            ["_reward"] = false,
        })]),
    };

    /// <summary>A player stays in his competition until he has heard how it ended.</summary>
    [Event("LOAD_Competition")]
    static object Join(Call call)
    {
        var day = JoinedBy(call) ?? Period.At(Kind.Sales, call.Now);
        call.Keep(Joined, new() { ["end"] = day.End });
        return new { Competition = Describe(call, day) };
    }

    [Event("COMPETITION_ADD_SCORE")]
    static object AddSale(Call call, int _score)
    {
        Refused.Unless(_score is >= 0 and <= MostAtOnce);
        if (JoinedBy(call) is not { } day || call.Now >= day.End) return new { return_code = Over };
        Add(call, day, call.Me, _score);
        var change = new { _type = Type, _auth_token = call.Me, _score = ScoreOf(call, day, call.Me) };
        foreach (var rival in Best(call, day, Listed).Where(place => place.id != call.Me))
            Messages.Push(call, rival.id, "CHANGE_SCORE_COMPETITION", change);
        return new { return_code = Done, Competition = Describe(call, day) };
    }

    [Event("COMPETITION_REWARD")]
    static object Finish(Call call)
    {
        if (JoinedBy(call) is not { } day) return new { return_code = NotJoined };
        if (call.Now < day.End) return new { return_code = NotOver };
        call.Keep(Joined, []);
        return new { return_code = Done, Rank = Members(call, day).Find(place => place.id == call.Me)!.rank };
    }

    [Event("CONTEST_INFO")]
    static object Contest(Call call)
    {
        const int Running = 1;
        var day = Period.At(Kind.Contest, call.Now);
        int round = DateTimeOffset.FromUnixTimeMilliseconds(day.Start).DayOfYear;
        return new
        {
            return_code = Done,
            score = ScoreOf(call, day, call.Me),
            rank = Members(call, day)
                .Select(place => new { place.id, place.name, place.rank, place.score, timestamp = place.rank }),
            info = new { round, state = Running, time = day.End },
            player = new { id = call.Me, tier = 1, round, timestamp = call.Now },
        };
    }

    [Event("CONTEST_SCORE_UPDATE")]
    static object SetContestScore(Call call, int score)
    {
        Refused.Unless(score >= 0);
        var day = Period.At(Kind.Contest, call.Now);
        Add(call, day, call.Me, score - ScoreOf(call, day, call.Me));
        return Contest(call);
    }
}
