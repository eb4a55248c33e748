using Engine;

namespace TOWN;

// Popups without a behaviour of their own: all that they do is in the layout that carries them.
public class UIPopupBuildingLevelup : UIPopupBase;
public class UIPopupBungalowPlay : UIPopupBase;
public class UIPopupCrew2 : UIPopupBase;
public class UIPopupSpecialProduct : UIPopupBase;
public class UIPopupSpecialService : UIPopupBase;
public class UIPopupSpecialService2 : UIPopupBase;
public class UIPopupField2 : UIPopupBase;
public class UIPopupTavern : Component;

/// <summary>It closes without bringing the HUD back.</summary>
public class UIPopupShip : UIPopupBase
{
    public void Open() => Begin();
    public void Close() => main.Close(false);
}
