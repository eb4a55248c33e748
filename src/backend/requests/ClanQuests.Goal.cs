using System.Globalization;
using Common;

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

    /// <summary>The score for which a week has paid; of earlier rows, any.</summary>
    [Migration("quests", 5)]
    const string GoalPaid = "ALTER TABLE quest_goal_taken ADD COLUMN score INTEGER NOT NULL DEFAULT 1000000000";

    const int GoalRow = 1;
    const string Goals = "clan goal";

    public static long GoalScore(Call call, string team, long week) =>
        call.Store.Number("SELECT score FROM quest_goal WHERE team = ?1 AND week = ?2", team, week);

    static long GoalScore(Call call, string team) => GoalScore(call, team, Calendar.EndOfWeek(call.Date));

    static void AddToGoal(Call call, string team, int score)
    {
        call.Store.Run("""
            INSERT INTO quest_goal VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET score = score + excluded.score
            """, team, Calendar.EndOfWeek(call.Date), score);
        ClanLeague.GoOn(call, team);
    }

    /// <summary>
    /// The last week in which the clan reached a step of its goal, if the caller was a member then and has not been rewarded since; else 0.
    /// </summary>
    static (long Week, long Score) Unpaid(Call call, Clans.Member me) => call.Store.One("""
        SELECT week, score FROM quest_goal WHERE team = ?2 AND score >= ?3 AND week > ?4 AND week <= ?5
            AND week > (SELECT ifnull(max(week), 0) FROM quest_goal_taken WHERE player = ?1 AND week <= ?5) ORDER BY week DESC LIMIT 1
        """, row => (row.GetInt64(0), row.GetInt64(1)), call.Me, me.Clan, Steps(call).Min(), me.Joined, call.Date);

    /// <summary>The score that each step of the goal asks for.</summary>
    static List<double> Steps(Call call) => call.Server.Content.SettingList("purpose").FirstOrDefault() is { } goal
        ? [.. ((string)goal.Attribute("step_values")!).Split(' ').Select(step => (double)goal.Attribute("max")! * double.Parse(step, CultureInfo.InvariantCulture))]
        : [1];

    [Event("CLAN_TASK_EVENTS", "LOAD_CLAN_QUEST_GOAL")]
    static object Goal(Call call)
    {
        if (Clans.Mine(call) is not { } me) return new { data = new { score = 0, isPlay = false, time = 0 } };
        MailRest(call, me);
        long unpaid = Unpaid(call, me).Score;
        return new
        {
            data = new { score = GoalScore(call, me.Clan), isPlay = true, time = call.MomentOf(Calendar.EndOfWeek(call.Date)) },
            preview = unpaid > 0 ? new { league_id = GoalRow, score = unpaid } : null,
        };
    }

    [Table("Rank")]
    sealed class GoalRewards
    {
        [Column("Rank")] public int rank = 0;
        [Column("Reward")] public List<Item> rewards = [];
    }

    /// <summary>Only members can take the reward of an ended week. To one who leaves or is removed it comes by mail.</summary>
    public static void MailGoalReward(Call call, Clans.Member leaving)
    {
        var (week, score) = Unpaid(call, leaving);
        if (score == 0) return;
        MailGoal(call, week, score, paid: 0);
    }

    /// <summary>A week that was paid while the date stood ahead has gone on since. What it has reached beyond that comes by mail.</summary>
    static void MailRest(Call call, Clans.Member me)
    {
        var rest = call.Store.All("""
            SELECT week, quest_goal.score, taken.score FROM quest_goal_taken AS taken JOIN quest_goal USING (week)
            WHERE player = ?1 AND team = ?2 AND week > ?3 AND week <= ?4 AND quest_goal.score > taken.score
            """, row => (Week: row.GetInt64(0), Score: row.GetInt64(1), Paid: row.GetInt64(2)), call.Me, me.Clan, me.Joined, call.Date);
        foreach (var (week, score, paid) in rest) MailGoal(call, week, score, paid);
    }

    static void MailGoal(Call call, long week, long score, long paid)
    {
        NoteGoalTaken(call, week, score);
        int level = Records.ProfileOf(call, call.Me).rank;
        var rewards = call.Server.Content.Table<GoalRewards>("club_purpose_rewards").FindLast(row => row.rank <= level)?.rewards ?? [];
        int Reached(long points) => Steps(call).Count(step => step <= points);
        Clans.MailEarnings(call, rewards.Take(Reached(score)).Skip(Reached(paid)));
    }

    static void NoteGoalTaken(Call call, long week, long score) =>
        call.Store.Run("REPLACE INTO quest_goal_taken VALUES (?1, ?2, ?3)", call.Me, week, score);

    sealed record Prize(Gain[]? rewards = null);

    [Event("CLAN_TASK_EVENTS", "CLAN_TASK_USER", "receive_goal_reward")]
    static void TakeGoalReward(Call call, Prize? data = null)
    {
        if (Unpaid(call, Clans.Require(call)) is { Score: > 0 } due)
        {
            NoteGoalTaken(call, due.Week, due.Score);
            // The game heard no answer about an earlier week, and now asks for this one.
            Claims.MailUnsettled(call, Goals);
        }
        // The first reply can have been lost.
        else Refused.Unless(Claims.IsOwed(call, Goals), Refused.Gone);
        Owe(call, Goals, data?.rewards);
    }
}
