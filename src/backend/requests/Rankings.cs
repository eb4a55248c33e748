namespace Backend;

/// <summary>Scores, leagues and promotions. No league is held yet. An end time always lies ahead, or the game would ask in every frame.</summary>
static class Rankings
{
    const int LowestTier = 100;

    [Event("TOWN_RANKING_UPDATE")]
    static void ReportScore(Call call, int map_id, long score)
    {
        Refused.Unless(map_id is 0 or 1 && score >= 0);
        call.Change("score", scores => scores[$"{map_id}"] = score);
    }

    /// <summary>No board ranks the wins at the prize machine, so they are heard and not kept.</summary>
    [Event("MINIGAME_SLOT_EVENT")]
    static void ReportSlotWins(Call call, long SCORE) => Refused.Unless(SCORE >= 0);

    [Event("LOAD_LIKE_RANKING3")]
    static object League(Call call)
    {
        var alone = new { playerId = call.Me, Records.ProfileOf(call, call.Me).name, rank = 1, score = 0 };
        return new { result = 0, tier = LowestTier, isDeep = true, list = new[] { alone }, finishTime = Calendar.EndOfWeek(call.Now) };
    }

    [Event("LOAD_LIKE_WEELKY_SCORE")]
    static object WeeklyScore(Call call) => new { lastScore = 0, receivedScore = 0, score = 0, end = Calendar.EndOfWeek(call.Now) };

    [Event("LOAD_PR")]
    static object OwnPromotion(Call call) => new { mine = new { history = Empty.List, freeTs = 0, cap = 0, count = 0, charge = 0, ts = 0 } };

    [Event("LOAD_PR_LIST")]
    static object Promotions(Call call) => new { list = Empty.List, ts = Calendar.GameTicks(call.Now) };
}
