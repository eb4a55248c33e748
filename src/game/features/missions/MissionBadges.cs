using USER;

namespace TOWN;

[BadgeLeaf("lobby", "achievement")]
public class BadgeQuestAchievement(string name) : BadgeFlag(name)
{
    protected override bool IsSet => SceneTown.owner && User.me.achievement.IsComplete();
}

/// <summary>The tasks of a day or a week whose rewards wait; when there are none, the reward for the whole.</summary>
public abstract class BadgeGoals(string name) : Badge(name)
{
    protected abstract PeriodMission Goals { get; }

    protected override int Count()
    {
        var goals = Goals;
        if (goals.GetData() is not { } row) return 0;
        int waiting = 0;
        for (int i = 0; i < row.subjects.Count; i++)
            if (!goals.IsComplete(i) && goals.values.Get(i) >= row.subjects[i].count) waiting++;
        return waiting == 0 && !goals.reward && goals.IsComplete() ? 1 : waiting;
    }
}

// The goals have a button of their own: the hub of the events is not where their rewards are.

[BadgeLeaf("root", "daily_mission")]
public class BadgeQuestDailyMission(string name) : BadgeGoals(name)
{
    protected override PeriodMission Goals => User.me.daily_mission;
}

[BadgeLeaf("root", "weekly_mission")]
public class BadgeQuestWeeklyMission(string name) : BadgeGoals(name)
{
    protected override PeriodMission Goals => User.me.weekly_mission;
}
