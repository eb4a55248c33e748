namespace TOWN;

/// <summary>Shows what a damaged building will be, and takes the price of its repair.</summary>
public class UIPopupRepair : UIPopupOfSelection
{
    public UIMaterialList materials = null!;

    BuildingWorkRepair work = null!;

    public void Open(BuildingWorkRepair repair)
    {
        work = repair;
        var (data, mended) = (repair.Data, GameDatabaseSearch.Building(repair.Data.products[0])!);
        bool locked = UserHelper.GetRank() < repair.Level;
        Widgets.SetText("txt_title", data.name).SetAtlasImage("img_before", data.resource).SetAtlasImage("img_after", mended.resource)
            .SetText("txt_mended", mended.name).SetText("txt_desc", mended.Description)
            .SetText("txt_time", StringUtility.toTime(data.time))
            .SetActive("btn_repair", !locked).SetActive("wdg_level_lock", locked).SetText("txt_level", Localization.Format("land.level", repair.Level));
        Widgets.GetObject("btn_repair")!.GetWidgetHelper()
            .SetAtlasImage("img_currency", AssetHelper.GetResource((int)data.cost.type)).SetText("txt_price", $"{data.cost.count:N0}");
        materials.onChange = () =>
            Widgets.SetImageGray("btn_repair", !materials.IsComplete || AssetHelper.GetCount((int)data.cost.type) < data.cost.count);
        materials.Show(data.materials);
        Begin();
    }

    public void OnOk()
    {
        var cost = work.Data.cost;
        if (work.time > 0 || !materials.Check() || !AssetHelper.CheckCurrency(cost)) return;
        GameEvent.Use(cost);
        materials.Spend();
        SoundManager2.Instance.Play("repair_1");
        work.Build();
        OnClose();
    }
}
