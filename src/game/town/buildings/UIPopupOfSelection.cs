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

    /// <summary>Leaves the popup with the building in the hand.</summary>
    protected void PickUp(BuildingBase building)
    {
        OnClose();
        UIPageInput.mouse_clicked_object = building;
        SceneTown.Instance.BuildingSelect(building, long_press: true);
    }
}
