using Engine;

namespace TOWN;

/// <summary>The purse on a window's awning: a full one gives way to the title and stands out at the left.</summary>
public class UIAwningPurse : Component
{
    const float Inset = 10, Gap = 10;

    public Widget sign = null!;

    protected override void LateUpdate()
    {
        var window = Object.Parent!;
        var purse = Get<Widget>()!;
        float title = window.ToLocal(sign.Object.WorldPosition).X + sign.Rect.X0;
        float left = MathF.Min(window.Get<Widget>()!.Rect.X0 + Inset, title - Gap - purse.Width);
        Object.SetPositionXY(left - purse.Rect.X0, Object.Position.Y, Space.Self);
    }
}
