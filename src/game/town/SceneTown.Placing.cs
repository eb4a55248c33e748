using System.Numerics;
using Engine;
using USER;

namespace TOWN;

// Edit mode, and buildings that come into the hand or leave the town. Nothing is saved until the player confirms a place.
public partial class SceneTown
{
    static readonly Vector3 BuildingSite = new(54, 0, 30);
    static readonly Vector2[] Beside = [Vector2.UnitY, Vector2.UnitX, -Vector2.UnitY, -Vector2.UnitX];

    /// <summary>Where the next new building appears, once.</summary>
    public static Vector3? build_position;

    /// <summary>The effect that is left where a building was taken away.</summary>
    public SceneObject? building_delete;
    [Runtime] public CONTINUE @continue = new();
    /// <summary>A new building is being placed.</summary>
    [Runtime] public bool tempBuild;
    [Runtime] public Action<Vector3, Vector3>? editmode_drag_select_update;
    [Runtime] public Action? editmode_drag_select_clear;

    /// <summary>Asks for another copy of a building in the next frame.</summary>
    public class CONTINUE
    {
        public int id;
        public bool enable;
        public Vector3 position;
    }

    public void StartEditMode()
    {
        if (UIPageInput.mouse_clicked_object != null && UIPageInput.mouse_clicked_object.Object.Tag == "Building") EditMode = true;
    }

    public void ExitEditMode() => EditMode = false;

    /// <summary>A new building in the hand, where the tutorial wants it, at <see cref="build_position"/> or in the middle of the view.</summary>
    public Building BuildingAdd(int id, bool enter_edit_page)
    {
        if (BuildingHelper.GetLocationByMission(id, out var tile))
        {
            var building = BuildingAdd(id, tile, enter_edit_page);
            camera.MoveTo2(building.Object.WorldPosition, 0);
            return building;
        }
        // East of home there is mostly closed land.
        if (map_id == 0 && camera.root.Position.X > 60 && !grid.IsOpenAt(GroundInView())) camera.MoveTo2(BuildingSite, 0);
        var point = build_position ?? GroundInView();
        build_position = null;
        return BuildingAdd(id, point, enter_edit_page);
    }

    Vector3 GroundInView() => Physics.Cast(new(camera.child.WorldPosition, camera.child.Forward), out var hit, gridMask) ? hit.Point : default;

    public Building BuildingAdd(int id, Vector2 tile, bool enter_edit_page) =>
        TakeInHand(id, Archive.Instance.TownAddInstanceID(), null, enter_edit_page, (way, building) => way.MoveTile(building, tile.X, tile.Y, false));

    public Building BuildingAdd(int id, Vector3 point, bool enter_edit_page) => BuildingAdd(id, point, null, enter_edit_page);

    public Building BuildingAdd(int id, Vector3 point, Building.DIRECTION? direction, bool enter_edit_page) =>
        TakeInHand(id, Archive.Instance.TownAddInstanceID(), direction, enter_edit_page, (way, building) => way.Move(building, point, false));

    /// <summary>Decorations take no instance number.</summary>
    public void DecoAdd(int id, Vector3 point, Building.DIRECTION direction, bool enter_edit_page) =>
        TakeInHand(id, -1, direction, enter_edit_page, (way, building) => way.Move(building, point, false));

    Building TakeInHand(int id, long index, Building.DIRECTION? direction, bool enter_edit_page, Action<BuildingTransform, Building> place)
    {
        @continue.enable = bTemporarySelect = false;
        var building = MakeBuilding(index);
        if (direction is { } facing) building.direction = facing;
        building.Init(id, false);
        building.ReplaceLayer();
        var way = BuildingTransformHelper.FindTransform(building);
        place(way.Land(building, false, false), building);
        UIPageInput.mouse_clicked_object = building;
        StartEditMode();
        BuildingSelect(building, enter_edit_page, true);
        tempBuild = bTemporarySelect = bInTouch = true;
        return building;
    }

    /// <summary>An empty building in the town, which has yet to be given its id.</summary>
    public Building MakeBuilding(long index)
    {
        var template = Resources.Load<SceneObject>("building/BuildingBase")
            ?? throw new FileNotFoundException("no content/building/BuildingBase.xml");
        var building = template.Copy(build, active: true).Get<Building>()!;
        building.Index = index;
        return building;
    }

    /// <summary>Deletes the selection. It is the second argument that decides about the effect.</summary>
    public void BuildingDelete(bool attach_effect, bool Immediate) => BuildingDelete(objectSelected.Value, Immediate, true, false);

    public void BuildingDelete(Selectable? target, bool attach_effect, bool save, bool Immediate)
    {
        if (target == null) return;
        bool stood = target.OnceLanded;
        if (stood && target is BuildingBase built) built.Demolish(save);
        if (target is Building building) BuildingTransformHelper.FindTransform(building).Land(building, false, false);
        if (stood && attach_effect && building_delete != null)
        {
            var effect = building_delete.Copy(Object, active: true);
            effect.WorldPosition = target.Object.WorldPosition;
            effect.Destroy(delay: 3);
        }
        // Being unselected would put it down again.
        target.OnceLanded = false;
        CommonUtility.Detach(target.Object);
        if (objectSelected.Value == target) BuildingLandUnselect();
        if (Immediate) target.Object.DestroyNow();
        else target.Object.Destroy();
    }

    public void BuildingStorage(int id, bool attach_effect)
    {
        User.me.building.AddCount(id, 1);
        if (objectSelected.Value is Building { goWork: { } work }) work.PutAway();
        BuildingDelete(false, attach_effect);
    }

    public void BuildingMoveCancel()
    {
        if (objectSelected.Value is Building building && building != null) BuildingTransformHelper.FindTransform(building).Back(building);
    }

    /// <summary>The tile for the next copy: a row goes on in its direction, else any free tile beside it, else its own.</summary>
    public Vector2 ContinueFindNextPosition(Building _building)
    {
        var at = Vector2.Truncate(_building.tilePos);
        int layer = _building.TileLayer;
        var onward = Beside.Where(step => grid.GetBuilding(layer, at + step) is { } other && other.ID == _building.ID).Select(step => at - step);
        return onward.Concat(Beside.Select(step => at + step))
            .FirstOrDefault(tile => grid.IsVacant((int)_building.TileArea, layer, 0, 0, tile), _building.tilePos);
    }
}
