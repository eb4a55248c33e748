using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The hand of a lesson. It stands beside the frame that it belongs to, on the side with more room, and so covers neither what it
/// points at nor its name.
/// </summary>
public class LessonHand : Component
{
    const float Gap = 8, Width = 84;

    // Everything that a lesson points at may move.
    protected override void LateUpdate()
    {
        var frame = Object.Parent!.Get<Widget>()!;
        var (offset, side) = Beside(frame.Object.Position.X, frame.Width);
        Object.Position = new(offset, 0, 0);
        Object.Scale = new(side, 1, 1);
    }

    /// <summary>Where a hand glides to that is on its way to a widget.</summary>
    public static Vector3 PlaceAt(SceneObject target)
    {
        var middle = Chapter.MiddleOf(target);
        return middle + Vector3.UnitX * Beside(middle.X, Chapter.SizeOf(target).X).Offset;
    }

    static (float Offset, int Side) Beside(float middle, float width)
    {
        int side = middle > UITools.Half.X ? -1 : 1;
        float edge = side > 0 ? UITools.Half.X * 2 - Width - middle : middle - Width;
        return (side * Math.Min(width / 2 + Gap, edge), side);
    }
}
