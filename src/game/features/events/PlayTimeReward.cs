using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>Begins a new day for the rewards of minutes played.</summary>
public class PlayTimeReward : Component
{
    protected override void Start() => GameEvent.onLoadComplete.Merge(DayCount.onTurn).Subscribe(_ => Setting()).AddTo(this);

    public static void Setting()
    {
        var today = User.me.play_time_reward;
        if (today.day / TimeSpan.TicksPerDay == DayCount.Day) return;
        today.Now();
        today.SetStart();
    }
}
