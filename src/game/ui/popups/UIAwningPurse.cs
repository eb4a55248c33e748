using Engine;

namespace TOWN;

/// <summary>The purse on a window's awning: one that is too full for the room beside the title is drawn smaller.</summary>
public class UIAwningPurse : Component
{
    const float Inset = 10, Gap = 10, Smallest = .75f;

    public Widget sign = null!;

    protected override void LateUpdate()
    {
        var window = Object.Parent!;
        var purse = Get<Widget>()!;
        float title = window.ToLocal(sign.Object.WorldPosition).X + sign.Rect.X0;
        float edge = window.Get<Widget>()!.Rect.X0 + Inset, end = title - Gap;
        float scale = Math.Clamp((end - edge) / purse.Width, Smallest, 1);
        Object.Scale = new(scale);
        // Beyond that it stands out at the left.
        float left = MathF.Min(edge, end - purse.Width * scale);
        Object.SetPositionXY(left - purse.Rect.X0 * scale, Object.Position.Y, Space.Self);
    }
}
