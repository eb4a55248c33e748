namespace Backend;

// A clan's goal of the week: the scores of its finished scrolls.
static partial class ClanQuests
{
    [Migration("quests", 4)]
    const string GoalTables = """
        CREATE TABLE quest_goal (team TEXT NOT NULL, week INTEGER NOT NULL, score INTEGER NOT NULL, PRIMARY KEY (team, week));
        CREATE TABLE quest_goal_taken (player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, week INTEGER NOT NULL,
            PRIMARY KEY (player, week));
        """;

    const int GoalRow = 1;
    const string Goals = "clan goal";

    public static long GoalScore(Call call, string team, long week) =>
        call.Store.Number("SELECT score FROM quest_goal WHERE team = ?1 AND week = ?2", team, week);

    static long GoalScore(Call call, string team) => GoalScore(call, team, Calendar.EndOfWeek(call.Now));

    static void AddToGoal(Call call, string team, int score) => call.Store.Run("""
        INSERT INTO quest_goal VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET score = score + excluded.score
        """, team, Calendar.EndOfWeek(call.Now), score);

    /// <summary>The last week's score while the caller, who was a member then, has not been rewarded for it; else 0.</summary>
    static long UnpaidScore(Call call, Clans.Member me)
    {
        long week = Calendar.EndOfWeek(call.Now) - Calendar.Week;
        bool isPaid = call.Store.Number("SELECT count(*) FROM quest_goal_taken WHERE player = ?1 AND week = ?2", call.Me, week) > 0;
        return isPaid || me.Joined >= week ? 0 : GoalScore(call, me.Clan, week);
    }

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_GOAL")]
    static object Goal(Call call)
    {
        if (Clans.Mine(call) is not { } me) return new { data = new { score = 0, isPlay = false, time = 0 } };
        long unpaid = UnpaidScore(call, me);
        return new
        {
            data = new { score = GoalScore(call, me.Clan), isPlay = true, time = Calendar.EndOfWeek(call.Now) },
            preview = unpaid > 0 ? new { league_id = GoalRow, score = unpaid } : null,
        };
    }

    sealed record Prize(Gain[]? rewards = null);

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "receive_goal_reward")]
    static void TakeGoalReward(Call call, Prize? data = null)
    {
        if (UnpaidScore(call, Clans.Require(call)) > 0)
            call.Store.Run("INSERT INTO quest_goal_taken VALUES (?1, ?2)", call.Me, Calendar.EndOfWeek(call.Now) - Calendar.Week);
        // The first reply can have been lost.
        else Refused.Unless(Claims.IsOwed(call, Goals), Refused.Gone);
        Owe(call, Goals, data?.rewards);
    }
}
