using System.Collections;
using Engine;
using R3;

namespace TOWN;

// The page of an order.
public partial class UIPopupGuest
{
    [Record]
    public class REQUEST
    {
        public SceneObject main = null!, service_button = null!;
        /// <summary>Its children are the slots of the goods.</summary>
        public SceneObject parent = null!;
        [Runtime] public GuestOrder? order;

        public void Open(GuestOrder shown)
        {
            order = shown;
            main.Active = true;
            main.GetWidgetHelper().SetText("txt_desc", GuestLines.Pick(GuestLines.Order));
            Build();
        }

        public void Build()
        {
            if (order == null) return;
            OrderPainter.Goods(parent.Children, order.Goods, Bonus);
            OrderPainter.Beckon(service_button, order.IsReady);
            var plain = OrderReward.Of(order);
            var buffed = plain.WithBuffs();
            main.GetWidgetHelper()
                .SetText("txt_gold", $"{buffed.Gold:N0}").SetActive("wdg_buff_mark_gold", buffed.Gold != plain.Gold)
                .SetText("txt_exp", $"{buffed.Exp:N0}").SetActive("wdg_buff_mark_exp", buffed.Exp != plain.Exp);
        }

        Item? Bonus(Item good)
        {
            var bonus = OrderReward.BonusOf(good.id, order!.Map);
            if (bonus?.id == (int)KZMType.Clover)
                bonus.count = OrderReward.Buffed(bonus.count, BuildingUpgradeBuff.TIP_ADD);
            return bonus;
        }
    }

    // A clan mate may send goods while the player looks at the order, and a favour that raises its pay may run out.
    protected override void Start() => GameEvent.onTermsChange.Where(_ => Running && request.main.Active).Subscribe(_ => request.Build()).AddTo(this);

    public void ShowOrder(GuestOrder? order)
    {
        if (order == null)
        {
            Close();
            return;
        }
        Widgets.SetText("txt_title", Localization.Get("order.title"));
        request.Open(order);
        StopRoutine(nameof(_RequestNudge));
        if (guest_list == null) StartRoutine(nameof(_RequestNudge));
    }

    IEnumerator _RequestNudge()
    {
        yield return UINudgeHint.Delay;
        if (request.main.Active && request.order!.IsReady) request_nudge.Show(request.service_button);
    }

    public void OnRequestStart()
    {
        if (!IsWaitClose && request.order is { } order)
            OrderDelivery.Check(order, () => RequestStart(order), request.Build);
    }

    void RequestStart(GuestOrder order)
    {
        var delivery = order.IsOnShownMap ? OrderDelivery.Page : OrderDelivery.PageOfOtherMap;
        IsWaitClose = guest_list == null;
        Close();
        delivery.Serve(order, guest_list != null ? guest_list.Middle : null);
        if (guest_list != null) guest_list.list.Rebuild();
    }

    public void OnReadyCancel()
    {
        if (request.order?.Refuse() != true) return;
        Close();
        if (guest_list != null) guest_list.list.Rebuild();
        ActionGuestKick.Announce();
    }

    public void OnShowRecipeInfo(SceneObject item) => OrderPainter.TellWhereMade(item);

    public void OnBonusTooltip(SceneObject item) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get("212 Bonus")).End().Show(item, new(100, 60, 0));

    public void OnItemDetailOpen(SceneObject item)
    {
        if (request.order is not { IsOnShownMap: true } order) return;
        if (OrderPainter.GoodOf(item, order.Goods) is not { } good) return;
        UIPopupItemDetail.Show(good, () =>
        {
            request.Build();
            if (guest_list != null) guest_list.list.Rebuild();
        });
    }

    /// <summary>Leads to where the good is made.</summary>
    public void OnQuickRecipe(SceneObject item)
    {
        Close();
        if (guest_list != null) guest_list.OnClose();
        AssetHelper.QuickRecipe(StringUtility.GetID(item.Name));
    }
}
