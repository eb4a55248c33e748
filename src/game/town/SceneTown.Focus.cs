using System.Numerics;
using Engine;

namespace TOWN;

// Showing the player a place, with the camera or with the marker. What is not there is passed over.
public partial class SceneTown
{
    const float GlideSeconds = .3f;
    /// <summary>Of the marker over what it points at.</summary>
    public const float MarkerHeight = 2.66f;

    /// <summary>The marker; any input hides it.</summary>
    public SceneObject focus = null!;
    /// <summary>The ids of the building and the parcel that the marker points at.</summary>
    [Runtime] public int focus_build_id, focus_land_index = -1;

    public void Focus(Selectable? target)
    {
        if (target == null) return;
        camera.Sleep();
        camera.MoveTo2(target.Object.WorldPosition, GlideSeconds);
    }

    public void Focus(Vector3 point, float offset_y = MarkerHeight)
    {
        focus.WorldPosition = point + Vector3.UnitY * offset_y;
        focus.Active = true;
    }

    bool Mark(Selectable? target, float height)
    {
        if (target != null) Focus(target.Object.WorldPosition, height);
        return target != null;
    }

    public void FocusLand(int id, float offset_y = MarkerHeight)
    {
        if (Mark(FindLand(id), offset_y)) focus_land_index = id;
    }

    public void FocusBuild(int id, float offset_y = MarkerHeight)
    {
        if (Mark(FindBuilding(id), offset_y)) focus_build_id = id;
    }

    public void FocusBuildIndex(long index)
    {
        if (FindBuilding(index) is { } building && Mark(building, MarkerHeight)) focus_build_id = building.ID;
    }

    public void FocusBuildingIndex(long index) => Mark(FindBuilding(index), MarkerHeight);
    public void FocusDecoIndex(int index) => Mark(FindDecoIndex(index), MarkerHeight);

    public void FocusGround(int id)
    {
        const float BubbleHeight = 1.6f;
        if (FindGround(id) is not { } parcel) return;
        // The tick of a cleared parcel stays readable under the arrow.
        bool hasBubble = SceneTownWidget.Instance.Contains(parcel.Object);
        Focus((parcel.Object.FindDeep("Dummy_mark") ?? parcel.Object).WorldPosition, hasBubble ? BubbleHeight : 0);
        camera.Sleep();
    }

    public void Unfocus() => (focus.Active, focus_build_id) = (false, 0);

    public void FocusAirport()
    {
        if (camMoveToCenter) Focus(FindBuilding(BuildingIds.Airport));
    }

    public void FocusMine()
    {
        if (FindBuilding(BuildingIds.Mine) is not { } mine) UIToast.Message(Localization.Get("877 There is no mine in this town."));
        else if (camMoveToCenter) Focus(mine);
    }

    /// <summary>Glides to the ground behind a building, which brings it into the middle, and gives that point.</summary>
    public Vector3 GlideTo(BuildingBase building, bool forced = false)
    {
        const float Speed = 15, Behind = 8;     // a hill further away is another place
        var foot = building.Object.WorldPosition;
        var target = Physics.Cast(new(foot, camera.GetCameraDirection()), out var hit, gridMask) && Vector3.Distance(foot, hit.Point) < Behind ? hit.Point : foot;
        camera.MoveTo(target, Speed, forced);
        return target;
    }
}
