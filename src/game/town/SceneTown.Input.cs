using System.Numerics;
using Engine;
using R3;

namespace TOWN;

// The frame's input goes to the HUD page first, and to the camera when the page leaves it.
public partial class SceneTown
{
    const float EdgeReach = 50, EdgeBand = 150;

    /// <summary>Pixels that a touch must move before it is a drag.</summary>
    public float drag_sensitivity = 20;

    /// <summary>Off while the story or a popup wants the town to lie still.</summary>
    [Runtime] public bool input_update = true;
    /// <summary>The back key works although <see cref="input_update"/> is off.</summary>
    [Runtime] public bool force_esc;
    /// <summary>Either keeps the HUD from coming and going by itself; the second also locks the back key.</summary>
    [Runtime] public bool lock_selection, tutorialEscLock;
    /// <summary>The back key is ignored until this <see cref="Time.Now"/>.</summary>
    [Runtime] public double EscLockTime;

    [Runtime] public bool Dragged, Scaled, bInTouch, bInUI;
    [Runtime] public float ClickAfter;
    [Runtime] public Vector3 mousePosOld, mousePosLast;

    /// <summary>Brings back a HUD that has hidden itself.</summary>
    public readonly Subject<int> ui_on = new();

    /// <summary>It has hidden itself, and returns when something moves.</summary>
    public bool HudRests { get; private set; }

    readonly Subject<int> ui_off = new();
    Vector2 _mouse;

    bool HudIsFree => !lock_selection && !tutorialEscLock && UIPageManager.Instance != null;

    void ListenForInput()
    {
        BackKey.Locks.Add(IsEscLocked);
        Pointer.PickedInTown = at => this != null ? PickedAt(at) : null;
        ui_on.Subscribe(_ => HudRests = false).AddTo(this);
        ui_off.Debounce(TimeSpan.FromSeconds(TownGlobalSetting.Instance.town.ui_auto_hide_time)).Subscribe(_ => HideHud()).AddTo(this);
    }

    // While the HUD rests, the key only brings it back.
    bool IsEscLocked() => done && (tutorialEscLock || Time.Now < EscLockTime || !input_update && !force_esc
        || HudRests && !UIPopupRoot.Instance.IsOpen());

    void HideHud()
    {
        if (!HudIsFree || !owner || UIPopupRoot.Instance.IsOpen() || UIPageManager.Instance.Current != default_page) return;
        UIPageManager.Instance.Open(-1);
        HudRests = true;
    }

    // A mouse that moves is on its way to a button: the HUD must not leave, or must be back before it arrives.
    void NoticeActivity()
    {
        bool moved = Input.Mouse != _mouse || Input.Wheel != 0;
        _mouse = Input.Mouse;
        if (Input.AnyHeld || moved) ui_off.OnNext(0);
        if ((moved || Input.AnyDown) && HudRests) ui_on.OnNext(0);
        if (Input.AnyDown && focus.Active) Unfocus();
    }

    void UpdateInput()
    {
        if (!input_update || Pointer.IgnoreAll || UIPopupRoot.Instance.IsOpen())
        {
            // Else the click that closes a window, or ends a scene, would be the release of a press from before it came.
            UIPageManager.Instance.Reset();
            return;
        }
        bool point_on_ui = IsOverUI() || Pointer.Town.IsOverAny;
        // Whose a drag is, its press has said: when the camera first hears of it, a quick hand may be over a button, or have left the one it holds.
        if (InputControl.GetButtonDown(0)) bInUI = point_on_ui;
        if (!UIPageManager.Instance.Tick(point_on_ui)) UpdateCamera(bInUI);
    }

    public bool IsOverUI() => CommonUtility.IsOverUI();

    /// <summary>The pointer in pixels.</summary>
    public Vector3 GetPosition() => InputControl.GetPosition();

    /// <summary>From the town's camera through the pointer.</summary>
    public Ray PointerRay => camera.Value.RayAt(GetPosition().AsVector2());

    public void UpdateCamera() => UpdateCamera(IsOverUI());

    public void UpdateCamera(bool point_on_ui)
    {
        if (!InputControl.GetButton(0) || Scaled)
        {
            Scaled |= Input.Touches.Count > 1;
            bInTouch = false;
        }
        else if (bInTouch && !InputControl.GetButtonDown(0)) FollowTouch();
        else
        {
            bInUI = point_on_ui;
            if (bInUI) return;
            camera.Press();
            BeginTouch();
            ui_on.OnNext(0);
        }
        if (Input.Touches.Count == 0) Scaled = false;
        if (SceneTownCamera.IsTurnBegun) camera.Press();
        if (!camera.control_update || camera.tween_moving) return;
        camera.UpdateScale();
        camera.UpdateRotation();
        if (!Scaled) camera.UpdatePosition();
    }

    void BeginTouch()
    {
        ClickAfter = 0;
        bTemporarySelect = Dragged = false;
        mousePosOld = mousePosLast = GetPosition();
        bInTouch = true;
    }

    void FollowTouch()
    {
        if (Vector3.Distance(GetPosition(), mousePosLast) <= (Dragged ? .01f : drag_sensitivity)) return;
        Dragged = true;
        mousePosLast = GetPosition();
    }

    /// <summary>Takes the touch that is under way for one that began on this object.</summary>
    public void DragMode(Selectable target)
    {
        BeginTouch();
        UIPageInput.mouse_clicked_object = target;
    }

    public bool IsMouseEdgeOver() => EdgeDepth(EdgeReach) != default;

    /// <summary>Scrolls towards the edges of the window that the pointer is near; the nearer the faster, if asked.</summary>
    public void EdgeCameraMove(bool _isRangeSpeed)
    {
        var depth = EdgeDepth(EdgeBand);
        var push = _isRangeSpeed ? depth * Vector2.Abs(depth) / EdgeBand : new(MathF.Sign(depth.X), MathF.Sign(depth.Y));
        camera.Shift(push * float.Lerp(10, 20, camera.Zoom) * Time.Step);
    }

    /// <summary>How far the pointer is inside a band along the window's edges; negative to the left and below.</summary>
    Vector2 EdgeDepth(float band)
    {
        var pointer = Vector2.Clamp(GetPosition().AsVector2(), default, Screen.Size);
        return pointer - Vector2.Clamp(pointer, new(band + .01f), Screen.Size - new Vector2(band + .01f));
    }
}
