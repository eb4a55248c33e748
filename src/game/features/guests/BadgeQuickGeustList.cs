namespace TOWN;

/// <summary>On some map an order is under way for which the player has all the goods.</summary>
[BadgeLeaf("quick", "quick_guest_list")]
public class BadgeQuickGeustList(string name) : BadgeFlag(name)
{
    protected override bool IsSet => GuestOrder.MapWithReady != null;
}
