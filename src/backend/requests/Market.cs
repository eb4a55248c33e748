using static StallAnswer;

namespace Backend;

/// <summary>
/// The players' stalls: here what a player does with his own. The game books gold and goods itself, so whatever leaves
/// a slot is owed to him under the name in the reply's "claim" until he has saved it.
/// </summary>
static partial class Market
{
    const string Family = "MARKET_EVENTS";
    const int Refusal = -1;

    /// <summary>Without prices from here, the game takes those of its tables, which are the same.</summary>
    [Event(Family, "LOAD_MARKET_DATA")]
    static object Prices(Call call) => new { list = new { } };

    /// <summary>An empty id asks for stalls to browse.</summary>
    [Event(Family, "LOAD_Market")]
    static object Load(Call call, string _auth_token, int _count = 1)
    {
        Neighbours.Advance(call);
        if (_auth_token == "") return new { return_code = Done, Market = Browse(call, _count) };
        if (!Players.Exists(call, _auth_token)) return new { return_code = Refusal };
        var (open, secret) = StallsOf(call, _auth_token);
        return new { return_code = Done, Market = open, Market_Private = secret };
    }

    [Event(Family, "LOAD_MARKET_LOG")]
    static object Log(Call call) => new
    {
        list = call.Store.All("SELECT item, count, cost, time FROM stall_sale WHERE player = ?1 ORDER BY time, id",
            row => new { id = row.GetInt32(0), count = row.GetInt32(1), cost = row.GetInt32(2), ts = row.GetInt64(3) },
            call.Me),
    };

    static void NoteSale(Call call, string owner, Slot slot, long time)
    {
        call.Store.Run("INSERT INTO stall_sale VALUES (NULL, ?1, ?2, ?3, ?4, ?5)", owner, slot.Item, slot.Count,
            slot.Cost, time);
        call.Store.Run("""
            DELETE FROM stall_sale WHERE id IN
                (SELECT id FROM stall_sale WHERE player = ?1 ORDER BY id DESC LIMIT -1 OFFSET ?2)
            """, owner, KeptSales);
    }

    [Event(Family, "MARKET_Register")]
    static object Register(Call call, int _id, int _count, int _cost, int _index, int _publish)
    {
        var audience = (Audience)_publish;
        Refused.Unless(audience == Audience.Everybody || (audience & ~(Audience.Friends | Audience.Clan)) == 0);
        return Fill(call, Kind.Public, new(0, _index, _id, _count, _cost, call.Now, audience, false), []);
    }

    [Event(Family, "MARKET_PRIVATE_REGISTER")]
    static object RegisterPrivate(Call call, int _id, int _count, int _cost, int _index, int _type,
        List<string> _player_ids)
    {
        Refused.Unless(_type is >= 0 and <= 3 && _player_ids.Count <= StallRules.MostNamed);
        var audience = (Audience)(_type << 1);
        List<string> named = audience == Audience.Named ? [.. _player_ids.Distinct()] : [];
        bool reachable = named.All(player => Players.Exists(call, player) && Friends.AreClose(call, call.Me, player));
        if (!reachable || audience == Audience.Named && named.Count == 0) return new { result = Refusal };
        return Fill(call, Kind.Private(call), new(0, _index, _id, _count, _cost, call.Now, audience, false), named);
    }

    static object Fill(Call call, Kind kind, Slot slot, List<string> named)
    {
        bool free = slot.Place >= 0 && slot.Place < kind.CapacityOf(call, call.Me)
            && SlotAt(call, call.Me, kind, slot.Place) is { IsEmpty: true } empty && empty.Time <= call.Now;
        if (!free || slot.Count is < 1 or > StallRules.MostInSlot || GoodsOf(call, slot.Item) is not { max: > 0 } goods)
            return new { result = Refusal };
        if (slot.Cost < goods.min * slot.Count || slot.Cost > goods.max * slot.Count)
            return new { result = PriceOutOfBounds, item = new { goods.min, goods.max } };
        slot = Put(call, kind, slot, goods.level);
        foreach (string player in named) call.Store.Run("INSERT INTO stall_party VALUES (?1, ?2, 0)", slot.Id, player);
        Claims.Owe(call, slot.Item, -slot.Count);
        return new { result = Done, time = TicksOf(slot.Time) };
    }

    /// <summary>Gives the name under which the game's receipt is awaited.</summary>
    static string Owe(Call call, string what, int item, int count)
    {
        string claim = "market " + what;
        Claims.Owe(call, claim, new(item, count));
        return claim;
    }

    /// <summary>Empties a slot; a private one then rests for as many minutes as a setting says.</summary>
    static Slot Vacate(Call call, Kind kind, Slot slot, string restSetting)
    {
        var empty = Slot.Empty(slot.Place);
        if (kind.IsPrivate) return Put(call, kind, empty with { Time = EndOfRest(call, restSetting) });
        Clear(call, kind, slot.Place);
        return empty;
    }

    static long EndOfRest(Call call, string setting) =>
        call.Now + call.Server.Content.Setting(setting) * Calendar.Minute;

    [Event(Family, "MARKET_Remove")]
    static object Remove(Call call, int _index) => TakeBack(call, Kind.Public, _index);

    [Event(Family, "MARKET_PRIVATE_REMOVE")]
    static object RemovePrivate(Call call, int _index) => TakeBack(call, Kind.Private(call), _index);

    static object TakeBack(Call call, Kind kind, int place)
    {
        var slot = SlotAt(call, call.Me, kind, place);
        if (slot.IsEmpty) return new { return_code = AlreadyTakenBack, item = Show(call, slot, "") };
        if (slot.IsPaid(call.Now))
            return new { return_code = AlreadySold, item = Show(call, slot, BuyerOf(call, slot with { Sold = true })) };
        var empty = Vacate(call, kind, slot, "private_register_cancel_cool_time");
        string claim = Owe(call, $"{slot.Id}", slot.Item, slot.Count);
        Claims.Owe(call, claim, new((int)KZMType.BlueStone, -StallRules.RemovalFee));
        return new { return_code = Done, item = Show(call, empty, ""), claim };
    }

    const string RestAfterSale = "private_receive_cool_time";

    sealed record Collected(int _coin, int _index, Shown _item, string claim);

    static Collected Collect(Call call, Kind kind, Slot slot)
    {
        Refused.Unless(slot.IsPaid(call.Now), Refused.Gone);
        if (!slot.Sold) NoteSale(call, call.Me, slot, slot.Time + Lifetime);
        var empty = Vacate(call, kind, slot, RestAfterSale);
        string claim = Owe(call, $"{slot.Id}", (int)KZMType.Gold, kind.Proceeds(slot.Cost));
        return new(slot.Cost, slot.Place, Show(call, empty, ""), claim);
    }

    static List<Collected> CollectAll(Call call, Kind kind) =>
        [.. SlotsOf(call, call.Me, kind).Where(slot => slot.IsPaid(call.Now))
            .Select(slot => Collect(call, kind, slot))];

    [Event(Family, "MARKET_Receive")]
    static object Receive(Call call, int _index) =>
        Collect(call, Kind.Public, SlotAt(call, call.Me, Kind.Public, _index));

    [Event(Family, "MARKET_PRIVATE_RECEIVE")]
    static object ReceivePrivate(Call call, int _index)
    {
        var kind = Kind.Private(call);
        return Collect(call, kind, SlotAt(call, call.Me, kind, _index));
    }

    [Event(Family, "MARKET_Receive_All")]
    static object ReceiveAll(Call call) => new { _list = CollectAll(call, Kind.Public) };

    [Event("MARKET_PRIVATE_RECEIVE_ALL")]
    static object ReceiveAllPrivate(Call call) =>
        new { _list = CollectAll(call, Kind.Private(call)), _time = EndOfRest(call, RestAfterSale) };

    [Event(Family, "MARKET_PRIVATE_CLEAR_COOLTIME")]
    static object EndRest(Call call, int _index)
    {
        var kind = Kind.Private(call);
        var slot = SlotAt(call, call.Me, kind, _index);
        if (!slot.IsEmpty || slot.Time <= call.Now) return new { return_code = Refusal };
        Clear(call, kind, _index);
        return new { return_code = Done };
    }

    [Event(Family, "MARKET_Capacity_Buy")]
    static object Grow(Call call, int _new_capacity) => Grow(call, Kind.Public, _new_capacity);

    [Event(Family, "MARKET_PRIVATE_CAPACITY_BUY")]
    static object GrowPrivate(Call call, int _new_capacity) => Grow(call, Kind.Private(call), _new_capacity);

    static object Grow(Call call, Kind kind, int capacity)
    {
        int price = kind.SlotPrice * Math.Clamp(capacity - kind.FirstCapacity, 0, kind.MostSlots);
        long cash = Claims.CashOf(call) - price;
        if (capacity != kind.CapacityOf(call, call.Me) + 1 || capacity > kind.MostSlots || cash < 0)
            return new { return_code = Refusal };
        call.Store.Run("REPLACE INTO stall VALUES (?1, ?2, ?3)", call.Me, kind.IsPrivate, capacity);
        Claims.Owe(call, KZMType.BlueStone, -price);
        return new { return_code = Done, result_capacity = capacity, cash };
    }
}
