using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The mark of the HUD's button for the play-time gifts.</summary>
public class UIWidgetPlayTime : Component
{
    public SceneObject mark = null!;

    protected override void Awake() => GameEvent
        .Receive(PLAY_TIME_UPDATE, PLAY_TIME_GET_REWARD, LOAD_COMPLETE).Select(_ => 0).Merge(DayCount.onTurn)
        .DebounceFrame(1).Subscribe(_ => Check()).AddTo(this);

    protected override void Start() => Check();

    void Check() => mark.Active = UIPopupPlayTimeReward.HasReward;
}
