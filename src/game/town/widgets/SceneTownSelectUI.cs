using Engine;

namespace TOWN;

/// <summary>A label over a selected building that has no popup: its name, what it adds to the town, and the way to more of it.</summary>
public class SceneTownSelectUI : Component
{
    const float Clearance = .15f;

    public SceneObject main = null!, shortcuts = null!, deco_score = null!, service = null!;

    BuildingBase? _shown;
    float _height;

    public void Go()
    {
        if (SceneTownSelect.@object == null || SceneTownSelect.@object.data is not { } data) return;
        _shown = SceneTownSelect.@object;
        _height = _shown.Object.GetAllBelow<Model>().Select(model => model.LocalBounds.Size.Y).DefaultIfEmpty().Max() + Clearance;
        main.Active = true;
        shortcuts.Active = SceneTown.owner && data is { category: > 0, sub_category: > 0, view: true };
        deco_score.Active = data is { sub_category: > 0, town_exp: > 0 };
        service.Active = data is BuildingServiceData { sub_category: > 0, fee: > 0 };
        main.GetWidgetHelper().SetText("txt_name", data.name).SetText("txt_deco_score", data.town_exp)
            .SetText("txt_service", (data as BuildingServiceData)?.fee ?? 0);
        LateUpdate();
    }

    protected override void LateUpdate()
    {
        if (_shown == null || _shown != SceneTownSelect.@object)
        {
            (_shown, main.Active) = (null, false);
            return;
        }
        main.Position = _shown.Object.WorldPosition + new System.Numerics.Vector3(0, _height, 0);
        main.Scale = SceneTownWidget.Instance.Scale;
    }

    void ShortCuts()
    {
        if (_shown == null || _shown.data is not { } data) return;
        SceneTown.BuildingLandUnselect();
        UIPopupRoot.Instance.Open("town_shop");
    }
}
