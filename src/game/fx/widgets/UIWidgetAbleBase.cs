using Engine;
using R3;

/// <summary>A widget of the HUD that is shown from a player level on.</summary>
public class UIWidgetAbleBase : Component
{
    public int open_level;
    public SceneObject main = null!;

    protected override void Start()
    {
        main.Active = USER.User.me.info.Rank >= open_level;
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Where(up => up.id >= open_level).Subscribe(_ => main.Active = true).AddTo(this);
    }
}
