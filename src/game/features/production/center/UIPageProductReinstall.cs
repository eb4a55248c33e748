using Engine;

namespace TOWN;

/// <summary>
/// The page on which a workshop from the work center gets a place again. What is in the hand only stands in for it:
/// the workshop itself comes when the back end has put it into the layout.
/// </summary>
public class UIPageProductReinstall : UIPageStore
{
    protected override CAMERA_SETTING KeptView { get; } = new();
    protected override TIME_OF_DAY KeptHour { get; } = new();

    protected override bool TurnsWithLand => false;
    protected override bool CanRotate(Building building) => building.data!.direction > 0;

    static GameSparksWorkCenter Center => GameSparksContents.Instance.work_center;

    // It costs nothing.
    public override void UpdateCost() { }

    public override void OnOk()
    {
        if (Held == null || !isCurrent() || Center.work_selected == null) return;
        Held.Placement.CheckLandable(Held);
        if (!Held.Landable)
        {
            SayWhyNot(Held);
            return;
        }
        int id = Held.ID, position = Held.xyz;
        long index = Center.work_selected.building.Index;
        Center.RemoveWork(index, position, () => RebuildProduct(id, index, position));
    }

    static void RebuildProduct(int id, long index, int position)
    {
        Leave();
        GameSparksWorkCenter.Rebuild(id, index, position);
        GameSparksWorkCenter.OpenPopup(UIPopupProductManager.WorkshopTab);
    }

    /// <summary>The way back to the shop, in its first form.</summary>
    public override void OnBuild()
    {
        if (Held == null || !isCurrent()) return;
        int category = Held.data!.store_category;
        SceneTown.build_position = Held.Object.WorldPosition;
        Leave();
        if (UIPopupRoot.Instance.Open("SHOP_new") is not { } shop) return;
        shop.Send("ClearOpenPopup");
        if (category >= 0) shop.Send("SelectCategory", category);
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_OPEN, count: 1);
    }

    public override void OnCancel()
    {
        if (!isCurrent() || ServerPayment.IsBusy) return;
        base.OnCancel();
        GameSparksWorkCenter.OpenPopup(UIPopupProductManager.WorkshopTab);
    }

    // The window that it came from takes its place, not the HUD.
    public override void Esc() => OnCancel();
}
