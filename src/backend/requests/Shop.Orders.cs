using System.Text.Json;
using static ReceiptAnswer;

namespace Backend;

/// <summary>
/// The road of an order: the stand-in store writes a receipt (and takes no money), the receipt is validated, and the
/// order is booked, once. Its goods are fixed from the tables when it is paid; a request only ever names it.
/// </summary>
static class Orders
{
    const int Paid = 0, Valid = 1, Booked = 2;
    /// <summary>The row of the mail table with which goods arrive that the game did not hand over itself.</summary>
    const int Letter = 10030;
    const long LetterLife = 3650 * Calendar.Day;

    [Migration("orders", 1)]
    const string Tables = """
        CREATE TABLE store_order (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            package INTEGER NOT NULL, goods TEXT NOT NULL, receipt TEXT NOT NULL, signature TEXT NOT NULL,
            state INTEGER NOT NULL);
        CREATE INDEX store_order_player ON store_order (player, state);
        """;

    sealed record Line(int id, int count);
    sealed record Order(string Id, int Package, List<Line> Goods, string Receipt, string Signature, int State)
    {
        public string Claim => "order " + Id;
    }

    static List<Order> Find(Call call, string condition, object value) => call.Store.All(
        $"SELECT id, package, goods, receipt, signature, state FROM store_order WHERE player = ?1 AND {condition}",
        row => new Order(row.GetString(0), row.GetInt32(1), JsonSerializer.Deserialize<List<Line>>(row.GetString(2))!,
            row.GetString(3), row.GetString(4), row.GetInt32(5)),
        call.Me, value);

    static void Advance(Call call, Order order, int state) =>
        call.Store.Run("UPDATE store_order SET state = ?2 WHERE id = ?1", order.Id, state);

    /// <summary>The order that has been paid, but whose receipt no game has shown. There is one at most.</summary>
    static Order? Unshown(Call call) => Find(call, "state = ?2", Paid).SingleOrDefault();

    public static bool HasUnfinished(Call call) => Unshown(call) != null;

    static object Slip(string json, string signature) => new { result = Accepted, json, signature };

    /// <summary>
    /// The store's till. Nothing that was paid earlier is lost: who asks for the same package again, not having seen
    /// its receipt, gets that receipt; the goods of any other order go by mail.
    /// </summary>
    /// <param name="shown">The goods that the player has seen. The host may have changed the offer since his game read it.</param>
    [Event("STORE_PAY")]
    static object Pay(Call call, string product, int package, List<Line>? shown = null)
    {
        var offer = Offer.Find(call, package);
        if (offer == null || offer.Package.product_id != product) return new { result = NothingThere };
        if (Unshown(call) is { } earlier)
        {
            if (earlier.Package == package) return Slip(earlier.Receipt, earlier.Signature);
            Advance(call, earlier, Valid);
        }
        MailValidated(call);
        if (!offer.IsOpen(call)) return new { result = NothingThere };
        var goods = offer.Goods(call).ConvertAll(item => new Line(item.id, item.count));
        if (shown?.Exists(seen => !goods.Exists(line => line.id == seen.id && line.count >= seen.count)) == true)
            return new { result = NothingThere };
        if (!Purse.Pay(call, offer.Price(call))) return new { result = Declined };
        string orderId = call.Server.RandomHex(8), signature = call.Server.RandomHex(32);
        string json = Wire.Write(new { orderId, productId = product, package, purchaseTime = call.Date });
        call.Store.Run("INSERT INTO store_order VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7)",
            orderId, call.Me, package, Wire.Write(goods), json, signature, Paid);
        return Slip(json, signature);
    }

    /// <summary>A receipt that may never have reached the game.</summary>
    [Event("STORE_UNFINISHED")]
    static object Unfinished(Call call) =>
        Unshown(call) is { } order ? Slip(order.Receipt, order.Signature) : new { result = NothingThere };

    /// <summary>A booked order passes again for as long as its goods are owed: the reply may have been lost.</summary>
    [Event("LOCAL_ORDER")]
    static object Validate(Call call, string ReceiptJson, string Signature = "")
    {
        if (Find(call, "signature = ?2", Signature) is not [var order] || order.Receipt != ReceiptJson)
            return new { result = Forged };
        if (order.State == Booked && !Claims.IsOwed(call, order.Claim)) return new { result = Used };
        if (order.State == Paid) Advance(call, order, Valid);
        return new { result = Accepted, orderId = order.Id };
    }

    /// <param name="orderId">
    /// Without it, as at the start, nobody waits for goods: those of every order go by mail.
    /// </param>
    [Event("BuyVirtualGoodResponse")]
    static object Book(Call call, string? orderId = null)
    {
        if (orderId == null) return new { result = MailValidated(call) > 0 ? Accepted : NothingThere };
        if (Find(call, "id = ?2", orderId) is not [{ State: not Paid } order]) return new { result = NothingThere };
        if (order.State == Valid) Book(call, order, byMail: Offer.Find(call, order.Package)?.Package.mail ?? false);
        else if (!Claims.IsOwed(call, order.Claim)) return new { result = NothingThere };
        var record = Shop.Record(call);
        return new
        {
            result = Accepted,
            package = order.Package,
            goods = order.Goods,
            last_purchase_time = record["last_purchase_time"],
            next_ad_time = Adverts.NextAdTime(call),
            is_purchaser = true,
            TimeRush = record["TimeRush"],
        };
    }

    static int MailValidated(Call call)
    {
        var orders = Find(call, "state = ?2", Valid);
        foreach (var order in orders) Book(call, order, byMail: true);
        return orders.Count;
    }

    static void Book(Call call, Order order, bool byMail)
    {
        Advance(call, order, Booked);
        foreach (var line in order.Goods)
        {
            var reward = new Mail.Reward(line.id, line.count, messageID: Letter, expiryDate: call.Date + LetterLife);
            if (byMail) Mail.Send(call, call.Me, reward);
            else Claims.Owe(call, order.Claim, reward);
        }
        // What was paid for is delivered, even if its offer has left the tables since.
        if (Offer.Find(call, order.Package) is not { } offer) return;
        offer.NoteBought(call);
        Adverts.Pause(call, offer.Package.next_ad_day);
    }
}
