using System.Numerics;
using Engine;
using static GameEvent;

namespace UI;

/// <summary>The flight of a thing with its icon and count.</summary>
public class ObtainObjectMovement : BaseObjectMovement
{
    public Sprite icon = null!;
    public Label text = null!;
    /// <summary>Moves the point that the path bends around.</summary>
    public Vector3 middle_scale = Vector3.One;

    /// <summary>What tells the barn button that goods are on their way.</summary>
    protected virtual BEHAVIOUR GetGoodsMoveEvent() => BEHAVIOUR.NONE;

    protected override void OnStart(string value, int count)
    {
        UIAtlasManager.Instance.Set(icon, value, true);
        text.Text = count > 0 ? Figures.Count(count) : count < 0 ? $"{count}" : "";
        if (!BARN_ANIM_USE) BARN_ANIM_USE = true;
        else if (GetGoodsMoveEvent() is var kind and not BEHAVIOUR.NONE) Publish(kind);
    }

    protected override void OnComplete() => UIAtlasManager.Instance.Set(icon, "");

    protected override Vector3 CalcPosition(Vector3 start, Vector3 middle, Vector3 end, float amount) =>
        base.CalcPosition(start, middle * middle_scale, end, amount);
}

public class ObtainObjectMovement_Barn : ObtainObjectMovement
{
    protected override BEHAVIOUR GetGoodsMoveEvent() => BEHAVIOUR.GOODS_MOVE;
}

public class ObtainObjectMovement_Island : ObtainObjectMovement;

/// <summary>A piece of a building, on a puzzle piece.</summary>
public class ObtainShardtMovement : ObtainObjectMovement;

/// <summary>A short hop that fades, for what has no place in the HUD.</summary>
public class ObtainObjectMovement_Barn2 : ObtainObjectMovement
{
    public Curve? alpha = new(new(0, 1), new(.8f, 1), new(1, 0));

    protected override BEHAVIOUR GetGoodsMoveEvent() => BEHAVIOUR.GOODS_MOVE_2;
    protected override float CalcAlpha(float amount) => alpha?.At(amount) ?? 1;
    protected override Vector3 CalcPosition(Vector3 start, Vector3 middle, Vector3 end, float amount) => Vector3.Lerp(start, end, amount);
}

public class CurrencyMovement : BaseObjectMovement
{
    public Label text = null!;

    protected override void OnStart(string value, int count) => text.Text = count > 0 ? Figures.Gain(count) : $"-{-count}";
}

public class ClubMissionPointMovement : CurrencyMovement;

public class ClubMissionUseMovement : BaseObjectMovement;

public class MissionMovement : BaseObjectMovement;
