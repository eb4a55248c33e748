using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>Draws a line around the selected building; in edit mode it turns red where it cannot stand.</summary>
public class SceneTownSelect : Component
{
    public static SceneTownSelect Instance { get; private set; } = null!;
    public static BuildingBase? @object { get; private set; }

    readonly List<Model> renderers = [];
    SceneObject? _model;

    protected override void Awake()
    {
        Instance = this;
        SceneTown.objectSelected.Subscribe(selected => SelectBuilding(selected as BuildingBase)).AddTo(this);
    }

    public void SelectBuilding(BuildingBase? building)
    {
        Unselect();
        @object = building;
        if (building == null || !building.OnceLanded || !SceneTown.Instance.EditMode) return;
        building.Object.CompleteTweens();
        building.Object.PunchScale(new(.1f), .5f, vibrato: 1);
    }

    public void Unselect()
    {
        Paint(Color.Clear, Color.Clear);
        renderers.Clear();
        @object = null;
        _model = null;
    }

    protected override void LateUpdate()
    {
        if (@object == null || @object.goCenter == null) return;
        // A building gets another model when it is built or upgraded.
        if (_model != @object.goCenter)
        {
            _model = @object.goCenter;
            renderers.Clear();
            _model.GetAllBelow(renderers);
        }
        bool blocked = SceneTown.Instance.EditMode && !@object.Landed && !@object.Landable;
        Paint(blocked ? Model.Blocked : Color.Clear, blocked ? Model.Blocked with { A = 1 } : Model.Selected);
    }

    void Paint(Color mark, Color outline)
    {
        foreach (var model in renderers)
        {
            model.Mark = mark;
            model.Outline = outline;
        }
    }
}

/// <summary>The frame that edit mode draws around what a drag selects.</summary>
public class SceneTownBuildingSelection : Component
{
    const float HalfATile = .5f, Width = .16f;

    public FlatMesh mesh = null!;

    protected override void Start()
    {
        SceneTown.Instance.editmode_drag_select_update += Generate;
        SceneTown.Instance.editmode_drag_select_clear += Clear;
    }

    public void Clear() => mesh.Clear();

    public void Generate(Vector3 p0, Vector3 p1)
    {
        var (low, high) = (Vector3.Min(p0, p1), Vector3.Max(p0, p1));
        Clear();
        mesh.Border(new Rect(low.X, low.Z, high.X, high.Z).Grow(HalfATile), high.Y + .1f, Width, Color.White);
    }
}
