using Engine;

namespace TOWN;

/// <summary>The building of an offer on a turntable, by day or by night (the template Showcase).</summary>
public class BuildingShowcase : Component
{
    public UIModelView view = null!;
    /// <summary>For the day, and for the night.</summary>
    public SceneObject[] backgrounds = [];
    /// <summary>The panel with size and style.</summary>
    public SceneObject building_info = null!;

    readonly PreviewClock _clock = new();
    BuildingData? building_data;
    bool _night;

    UIWidgetHelper Widgets => Object.GetWidgetHelper();

    /// <summary>Name and level are the building's own; the model and the panel are those of its last step.</summary>
    public void Show(BuildingData? building)
    {
        building_data = building;
        OnCloseInfo();
        if (building == null)
        {
            view.Clear();
            return;
        }
        view.Show(building.TopStage().resource);
        Light(_night);
        Widgets.SetText("txt_building", building.name).SetText("txt_rank", building.level)
            .SetLevelBadge(building.level, "img_rank", "wdg_rank_effect").SetActive("wdg_rank", building.level > 1)
            .SetActive("btn_upgrade", building.First != building.Last);
    }

    protected override void OnDisable()
    {
        _night = false;
        _clock.GiveBack();
    }

    public void OnSelectDayLight() => Light(night: false);
    public void OnSelectNightLight() => Light(night: true);

    void Light(bool night)
    {
        if (building_data == null) return;
        _night = night;
        _clock.Set(night, view.Camera);
        backgrounds[0].Active = !night;
        backgrounds[1].Active = night;
    }

    public void OnOpenInfo()
    {
        if (building_data?.TopStage() is not { } top) return;
        Widgets.SetText("txt_info_name", top.name).SetText("txt_size", $"{top.x}x{top.y}")
            .SetText("txt_score", Figures.Number(top.town_exp));
        building_info.Active = true;
    }

    public void OnCloseInfo() => building_info.Active = false;

    public void ServiceUpgradeView()
    {
        if (building_data != null) UIPopupRoot.Instance.Open("town_service_upgrade_view", building_data.id);
    }
}
