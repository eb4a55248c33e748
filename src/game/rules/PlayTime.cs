using Engine;
using R3;
using TOWN;
using USER;

/// <summary>Counts the minutes spent in a town. The count causes no request of its own: it rides along with saves that go out anyway.</summary>
public class PlayTime : Component
{
    /// <summary>Minutes between two counts, and between two rides.</summary>
    public int SaveMinute = 1, SendInterval = 3;
    bool send;

    protected override void Start()
    {
        Every(SaveMinute, DoUpdate);
        Every(SendInterval, Send);
        Archive.Instance.pre_sendrequest.Where(_ => SceneTown.done && send).Subscribe(batch =>
        {
            send = false;
            batch.Add(Archive.Instance.PlayTimeUpdate());
        }).AddTo(this);
    }

    void Every(int minutes, Action work) =>
        Observable.Interval(TimeSpan.FromMinutes(minutes)).Where(_ => SceneTown.done).Subscribe(_ => work()).AddTo(this);

    public void DoUpdate()
    {
        User.me.play_time.Update();
        GameEvent.Publish(GameEvent.BEHAVIOUR.PLAY_TIME_UPDATE, count: 1);
    }

    public void Send() => send = true;
}
