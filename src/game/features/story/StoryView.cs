using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The measures in which scripts are written: zoom levels, and places whose height counts from the ground.
/// </summary>
public static class StoryView
{
    /// <summary>
    /// Two people who talk, a corner of the town, the view of ordinary play, and one from the clouds.
    /// </summary>
    public const float Faces = -15, Close = -20, Usual = -30, Far = -50;

    // Units of distance for one of zoom. Beyond the close view it grows faster, so that the usual one shows a parcel.
    const float NearPace = .9f, FarPace = 3.4f, CloseDistance = Close * NearPace;

    static SceneTownCamera Camera => SceneTown.Instance.camera;

    /// <summary>Where the camera stands behind its root at a zoom.</summary>
    public static float Distance(float zoom) =>
        zoom >= Close ? zoom * NearPace : CloseDistance + (zoom - Close) * FarPace;

    static float ZoomAt(float distance) =>
        distance >= CloseDistance ? distance / NearPace : Close + (distance - CloseDistance) / FarPace;

    public static Tweener ZoomIn(float zoom, float seconds)
    {
        Camera.child.KillTweens();
        return Camera.child.MoveLocalTo(new(0, 0, Distance(zoom)), seconds, Axes.Z).Eased(Ease.Linear);
    }

    public static Tweener ZoomAtSpeed(float zoom, float speed) =>
        ZoomIn(zoom, MathF.Abs(zoom - ZoomAt(Camera.child.Position.Z)) / speed);

    /// <summary>The point in the world that lies y over the ground, or over the sea, at x and z.</summary>
    public static Vector3 OnGround(Vector3 point) =>
        point with { Y = point.Y + SceneTown.Instance.grid.Map.HeightAt(point) };
}
