using System.Numerics;
using Engine;

namespace TOWN;

public static class Shaking
{
    const float Width = 16, Seconds = .5f;

    /// <summary>Shakes a widget from side to side, to show what is missing or wrong.</summary>
    public static void ShakeSideways(this SceneObject widget)
    {
        widget.CompleteTweens();
        var rest = widget.Position;
        widget.Position -= Vector3.UnitX * Width;
        widget.MoveLocalTo(rest, Seconds, Axes.X).Eased(TownGlobalSetting.Instance.curve.zigzag);
    }
}
