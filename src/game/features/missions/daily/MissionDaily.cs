using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

public class MissionDaily : MissionOfPeriod
{
    const float Nearly = .8f;

    int MISSION_TODAY_PROGRESS, MISSION_TODAY_COMPLETED, MISSION_TODAY_ALL_COMPLETED;

    protected override PeriodMission Goals => User.me.daily_mission;
    protected override GameEvent.BEHAVIOUR Updated => DAILY_MISSION_UPDATE;
    protected override GameEvent.BEHAVIOUR Reached => DAILY_MISSION_SUBJECT_COMPLETE;

    protected override void Start()
    {
        MISSION_TODAY_PROGRESS = TownState.Instance.GetHandle(TownStateID.MISSION_TODAY_PROGRESS);
        MISSION_TODAY_COMPLETED = TownState.Instance.GetHandle(TownStateID.MISSION_TODAY_COMPLETED);
        MISSION_TODAY_ALL_COMPLETED = TownState.Instance.GetHandle(TownStateID.MISSION_TODAY_ALL_COMPLETED);
        base.Start();
    }

    public override void ChangeState()
    {
        base.ChangeState();
        if (Goals.GetData() is not { } row) return;
        int reached = 0, near = 0;
        for (int i = 0; i < row.subjects.Count; i++)
        {
            if (Goals.IsComplete(i)) continue;
            if (Goals.GetProgress(i) >= 1) reached++;
            else if (Goals.GetProgress(i) >= Nearly) near++;
        }
        TownState.Instance.SetValue(MISSION_TODAY_PROGRESS, reached == 0 && near > 0);
        TownState.Instance.SetValue(MISSION_TODAY_COMPLETED, reached > 0);
        TownState.Instance.SetValue(MISSION_TODAY_ALL_COMPLETED, reached > 1);
    }
}

public class MissionWeekly : MissionOfPeriod
{
    protected override PeriodMission Goals => User.me.weekly_mission;
    protected override GameEvent.BEHAVIOUR Updated => WEEKLY_MISSION_UPDATE;
    protected override GameEvent.BEHAVIOUR Reached => WEEKLY_MISSION_SUBJECT_COMPLETE;
}
