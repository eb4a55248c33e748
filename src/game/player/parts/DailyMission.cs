namespace USER;

/// <summary>The tasks of a day or a week and how far the player has come with them.</summary>
public abstract class PeriodMission(string key) : ISaveable(key)
{
    /// <summary>It is shown as in the tutorial, until its reward is taken.</summary>
    [Saved] public bool tutorial;
    [Saved] public int id;
    [Saved] public bool reward;
    /// <summary>The progress of each subject.</summary>
    [Saved] public List<int> values = [];
    /// <summary>The tasks before these in their stored form, and their period. They go on when the date is again what it was.</summary>
    [Saved] public string earlier = "";
    [Saved] public long earlier_day;

    public DailyMissionData? data;

    protected abstract List<DailyMissionData> Rows { get; }
    protected List<DailyMissionData.SUBJECT> Subjects => GetData()?.subjects ?? [];

    /// <summary>Of the rows that the player's level has reached, the highest.</summary>
    public DailyMissionData? ForPlayer => Rows.FindAll(static row => row.rank <= UserHelper.GetRank()).MaxBy(static row => row.rank);

    /// <summary>The level that brings the first of them.</summary>
    public int FirstLevel => Rows.Min(static row => row.rank);

    /// <summary>The tables may be newer than those by which it was last played.</summary>
    public override void Load(IData stream)
    {
        base.Load(stream);
        data = null;
    }

    public DailyMissionData? GetData() => data?.id == id ? data : data = Rows.Find(row => row.id == id);
    public float GetProgress(int index) => (float)values.Get(index) / Subjects[index].count;
    public void SetValue(int index, int value) => Change(values, index, value);

    /// <summary>The day or week to which the tasks belong, counted from the calendar's first.</summary>
    public abstract long Period { get; set; }
    /// <summary>The running day or week, counted likewise.</summary>
    public long Current => Dated is var date && (date == Period || date == earlier_day) ? date : Counted;
    /// <summary>That of the date, which may have begun before another one.</summary>
    protected abstract long Dated { get; }
    /// <summary>That which brings new tasks, and each only once.</summary>
    protected abstract long Counted { get; }
    public abstract void Set(int id);
    public abstract void SetReward(int index);
    /// <summary>The reward of a subject was taken.</summary>
    public abstract bool IsComplete(int index);
    /// <summary>So many rewards were taken that the whole pays.</summary>
    public abstract bool IsComplete();

    /// <summary>Goes on with the running day's or week's tasks, or takes new ones for the player's level.</summary>
    public void Turn()
    {
        if (ForPlayer is not { } row) return;
        long current = Current, left = Period;
        string before = earlier;
        earlier = "";
        string now = id > 0 ? Serialize() : "";
        if (before != "" && current == earlier_day) Deserialize(before);
        else
        {
            Period = current;
            Set(row.id);
        }
        (earlier, earlier_day, isChanged) = (now, left, true);
        while (values.Count < Subjects.Count) values.Add(0);
    }

    public void Reward(bool value)
    {
        Change(ref reward, value);
        Change(ref tutorial, false);
    }
}

public class DailyMission() : PeriodMission("USER_DailyMission")
{
    /// <summary>A bit for each subject whose reward was taken.</summary>
    [Saved] public long rewards;
    /// <summary>The day of the game clock to which the mission belongs.</summary>
    [Saved] public long day;

    protected override List<DailyMissionData> Rows => GameDatabase.Instance.mission_dailys;
    public override long Period { get => day; set => day = value; }
    protected override long Dated => DayCount.Date;
    protected override long Counted => DayCount.Day;

    /// <summary>Takes a new mission when a new day has begun.</summary>
    public void Initialize()
    {
        if (day != Current) Turn();
        while (values.Count < Subjects.Count) values.Add(0);
    }

    public void Reset()
    {
        if (ForPlayer is { } row) Set(row.id);
        Initialize();
    }

    public override void Set(int id)
    {
        this.id = id;
        reward = false;
        values = [];
        rewards = 0;
        isChanged = true;
    }

    public override void SetReward(int index) => Change(ref rewards, rewards | 1L << index);
    public override bool IsComplete(int index) => (rewards >> index & 1) != 0;

    public override bool IsComplete() => GetData() is { } row && Enumerable.Range(0, row.subjects.Count).Count(IsComplete) >= row.complete;

    /// <summary>There is a reward to take, of a subject or of the whole.</summary>
    public bool IsCompleteAll()
    {
        if (reward || GetData() is not { } row) return false;
        var open = Enumerable.Range(0, row.subjects.Count).Where(index => !IsComplete(index)).ToList();
        return open.Count == 0 || open.Exists(index => values.Get(index) >= row.subjects[index].count);
    }

    public void AllComplete() => values = Subjects.ConvertAll(subject => subject.count);
}

public class WeeklyMission() : PeriodMission("USER_WeeklyMission")
{
    /// <summary>1 for each subject whose reward was taken.</summary>
    [Saved] public List<int> rewards = [];
    /// <summary>The week to which the mission belongs.</summary>
    [Saved] public long day;

    protected override List<DailyMissionData> Rows => GameDatabase.Instance.mission_weeklys;
    public override long Period { get => day; set => day = value; }
    protected override long Dated => DayCount.WeekOf(SyncTimeControl.Calendar.EpochSeconds);
    protected override long Counted => DayCount.Week is var week && IsAhead(week) ? day : week;

    /// <summary>Weeks used to begin with the game clock's Monday, nine hours before that of UTC. Whoever has such goals keeps them.</summary>
    bool IsAhead(long week) =>
        day == week + 1 && day == DayCount.WeekOf(SyncTimeControl.Calendar.EpochSeconds + TimeControl.HOUR_9 / TimeSpan.TicksPerSecond);

    public override void Set(int id)
    {
        this.id = id;
        reward = false;
        isChanged = true;
        values.Resize(Subjects.Count, () => 0);
        rewards.Resize(Subjects.Count, () => 0);
    }

    public override void SetReward(int index) => Change(rewards, index, 1);
    public override bool IsComplete(int index) => rewards.Get(index) == 1;
    public override bool IsComplete() => Enumerable.Range(0, Subjects.Count).All(IsComplete);
    public int GetCurrentSubject() => Subjects.TakeWhile((subject, index) => values.Get(index) >= subject.count).Count();
}
