using TOWN;

namespace Sunmere;

/// <summary>Guests' orders, as soon as the barn has what they want.</summary>
static class Serving
{
    public static IEnumerable<Item> Wanted => ActionGuestRequest.Instance.doing.SelectMany(order => order.order);

    public static bool Guests()
    {
        bool served = false;
        foreach (var order in ActionGuestRequest.Instance.doing.ToList())
        {
            if (order.widget == null || !AssetHelper.HaveItem(order.order)) continue;
            served |= Try.Tap(order.widget) && Try.Tap("town_guest/button_yes");
            Player.Settle();
        }
        return served;
    }
}
