using System.Numerics;
using Engine;

namespace TOWN;

// The three ways to take several buildings at once: tap by tap, all of a kind that touch, and a rectangle.
public partial class UIPageEditMode
{
    public const int COLLECT_GROUP_MAX = 500;

    static readonly Vector2[] Beside = [Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY];
    static readonly Vector2[] Across = [new(.5f, -.5f), new(.5f, .5f), new(-.5f, -.5f), new(-.5f, .5f)];

    public Sprite drag_title_icon = null!;
    public Label drag_title = null!;
    public UIWidgetFlatMode drag_toggle = null!;
    /// <summary>A press draws a rectangle.</summary>
    [Runtime] public bool drag_enable;
    /// <summary>A tap adds a building to the selection, or takes it out.</summary>
    [Runtime] public bool multi_mode;

    /// <summary>The middles of the tiles on which the rectangle began and ends.</summary>
    readonly Vector3[] drag_positions = new Vector3[2];
    bool _drawing;
    /// <summary>How the player had turned the view before he drew rectangles.</summary>
    Vector2 _turnBefore;

    /// <summary>What faces the sea is turned by its parcel, and would break the block.</summary>
    static bool JoinsOthers(Building building) =>
        building.Transfer && building.LongPress && !building.data!.restrict_move;

    public void OnMulti()
    {
        if (!AllFit()) return;
        multi_mode = !multi_mode;
        if (multi_mode) CheckBuildingSelect();
        else OnCancel();
    }

    bool AllFit()
    {
        selection.CheckLandable();
        var misplaced = selection.Misplaced;
        if (misplaced != null) SayWhyNot(misplaced);
        return misplaced == null;
    }

    /// <summary>Adds the tapped building, or puts it back.</summary>
    public void Push()
    {
        if (mouse_clicked_object is not Building tapped || !AllFit()) return;
        if (selection.Contains(tapped)) LeaveBehind(tapped);
        else if (!JoinsOthers(tapped)) UIToast.Message(Localization.Get("804 This cannot join a group."), tapped.Object);
        else
        {
            tapped.Select(false);
            selection.Push(tapped);
            LiftSelection();
        }
    }

    void LeaveBehind(Building building)
    {
        selection.Back(building);
        selection.Pop(building);
        building.Unselect();
        // It may stand under another of the block now.
        selection.CheckLandable();
        if (Held == null) OnCancel();
        else LiftSelection();
    }

    void LiftSelection()
    {
        SceneTown.objectSelected.Value = Held;
        foreach (var building in selection.buildings) building.Placement.Land(building, false, true);
        CheckBuildingSelect();
    }

    public void OnGroup()
    {
        if (multi_mode || Held == null || !AllFit()) return;
        CollectBuilding(Held);
        if (selection.Count > 1) LiftSelection();
        else Say("edit.no_alike");
    }

    /// <summary>Adds all of its kind that touch a building, directly or through each other.</summary>
    public void CollectBuilding(Building current)
    {
        if (selection.Count >= COLLECT_GROUP_MAX) return;
        var placement = current.Placement;
        foreach (var place in PlacesAround(current))
        {
            int index = place.X < 0 || place.Y < 0 ? -1 : placement.GetIndex(place.X, place.Y);
            var other = index < 0 ? null : placement.Get(current.TileLayer, index);
            if (other == null || other.ID != current.ID || !JoinsOthers(other) || selection.Contains(other)) continue;
            selection.Push(other);
            CollectBuilding(other);
        }
    }

    static List<Vector2> PlacesAround(Building building)
    {
        var places = new List<Vector2>();
        if (building.data!.grid_mode)
        {
            foreach (var (x, y) in new Footprint(building.tilePos, building.TileSize))
                places.AddRange(Beside.Select(step => new Vector2(x, y) + step));
            return places;
        }
        var along = Town.grid_edge.Along(building.tilePos);
        Vector2[] steps = [along, -along, .. Across];
        for (int i = 0; i < building.tileSize.X; i++)
            places.AddRange(steps.Select(step => building.tilePos + along * i + step));
        return places;
    }

    public void OnDragMode()
    {
        drag_enable = !drag_enable;
        SetMode(drag_enable ? DragGroupMode : NormalMode);
    }

    public void OnDragModeCancel()
    {
        if (drag_enable) OnDragMode();
    }

    public void OnDragModeCameraDontMove() => Say("881 The camera is fixed while...");

    /// <summary>Whatever is in the hand goes back.</summary>
    public void BeginDrag() => OnCancel();

    void OnModeBeginDragGroup()
    {
        BeginDrag();
        RemoveRectangle();
        _turnBefore = View.rotaion.value;
        View.Sleep();
        TurnTo(FromAbove);
    }

    void OnModeEndDragGroup()
    {
        RemoveRectangle();
        if (View.rotaion.value == FromAbove) TurnTo(_turnBefore);
    }

    public void UpdateDragWidgets()
    {
        drag_toggle.OnCkeck(drag_enable);
        widgets.dragselect.Active = multi_mode || drag_enable;
        drag_title.Text = Localization.Get(multi_mode ? "edit.multi" : "242 Drag to select");
        UIAtlasManager.Instance.Set(drag_title_icon, multi_mode ? "icon_build_07" : "icon_build_09");
    }

    bool OnTickDragGroup(bool point_on_ui)
    {
        if (InputControl.GetButtonDown(0))
        {
            _drawing = BeginPress(point_on_ui) && TileUnderPointer(out drag_positions[0]);
            drag_positions[1] = drag_positions[0];
        }
        if (!in_touch) return InputControl.GetButton(0);
        // A quick hand has gone on since the last frame, also when it lets go.
        if (FollowPress() && TileUnderPointer(out var corner)) drag_positions[1] = corner;
        if (InputControl.GetButton(0))
        {
            if (_drawing) Town.editmode_drag_select_update?.Invoke(drag_positions[0], drag_positions[1]);
            return true;
        }
        // Two fingers are a pinch; none means that another window has taken the focus.
        bool drawn = _drawing && dragged && Input.Touches.Count == 1;
        Reset();
        if (drawn) TakeRectangle();
        return true;
    }

    public override void Reset()
    {
        base.Reset();
        if (_drawing) RemoveRectangle();
    }

    bool TileUnderPointer(out Vector3 middle)
    {
        bool found = GetGridPositionByInput(out var point);
        middle = Town.grid.GetObjectPosition(Town.grid.GetTilePos(point, Vector2.One), Vector2.One, point.Y);
        return found;
    }

    void RemoveRectangle()
    {
        _drawing = false;
        Town.editmode_drag_select_clear?.Invoke();
    }

    void TakeRectangle()
    {
        uint pickable = GetPickLayerMask();
        var low = Town.grid.GetTilePos(Vector3.Min(drag_positions[0], drag_positions[1]), Vector2.One);
        var high = Town.grid.GetTilePos(Vector3.Max(drag_positions[0], drag_positions[1]), Vector2.One);
        foreach (var building in StandingIn(low, high))
        {
            bool shown = building.goCenter != null && (pickable >> building.goCenter.Layer & 1) != 0;
            if (shown && JoinsOthers(building) && !selection.Contains(building)) selection.Push(building);
        }
        OnDragMode();
        multi_mode = Held != null;
        LiftSelection();
    }

    /// <summary>What stands on these tiles, then what stands on their sides. A large building comes many times.</summary>
    static List<Building> StandingIn(Vector2 low, Vector2 high)
    {
        var onTiles = new List<Building?>();
        var onSides = new List<Building?>();
        foreach (var (x, y) in new Footprint(low, high - low + Vector2.One))
        {
            var tile = new Vector2(x, y);
            if (!Town.grid.CheckBound(x, y)) continue;
            onTiles.Add(Town.grid.GetBuilding(0, tile));
            onTiles.Add(Town.grid.GetBuilding(1, tile));
            onSides.AddRange(Beside.Select(step => Town.grid_edge.GetBuilding(tile + (Vector2.One + step) / 2)));
        }
        return [.. onTiles.Concat(onSides).OfType<Building>()];
    }
}
