using Engine;
using R3;
using TOWN;
using USER;

/// <summary>Counts the days, and the minutes spent in a town. Minutes cause no request of their own: they ride along with saves that go out anyway.</summary>
public class PlayTime : Component
{
    /// <summary>Minutes between two counts, and between two rides.</summary>
    public int SaveMinute = 1, SendInterval = 3;
    bool send;
    double _sinceCount, _sinceSend;

    protected override void Start()
    {
        Archive.Instance.pre_sendrequest.Where(_ => SceneTown.done && send).Subscribe(batch =>
        {
            send = false;
            batch.Add(Archive.Instance.PlayTimeUpdate());
        }).AddTo(this);
    }

    protected override void Update()
    {
        if (SceneTown.done) DayCount.Follow();
        if (HasPassed(SaveMinute, ref _sinceCount)) DoUpdate();
        if (HasPassed(SendInterval, ref _sinceSend)) Send();
    }

    /// <summary>By the clock: on a machine that draws slowly, the game's own time falls behind. What the player has slept through does not count.</summary>
    static bool HasPassed(int minutes, ref double seconds)
    {
        const int Minute = 60;
        const float LongestFrame = 10;
        seconds += MathF.Min(Time.RealDelta, LongestFrame) * Time.Scale;
        if (seconds < minutes * Minute) return false;
        seconds -= minutes * Minute;
        return SceneTown.done;
    }

    public void DoUpdate()
    {
        User.me.play_time.Update();
        GameEvent.Publish(GameEvent.BEHAVIOUR.PLAY_TIME_UPDATE, count: 1);
    }

    public void Send() => send = true;
}
