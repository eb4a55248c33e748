namespace TOWN;

/// <summary>On some map an order is under way for which the player has all the goods.</summary>
[BadgeLeaf("quick", "quick_guest_list")]
public class BadgeQuickGeustList(string name) : BadgeFlag(name)
{
    protected override bool IsSet => Enumerable.Range(0, UserHelper.GetMapCount())
        .Where(USER.User.me.map_state.IsOpen)
        .SelectMany(GuestOrder.AllOf)
        .Any(static order => order.IsReady);
}
