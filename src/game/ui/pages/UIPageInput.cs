using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A page through which the player touches the town. The press is shared, so that it outlives a change of pages.</summary>
public class UIPageInput : UIPageBase
{
    protected const float LongPressSeconds = .5f;

    /// <summary>A press that began on the town is held; it has become a drag; it has been handled as a long press.</summary>
    public static bool in_touch, dragged, temporary_select;
    /// <summary>The last press began over the interface.</summary>
    public static bool on_ui;
    /// <summary>Seconds that the press has stayed in place.</summary>
    public static float click_after;
    /// <summary>Where the press began, and where its last drag step ended.</summary>
    public static Vector3 mouse_position_old, mouse_position_last;
    /// <summary>What was under the pointer when the press began.</summary>
    public static Selectable? mouse_clicked_object;

    public static bool AnyDown => in_touch || dragged;
    public static Selectable? MouseClickedObject { get => mouse_clicked_object; set => mouse_clicked_object = value; }

    public uint pickMask = Layers.Mask("Default", "Building", "Overlay", "Guest", "Land"), gridMask = Layers.Mask("Land");
    /// <summary>Pixels that a press must move before it is a drag.</summary>
    public float drag_sensitivity = 20;
    public Sprite? camera_reset_sprite;
    /// <summary>One for each group of buildings of the town's settings, in their order.</summary>
    public UIWidgetFlatMode[] building_layer_modes = [];

    bool toggle_camera_reset = true;

    public GridMesh Grid_Mesh => SceneTownGrid.Instance.mesh;

    protected static SceneTownCamera View => SceneTown.Instance.camera;
    static List<TownGlobalSetting.BUILDING_DATA.ITEM> Groups => TownGlobalSetting.Instance.building_data.items;

    public override void Open()
    {
        base.Open();
        SetCameraResetSprite();
        if (SceneTown.Instance == null) return;
        View.rotaion.update = true;
        for (int i = 0; i < building_layer_modes.Length; i++) CheckBuildingLayerButton(i);
    }

    public override void Close()
    {
        base.Close();
        if (SceneTown.Instance != null) RestoreBuildingLayers();
    }

    public override void Reset() => in_touch = dragged = false;

    /// <summary>Follows a press on the town from its beginning to its end, which each page takes in its own way.</summary>
    public override bool Tick(bool point_on_ui)
    {
        if (InputControl.GetButton(0))
        {
            bool begins = InputControl.GetButtonDown(0);
            if (in_touch && !begins) return Hold();
            // What went down on a button or a popup stays with the interface, wherever it slides and also when that has gone.
            return !BeginPress(point_on_ui || !begins) || Press();
        }
        if (!in_touch) return false;
        in_touch = false;
        // Two fingers are a pinch; none means that the release went by, or that another window took the focus.
        bool taken = Input.Touches.Count == 1 && Release();
        Reset();
        return taken;
    }

    // True keeps the camera still.
    protected virtual bool Press() => true;
    protected virtual bool Hold() => false;
    protected virtual bool Release() => false;

    /// <summary>Takes the pointer that has gone down for a new press, unless it is on the interface.</summary>
    protected static bool BeginPress(bool point_on_ui)
    {
        on_ui = point_on_ui;
        in_touch = !on_ui;
        if (on_ui) return false;
        dragged = false;
        temporary_select = false;
        click_after = 0;
        mouse_position_old = mouse_position_last = InputControl.GetPosition();
        return true;
    }

    /// <summary>Whether the held press has made a drag step in this frame.</summary>
    protected bool FollowPress()
    {
        var pointer = InputControl.GetPosition();
        if (Vector3.Distance(pointer, mouse_position_last) <= (dragged ? .01f : drag_sensitivity)) return false;
        dragged = true;
        mouse_position_last = pointer;
        return true;
    }

    /// <summary>Says so when this cannot be picked up, or not yet; the press is then used up.</summary>
    protected static bool RefusesLongPress(Selectable pressed)
    {
        int level = TownGlobalSetting.Instance.town.edit_mode_rank;
        if (pressed.LongPress && UserHelper.GetRank() >= level) return false;
        // Nobody means to carry the ground away: he has pressed beside something.
        if (pressed is not Land) UIToast.Message(pressed.LongPress ? Localization.Format("423 Editing opens at level {0}.", level)
            : Localization.Get("394 This cannot be moved."), pressed.Object);
        return temporary_select = true;
    }

    /// <summary>Lays a group of buildings flat, or stands it up again; the button's name ends in the group's number.</summary>
    public virtual void OnSwitchBuildingLayer(SceneObject btn)
    {
        int index = StringUtility.GetIndex(btn.Name);
        ShowGroup(Groups[index], !IsStanding(Groups[index]));
        CheckBuildingLayerButton(index);
    }

    public void CheckBuildingLayerButton(int index)
    {
        if (index < building_layer_modes.Length) building_layer_modes[index].OnCkeck(IsStanding(Groups[index]));
    }

    public void RestoreBuildingLayers() => Groups.ForEach(static group => ShowGroup(group, true));

    static bool IsStanding(TownGlobalSetting.BUILDING_DATA.ITEM group) => View.Value.LayerCullingIncludes(1u << group.building_layer);

    static void ShowGroup(TownGlobalSetting.BUILDING_DATA.ITEM group, bool standing)
    {
        View.Value.LayerCullingToggle(1u << group.building_layer, standing);
        View.Value.LayerCullingToggle(1u << group.building_flat_layer, !standing);
    }

    /// <summary>What lies flat cannot be picked.</summary>
    public uint GetPickLayerMask()
    {
        uint mask = pickMask;
        foreach (var group in Groups) mask = IsStanding(group) ? mask | 1u << group.building_layer : mask & ~(1u << group.building_layer);
        return mask;
    }

    public Selectable? Raycast(Ray ray, uint layerMask, out Vector3 point)
    {
        bool found = Physics.Cast(ray, out var hit, layerMask);
        point = hit.Point;
        return found ? SceneTown.Instance.BuildingFromObject(hit.Object) : null;
    }

    public bool GetGridPositionByInput(out Vector3 point)
    {
        bool found = Physics.Cast(SceneTown.Instance.PointerRay, out var hit, gridMask);
        point = found ? hit.Point : default;
        return found;
    }

    public bool IsOverUI() => CommonUtility.IsOverUI();
    public bool IsMouseEdgeOver() => SceneTown.Instance.IsMouseEdgeOver();

    /// <summary>Scrolls the view while the pointer is at an edge of the window.</summary>
    public bool CameraMoveByEdge()
    {
        if (!IsMouseEdgeOver()) return false;
        SceneTown.Instance.EdgeCameraMove(false);
        return true;
    }

    /// <summary>The turn that looks down steeply along the grid.</summary>
    protected static Vector2 FromAbove => new(View.rotaion.range.X, View.rotaion.range.W);

    protected static void TurnTo(Vector2 turn)
    {
        View.rotaion.value = turn;
        View.rotaion.dirty = true;
        View.UpdateRotation();
    }

    /// <summary>Looks down steeply along the grid and from the usual side, in turn.</summary>
    public void ResetCameraRotation()
    {
        View.Sleep();
        TurnTo(toggle_camera_reset ? FromAbove : default);
    }

    /// <summary>The button for the angle never leads to where the view is already, whoever has turned it there.</summary>
    protected override void LateUpdate()
    {
        if (SceneTown.Instance == null || !isCurrent()) return;
        var turn = View.rotaion.value;
        bool leadsAbove = turn != FromAbove && (turn == default || toggle_camera_reset);
        if (leadsAbove == toggle_camera_reset) return;
        toggle_camera_reset = leadsAbove;
        SetCameraResetSprite();
    }

    public void SetCameraResetSprite() => UIAtlasManager.Instance.Set(camera_reset_sprite, toggle_camera_reset ? "icon_reset2" : "icon_reset1");
}

/// <summary>The check mark of a button with two states.</summary>
public class UIWidgetFlatMode : Component
{
    public Widget icon = null!;

    public void OnCkeck(bool value) => icon.Alpha = value ? 1 : 0;
}
