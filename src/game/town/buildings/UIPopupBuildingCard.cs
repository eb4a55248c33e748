namespace TOWN;

/// <summary>Tells the name and the purpose of the selected building, and offers to move it.</summary>
public class UIPopupBuildingCard : UIPopupOfSelection
{
    BuildingBase building = null!;

    public void Open(BuildingBase selected)
    {
        building = selected;
        var data = selected.data!;
        bool movable = SceneTown.owner && selected is Building { Transfer: true }
            && UserHelper.GetRank() >= TownGlobalSetting.Instance.town.edit_mode_rank;
        Widgets.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name).SetText("txt_desc", data.Description)
            .SetActive("btn_move", movable);
        Begin();
    }

    public void OnMove() => PickUp(building);
}
