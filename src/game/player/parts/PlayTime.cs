namespace USER;

/// <summary>The time played and the town's time of day. Both run all the time, so they mark nothing and travel with other changes.</summary>
public class PlayTime() : ISaveable("USER_PlayTime")
{
    /// <summary>Minutes.</summary>
    [Saved] public long value;
    [Saved(Missing = 10)] public float day_time = 10;
    /// <summary>The hour set by the story, and the chapter that set it.</summary>
    [Saved] public int hour, key_hour;
    [Saved] public long app_rate_us_time;
    /// <summary>When the last gift for coming back began to wait, in local ticks.</summary>
    [Saved] public long taken_gift;
    /// <summary>A moment of each day that has begun, for <see cref="DayCount"/>: ticks of the game clock, and epoch seconds.</summary>
    [Saved] public List<long> days = [], utc_days = [];
    /// <summary>The day on which each goal of the mine's event was last collected.</summary>
    [Saved] public List<long> mine_goals = [];

    public void Update() => value++;
    public void SetDayTime(float value) => day_time = value;
    public void SetAppRateUsTime(long value) => Change(ref app_rate_us_time, value);
    public void SetTakenGift(long start) => Change(ref taken_gift, start);

    public void SetMineGoal(int index) => Change(mine_goals, index, DayCount.Day);

    /// <summary>An earlier chapter does not override a later one.</summary>
    public void SetHour(int key, int hour)
    {
        if (key < key_hour) return;
        key_hour = key;
        Change(ref this.hour, hour);
    }
}

/// <summary>The four rewards of a day for time played.</summary>
public class PlayTimeReward() : ISaveable("USER_PlayTimeReward")
{
    /// <summary>The day of the game clock, in ticks, and the minutes played when its count began.</summary>
    [Saved] public long day, start;
    /// <summary>1 for each that was taken.</summary>
    [Saved] public List<int> reward = [0, 0, 0, 0];

    public void Now() => Change(ref day, DayCount.Day * TimeSpan.TicksPerDay);
    public void SetStart() => (start, reward, isChanged) = (User.me.play_time.value, [0, 0, 0, 0], true);
    public void SetReward(int index) => Change(reward, index, 1);
}
