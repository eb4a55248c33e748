using Common;
using Microsoft.Data.Sqlite;

namespace Backend;

// What the stalls hold, and how each player sees them.
static partial class Market
{
    public const int LifetimeDays = 1;
    const long Lifetime = LifetimeDays * Calendar.Day;
    const int KeptSales = 50;

    // An empty slot has a row only while it rests. Times are epoch milliseconds.
    [Migration("market", 1)]
    const string Tables = """
        CREATE TABLE stall (player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, private INTEGER NOT NULL,
            capacity INTEGER NOT NULL, PRIMARY KEY (player, private));
        CREATE TABLE stall_slot (id INTEGER PRIMARY KEY AUTOINCREMENT,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, private INTEGER NOT NULL, place INTEGER NOT NULL,
            item INTEGER NOT NULL, count INTEGER NOT NULL, cost INTEGER NOT NULL, time INTEGER NOT NULL,
            audience INTEGER NOT NULL, level INTEGER NOT NULL, sold INTEGER NOT NULL DEFAULT 0,
            UNIQUE (player, private, place));
        CREATE INDEX stall_slot_open ON stall_slot (time, level, player)
            WHERE private = 0 AND sold = 0 AND audience = 1;
        CREATE TABLE stall_party (slot INTEGER NOT NULL REFERENCES stall_slot ON DELETE CASCADE,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE, bought INTEGER NOT NULL,
            PRIMARY KEY (slot, player));
        CREATE INDEX stall_party_player ON stall_party (player);
        CREATE TABLE stall_sale (id INTEGER PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            item INTEGER NOT NULL, count INTEGER NOT NULL, cost INTEGER NOT NULL, time INTEGER NOT NULL);
        CREATE INDEX stall_sale_player ON stall_sale (player);
        """;

    /// <summary>Who may buy a slot. Without any of these, only the players whom it names.</summary>
    [Flags]
    enum Audience { Named = 0, Everybody = 1, Friends = 2, Clan = 4 }

    /// <summary>What differs between a player's two stalls.</summary>
    /// <param name="SlotPrice">In cash, of the first bought slot; each further one costs as much more.</param>
    sealed record Kind(bool IsPrivate, int FirstCapacity, int MostSlots, int SlotPrice, float Fee, string SaleNotice)
    {
        public static readonly Kind Public =
            new(false, StallRules.FirstSlots, StallRules.MostSlots, StallRules.SlotPrice, StallRules.Fee, "MARKET_Sell");

        public static Kind Private(Call call)
        {
            var content = call.Server.Content;
            return new(true, content.Setting("private_capacity_start"), content.Setting("private_capacity_total"),
                content.Setting("private_capacity_extend_cash"), content.Fraction("private_fee"),
                "MARKET_PRIVATE_Sell");
        }

        public int CapacityOf(Call call, string owner) => Math.Max(FirstCapacity, (int)call.Store.Number(
            "SELECT capacity FROM stall WHERE player = ?1 AND private = ?2", owner, IsPrivate));

        public int Proceeds(int cost) => StallRules.Proceeds(cost, Fee);
    }

    /// <param name="Time">When it was filled; of an empty one, when its rest ends.</param>
    sealed record Slot(long Id, int Place, int Item, int Count, int Cost, long Time, Audience Audience, bool Sold)
    {
        public static Slot Empty(int place) => new(0, place, 0, 0, 0, 0, Audience.Named, false);

        public bool IsEmpty => Item == 0;

        /// <summary>What nobody has bought in time goes to the rich friend; no row says so.</summary>
        public bool IsForSale(long now) => !IsEmpty && !Sold && now - Time < Lifetime;
        public bool IsPaid(long now) => !IsEmpty && !IsForSale(now);
    }

    class Goods
    {
        public int id = 0;
        [Column("TradeMin")] public int min = 0;
        [Column("TradeMax")] public int max = 0;
        [Column("Rank")] public int level = 0;
    }

    [Table("ID"), Column("ID", Field = nameof(id))]
    sealed class Recipe : Goods
    {
        [Column("View")] public bool view = false;
    }

    [Table("MaterialID"), Column("MaterialID", Field = nameof(id))]
    sealed class Material : Goods;

    static List<Recipe> Recipes(Call call) => call.Server.Content.Table<Recipe>("recipes");

    static Goods? GoodsOf(Call call, int id) => (Goods?)Recipes(call).Find(goods => goods.id == id)
        ?? call.Server.Content.Table<Material>("materials").Find(goods => goods.id == id);

    static List<Slot> SlotsOf(Call call, string owner, Kind kind) => call.Store.All("""
        SELECT id, place, item, count, cost, time, audience, sold FROM stall_slot
        WHERE player = ?1 AND private = ?2 ORDER BY place
        """, ReadSlot, owner, kind.IsPrivate);

    static Slot ReadSlot(SqliteDataReader row) =>
        new(row.GetInt64(0), row.GetInt32(1), row.GetInt32(2), row.GetInt32(3),
            row.GetInt32(4), row.GetInt64(5), (Audience)row.GetInt32(6), row.GetBoolean(7));

    static Slot SlotAt(Call call, string owner, Kind kind, int place) => At(SlotsOf(call, owner, kind), place);
    static Slot At(List<Slot> slots, int place) => slots.Find(slot => slot.Place == place) ?? Slot.Empty(place);

    /// <summary>Puts a slot into the caller's stall in place of what was there.</summary>
    static Slot Put(Call call, Kind kind, Slot slot, int level = 0)
    {
        Clear(call, kind, slot.Place);
        long id = call.Store.Number(
            "INSERT INTO stall_slot VALUES (NULL, ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, 0) RETURNING id",
            call.Me, kind.IsPrivate, slot.Place, slot.Item, slot.Count, slot.Cost, slot.Time,
            (int)slot.Audience, level);
        return slot with { Id = id };
    }

    static void Clear(Call call, Kind kind, int place) => call.Store.Run(
        "DELETE FROM stall_slot WHERE player = ?1 AND private = ?2 AND place = ?3", call.Me, kind.IsPrivate, place);

    static List<string> NamedIn(Call call, Slot slot) =>
        call.Store.All("SELECT player FROM stall_party WHERE slot = ?1", row => row.GetString(0), slot.Id);

    /// <summary>A buyer who has deleted his account has the rich friend stand in for him.</summary>
    static string BuyerOf(Call call, Slot slot) => !slot.Sold ? "" :
        call.Store.Text("SELECT player FROM stall_party WHERE slot = ?1 AND bought", slot.Id) ?? Neighbours.RichFriend;

    static bool IsOfferedTo(Call call, string owner, Slot slot, string player) =>
        slot.Audience.HasFlag(Audience.Everybody)
        || slot.Audience.HasFlag(Audience.Friends) && Friends.Are(call, owner, player)
        || slot.Audience.HasFlag(Audience.Clan) && Clans.MatesOf(call, owner).Contains(player)
        || NamedIn(call, slot).Contains(player);

    /// <summary>A slot on the wire.</summary>
    /// <param name="time">UTC ticks when it is filled; epoch milliseconds when it rests.</param>
    sealed record Shown(int id = 0, int count = 0, int cost = 0, long time = 0, int publish = 0, int type = 1)
    {
        public string buy { get; init; } = "";
        public string buyer_name { get; init; } = "";
        public int icon { get; init; }
        public string photo_url { get; init; } = "";
        public List<string> playerIds { get; init; } = [];
    }

    static long TicksOf(long time) => DateTime.UnixEpoch.Ticks + time * TimeSpan.TicksPerMillisecond;

    static Shown Show(Call call, Slot slot, string buyer)
    {
        if (slot.IsEmpty) return new(time: slot.Time);
        // A private slot's type is its audience without the bit for everybody.
        var shown = new Shown(slot.Item, slot.Count, slot.Cost, TicksOf(slot.Time), (int)slot.Audience,
            (int)slot.Audience >> 1);
        if (buyer == "") return shown;
        var profile = Records.ProfileOf(call, buyer);
        return shown with
        {
            buy = buyer,
            buyer_name = profile.name,
            icon = profile.photo,
            photo_url = profile.photo_url,
        };
    }

    /// <summary>Of what is meant for others, a visitor learns only that a private slot is taken.</summary>
    static Shown ShowToCaller(Call call, string owner, Kind kind, Slot slot)
    {
        if (owner == call.Me) return Show(call, slot, BuyerOf(call, slot)) with { playerIds = NamedIn(call, slot) };
        if (slot.IsEmpty) return new();
        if (!IsOfferedTo(call, owner, slot, call.Me))
            return kind.IsPrivate ? new(count: 1, time: TicksOf(slot.Time), type: 0) : new();
        List<string> named = slot.Audience == Audience.Named ? [call.Me] : [];
        return Show(call, slot, BuyerOf(call, slot)) with { playerIds = named };
    }

    // The game wants every slot that a stall can ever have, also the closed ones.
    static object Stall(Call call, string owner, Kind kind)
    {
        var profile = Records.ProfileOf(call, owner);
        bool invented = !kind.IsPrivate && Neighbours.Find(call, owner) != null;
        var slots = invented ? NeighbourSlots(call, owner) : SlotsOf(call, owner, kind);
        return new
        {
            profile.name,
            userRank = profile.rank,
            PlayerId = owner,
            capacity = kind.CapacityOf(call, owner),
            profile.photo,
            profile.photo_url,
            items = Enumerable.Range(0, kind.MostSlots).Select(place => At(slots, place)).Select(slot =>
                invented ? Show(call, slot, slot.Sold ? call.Me : "") : ShowToCaller(call, owner, kind, slot)).ToList(),
        };
    }

    /// <summary>A player's two stalls as the caller may see them.</summary>
    public static (object Public, object Private) StallsOf(Call call, string owner) =>
        (Stall(call, owner, Kind.Public), Stall(call, owner, Kind.Private(call)));
}
