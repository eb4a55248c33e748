using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>A label over a tapped building that opens no popup: its name, what it adds to the town, and the way to more of it.</summary>
public class SceneTownSelectUI : Component
{
    const float Seconds = 3, Clearance = .15f;

    public SceneObject main = null!, shortcuts = null!, deco_score = null!, service = null!;

    BuildingBase? _shown;
    Vector3 _place;
    double _until;

    protected override void Start() => SceneTown.objectSelected.OfType<Selectable?, BuildingBase>().Subscribe(Go).AddTo(this);

    public void Go(BuildingBase building)
    {
        if (building.data is not { } data || SceneTown.Instance.EditMode) return;
        _shown = building;
        _until = Time.Now + Seconds;
        float top = building.Object.GetAllBelow<Model>().Select(model => model.Bounds.High.Y).DefaultIfEmpty().Max();
        _place = building.Object.WorldPosition with { Y = top + Clearance };
        shortcuts.Active = SceneTown.owner && data is { category: > 0, sub_category: > 0, view: true };
        deco_score.Active = data is { sub_category: > 0, town_exp: > 0 };
        service.Active = data is BuildingServiceData { sub_category: > 0, fee: > 0 };
        main.GetWidgetHelper().SetText("txt_name", data.name).SetText("txt_deco_score", Figures.Number(data.town_exp))
            .SetText("txt_service", Figures.Number((data as BuildingServiceData)?.fee ?? 0));
    }

    protected override void LateUpdate()
    {
        bool leftAlone = Input.ButtonDown(0) && !Pointer.Town.IsOverAny;
        if (Time.Now > _until || leftAlone || UIPopupRoot.Instance.IsOpen() || SceneTown.Instance.EditMode) _shown = null;
        main.Active = _shown != null;
        if (main.Active)
        {
            main.Position = _place;
            main.Scale = SceneTownWidget.Instance.Scale;
        }
    }

    void ShortCuts()
    {
        if (_shown == null || _shown.data is not { } data) return;
        SceneTown.BuildingLandUnselect();
        UIPopupShop.ShowCardOf(data);
    }
}
