using System.Numerics;
using Engine;
using R3;
using USER;

namespace TOWN;

// Picking with the pointer, and the one selection.
public partial class SceneTown
{
    public static readonly ReactiveProperty<Selectable?> objectSelected = new();

    /// <summary>What can be picked in edit mode and outside it, and what the ground is.</summary>
    public uint voidMask = ~0u, pickMask = ~0u, gridMask = ~0u;
    [Runtime] public bool building_selectable = true, land_selectable = true, npc_selectable = true;
    /// <summary>The selection is a new building in the hand, which a touch must not replace.</summary>
    [Runtime] public bool bTemporarySelect;
    /// <summary>Above 0: only the building with this id can be picked.</summary>
    [Runtime] public int tutorialSelectId;

    static bool IsOwnTown => owner && User.current.own;

    /// <summary>What can be picked at a pixel. What lies flat for the moment is not there.</summary>
    Selectable? PickedAt(Vector2 pixel)
    {
        uint mask = (EditMode ? voidMask : pickMask) & (camera.Value.Mask | camera.Overlay.Mask);
        return Physics.Cast(camera.Value.RayAt(pixel), out var hit, mask) ? BuildingFromObject(hit.Object) ?? ClosedLandAt(hit.Point) : null;
    }

    /// <summary>Selects what is under the pointer; a tap on finished work collects it instead.</summary>
    public void Pick(bool long_press)
    {
        if (Pointer.IsEcho && !long_press) return;
        if (tutorialSelectId > 0 && UIPageInput.mouse_clicked_object != null)
        {
            BuildingSelect(UIPageInput.mouse_clicked_object, false, true);
            return;
        }
        // A long press means what it began on: somebody may have walked in front of that since.
        if ((long_press ? UIPageInput.mouse_clicked_object : PickedAt(GetPosition().AsVector2())) is not { } target) return;
        bool pickable = IsOwnTown && !EditMode;
        switch (target.Object.Tag)
        {
            case "Building" when building_selectable && !bTemporarySelect:
                PickBuilding(target, long_press);
                break;
            case "Ground" when pickable && land_selectable:
                if (focus_land_index == target.ID)
                {
                    focus.Active = false;
                    focus_land_index = -1;
                }
                BuildingSelect(target, long_press, true);
                break;
            case "Deco" when pickable && !bTemporarySelect:
            case "Player" when pickable:
                BuildingSelect(target, long_press, true);
                break;
            case "NPC" when pickable && npc_selectable:
                BuildingSelect(target, long_press, false);
                break;
        }
    }

    public Land? ClosedLandAt(Vector3 point)
    {
        var (x, z) = grid.Map.TileAt(point);
        return grid.Map[x, z] is { Water: false } tile && FindGround(tile.Parcel) is { open: false } parcel ? parcel : null;
    }

    void PickBuilding(Selectable target, bool long_press)
    {
        if (EditMode)
        {
            if (target.Transfer) BuildingSelect(target, true, true);
            return;
        }
        if (tutorialSelectId > 0 && tutorialSelectId != target.ID) return;
        tutorialSelectId = 0;
        if (focus_build_id == target.ID) Unfocus();
        if (!long_press && target is BuildingBase building && building.HasCompletedWork()) building.CompletedWork();
        else BuildingSelect(target, long_press, true);
    }

    public Selectable? BuildingFromObject(SceneObject? hit) => hit == null ? null : hit.GetInParents<Selectable>();

    public void BuildingSelect(int id, bool long_press = false, bool tutorial_check = true) =>
        BuildingSelect(FindBuilding(id), long_press, tutorial_check);

    /// <summary>Refused while the selection is a building that has nowhere to stand.</summary>
    public void BuildingSelect(Selectable? target, bool long_press = false, bool tutorial_check = true)
    {
        if (target == null) return;
        if (focus_build_id == target.ID) Unfocus();
        var before = objectSelected.Value;
        if (before == target) return;
        if (before is Building && before != null && !(before.OnceLanded && (before.Landed || before.Landable))) return;
        BuildingLandUnselect();
        if (tutorial_check && tutorialSelectId > 0 && tutorialSelectId != target.ID) return;
        objectSelected.Value = target;
        tutorialSelectId = 0;
        if (!bTemporarySelect) target.Select(long_press);
    }

    public static void BuildingLandUnselect()
    {
        var selected = objectSelected.Value;
        if (selected != null)
        {
            if (selected is Building building && SceneTownGrid.Instance != null) SceneTownGrid.Instance.Unregister(building);
            selected.Unselect();
        }
        objectSelected.Value = null;
        if (Instance != null) Instance.tempBuild = Instance.bTemporarySelect = false;
    }

    /// <summary>Selects the next or the previous of the buildings that produce (0) or serve guests (1).</summary>
    public void SelectNextBuilding(bool _isFront, int _type)
    {
        var kind = BuildingObjects.Where(building => _type switch
        {
            0 => building.goWork is BuildingWorkProduct4,
            1 => building.goWork is BuildingWorkServiceBase && building.data?.level <= UserHelper.GetRank(),
            _ => false,
        }).ToList();
        int at = kind.FindIndex(building => building == objectSelected.Value);
        if (at < 0 || kind.Count < 2) return;
        var next = kind[(at + (_isFront ? 1 : kind.Count - 1)) % kind.Count];
        UIPageInput.mouse_clicked_object = next;
        BuildingSelect(next);
    }
}
