using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The page on which the player moves, turns and stores what stands in the town.</summary>
public partial class UIPageEditMode : UIPagePlacing
{
    public WIDGETS widgets = new();
    public CONTROL control = new();
    public readonly SELECTION selection = new();

    [Record]
    public class WIDGETS
    {
        /// <summary>Shown while something is in the hand, and while nothing is.</summary>
        public SceneObject selected = null!, finish = null!;
    }

    [Record]
    public class CONTROL
    {
        public SceneObject storage = null!, ok = null!, rotate = null!, work_center = null!;
    }

    protected override Building? Held => selection.First;
    protected override string LogType => "BUILDING_STORAGE";
    protected override bool Holds(Selectable? target) => selection.Contains(target);

    public override void Open()
    {
        base.Open();
        FollowSelection();
    }

    public override void Close()
    {
        if (Town != null) selection.Unselect(true);
        base.Close();
    }

    protected override void FollowSelection()
    {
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
        if (PressedGround) PutAtPointer();
        else Pick();
    }

    /// <summary>Puts down what is in the hand, and takes up what was tapped.</summary>
    public void Pick()
    {
        if (mouse_clicked_object is not Building { Transfer: true, LongPress: true } tapped)
        {
            UIToast.Message(Localization.Get("394"), mouse_clicked_object!.Object);
            return;
        }
        PutDown();
        Town.BuildingSelect(tapped);
        FollowSelection();
    }

    void PutDown()
    {
        selection.Unselect(true);
        SceneTown.BuildingLandUnselect();
        BuildingHelper.CheckBuildingNeighbor();
        CheckBuildingSelect();
    }

    public void CheckBuildingSelect()
    {
        widgets.selected.Active = Held != null;
        widgets.finish.Active = Held == null;
        if (Held == null)
        {
            HideOverlays();
            return;
        }
        ShowOverlays(Held);
        Refresh();
    }

    protected override void Moved()
    {
        selection.Move(false);
        selection.RotateByLand();
    }

    public override void ButtonSetting()
    {
        if (Held == null) return;
        control.rotate.Active = selection.Count == 1 && CanRotate(Held);
        control.work_center.Active = FitsWorkCenter();
        control.storage.Active = !control.work_center.Active;
        Buttonable(control.storage, selection.CanStorage());
        Buttonable(control.ok, selection.Landable());
    }

    public override void OnOk()
    {
        if (Held == null) return;
        selection.CheckLandable();
        if (!selection.Landable())
        {
            Say("803");
            return;
        }
        SoundManager2.Instance.Play("pop_3");
        Held.RaiseDust();
        PutDown();
    }

    public override void OnCancel()
    {
        selection.Back();
        PutDown();
    }

    public void OnFinish() => Leave();

    public void OnStorage()
    {
        if (!selection.CanStorage()) Say("880");
        else if (!selection.HasGuest()) _OnStorage();
        else UIPopupRoot.Activate<UIPopupMessage>("message")!.Open(Localization.Get("121"), Localization.Get("631").Replace('@', '\n'), () =>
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
