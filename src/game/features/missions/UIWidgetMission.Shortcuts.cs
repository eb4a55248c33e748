using System.Collections;
using System.Numerics;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// Taking the player to where a subject is done. The places themselves are in MissionShortcuts.
public partial class UIWidgetMission
{
    /// <summary>As the map of a request: wherever the player is.</summary>
    public const int AnyMap = 999;
    const float CameraSpeed = 15, LongestRay = 9000;

    /// <summary>A request that waits for the other map.</summary>
    public static MissionData.SUBJECT? change_map_shortcuts;

    static SceneTown Town => SceneTown.Instance;

    public static MissionData.SUBJECT WayToGoods(int id) =>
        new() { behaviour = GOODS_OBTAIN, target = id, map = AnyMap };

    /// <summary>Whether there is a place to go to. Only then is the way offered.</summary>
    public static bool Leads(MissionData.SUBJECT s) =>
        Town != null && SceneTown.owner && (MovesFirst(s) || MissionShortcuts.Find(s) != null);

    /// <summary>Clears the screen and asks for the way.</summary>
    public static void Follow(MissionData.SUBJECT s)
    {
        if (!SceneTown.owner)
        {
            UIToast.Message(Localization.Get("701 Not possible in this town."));
            return;
        }
        SceneTown.BuildingLandUnselect();
        UIPopupRoot.Instance.Close();
        UIPageManager.Instance.Default();
        Broker.Publish(s);
    }

    void Shortcuts()
    {
        Broker.Receive<MissionData.SUBJECT>().Subscribe(Execute).AddTo(this);
        GameEvent.onPostLoadComplete.Subscribe(_ => Resume()).AddTo(this);
    }

    static bool MovesFirst(MissionData.SUBJECT s) => s.use_map_move && s.map != AnyMap && s.map != SceneTown.map_id;

    static void Execute(MissionData.SUBJECT s)
    {
        if (MovesFirst(s)) MoveFor(s, s.map);
        else MissionShortcuts.Go(s);
    }

    /// <summary>Loads the other map, if the player agrees, and asks for the way again there.</summary>
    public static void MoveFor(MissionData.SUBJECT s, int map_id)
    {
        // He has just been led here: a request that wants yet another map has nowhere to go.
        if (SceneLoader.Instance.run) return;
        // A shortcut must not open the second map before the player has earned it.
        if (!Maps.IsOpen(map_id))
        {
            UIPopupRoot.Instance.Open("town_map_change");
            return;
        }
        Maps.AskToGo(map_id, () =>
        {
            change_map_shortcuts = s;
            Maps.Go(map_id);
        });
    }

    static void Resume()
    {
        var waiting = change_map_shortcuts;
        change_map_shortcuts = null;
        if (waiting != null && IsOfThisMap(waiting)) Broker.Publish(waiting);
    }

    /// <summary>The ground that lies behind a point as the camera sees it.</summary>
    public static Vector3 GetGridPositionByTarget(Vector3 position) =>
        Physics.Cast(new(position, Town.camera.child.Forward), out var hit, Town.gridMask, LongestRay)
            ? hit.Point : position;

    public static IEnumerator WaitForCameraMoveTo(Vector3 position) => Glide(position, CameraSpeed, forced: false);

    internal static IEnumerator Glide(Vector3 position, float speed, bool forced)
    {
        var camera = Town.camera;
        camera.control_update = false;
        camera.MoveTo(position, speed, forced);
        while (camera.tween_moving) yield return null;
        camera.control_update = true;
    }

    public static IEnumerator WaitForCameraMoveToBuildingIndex(long index)
    {
        if (Town.FindBuilding(index) is { } building)
            yield return WaitForCameraMoveTo(GetGridPositionByTarget(building.Object.WorldPosition));
    }

    public static IEnumerator WaitForCameraMoveToBuilding(int id, Action? done = null)
    {
        if (Town.FindBuilding(id) is not { } building) yield break;
        yield return WaitForCameraMoveToBuildingIndex(building.Index);
        Town.FocusBuild(id);
        done?.Invoke();
    }
}
