using Engine;

namespace TOWN;

/// <summary>The island's stages as a list, under the rewards of the next one. The island's own popup has taken its place.</summary>
public class UIPopupIslandList : UIPopup
{
    public ReuseGrid grid = null!;

    BuildingWorkUpgradableBuilding2 work = null!;

    TypedList<EventUpgradableBuildingData> Rows => field ??= new(grid, Paint);

    bool IsOver => work.state == BuildingWorkUpgradableBuilding2.STATE.END;

    public override void Open()
    {
        if (BuildingWorkUpgradableBuilding2.Find() is not { Data: { } stage } island)
        {
            Object.Active = false;
            return;
        }
        work = island;
        bool pass = work.HasPass;
        Widgets.SetText("txt_current", stage.Number).SetActive("txt_current", !IsOver).SetActive("img_clear", IsOver)
            .SetActive("wdg_next", !IsOver).SetItem("wdg_next_free", stage.reward).SetItem("wdg_next_pass", stage.pass_reward)
            .SetButtonEnable("btn_pass", !pass).SetText("txt_pass", Localization.Get(pass ? "228 Purchased" : "1610 Get the pass"));
        Widgets.Get<TweenScale>("btn_mission").Enabled = !IsOver && stage.IsReady;
        var stages = IslandStages.Of(stage.event_id);
        Rows.Show(stages);
        Rows.ScrollTo(row => row.id == work.data_id);
        Begin();
    }

    void Paint(UIWidgetHelper line, EventUpgradableBuildingData row)
    {
        bool done = IsOver || row.id < work.data_id, pass = work.HasPass;
        line.Object.Name = $"{row.id}";
        line.SetText("txt_stage", row.Number).SetActive("img_done", done).SetActive("img_next", !done && row.id == work.data_id)
            .SetItem("wdg_free", row.reward).SetActive("img_reward_complete", done)
            .SetItem("wdg_pass", row.pass_reward).SetActive("img_pass_lock", !pass).SetActive("img_pass_complete", done && pass);
    }

    public void OnBuyPass() => UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.PASS);

    public void OnMission()
    {
        Close();
        SceneTown.Instance.BuildingSelect(work.building);
    }
}
