using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>
/// The view of the town. Its root glides over the ground and turns; the cameras sit behind it at the distance of the zoom. The ground
/// stays under the pointer that drags it, and under the pointer that the wheel zooms towards.
/// </summary>
[Record]
public class SceneTownCamera
{
    // The right one too: few laptops have a middle button.
    static readonly int[] TurnButtons = [1, 2];
    public static bool IsTurnBegun => Array.Exists(TurnButtons, Input.ButtonDown);

    // The share of a wheel step that is made in one frame, and of the last frame's drag in the speed that is let go.
    const float ZoomEase = .25f, DragMemory = .5f;
    const float Rest = .002f;
    // A held key is worth so many pixels of dragging or pinching a frame.
    const float KeyDrag = 12, KeyPinch = 10;
    /// <summary>By this share of its range the camera aims short of what is to show above a popup.</summary>
    const float AimShort = .1f;

    public static readonly Subject<CameraRotationUpdateArg> onCameraRotationUpdate = new();

    public SceneObject root = null!, child = null!, overlay = null!, world_ui = null!;
    /// <summary>The lines on the ground of edit mode.</summary>
    public SceneObject? grid;
    public ROTAION rotaion = new();
    /// <summary>The nearest and the farthest distance.</summary>
    public float stickMinZoom, stickMaxZoom;
    /// <summary>The share of that range for a pixel of pinching.</summary>
    public float perspectiveZoomSpeed = .0001f;
    /// <summary>How quickly a drag that was let go comes to rest.</summary>
    public float moveSpeedDamping = 10;

    /// <summary>A move that code asked for is under way; the player's input waits.</summary>
    [Runtime] public bool tween_moving;
    [Runtime] public TownMap.CAMERA_CLAMP clamp = new();

    Quaternion root_rotation;
    Vector2 mouse_position;
    Vector3 _velocity;
    float _zoomLeft;
    // What stays under the pointer, or between the fingers, until the zoom has come to rest.
    Vector2 _zoomAt;
    int frame;

    [Record]
    public class ROTAION
    {
        /// <summary>Degrees a pixel: turning at the nearest and the farthest zoom, then tilting.</summary>
        public Vector4 factor = Vector4.One;
        /// <summary>The limits of <see cref="value"/>: x to y for the turn, z to w for the tilt.</summary>
        public Vector4 range;
        /// <summary>The player may turn the view.</summary>
        public bool update;
        [Runtime] public bool dirty;
        /// <summary>Turn and tilt in degrees, away from the view that the scene begins with.</summary>
        [Runtime] public Vector2 value;
        [Runtime] public Vector2 mouse_positions;
        [Runtime] public Vector3 right = Vector3.UnitX;
    }

    /// <param name="position">The direction in which the camera looks.</param>
    public readonly record struct CameraRotationUpdateArg(Vector3 position, Vector3 up);

    public Camera Value => child.Get<Camera>()!;
    public Camera Overlay => overlay.Get<Camera>()!;
    public Camera WorldUI => world_ui.Get<Camera>()!;
    public CameraPostProcessing post_processing => child.Get<CameraPostProcessing>()!;
    public SceneObject Root => root;
    public SceneObject Child => child;

    /// <summary>0 at the nearest, 1 at the farthest.</summary>
    public float Zoom => Math.Clamp(ZoomRatio(), 0, 1);
    public float ZoomAbsolute => MathF.Abs(child.Position.Z);

    /// <summary>The player's input moves the view.</summary>
    [Runtime]
    public bool control_update
    {
        get;
        set
        {
            field = value;
            Sleep();
        }
    } = true;

    static Vector2 Pointer => InputControl.GetPosition().AsVector2();

    public void Initialize()
    {
        root_rotation = root.Rotation;
        rotaion.right = root.Right;
        AdjustZoom(0);
        clamp = TownMap.Instance?.GetCameraClamp(SceneTown.map_id) ?? clamp;
    }

    /// <summary>A drag begins here.</summary>
    public void Press()
    {
        mouse_position = Pointer;
        rotaion.mouse_positions = Input.Mouse;
        _velocity = default;
    }

    /// <summary>Ends every movement.</summary>
    public void Sleep()
    {
        root.KillTweens();
        tween_moving = false;
        _zoomLeft = 0;
        Press();
    }

    public float ZoomRatio() => (ZoomAbsolute - stickMinZoom) / (stickMaxZoom - stickMinZoom);

    /// <summary>What the wheel, two fingers or the keys ask for in this frame; positive moves away.</summary>
    public float ZoomDelta() => -((Engine.Pointer.OverWidget ? 0 : Input.Pinch) + KeyZoom * KeyPinch) * perspectiveZoomSpeed;

    static float KeyZoom => KeyAxis(Key.Minus, Key.Plus);

    /// <summary>-1, 0 or 1. The keys are the town's while nothing is typed and no window is open.</summary>
    static float KeyAxis(Key less, Key more)
    {
        float axis = (Input.Held(more) ? 1 : 0) - (Input.Held(less) ? 1 : 0);
        return axis != 0 && Engine.Pointer.ReachesTown(Screen.Size / 2) ? axis : 0;
    }

    public void AdjustZoom(float delta) => SetZoom(-float.Lerp(stickMinZoom, stickMaxZoom, Math.Clamp(ZoomRatio() + delta, 0, 1)));

    /// <summary>The distance as a negative number; it may lie beyond what the player can reach.</summary>
    public void SetZoom(float value) => child.Position = new(0, 0, value);

    public void UpdateScale()
    {
        _zoomLeft += ZoomDelta();
        if (KeyZoom != 0) _zoomAt = Screen.Size / 2;
        else if (Input.Pinch != 0) _zoomAt = Input.Touches is [var one, var other] ? (one.Position + other.Position) / 2 : Pointer;
        if (_zoomLeft == 0) return;
        float step = MathF.Abs(_zoomLeft) < Rest ? _zoomLeft : _zoomLeft * ZoomEase;
        _zoomLeft -= step;
        var before = GroundAt(_zoomAt);
        AdjustZoom(step);
        MoveBy(before - GroundAt(_zoomAt));
    }

    public void UpdateRotation()
    {
        var (delta, factor, range) = (rotaion.update ? TurnDelta() : default, rotaion.factor, rotaion.range);
        var turned = rotaion.value + delta * new Vector2(float.Lerp(factor.X, factor.Y, Zoom), -float.Lerp(factor.Z, factor.W, Zoom));
        rotaion.value = Vector2.Clamp(turned, new(range.X, range.Z), new(range.Y, range.W));
        root.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(rotaion.value.X))
            * Quaternion.CreateFromAxisAngle(rotaion.right, float.DegreesToRadians(rotaion.value.Y)) * root_rotation;
        if (rotaion.dirty || delta != default) onCameraRotationUpdate.OnNext(GetCameraRotationUpdateArg());
        rotaion.dirty = false;
    }

    Vector2 TurnDelta()
    {
        if (Input.Touches is [var one, var other, ..]) return (one.Delta + other.Delta) / 2;
        var delta = Array.Exists(TurnButtons, Input.ButtonHeld) && !Interrupted ? Input.Mouse - rotaion.mouse_positions : default;
        rotaion.mouse_positions = Input.Mouse;
        return delta;
    }

    public void ResetRotation()
    {
        rotaion.value = default;
        rotaion.dirty = true;
        UpdateRotation();
    }

    // A page or a popup had the input in between: where the pointer went meanwhile is no drag.
    bool Interrupted => Time.Frame - frame > 2;

    public void UpdatePosition()
    {
        if (Interrupted) Press();
        frame = Time.Frame;
        if (InputControl.GetButton(0))
        {
            var drag = GroundAt(mouse_position) - GroundAt(Pointer);
            _velocity = Vector3.Lerp(_velocity, drag, DragMemory);
            MoveBy(drag);
        }
        else if (new Vector2(KeyAxis(Key.Left, Key.Right), KeyAxis(Key.Down, Key.Up)) is var keys && keys != default)
        {
            var middle = Screen.Size / 2;
            _velocity = GroundAt(middle + keys * KeyDrag * Screen.Height / Canvas.Height) - GroundAt(middle);
            MoveBy(_velocity);
        }
        else if (_velocity.Length() > Rest)
        {
            _velocity *= 1 - Math.Clamp(Time.Step * moveSpeedDamping, 0, 1);
            MoveBy(_velocity);
        }
        mouse_position = Pointer;
    }

    /// <summary>Where a pixel meets the level of the ground that the camera looks at.</summary>
    Vector3 GroundAt(Vector2 pixel)
    {
        var ray = Value.RayAt(pixel);
        return ray.At((root.Position.Y - 1 - ray.Origin.Y) / MathF.Min(ray.Direction.Y, -.05f));
    }

    void MoveBy(Vector3 way)
    {
        if (way != default) root.Position = ClampPosition(root.Position + way with { Y = 0 });
    }

    /// <summary>Moves the view by so many tiles to the right and ahead.</summary>
    public void Shift(Vector2 tiles) => MoveBy(root.Right * tiles.X - GetCameraDirection() * tiles.Y);

    /// <summary>Moves the view by shares of the window's width and height.</summary>
    public void AdjustPosition(float xDelta, float zDelta) =>
        MoveBy(GroundAt(Screen.Size * new Vector2(.5f + xDelta, .5f + zDelta)) - GroundAt(Screen.Size / 2));

    public Vector3 ClampPosition(Vector3 position) =>
        new(Math.Clamp(position.X, clamp.x_min, clamp.x_max), position.Y, Math.Clamp(position.Z, clamp.z_min, clamp.z_max));

    /// <summary>Glides to a point; unless forced, at the speed that the settings give.</summary>
    public void MoveTo(Vector3 target, float speed, bool isForce)
    {
        var settings = TownGlobalSetting.Instance.town;
        float distance = Vector3.Distance(target, root.WorldPosition);
        float usual = MathF.Min(distance / settings.camera_tween_speed, settings.camera_tween_duration_max);
        MoveTo2(target, isForce && speed > 0 ? distance / speed : usual);
    }

    /// <summary>Glides to where a popup that reaches the screen's middle leaves the place in sight.</summary>
    public void ShowAbovePopup(Vector3 place) => MoveTo(place + GetCameraDirection() * ZoomAbsolute * AimShort, 0, isForce: false);

    public void MoveTo2(Vector3 target, float duration)
    {
        Sleep();
        if (duration < Time.Step)
        {
            SceneTown.Instance.camera_height.GetHeight(target with { Y = 100 }, out float ground);
            root.Position = target with { Y = ground + SceneTown.Instance.camera_height.above };
            return;
        }
        tween_moving = true;
        root.MoveTo(target, duration, Axes.X | Axes.Z).Eased(Ease.Linear).OnFinished(() => tween_moving = false);
    }

    /// <summary>Level, from the point looked at towards the camera.</summary>
    public Vector3 GetCameraDirection() => Vector3.Normalize(-root.Forward with { Y = 0 });
    public CameraRotationUpdateArg GetCameraRotationUpdateArg() => new(child.Forward, child.Up);
    public Vector3 ScreenToViewportPoint(Vector3 point) => new(point.AsVector2() / Value.Pixels, 0);

    public void SetActiveEditCamera(bool active)
    {
        if (grid != null) grid.Active = active;
    }
}
