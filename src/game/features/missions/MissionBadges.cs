using USER;

namespace TOWN;

[BadgeLeaf("lobby", "achievement")]
public class BadgeQuestAchievement(string name) : BadgeFlag(name)
{
    protected override bool IsSet => SceneTown.owner && User.me.achievement.IsComplete();
}

/// <summary>The day's tasks whose rewards wait; when there are none, the reward for the whole day.</summary>
[BadgeLeaf("game_event", "daily_mission")]
public class BadgeQuestDailyMission(string name) : Badge(name)
{
    protected override int Count()
    {
        var today = User.me.daily_mission;
        if (today.GetData() is not { } row) return 0;
        int waiting = 0;
        for (int i = 0; i < row.subjects.Count; i++)
            if (!today.IsComplete(i) && today.values.Get(i) >= row.subjects[i].count) waiting++;
        return waiting == 0 && !today.reward && today.IsComplete() ? 1 : waiting;
    }
}
