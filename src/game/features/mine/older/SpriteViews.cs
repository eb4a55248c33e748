using System.Numerics;
using Engine;

namespace TOWN;

// What a shaft needs that is drawn by a camera of its own. Today's is made of widgets.

/// <summary>Fog that goes without fading.</summary>
public class VexaSpriteMineFog : ZorvMineFog
{
    public override void OnRemove() => Object.Destroy(time);
}

/// <summary>A miner whose poses are those of an animator, and whose arrows follow him from another screen.</summary>
public class VexaSpriteMinePlayer : MinePlayer
{
    const string ANI_PARAM_ACTION = "ACTION";

    public Sprite playerSpriteRenderer = null!;
    public Animator playerAnimator = null!;
    public Label fuelText = null!;
    public OtherScreenObjectFollower otherScreenObjectFollower = null!;

    public override void SetDirection(DIRECTION dir) => playerSpriteRenderer.Flip = dir == DIRECTION.RIGHT;
    public override void SetAction(ACTION pose) => playerAnimator.SetFloat(ANI_PARAM_ACTION, (int)pose);
    public override ACTION GetCurrentAction() => (ACTION)(int)playerAnimator.GetFloat(ANI_PARAM_ACTION);
    public override void SetOxygenCountText(string count) => fuelText.Text = count;
    public override void UpdateArrows() => otherScreenObjectFollower.Floow();
}

public class OtherScreenObjectFollower : Component
{
    public Camera from = null!, to = null!;
    public Vector3 offset;
    public SceneObject target = null!;

    public void Floow() =>
        Object.WorldPosition = MineGameHelper.SwitchToOtherScreenPosition(from, to, target.WorldPosition) + offset;
}

/// <summary>Finds the pictures of blocks and finds. The atlas keeps them.</summary>
public class MineMapSpriteHelper : Component
{
    public Icon? GetSprite(string? textureName) => textureName == null ? null : Atlas.Main.Find(textureName);
}

/// <summary>Runs its actions at the press and again at the release, unless the first run has hidden it.</summary>
public class OnClickEventHandler : Component
{
    public Callbacks events = new();

    public void OnPress(bool down)
    {
        if (Object.ActiveInTree) events.Run();
    }
}

public class MineObjectPool(MineEntity template) : SimpleObjectPool.ObjectPool<MineEntity>(() =>
{
    var copy = template.Object.Copy(template.Object.Parent);
    copy.Name = template.Name;
    return copy.Get<MineEntity>()!;
});

public class MineMapLayer : Component
{
    public int layer;
    public MineMap map = null!;

    public void Refresh() { }
}

public partial class MineGame
{
    /// <summary>Effects that stay until the game begins anew.</summary>
    [Record]
    public class FX
    {
        public SceneObject parent = null!, break_fx = null!;

        readonly List<SceneObject> list = [];

        public void Begin()
        {
            foreach (var effect in list) effect.Destroy();
            list.Clear();
        }

        public void AddBreakBlock_0() => list.Add(Widget.AddChild(parent, break_fx));
    }
}
