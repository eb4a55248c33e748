using Engine;

namespace TOWN;

/// <summary>The HUD's way to the event square, with a picture of what stands there.</summary>
public class UIWidgetEventSquare : UIWidgetOffer
{
    public Sprite icon = null!;

    public override void Notify()
    {
        if (EventSquare.Building is { } building) UIAtlasManager.Instance.Set(icon, building.resource);
    }
}
