using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>The miner, with the arrows around him.</summary>
public class MinePlayer : MineEntity
{
    public enum DIRECTION { LEFT, RIGHT, UP, DOWN }
    public enum ACTION { IDLE, MOVE, FALL, ATTACK_SIDE, ATTACK_DOWN, ATTACK_TOP }

    /// <summary>Drawn facing left, and mirrored.</summary>
    public SceneObject action = null!;
    /// <summary>By direction.</summary>
    public SceneObject[] arrows = [];
    public int attack = 1, oxygen = 10;
    /// <summary>Cells a second.</summary>
    public float speed = 7;
    [Runtime] public int highest_record_y;

    public virtual void Init() { }
    public virtual void UpdateArrows() { }
    public virtual void SetAction(ACTION pose) { }
    public virtual ACTION GetCurrentAction() => ACTION.IDLE;
    public virtual void SetOxygenCountText(string count) { }

    public virtual void SetDirection(DIRECTION dir)
    {
        if (dir is DIRECTION.LEFT or DIRECTION.RIGHT) action.Scale = new(dir == DIRECTION.LEFT ? 1 : -1, 1, 1);
    }

    public void DisableArrows()
    {
        foreach (var arrow in arrows) arrow.Active = false;
    }

    public override void Refresh(MineGame game) => SetOxygenCountText($"{game.work.Fuel}");

    public override void Save(MineGame game, IData stream) => stream
        .AddNumber("index", (int)position.X + game.col * (int)position.Y)
        .AddNumber("oxygen", oxygen).AddNumber("highest_record_y", highest_record_y);

    public override void Load(MineGame game, IData stream)
    {
        var (y, x) = Math.DivRem(stream.GetInt("index") ?? 0, game.col);
        position = new Vector2(x, y);
        oxygen = stream.GetInt("oxygen") ?? 0;
        highest_record_y = stream.GetInt("highest_record_y") ?? 0;
    }
}
