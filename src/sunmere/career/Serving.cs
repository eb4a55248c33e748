using TOWN;

namespace Sunmere;

/// <summary>Guests' orders, as soon as the barn has what they want.</summary>
static class Serving
{
    public static IEnumerable<Item> Wanted =>
        [.. ActionGuestRequest.Instance.doing.SelectMany(order => order.order), .. Errands.SelectMany(errand => errand.Goods), .. InTheOtherTown];

    /// <summary>The guest list shows what is ordered over there, and a mission may ask for those guests.</summary>
    static IEnumerable<Item> InTheOtherTown => Pursuing.Goal is { behaviour: GameEvent.BEHAVIOUR.SERVICE_START } goal && goal.map == Maps.Other
        ? GuestOrder.AllOf(goal.map).SelectMany(order => order.Goods) : [];

    /// <summary>What the islanders ask for themselves.</summary>
    static IEnumerable<(NPC Who, List<Item> Goods)> Errands =>
        from npc in SceneTownNpc.Instance.npcs
        let order = GameDatabase.Instance.chapter_npc_order.Find(row => row.id == UserHelper.GetNpc(USER.User.me).GetOrder(npc.ID))
        where order != null && npc.order_widget != null
        select (npc, order.list);

    public static bool Islanders() =>
        Errands.FirstOrDefault(errand => AssetHelper.HaveItem(errand.Goods)) is { Who: { order_widget: { } bubble } }
        && Try.Tap(bubble) && Try.Tap("town_npc_order/button_yes");

    public static bool Guests()
    {
        bool served = false;
        foreach (var order in ActionGuestRequest.Instance.doing.ToList())
        {
            if (order.widget == null || !AssetHelper.HaveItem(order.order) || !Venturing.CanSpare(order.order)) continue;
            served |= Try.Tap(order.widget) && Try.Tap("town_guest/button_yes");
            Player.Settle();
        }
        return served;
    }
}
