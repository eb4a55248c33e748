using System.Numerics;
using Engine;
using R3;
using USER;
using static TOWN.UIPageStore;

namespace TOWN;

/// <summary>What the pages share on which a building is in the hand: dragging it, turning it, and the view and the hour to work by.</summary>
public abstract class UIPagePlacing : UIPageInput
{
    /// <summary>Shown while the view may be turned.</summary>
    public SceneObject camera_lock = null!;
    /// <summary>One for each of <see cref="TIME_OF_DAY.hours"/>; at most one is shown.</summary>
    public SceneObject[] time_hours = [];

    /// <summary>Puts down what is in the hand; so does Space.</summary>
    public SceneObject ok_button = null!;
    /// <summary>The handle that floats below the building in the hand. It moves it as a grip on the building itself does.</summary>
    public Engine.Widget? grip;

    /// <summary>Copies by building id, for the log that goes out when the page closes.</summary>
    protected readonly Dictionary<int, int> stack_log_data = [];
    protected Vector2 current_position;

    /// <summary>How the town is looked at outside these pages, which often look from above.</summary>
    static Vector2 _townTurn;

    /// <summary>From the pressed point to the building, so that it keeps its grip.</summary>
    Vector3 first_pick_offset;
    bool _open;
    /// <summary>The last turn, and the point about which it went. About its own middle, an oblong building would wander off.</summary>
    (Building? Building, Vector2 Tile, Vector3 Middle) _turned;

    protected static SceneTown Town => SceneTown.Instance;
    protected static Building? Selected => SceneTown.objectSelected.Value as Building;

    /// <summary>The building in the hand; of several, the one that the others follow.</summary>
    protected abstract Building? Held { get; }
    protected abstract string LogType { get; }
    protected virtual CAMERA_SETTING KeptView => camera_setting;
    protected virtual TIME_OF_DAY KeptHour => time_of_day;

    /// <summary>The press began on bare ground, or on a floor, which is ground to whatever can stand on it.</summary>
    protected bool PressedGround => mouse_clicked_object == null
        || mouse_clicked_object is Building { TileLayer: var layer } && Held != null && layer > Held.TileLayer;

    /// <summary>What stands on a beach is turned as its parcel prescribes.</summary>
    protected virtual bool TurnsWithLand => true;

    /// <summary>All that is in the hand.</summary>
    protected virtual IReadOnlyList<Building> Load => Held != null ? [Held] : [];

    protected bool HoldsSomething => Load.Any(building => building.goWork != null && building.goWork.HoldsSomething);

    protected virtual bool Holds(Selectable? target) => target != null && target == Held;
    /// <summary>A press on something else than what is held has ended where it began.</summary>
    protected abstract void Tapped();
    /// <summary>The same on what is held.</summary>
    protected virtual void TappedHeld() { }
    /// <summary>A press has stayed on something for another frame.</summary>
    protected virtual void Rest(Selectable pressed) { }
    /// <summary>The town's selection is no longer what the page holds.</summary>
    protected abstract void FollowSelection();
    /// <summary>What is held has come to another tile or has been turned.</summary>
    protected abstract void Moved();
    public abstract void ButtonSetting();
    public abstract void OnOk();
    public abstract void OnCancel();

    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.TOWNRANK_POPUP_CLOSE, GameEvent.BEHAVIOUR.RANK_UP)
        .Where(_ => _open).Subscribe(_ => OnCancel()).AddTo(this);

    public override void Open()
    {
        base.Open();
        _open = Town.EditMode = true;
        if (View.rotaion.value != FromAbove) _townTurn = View.rotaion.value;
        View.SetActiveEditCamera(true);
        KeptHour.StopClock();
        // A long press has opened the page: the view must not jump away under it.
        if (in_touch) KeptView.Capture();
        Apply();
        View.UpdateRotation();
        if (in_touch && Selected != null) Grip(Selected);
    }

    public override void Close()
    {
        base.Close();
        if (!_open) return;
        _open = false;
        if (Town == null) return;
        KeptView.Capture();
        if (View.rotaion.value == FromAbove) TurnTo(_townTurn);
        SceneTownTimeOfDay.Instance.run = KeptHour.old_run;
        SceneTownTimeOfDay.value = KeptHour.old_value;
        View.rotaion.update = View.control_update = true;
        View.SetActiveEditCamera(false);
        Town.ExitEditMode();
        HideOverlays();
        if (Selected != null && !Selected.OnceLanded) Town.BuildingDelete(Selected, false, false, false);
        SceneTown.BuildingLandUnselect();
        BuildingHelper.CheckBuildingNeighbor();
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_UPDATE_COUNT_STATE, count: 1);
        SendLog();
    }

    /// <summary>For a building that a window has put into the hand: the view is that of the last time, and may end before it.</summary>
    protected static void BringIntoSight(Building building)
    {
        const float Margin = .2f, Seconds = .4f;
        var place = building.Object.WorldPosition;
        var sight = new Rect(0, 0, Screen.Width, Screen.Height).Grow(-Margin * Screen.Height);
        if (!sight.Contains(View.Value.ToScreen(place).AsVector2())) View.MoveTo2(place, Seconds);
    }

    void SendLog()
    {
        if (stack_log_data.Count == 0) return;
        LogEvent.GetGameLogItem().AddString("type", LogType).AddString("data", System.Text.Json.JsonSerializer.Serialize(stack_log_data))
            .AddString("town", SceneTown.map_id == 0 ? "USER_Town2" : "USER_Town3").AddTimeStamp().Send(false);
        stack_log_data.Clear();
    }

    public override void Esc()
    {
        OnCancel();
        base.Esc();
    }

    // Not in Tick: lessons keep the town's input from the page, and leave its button free.
    protected override void Update()
    {
        if (!_open || Held == null || !Input.WentDown(Key.Space)) return;
        Pointer.Click(ok_button.Get<Engine.Widget>()!);
        if (Held == null) Reset();      // a press that still holds what stands now neither picks it up again nor drags the view
    }

    public override bool Tick(bool point_on_ui)
    {
        if (User.current.own) return base.Tick(point_on_ui);
        UIPageManager.Instance.Default();
        return false;
    }

    protected override bool Hold()
    {
        bool carrying = Holds(mouse_clicked_object);
        if (FollowPress() && carrying) CarryToPointer();
        if (!dragged && !temporary_select && mouse_clicked_object != null) Rest(mouse_clicked_object);
        return carrying;
    }

    protected override bool Press()
    {
        mouse_clicked_object = BuildingUnderPointer();
        if (!Holds(mouse_clicked_object)) return false;
        Grip(Held!);
        return true;
    }

    protected override bool Release()
    {
        bool tap = !dragged && !temporary_select && !Pointer.IsEcho;
        bool carried = Holds(mouse_clicked_object);
        if (tap && carried) TappedHeld();
        else if (tap) Tapped();
        return carried;
    }

    // What is in the hand comes first, and so do the tiles under it.
    BuildingBase? BuildingUnderPointer()
    {
        if (Held != null && grip != null && grip.Canvas!.PixelsOf(grip).Contains(InputControl.GetPosition().AsVector2())) return Held;
        if (Raycast(Town.PointerRay, 1u << Layers.Overlay, out _) is BuildingBase lifted) return lifted;
        if (GetGridPositionByInput(out var ground))
        {
            var tile = new Vector2(ground.X, ground.Z) - Town.grid.TransformPoint2;
            foreach (var held in Load)
                if (Vector2.Clamp(tile, held.tilePos, held.tilePos + held.TileSize) == tile) return held;
        }
        return Raycast(Town.PointerRay, GetPickLayerMask() & ~(1u << Layers.Guest), out _) as BuildingBase;
    }

    void Grip(Building building)
    {
        first_pick_offset = GetGridPositionByInput(out var point) ? (building.Object.WorldPosition - point) with { Y = 0 } : default;
        View.Sleep();
    }

    void CarryToPointer()
    {
        if (GetGridPositionByInput(out var point)) CarryTo(View.ClampPosition(point) + first_pick_offset);
    }

    protected void PutAtPointer()
    {
        if (Held != null && GetGridPositionByInput(out var point)) CarryTo(point);
    }

    void CarryTo(Vector3 target)
    {
        SnapPosition(ref target);
        Held!.Placement.Move(Held, target, true);
        if (TurnsWithLand) RotateByLand(Held);
    }

    protected override void LateUpdate()
    {
        base.LateUpdate();
        if (!_open || Town == null) return;
        if (Selected != Held) FollowSelection();
        if (Held == null) return;
        if (dragged && Holds(mouse_clicked_object) && !IsOverUI() && CameraMoveByEdge()) CarryToPointer();
        if (Held.tilePos != current_position) Refresh();
    }

    protected void Refresh()
    {
        current_position = Held!.tilePos;
        Moved();
        ButtonSetting();
        if (Load.Any(held => held.goWork is BuildingWorkWall or BuildingWorkRoad))
            BuildingHelper.CheckBuildingNeighborByPosition();
    }

    /// <summary>Keeps a long piece, or one that others follow, on its kind of side while it is dragged.</summary>
    public void SnapPosition(ref Vector3 position)
    {
        if (Held == null || Held.data is not { grid_mode: false } data || data.x * data.y * Load.Count < 2) return;
        var (edges, inGrid) = (Town.grid_edge, Town.grid.InverseTransformPoint(position));
        var side = Town.grid.TransformPoint2 + (edges.IsColumnOn(Held) ? edges.SanpColumnEdge(inGrid) : edges.SanpRowEdge(inGrid));
        position = new(side.X, position.Y, side.Y);
    }

    /// <summary>What stands on a beach faces the way that its parcel prescribes.</summary>
    public static void RotateByLand(Building building)
    {
        if (building.data is not { restrict_move: true, grid_mode: true }) return;
        foreach (var (x, y) in new Footprint(building.tilePos, building.TileSize))
        {
            int parcel = building.Placement.GetLand(x, y);
            var row = GameDatabase.Instance.lands.Find(land => land.type == SceneTown.map_id && land.id == parcel);
            if (row is not { direction: >= 0 }) continue;
            if (building.direction != (Building.DIRECTION)row.direction)
                Reseat(building, building.Placement.SetDirection(building, (Building.DIRECTION)row.direction), false);
            return;
        }
    }

    protected virtual bool CanRotate(Building building) => building.data is { direction: > 0, restrict_move: false };

    public virtual void OnRotate()
    {
        if (Held == null) return;
        if (_turned.Building != Held || _turned.Tile != Held.tilePos) _turned.Middle = Held.Object.WorldPosition;
        Held.Object.WorldPosition = _turned.Middle;
        Reseat(Held, Held.Placement.NextDirection(Held), true);
        (_turned.Building, _turned.Tile) = (Held, Held.tilePos);
        Refresh();
    }

    static void Reseat(Building building, BuildingTransform placement, bool animate) =>
        placement.MoveTile(building, building.tilePos.X, building.tilePos.Y, animate).UpdateDirection(building, animate);

    /// <summary>Shows the squares under a building, and the ground on which it may stand.</summary>
    protected void ShowOverlays(Building building)
    {
        SceneTownGrid.Instance.Unregister();
        foreach (var held in Load) SceneTownGrid.Instance.Register(held);
        Grid_Mesh.Open((KZMArea)building.TileArea);
        Object.GetWidgetHelper().SetText("txt_name", building.data!.name);
    }

    protected void HideOverlays()
    {
        SceneTownGrid.Instance.Unregister();
        Grid_Mesh.Close();
    }

    protected static void Leave()
    {
        Town.ExitEditMode();
        UIPageManager.Instance.Default();
    }

    /// <summary>The button stays pressable, so that a press can be told why nothing happens.</summary>
    protected static void Buttonable(SceneObject button, bool enable)
    {
        foreach (var sprite in button.GetAllBelow<Sprite>()) sprite.Grey = !enable;
        foreach (var label in button.GetAllBelow<Label>()) label.Alpha = enable ? 1 : .55f;
    }

    /// <summary>Over the buttons, where it does not hide the building.</summary>
    protected static void Say(string key) => Tell(Localization.Get(key));
    protected static void SayWhyNot(Building building) => Tell(PlacingRefusal.Of(building));
    static void Tell(string text) => UIToast.Message(text, new Vector3(0, -175, 0));

    /// <summary>Takes the offer of the dialog for missing goods. Unlike its usual answer, this fills the barn.</summary>
    public void OnBuySpecialMaterial()
    {
        var dialog = UIPopupRoot.Instance.Find(UIPopupBuyProduct.Popup)!.Get<UIPopupBuyProduct>()!;
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, dialog.value) || dialog.id == 0) return;
        var goods = dialog.Lacking;
        if (User.me.info.GetSiloCapacity() < User.me.barn.GetCount() + goods.Sum(item => item.count))
        {
            UIToast.Message(Localization.Get("374 The barn is full."));
            return;
        }
        Cash.Spend(dialog.value, "부족한 상품 구매", dialog.id, this);
        foreach (var item in goods) AssetHelper.AddCount(item.id, item.count);
        GameEvent.Publish(GameEvent.BEHAVIOUR.STORAGE_UPDATE);
        dialog.OnClose(unSelect: false);
    }

    /// <summary>Puts the view and the hour that the edit pages share into effect.</summary>
    public void Apply()
    {
        camera_lock.Active = View.rotaion.update = !KeptView.@lock;
        KeptView.Restore();
        KeptHour.Show(time_hours);
    }

    public void OnCameraLock()
    {
        KeptView.@lock = !KeptView.@lock;
        KeepView();
    }

    public void OnCameraReset()
    {
        ResetCameraRotation();
        KeepView();
    }

    public void OnChangeTimeHour(SceneObject btn)
    {
        KeptHour.Choose(StringUtility.GetIndex(btn.Name));
        KeepView();
    }

    void KeepView()
    {
        // The buttons can still be pressed while the page fades.
        if (!_open) return;
        KeptView.Capture();
        Apply();
    }
}
