using USER;

namespace TOWN;

/// <summary>
/// An order as the player's record keeps it: in the guest's event on the guest's map, whether or not that map is shown.
/// </summary>
public sealed record GuestOrder(int Map, int GuestId, long BuildingIndex, List<Item> Goods)
{
    public int BuildingId => UserHelper.GetTown(Map).FindBuildingServiceId(BuildingIndex);
    public BuildingServiceData? Service => GameDatabaseSearch.Building(BuildingId) as BuildingServiceData;
    public bool IsOnShownMap => Map == SceneTown.map_id;
    public bool IsReady => AssetHelper.HaveItem(Goods);

    /// <summary>Its entry among the running orders; one of the other map has none.</summary>
    public ActionGuestRequest.ITEM? Running => IsOnShownMap ? ActionGuestRequest.Instance.FindByGuest(GuestId) : null;

    /// <summary>False once it has been served or refused, so that a second click finds nothing to do.</summary>
    public bool IsOpen =>
        Events(Map).Exists(saved => saved.id == GuestId && saved.data.GetString(GuestKey.Order) == Write(Goods));

    public static List<USER.Guest.EVENT> Events(int map) => UserHelper.GetGuest(map).events;

    public static IEnumerable<GuestOrder> AllOf(int map) =>
        Events(map).Select(saved => Of(saved, map)).OfType<GuestOrder>();

    /// <summary>The map on which an order can be served, the shown one before others; null for none.</summary>
    public static int? MapWithReady => Enumerable.Range(0, UserHelper.GetMapCount()).Where(User.me.map_state.IsOpen)
        .OrderByDescending(map => map == SceneTown.map_id).Where(map => AllOf(map).Any(order => order.IsReady)).Cast<int?>().FirstOrDefault();

    /// <summary>Null for an event that is no order.</summary>
    public static GuestOrder? Of(USER.Guest.EVENT saved, int map)
    {
        if (saved.data.GetString(GuestKey.Order) is not { Length: > 0 } goods) return null;
        long building = long.TryParse(saved.data.GetString(GuestKey.Building), out long index) ? index : 0;
        return new(map, saved.id, building, Read(goods));
    }

    /// <summary>"[33018,1][33001,2]"</summary>
    public static string Write(IEnumerable<Item> goods) =>
        string.Concat(goods.Select(good => $"[{good.id},{good.count}]"));

    public static List<Item> Read(string? text) =>
        StringUtility.ConvertToStringArray(text ?? "").ConvertAll(good => new Item(good));

    public void Save(int slot)
    {
        var data = UserHelper.data_creator.AddInstance()
            .AddString(GuestKey.Building, $"{BuildingIndex}")
            .AddString(GuestKey.Slot, $"{slot}")
            .AddString(GuestKey.Order, Write(Goods));
        Archive.Instance.GuestAddEvent(UserHelper.GetGuest(Map), GuestId, data);
    }

    /// <summary>Sends the guest away, to wait before ordering again. False when the order is no longer there.</summary>
    public bool Refuse(bool report = true)
    {
        if (!IsOpen) return false;
        if (!IsOnShownMap)
        {
            ActionGuestKick.Save(Map, GuestId, ActionGuestKick.EndOfNewKick);
            return true;
        }
        if (Running is not { Seat: { guest: { } guest } seat } running) return false;
        if (report) ReportRefusal();
        ActionGuestRequest.Instance.RemoveDoing(running.id, running.slot);
        seat.work.Exit(seat);
        ActionGuestKick.Instance.Add(guest);
        return true;
    }

    void ReportRefusal() => LogEvent.GetCachedLogItem("GuestKick")
        .Add(LogEvent.IDs.material, Goods, good => good.id, good => Math.Abs(good.count))
        .Send();
}
