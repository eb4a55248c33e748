using Engine;

namespace TOWN;

// Popups without a behaviour of their own: all that they show is in the layout that carries them.
public class UIPopupBuildingLevelup : UIPopup;
public class UIPopupBungalowPlay : UIPopup;
public class UIPopupCrew2 : UIPopup;
public class UIPopupSpecialProduct : UIPopup;
public class UIPopupSpecialService : UIPopup;
public class UIPopupSpecialService2 : UIPopup;
public class UIPopupField2 : UIPopup;
public class UIPopupTavern : Component;

/// <summary>It closes without bringing the HUD back, so its layout never hides it.</summary>
public class UIPopupShip : UIPopup
{
    public override void Close() => main.Close(false);
}
