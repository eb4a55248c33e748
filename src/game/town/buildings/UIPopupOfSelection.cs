namespace TOWN;

/// <summary>The popup of a building. Leaving it lets go of the building; it also closes when the HUD has opened it and nothing is selected.</summary>
public class UIPopupOfSelection : UIPopupBase
{
    public virtual void Close() => End(true);
    public override void Esc() => OnClose();

    public virtual void OnClose()
    {
        SceneTown.BuildingLandUnselect();
        Close();
    }
}
