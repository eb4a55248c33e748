using static StallAnswer;

namespace Backend;

// Other players' stalls: finding them, and buying from them.
static partial class Market
{
    // The game shows no more than ten. Some are always neighbours, whose goods suit the player's level.
    const int MostBrowsed = 10, MostRealBrowsed = 7, OffersLookedAt = 80;

    static List<object> Browse(Call call, int count)
    {
        int level = Records.ProfileOf(call, call.Me).rank;
        var real = FriendsWhoSell(call, level).Concat(StrangersWhoSell(call, level)).Distinct().Take(MostRealBrowsed);
        var neighbours = Neighbours.All(call).Select(neighbour => neighbour.Id)
            .OrderBy(neighbour => Luck.Of("browse", call.Me, neighbour, call.Now).Bits);
        return [.. real.Concat(neighbours).Take(Math.Min(count, MostBrowsed))
            .Select(owner => Stall(call, owner, Kind.Public))];
    }

    static IEnumerable<string> FriendsWhoSell(Call call, int level) => Friends.CloseTo(call, call.Me).Where(friend =>
        SlotsOf(call, friend, Kind.Public).Exists(slot => slot.IsForSale(call.Now)
            && GoodsOf(call, slot.Item)?.level <= level && IsOfferedTo(call, friend, slot, call.Me)));

    /// <summary>From a moment picked by chance, so that in a crowded market every offer has its turn.</summary>
    static IEnumerable<string> StrangersWhoSell(Call call, int level)
    {
        long oldest = call.Now - Lifetime + 1, first = Luck.Of("browse", call.Me, call.Now).Between(oldest, call.Now);
        return Since(first).Concat(Since(oldest));

        List<string> Since(long time) => call.Store.All("""
            SELECT player FROM stall_slot WHERE private = 0 AND sold = 0 AND audience = 1
                AND time >= ?1 AND level <= ?2 AND player != ?3 ORDER BY time LIMIT ?4
            """, row => row.GetString(0), time, level, call.Me, OffersLookedAt);
    }

    [Event(Family, "MARKET_Buy")]
    static object Buy(Call call, string _market_id, int _item_index, int _item_id, int _item_count, int _item_cost) =>
        Purchase(call, _market_id, Kind.Public, _item_index, (_item_id, _item_count, _item_cost));

    [Event(Family, "MARKET_PRIVATE_BUY")]
    static object BuyPrivate(Call call, string _market_id, int _item_index, int _item_id, int _item_count,
        int _item_cost) =>
        Purchase(call, _market_id, Kind.Private(call), _item_index, (_item_id, _item_count, _item_cost));

    /// <param name="seen">What the buyer believes the slot to hold.</param>
    static object Purchase(Call call, string owner, Kind kind, int place, (int Item, int Count, int Cost) seen)
    {
        bool invented = !kind.IsPrivate && Neighbours.Find(call, owner) != null;
        var slot = At(invented ? NeighbourSlots(call, owner) : SlotsOf(call, owner, kind), place);
        bool asSeen = slot.IsForSale(call.Now) && (slot.Item, slot.Count, slot.Cost) == seen;
        if (owner == call.Me || !asSeen || !IsOfferedTo(call, owner, slot, call.Me))
            return new { return_code = AlreadySold };
        if (invented) NoteBoughtFromNeighbour(call, owner, slot);
        else Sell(call, owner, kind, slot);
        Claims.Owe(call, KZMType.Gold, -slot.Cost);
        Claims.Owe(call, slot.Item, slot.Count);
        return new { return_code = Done, _item = Show(call, slot, call.Me) };
    }

    /// <summary>To the caller.</summary>
    static void Sell(Call call, string owner, Kind kind, Slot slot)
    {
        call.Store.Run("UPDATE stall_slot SET sold = 1 WHERE id = ?1", slot.Id);
        call.Store.Run("REPLACE INTO stall_party VALUES (?1, ?2, 1)", slot.Id, call.Me);
        NoteSale(call, owner, slot, call.Now);
        Messages.Push(call, owner, kind.SaleNotice, new { index = slot.Place, item = Show(call, slot, call.Me) });
    }
}
