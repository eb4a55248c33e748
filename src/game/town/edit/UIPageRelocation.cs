namespace TOWN;

/// <summary>
/// The page on which the player finds room for the next step of a building that has outgrown its place. He carries a
/// likeness of that step; the building itself only moves once he has decided.
/// </summary>
public class UIPageRelocation : UIPagePlacing
{
    const string Page = "relocation";

    public Engine.SceneObject rotate_button = null!;

    Building? _building;
    Action? _placed;

    protected override Building? Held => UIServiceBuildingEditModeItem.objectSelected;
    protected override string LogType => "BUILDING_REBUILD";

    /// <summary>Runs <paramref name="placed"/> when the building stands where its next step fits.</summary>
    public static void Begin(Building building, int nextId, Action placed)
    {
        building.Placement.Land(building, false, false);
        building.goCenter!.Active = false;
        Town.DecoAdd(nextId, building.Object.WorldPosition, building.direction, false);
        UIServiceBuildingEditModeItem.objectSelected = Selected;
        UIPageManager.Instance.Open(Page);
        var page = (UIPageRelocation)UIPageManager.Instance.current_page!;
        page._building = building;
        page._placed = placed;
    }

    public override void Open()
    {
        base.Open();
        Town.lock_selection = true;
        View.Value.Show(false, "Guest");
        if (Held == null) return;
        ShowOverlays(Held);
        Refresh();
        BringIntoSight(Held);
    }

    public override void Close()
    {
        base.Close();
        UIServiceBuildingEditModeItem.objectSelected = null;
        if (Town == null) return;
        Town.lock_selection = false;
        View.Value.Show(true, "Guest");
        if (_building == null) return;
        _building.goCenter!.Active = true;
        _building.Placement.Land(_building, true, false);
        _building = null;
    }

    protected override void FollowSelection() => OnCancel();
    protected override void Tapped() => PutAtPointer();
    protected override void Moved() => Held!.Placement.CheckLandable(Held);

    public override void ButtonSetting()
    {
        Buttonable(ok_button, Held!.Landable);
        rotate_button.Active = CanRotate(Held);
    }

    public override void OnCancel() => Leave();

    public override void OnOk()
    {
        if (Held == null || _building == null) return;
        if (!Held.Landable)
        {
            SayWhyNot(Held);
            return;
        }
        var building = _building;
        building.direction = Held.direction;
        var tile = Held.tilePos + Held.Pivot - building.Pivot;
        building.Placement.MoveTile(building, tile.X, tile.Y, false).UpdateDirection(building, false);
        bool fits = building.Landable;
        Leave();
        building.Save();
        if (fits) _placed!();
        else UIToast.Message(Localization.Get("upgrade.no_room"));
    }
}
