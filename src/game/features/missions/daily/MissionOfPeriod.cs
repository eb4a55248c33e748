using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

/// <summary>Counts the goals of a day or a week, and takes new ones when the next has begun.</summary>
public abstract class MissionOfPeriod : Component
{
    protected abstract PeriodMission Goals { get; }
    /// <summary>What is told of a goal that has come further, and of one that is reached.</summary>
    protected abstract GameEvent.BEHAVIOUR Updated { get; }
    protected abstract GameEvent.BEHAVIOUR Reached { get; }

    protected override void Start()
    {
        GameEvent.Receive().Subscribe(Hear).AddTo(this);
        // Yesterday's marks must not stay on the HUD.
        GameEvent.onLoadComplete.Merge(DayCount.onTurn).Subscribe(_ => Announce()).AddTo(this);
    }

    void Announce()
    {
        CheckMission();
        ChangeState();
        GameEvent.Publish(DAILY_MISSION_NOTIFY, count: 1);
    }

    void Hear(GameEvent e)
    {
        if (IsNews(e.behaviour))
        {
            CheckMission();
            ChangeState();
        }
        else if (Counts(e.behaviour))
        {
            CheckMission();
            CheckEvent(e);
        }
        if (e.behaviour == DAY_REFRESH_UTC) Announce();
    }

    static bool IsNews(GameEvent.BEHAVIOUR kind) =>
        kind is >= DAILY_MISSION_UPDATE and <= DAILY_MISSION_NEW or >= WEEKLY_MISSION_UPDATE and <= WEEKLY_MISSION_NEW;

    // What the first lessons hand out is not the player's doing: the first day's goals are all orders.
    static bool Counts(GameEvent.BEHAVIOUR kind) =>
        UserHelper.GetRank() < 2 ? kind == SERVICE_START : !MissionHelper.IsMissionNews(kind);

    public void CheckMission()
    {
        if (Goals.id < 1 || Goals.Period > 0 && Goals.Period != Goals.Current) Refresh();
    }

    public void Refresh() => Goals.Turn();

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
                GameEvent.Publish(Reached, row.id, 1);
            }
            GameEvent.Publish(Updated, row.id, 1);
        }
        if (reached) GameEvent.Publish(DAILY_MISSION_NOTIFY, count: 1);
    }

    /// <summary>Tells hints how far the player is.</summary>
    public virtual void ChangeState()
    {
        if (Goals.GetData() is { } row && Goals.values.Count != row.subjects.Count) Goals.values = [.. new int[row.subjects.Count]];
    }
}
