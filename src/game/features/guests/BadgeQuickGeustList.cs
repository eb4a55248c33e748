namespace TOWN;

/// <summary>On some map an order is under way for which the player has all the goods.</summary>
[BadgeLeaf("quick", "quick_guest_list")]
public class BadgeQuickGeustList(string name) : BadgeFlag(name)
{
    protected override bool IsSet => Enumerable.Range(0, UserHelper.GetMapCount())
        .Any(static map => USER.User.me.map_state.IsOpen(map) && UserHelper.GetGuest(map).events.Exists(CanBeServed));

    static bool CanBeServed(USER.Guest.EVENT pending) =>
        pending.data.GetString("GuestOrder_Doing") is { Length: > 0 } goods
        && StringUtility.Deserialize(goods, static pair => new Item(int.Parse(pair[0]), int.Parse(pair[1])))
            .TrueForAll(static wanted => AssetHelper.GetCount(wanted.id) >= wanted.count);
}
