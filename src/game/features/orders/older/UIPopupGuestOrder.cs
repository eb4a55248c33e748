using System.Collections;
using Engine;

namespace TOWN;

/// <summary>One running order, without buffs, bonuses or the way to other guests.</summary>
public class UIPopupGuestOrder : UIPopup
{
    /// <summary>Its children are the slots of the goods.</summary>
    public SceneObject parent = null!;
    public SceneObject service_button = null!;
    public UINudge? nudge;

    GuestOrder? item;

    UINudgeHint Hint => field ??= new(settings => settings.distinct_service) { main = nudge };

    /// <summary>Shows the oldest running order.</summary>
    public override void Open()
    {
        if (ActionGuestRequest.Instance.doing is [var first, ..]) Open(first);
        else Close();
    }

    public void Open(ActionGuestRequest.ITEM order)
    {
        item = order.Saved;
        var reward = OrderReward.Of(item);
        OrderPainter.Portrait(Widgets, item.Map, item.GuestId);
        OrderPainter.Goods(parent.Children, item.Goods);
        OrderPainter.Beckon(service_button, item.IsReady);
        Widgets.SetText("txt_desc", GuestLines.Pick(GuestLines.Order))
            .SetText("txt_gold", Figures.Number(reward.Gold)).SetText("txt_exp", Figures.Number(reward.Exp));
        Hint.Hide();
        StartRoutine(_Nudge());
        Begin();
    }

    IEnumerator _Nudge()
    {
        yield return UINudgeHint.Delay;
        if (item is { IsReady: true }) Hint.Show(service_button);
    }

    public override void OnEnd() => item = null;

    public void OnReadyStart()
    {
        if (item is { } order) OrderDelivery.Check(order, () => _ReadyStart(order));
    }

    void _ReadyStart(GuestOrder order)
    {
        Close();
        OrderDelivery.Plain.Serve(order);
    }

    public void OnReadyCancel()
    {
        item?.Refuse(report: false);
        Close();
    }

    public void OnShowRecipeInfo(SceneObject slot) => OrderPainter.TellWhereMade(slot);

    public void OnQuickRecipe(SceneObject slot)
    {
        Close();
        AssetHelper.QuickRecipe(StringUtility.GetID(slot.Name));
    }
}
