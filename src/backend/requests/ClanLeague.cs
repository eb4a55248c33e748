namespace Backend;

/// <summary>The league of the clans. None is held yet.</summary>
static class ClanLeague
{
    const int NoClan = 3;

    /// <summary>What a clan's quests have earned this season.</summary>
    public static long ScoreOf(Call call, string clan) => 0;

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_LEAGUE")]
    static object Load(Call call) =>
        new { return_code = NoClan, tier = 1, isDeep = true, list = Empty.List, finishTime = Calendar.EndOfWeek(call.Now) };
}
