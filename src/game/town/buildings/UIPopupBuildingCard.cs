namespace TOWN;

/// <summary>Tells the name and the purpose of the selected building, and offers to move it.</summary>
public class UIPopupBuildingCard : UIPopupBase
{
    BuildingBase building = null!;

    public void Open(BuildingBase selected)
    {
        building = selected;
        var data = selected.data!;
        bool movable = SceneTown.owner && selected is Building { Transfer: true }
            && UserHelper.GetRank() >= TownGlobalSetting.Instance.town.edit_mode_rank;
        Widgets.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name).SetText("txt_desc", selected.goWork!.Describe())
            .SetActive("btn_move", movable);
        Begin();
    }

    public void OnMove()
    {
        OnClose();
        UIPageInput.mouse_clicked_object = building;
        SceneTown.Instance.BuildingSelect(building, long_press: true);
    }

    public void OnClose()
    {
        SceneTown.BuildingLandUnselect();
        Close();
    }

    public void Close() => End();
}
