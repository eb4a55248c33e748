using System.Numerics;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// Serves an order: pays for it, takes its goods and counts the sale. The screens differ only in these few terms.
/// </summary>
public sealed record OrderDelivery
{
    const int Gold = (int)KZMType.Gold, Exp = (int)KZMType.Exp, Tip = (int)KZMType.Clover;
    /// <summary>The lesson in which the first order is served; it has its own words for the guest.</summary>
    const int ServingLesson = 7;

    /// <summary>The order page of the guest popup, for a guest of the shown town.</summary>
    public static readonly OrderDelivery Page = new() { EveryBonus = true, IsTaught = true };
    /// <summary>The same page for an order of the other map.</summary>
    public static readonly OrderDelivery PageOfOtherMap = new() { Extras = false };
    /// <summary>A line of the guest list.</summary>
    public static readonly OrderDelivery List = new();
    /// <summary>The older order popup.</summary>
    public static readonly OrderDelivery Plain =
        new() { Raised = false, Extras = false, Bells = true, IsTaught = true };

    /// <summary>Buffs and the goods' bonuses count.</summary>
    bool Raised { get; init; } = true;
    /// <summary>A bonus may be anything but bells; else only gold, experience, tips and VIP coins are paid.</summary>
    bool EveryBonus { get; init; }
    bool Bells { get; init; }
    /// <summary>The opening leads the player here: the first tips are fixed, and its guest does not thank.</summary>
    bool IsTaught { get; init; }
    /// <summary>Running events may add something.</summary>
    bool Extras { get; init; } = true;

    /// <summary>Serves at once, or after the player has paid for what is missing.</summary>
    /// <param name="redraw">Runs when a single missing good has been bought instead.</param>
    public static void Check(GuestOrder order, Action serve, Action? redraw = null)
    {
        if (order.IsOpen && UIPopupBuyProduct.Check(order.Goods, serve, redraw)) serve();
    }

    /// <param name="from">Where on the screen the pay flies from. Without it, it flies from the guest.</param>
    /// <returns>False when the order is no longer open.</returns>
    public bool Serve(GuestOrder order, Vector3? from = null)
    {
        if (!order.IsOpen) return false;
        var running = order.Running;
        running?.RemoveWidget();

        var paid = Pay(order, from ?? default);
        foreach (var good in order.Goods)
        {
            GameEvent.Publish(GOODS_USE, good.id, good.count);
            GameEvent.Publish(GOODS_SELL, good.id, good.count);
        }
        if (Extras && SceneTownReward.Instance != null)
            foreach (var extra in SceneTownReward.Instance.ServiceOrder().ToArray())
                Grant(extra, from ?? default, paid);

        if (running?.Seat is { guest: { } guest } seat)
        {
            seat.work.Sales(1);
            TellSale(order);
            ActionGuestRequest.Instance.MoveToDone(running.id, running.slot);
            Celebrate(seat, guest, from == null ? paid : []);
        }
        else if (!order.IsOnShownMap)
        {
            BuildingWorkServiceBuilding.CountSaleInRecord(order.BuildingId, order.BuildingIndex);
            TellSale(order);
        }
        Archive.Instance.GuestRemoveEvent(UserHelper.GetGuest(order.Map), order.GuestId);
        return true;
    }

    static void TellSale(GuestOrder order) =>
        GameEventHelper.Instance.SetBehaviour(SERVICE_START).SetID(order.BuildingId).SetCount(1).SetMap(order.Map).Publish();

    List<Item> Pay(GuestOrder order, Vector3 from)
    {
        int level = UserHelper.GetRank();       // the experience may raise it
        var reward = Raised ? OrderReward.Of(order).WithBonuses(order).WithBuffs() : OrderReward.Of(order);
        List<Item> paid = [new(Gold, reward.Gold), new(Exp, reward.Exp)];
        if (Raised)
            foreach (var bonus in SeparateBonuses(order)) Grant(bonus, from, paid);

        GameEvent.Publish(SERVICE_SALES, count: reward.Gold);
        GameEvent.Publish(GOLD_OBTAIN, count: reward.Gold, position: from);
        GameEvent.Publish(EXP_OBTAIN, count: reward.Exp, position: from);
        if (Bells) GameEvent.Publish(BELL_OBTAIN, count: reward.Bell, position: from);

        int tip = OrderReward.DrawTip(order.Service, level, IsTaught ? UserHelper.GetNumberOfOrders() : null);
        Grant(new(Tip, Raised ? BuffedTip(tip) : tip), from, paid);
        return paid;
    }

    /// <summary>The goods' bonuses that are not part of the gold and experience.</summary>
    List<Item> SeparateBonuses(GuestOrder order)
    {
        var bonuses = OrderReward.BonusesOf(order)
            .Where(bonus => bonus.id is not (Gold or Exp or (int)KZMType.Bell))
            .Select(bonus => bonus.id == Tip ? new(Tip, BuffedTip(bonus.count)) : bonus)
            .ToList();
        return EveryBonus ? bonuses : Item.Merge(bonuses.FindAll(bonus => bonus.id is Tip or (int)KZMType.VipCoin));
    }

    static int BuffedTip(int count) => OrderReward.Buffed(count, BuildingUpgradeBuff.TIP_ADD);

    static void Grant(Item item, Vector3 from, List<Item> paid)
    {
        if (item.count < 1) return;
        GameEvent.Obtain(item.id, item.count, from);
        paid.Add(item);
    }

    void Celebrate(ServiceSlotBase seat, NPCGuest guest, List<Item> flying)
    {
        guest.busy = true;
        if (SceneTownWidget.Instance.Add("service_request_complete") is not NPCServiceStart widget) return;
        widget.pivot = seat._transform;
        widget.Follow();
        widget.Clear().AddList(flying).SetPoint(seat._transform).SetComplete(Thank).Play();

        void Thank()
        {
            if (!IsTaught || Chapter.tutorial_id != ServingLesson) GuestLines.SaySoon(guest, GuestLines.Thanks);
            // The queue stands still while the story plays, so the guest keeps its seat for as long as that does.
            else ActionJobQueue.Instance.Add(0, () => guest.busy = false);
        }
    }
}
