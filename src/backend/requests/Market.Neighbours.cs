using System.Text.Json.Nodes;

namespace Backend;

// How the neighbours trade. Their stalls are stored nowhere: each player sees them stocked for his own level.
static partial class Market
{
    const string BoughtKind = "neighbour_stalls";
    const int NeighbourOffers = 3, MostInNeighbourSlot = 3;
    /// <summary>In percent of the highest price. Near it, so that selling their goods on does not pay.</summary>
    const int LowestNeighbourPrice = 80;
    const long Restock = 4 * Calendar.Hour;
    const long QuickestSale = 10 * Calendar.Minute, SlowestSale = 8 * Calendar.Hour, PrivateSale = Calendar.Hour;

    static long LastRestock(Call call) => call.Now - call.Now % Restock;

    static List<Slot> NeighbourSlots(Call call, string neighbour)
    {
        int level = Records.ProfileOf(call, call.Me).rank;
        var choice = Recipes(call).FindAll(goods => goods.view && goods.max > 0 && goods.level <= level);
        if (neighbour == Neighbours.RichFriend || choice.Count == 0) return [];
        long since = LastRestock(call);
        var bought = BoughtSinceRestock(call);
        return [.. Enumerable.Range(0, NeighbourOffers).Select(Offer)];

        Slot Offer(int place)
        {
            var goods = Draw("goods", place).Pick(choice);
            int count = (int)Draw("count", place).Between(1, MostInNeighbourSlot);
            int lowest = Math.Max(goods.min, goods.max * LowestNeighbourPrice / 100);
            int price = (int)Draw("price", place).Between(lowest, goods.max);
            return new(0, place, goods.id, count, count * price, since, Audience.Everybody,
                bought.ContainsKey($"{neighbour} {place}"));
        }

        Luck Draw(string what, int place) => Luck.Of("stall " + what, neighbour, since, place);
    }

    static JsonObject BoughtSinceRestock(Call call) =>
        call.Doc(BoughtKind) is { } doc && (long?)doc["since"] == LastRestock(call)
            ? doc
            : new() { ["since"] = LastRestock(call) };

    static void NoteBoughtFromNeighbour(Call call, string neighbour, Slot slot)
    {
        var bought = BoughtSinceRestock(call);
        bought[$"{neighbour} {slot.Place}"] = true;
        call.Keep(BoughtKind, bought);
    }

    /// <summary>Somebody whom an offer is meant for buys it: the cheaper it is, the sooner.</summary>
    [Habit]
    static void BuyFromPlayer(Call call, Meanwhile meanwhile)
    {
        foreach (var kind in (Kind[])[Kind.Public, Kind.Private(call)])
            foreach (var slot in SlotsOf(call, call.Me, kind).Where(slot => slot is { IsEmpty: false, Sold: false }))
            {
                long due = slot.Time + (kind.IsPrivate ? PrivateSale : WaitForBuyer(call, slot));
                if (due > meanwhile.To) continue;
                var buyers = Neighbours.All(call).FindAll(neighbour => IsOfferedTo(call, call.Me, slot, neighbour.Id));
                if (buyers.Count > 0)
                    Sell(call.As(Luck.Of("buyer", call.Me, slot.Id).Pick(buyers).Id, due), call.Me, kind, slot);
            }
    }

    static long WaitForBuyer(Call call, Slot slot)
    {
        if (GoodsOf(call, slot.Item) is not { } goods || goods.max <= goods.min) return QuickestSale;
        double dearness = Math.Clamp(((double)slot.Cost / slot.Count - goods.min) / (goods.max - goods.min), 0, 1);
        // Squared, so that the middle price, which the game proposes, sells within a sitting or two.
        return QuickestSale + (long)(dearness * dearness * (SlowestSale - QuickestSale));
    }
}
