namespace TOWN;

// A workshop cannot be stored, but the work center takes it.
public partial class UIPageEditMode
{
    static GameSparksWorkCenter Center => GameSparksContents.Instance.work_center;

    bool FitsWorkCenter() => selection.Count == 1 && Held!.goWork is BuildingWorkProduct4 && Center.Has_empty_slot
        && Center.Building_work != null && !Center.Building_work.HasCompletedWork();

    public void OnAddToWorkCenter()
    {
        if (selection.Count != 1 || !Center.Has_empty_slot)
        {
            Say(selection.Count != 1 ? "893 Choose one building first." : "1113 No free place.");
            return;
        }
        var workshop = Held!;
        OnCancel();
        Leave();
        Center.AddWork(workshop, () => GameSparksWorkCenter.OpenPopup(UIPopupProductManager.WorkshopTab));
    }
}
