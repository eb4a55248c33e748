using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The page on which the player moves, turns and stores what stands in the town.</summary>
public partial class UIPageEditMode : UIPagePlacing
{
    public const int NormalMode = 0, DragGroupMode = 1, ReplaceMode = 2;

    /// <summary>What is seen in each mode.</summary>
    public SceneObject[] modes = [];
    public WIDGETS widgets = new();
    public CONTROL control = new();
    public readonly SELECTION selection = new();

    int _mode;

    [Record]
    public class WIDGETS
    {
        /// <summary>Shown while something is in the hand, and while nothing is.</summary>
        public SceneObject selected = null!, finish = null!;
        /// <summary>The buttons that lay buildings flat, and the header of a selection of several.</summary>
        public SceneObject build_layer = null!, dragselect = null!;
    }

    [Record]
    public class CONTROL
    {
        public SceneObject storage = null!, ok = null!, rotate = null!, work_center = null!;
        public SceneObject group = null!, multi_select = null!, store = null!;
    }

    protected override Building? Held => selection.First;
    protected override IReadOnlyList<Building> Load => selection.buildings;
    protected override string LogType => "BUILDING_STORAGE";
    protected override bool Holds(Selectable? target) => selection.Contains(target);

    public override void Open()
    {
        base.Open();
        drag_enable = false;
        FollowSelection();
        SetMode(NormalMode);
        if (Held != null && !in_touch) BringIntoSight(Held);
    }

    /// <summary>Anything but <see cref="ReplaceMode"/> leaves the choice to <see cref="drag_enable"/>.</summary>
    public void SetMode(int index)
    {
        int before = _mode;
        _mode = index == ReplaceMode ? ReplaceMode : drag_enable ? DragGroupMode : NormalMode;
        for (int i = 0; i < modes.Length; i++) modes[i].Active = i == _mode;
        if (before == DragGroupMode) OnModeEndDragGroup();
        else if (before == ReplaceMode) OnModeEndReplace();
        if (_mode == DragGroupMode) OnModeBeginDragGroup();
        else if (_mode == ReplaceMode) OnModeBeginReplace();
        else CheckBuildingSelect();
    }

    public void OnModeNormal() => SetMode(NormalMode);

    public override bool Tick(bool point_on_ui) => (User.current.own ? _mode : NormalMode) switch
    {
        DragGroupMode => OnTickDragGroup(point_on_ui),
        ReplaceMode => false,
        _ => base.Tick(point_on_ui),
    };

    public override void Esc()
    {
        if (_mode == DragGroupMode) OnDragModeCancel();
        else if (_mode == ReplaceMode) OnReplaceModeCancel();
        else base.Esc();
    }

    public override void Close()
    {
        if (Town != null)
        {
            selection.Unselect(true);
            if (_mode == DragGroupMode) OnModeEndDragGroup();
            _mode = NormalMode;
        }
        base.Close();
    }

    protected override void FollowSelection()
    {
        multi_mode = false;
        selection.Unselect(true);
        if (Selected != null && Selected.Transfer)
        {
            Selected.Placement.Land(Selected, false, true);
            selection.Push(Selected);
        }
        else SceneTown.BuildingLandUnselect();
        CheckBuildingSelect();
    }

    protected override void Tapped()
    {
        if (multi_mode) Push();
        else if (PressedGround || selection.Count > 1) PutAtPointer();
        else Pick();
    }

    protected override void TappedHeld()
    {
        if (multi_mode) Push();
    }

    /// <summary>Puts down what is in the hand, and takes up what was tapped.</summary>
    public void Pick()
    {
        PutDown();
        if (mouse_clicked_object is not Building { Transfer: true, LongPress: true } tapped)
        {
            UIToast.Message(Localization.Get("394 This cannot be moved."), mouse_clicked_object!.Object);
            return;
        }
        Town.BuildingSelect(tapped);
        FollowSelection();
    }

    void PutDown()
    {
        multi_mode = false;
        selection.Unselect(true);
        SceneTown.BuildingLandUnselect();
        BuildingHelper.CheckBuildingNeighbor();
        CheckBuildingSelect();
    }

    public void CheckBuildingSelect()
    {
        widgets.selected.Active = Held != null;
        widgets.finish.Active = Held == null;
        UpdateDragWidgets();
        if (Held == null)
        {
            HideOverlays();
            return;
        }
        ShowOverlays(Held);
        if (selection.Count > 1) Object.GetWidgetHelper().SetText("txt_name", NameOfSeveral());
        Refresh();
    }

    string NameOfSeveral() => selection.buildings.TrueForAll(building => building.ID == Held!.ID)
        ? $"{Held!.data!.name} x{selection.Count}"
        : Localization.Format("edit.pieces", selection.Count);

    protected override void Moved()
    {
        selection.Move(false);
        selection.RotateByLand();
    }

    public override void ButtonSetting()
    {
        if (Held == null) return;
        bool alone = selection.Count == 1 && !multi_mode;
        control.rotate.Active = alone && CanRotate(Held);
        control.group.Active = alone && JoinsOthers(Held);
        control.multi_select.Active = !multi_mode && JoinsOthers(Held);
        control.store.Active = selection.CanReplaceMode();
        control.work_center.Active = FitsWorkCenter();
        control.storage.Active = !control.work_center.Active;
        Buttonable(control.storage, selection.CanStorage());
        Buttonable(control.ok, selection.Landable());
    }

    public override void OnRotate()
    {
        if (selection.Count == 1 && !multi_mode) base.OnRotate();
    }

    public override void OnOk()
    {
        if (Held == null) return;
        if (!AllFit()) return;
        SoundManager2.Instance.Play("pop_3");
        Held.RaiseDust();
        PutDown();
    }

    public override void OnCancel()
    {
        selection.Back();
        PutDown();
        if (_mode == ReplaceMode) SetMode(NormalMode);
    }

    public void OnFinish() => Leave();

    public void OnStorage()
    {
        if (!selection.CanStorage()) Say(HoldsSomething ? "edit.holds" : "880 This cannot be stored now.");
        else if (!selection.HasGuest()) _OnStorage();
        else UIPopupRoot.Activate<UIPopupMessage>("message")!.Open(Localization.Get("121 Storage"),
            Localization.Get("631 Guests are inside. Store...").Replace('@', '\n'), () =>
        {
            ExitGuestOnService();
            _OnStorage();
        }, true);
    }

    public void ExitGuestOnService()
    {
        foreach (var service in selection.buildings.Select(building => building.goWork).OfType<BuildingWorkServiceBase>())
            service.SendGuestsAway();
    }

    public void _OnStorage()
    {
        if (selection.Count == 0) return;
        var kinds = selection.buildings.CountBy(building => building.data!).ToList();
        foreach (var building in selection.buildings)
        {
            Archive.Instance.Town2Pop(building.Index, building.ID_Last, building.xyzOld);
            if (building.goWork != null) building.goWork.PutAway();
            Town.BuildingDelete(building, true, false, false);
        }
        selection.Clear();
        Archive.Instance.Town2Save(kinds.ConvertAll(kind => kind.Key.id));
        GameEvent.Publish(TOWN_EXP_LOSS, count: kinds.Sum(kind => kind.Key.town_exp * kind.Value));
        foreach (var (data, count) in kinds)
        {
            GameEvent.Publish(BUILDING_STORAGE, data.id, count);
            User.me.building.AddCount(data.id, count);
            stack_log_data[data.id] = stack_log_data.GetValueOrDefault(data.id) + count;
            Town.SendEventBuildCount(data.category, data.sub_category, data.bundle);
        }
        GameEvent.Publish(DECO_SCORE_CALC);
        SoundManager2.Instance.Play("smash_1");
        PutDown();
    }
}
