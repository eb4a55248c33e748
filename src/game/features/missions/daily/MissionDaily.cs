using Engine;
using R3;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>Counts the day's goals, and takes new ones when the day of the game clock has changed.</summary>
public class MissionDaily : Component
{
    const float Nearly = .8f;

    int MISSION_TODAY_PROGRESS, MISSION_TODAY_COMPLETED, MISSION_TODAY_ALL_COMPLETED;

    static DailyMission Goals => User.me.daily_mission;
    static long Today => TimeControl.Now / TimeSpan.TicksPerDay;

    protected override void Start()
    {
        MISSION_TODAY_PROGRESS = TownState.Instance.GetHandle(TownStateID.MISSION_TODAY_PROGRESS);
        MISSION_TODAY_COMPLETED = TownState.Instance.GetHandle(TownStateID.MISSION_TODAY_COMPLETED);
        MISSION_TODAY_ALL_COMPLETED = TownState.Instance.GetHandle(TownStateID.MISSION_TODAY_ALL_COMPLETED);
        GameEvent.Receive().Subscribe(Hear).AddTo(this);
        GameEvent.onLoadComplete.Subscribe(_ => Announce()).AddTo(this);
    }

    void Announce()
    {
        CheckMission();
        ChangeState();
        GameEvent.Publish(DAILY_MISSION_NOTIFY, count: 1);
    }

    void Hear(GameEvent e)
    {
        if (e.behaviour is >= DAILY_MISSION_UPDATE and <= DAILY_MISSION_NEW)
        {
            CheckMission();
            ChangeState();
        }
        else if (Counts(e.behaviour))
        {
            CheckMission();
            CheckEvent(e);
        }
        // Yesterday's marks must not stay on the HUD.
        if (e.behaviour == DAY_REFRESH) Announce();
    }

    // What the first lessons hand out is not the player's doing.
    static bool Counts(GameEvent.BEHAVIOUR kind) => UserHelper.GetRank() < 2
        ? kind == SERVICE_START
        : kind != WEEKLY_MISSION_NEW && !MissionHelper.IsMissionNews(kind);

    public void CheckMission()
    {
        if (Goals.id < 1 || Goals.day > 0 && Goals.day != Today) Refresh();
    }

    public void Refresh()
    {
        if (GameDatabase.Instance.mission_dailys.FindLast(row => row.rank <= UserHelper.GetRank()) is not { } row)
            return;
        Goals.day = Today;
        Goals.Set(row.id);
        Goals.values.Resize(row.subjects.Count, () => 0);
    }

    public void CheckEvent(GameEvent e)
    {
        if (Goals.GetData() is not { } row) return;
        bool reached = false;
        for (int i = 0; i < row.subjects.Count; i++)
        {
            var subject = row.subjects[i];
            if (!subject.Matches(e) || Goals.IsComplete(i) || Goals.values.Get(i) >= subject.count) continue;
            Goals.SetValue(i, subject.After(Goals.values.Get(i), e));
            if (Goals.values[i] >= subject.count)
            {
                reached = true;
                GameEvent.Publish(DAILY_MISSION_SUBJECT_COMPLETE, row.id, 1);
            }
            GameEvent.Publish(DAILY_MISSION_UPDATE, row.id, 1);
        }
        if (reached) GameEvent.Publish(DAILY_MISSION_NOTIFY, count: 1);
    }

    public void ChangeState()
    {
        if (Goals.GetData() is not { } row) return;
        if (Goals.values.Count != row.subjects.Count) Goals.values = [.. new int[row.subjects.Count]];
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
