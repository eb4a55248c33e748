using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public sealed class Purchases : Host
{
    const int Cash = 230001, Monthly = 250001, Weekly = 251001, Once = 260001, Mailed = 260002, Rush = 270001,
        Hot = 271002, Gold = 231001, MonthlyGold = 250011;

    public Purchases()
    {
        Table("cash_purchases", Cash);
        Table("cash_packages", Monthly);
        Table("gold_purchases", Gold);
        Table("gold_packages", MonthlyGold);
        Table("weekly_packages", Weekly);
        Table("special_packages", Once, Mailed);
        Table("time_sale_packages", Rush, Rush + 1, Hot);
        Table("tip_purchases", 232001);
    }

    void Table(string name, params int[] ids) => Write($"tables/{name}.tsv",
        "Int32\tInt32\tString\tString\tString\tString\tInt32\tSingle\tInt32\tInt32\n"
        + "ID\tName\tPackage\tResource\tValue\tProductID\tPrice\tRevenue\tNext_ad_day\tMail\n"
        + string.Concat(ids.Select(id => $"{id}\t0\tp\tp\t[{(id is Gold or MonthlyGold ? 10002 : 10005)},40]\ttier\t200\t1\t3\t{(id == Mailed ? 1 : 0)}\n")));

    static JsonNode Pay(WirePlayer player, int package, string product = "tier") =>
        player.Ask("STORE_PAY", new { product, package });

    static JsonNode Validate(WirePlayer player, JsonNode receipt) => player.Ask("LOCAL_ORDER",
        new { ReceiptJson = receipt["json"], Signature = receipt["signature"], CustomTags = """{"10001": "9999"}""" });

    static JsonNode Book(WirePlayer player, JsonNode? orderId) => player.Ask("BuyVirtualGoodResponse", new { orderId });

    /// <summary>The booking; null when the store does not sell it.</summary>
    static JsonNode? Buy(WirePlayer player, int package) =>
        Pay(player, package) is var receipt && Result(receipt) == 0
            ? Book(player, Validate(player, receipt)["orderId"]) : null;

    static int Result(JsonNode reply) => (int)reply["result"]!;
    static JsonNode Log(WirePlayer player) => player.Ask("SHOP_OPERATE", new { handler = "LOAD_PURCHASE_LOG" });

    /// <summary>Or nothing at all could be bought.</summary>
    [Fact]
    public void In_the_place_of_a_newer_table_with_a_fault_the_shipped_one_serves()
    {
        const string Table = "tables/cash_purchases.tsv";
        Write("offers/gamedatabase/2/" + Table, File.ReadAllText(PathOf(Table)).Replace("\t200\t", "\tcheap\t"));
        Server.Downloads = new(PathOf("offers"));
        Assert.NotNull(Buy(Player(), Cash));
        Assert.Contains("cheap", Assert.Single(Reports));
        Reports.Clear();
    }

    [Fact]
    public void Nobody_pays_for_less_than_his_game_has_shown_him()
    {
        var player = Player();
        JsonNode PayFor(int count) =>
            player.Ask("STORE_PAY", new { product = "tier", package = Cash, shown = new[] { new { id = 10005, count } } });
        Assert.Null(PayFor(41)["json"]);
        Assert.Equal(500, (int)player.Ask("STORE_PURSE", new { })["cents"]!);
        Assert.NotNull(PayFor(40)["json"]);
    }

    [Fact]
    public void Vouchers_come_every_week_up_to_a_limit_and_a_price_beyond_them_takes_none()
    {
        WirePlayer player = Player(), saver = Player("Ben");
        int Vouchers() => Left(player);
        static int Left(WirePlayer player) => (int)player.Ask("STORE_PURSE", new { })["cents"]!;
        int Bought()
        {
            int count = 0;
            while (Buy(player, Cash) != null) count++;
            return count;
        }
        Assert.Equal((500, 5), (Vouchers(), Bought()));
        Assert.Equal(3, Result(Pay(player, Cash)));
        Assert.Equal(500, Left(saver));
        Now = Now.AddDays(14);
        Assert.Equal((1000, 10), (Vouchers(), Bought()));
        Assert.Equal(1500, Left(saver));
        Now = Now.AddDays(364);
        Assert.Equal((5000, 50), (Vouchers(), Bought()));

        // No week brings them twice, wherever the date is set, and one that stood ahead costs none of those that come.
        foreach (var (days, left) in new[] { (0, 0), (-700, 500), (0, 500), (-700, 500), (70, 5000) }) Assert.Equal(left, On(days));
        Assert.Equal(50, Bought());
        foreach (var (days, left) in new[] { (70, 0), (0, 0), (70, 0), (7, 500) }) Assert.Equal(left, On(days));

        int On(int days)
        {
            var today = Now;
            Now = Now.AddDays(days);
            int left = Vouchers();
            Now = today;
            return left;
        }
    }

    [Fact]
    public void A_forged_or_borrowed_receipt_is_refused_and_changes_nothing()
    {
        var (player, other) = (Player(), Player("Ben"));
        var receipt = Pay(player, Cash);
        string json = (string)receipt["json"]!;
        Assert.Equal(1, Result(Validate(other, receipt)));
        foreach (var (member, value) in new[] { ("json", json.Replace($"{Cash}", $"{Once}")), ("signature", "0") })
        {
            var forged = receipt.DeepClone();
            forged[member] = value;
            Assert.Equal(1, Result(Validate(player, forged)));
        }
        Assert.Equal(-1, Result(Book(player, JsonNode.Parse(json)!["orderId"])));
        Assert.Equal(-1, Result(Book(player, null)));
        Assert.Equal(-1, Result(Pay(player, Cash, product: "a cheaper one")));
        Assert.Null(Log(player)["last_purchase_time"]);
        Assert.Empty(player.Mailbox());
    }

    [Fact]
    public void An_order_gives_the_goods_of_the_tables_until_the_game_has_saved_them()
    {
        var player = Player();
        var receipt = Pay(player, Cash);
        var order = Validate(player, receipt)["orderId"];
        // The first reply is lost.
        Book(player, order);
        Assert.Equal(0, Result(Validate(player, receipt)));
        var booking = Book(player, order);
        Same("[{'id':10005,'count':40}]", booking["goods"]);
        Assert.Equal(Epoch + 3 * 86_400_000L, (long)booking["next_ad_time"]!);

        player.Save(new { Key = Common.ChangePackets.ReceiptKey, Data = $"order {order}" });
        Assert.Equal((2, -1), (Result(Validate(player, receipt)), Result(Book(player, order))));
        player.Part("USER_Info");
        Assert.Empty(player.Mailbox());
    }

    [Fact]
    public void A_payment_whose_receipt_was_lost_is_neither_taken_twice_nor_forgotten()
    {
        var player = Player();
        var lost = Pay(player, Once);
        Assert.True((bool)Log(player)["unfinished_order"]!);
        Assert.Equal((string)lost["json"]!, (string)Pay(player, Once)["json"]!);

        Assert.Equal(Cash, (int)Buy(player, Cash)!["package"]!);
        Assert.Single(player.Mailbox());
        Assert.Equal(2, Result(Validate(player, lost)));
        Assert.Null(Buy(player, Once));
        Assert.Null(Log(player)["unfinished_order"]);
    }

    [Fact]
    public void A_package_by_mail_is_sent_once_and_waits_for_years()
    {
        var player = Player();
        Buy(player, Mailed);
        Now = Now.AddYears(2);
        player = Player();
        player.Part("USER_Info");
        Assert.Single(player.Mailbox());
    }

    // It is Wednesday, 10 March, 19:00 on the shop's calendar.
    [Theory]
    [InlineData(Weekly, 52, false)]
    [InlineData(Weekly, 53, true)]
    [InlineData(Monthly, 21 * 24 + 4, false)]
    [InlineData(Monthly, 21 * 24 + 5, true)]
    [InlineData(Monthly, 366 * 24, true)]
    [InlineData(Once, 366 * 24, false)]
    [InlineData(Cash, 0, true)]
    public void The_store_keeps_the_limits_without_a_word_from_the_game(int package, int hours, bool again)
    {
        Assert.NotNull(Buy(Player(), package));
        Now = Now.AddHours(hours);
        Assert.Equal(again, Buy(Player(), package) != null);
    }

    [Fact]
    public void The_box_of_the_day_is_sold_once_a_day_and_in_turn()
    {
        var player = Player();
        void Open() => player.Ask("SET_TIME_RUSH", new { Index = 0, Time = long.MaxValue, Get = 0 });
        Assert.Null(Buy(player, Rush));
        Open();
        Assert.Null(Buy(player, Rush + 1));
        Assert.NotNull(Buy(player, Rush));
        Open();
        Assert.Null(Buy(player, Rush + 1));
        Now = Now.AddHours(6);
        Open();
        Assert.Equal(0, (int)Buy(player, Rush + 1)!["TimeRush"]!["index"]!);

        // One that opens half an hour before midnight ends in the next day, which has its own all the same.
        Now = Now.Date.AddDays(2).AddHours(14.5);
        Open();
        Now = Now.AddMinutes(70);
        Open();
        Assert.NotNull(Buy(player, Rush));

        // The next in turn is no longer in the table.
        Table("time_sale_packages", Rush, Hot);
        Restart();
        Now = Now.AddDays(1);
        Open();
        Assert.NotNull(Buy(player, Rush));
    }

    [Fact]
    public void A_hot_time_adds_its_material_and_nothing_dearer()
    {
        var player = Player();
        Assert.Equal(
            "malformed", player.Error("SET_HOT_TIME", new { package_id = Hot - 1, item_id = 10001, complete = 0 }));
        player.Ask("SET_HOT_TIME", new { package_id = Hot - 1, item_id = 40001, complete = 0 });
        Same("[{'id':10005,'count':40},{'id':40001,'count':3}]", Buy(player, Hot)!["goods"]);
        Assert.Null(Buy(player, Hot));
    }

    [Fact]
    public void An_exchange_charges_the_stored_cash()
    {
        var player = Player();
        var request = new { handler = "PURCHASE_CURRENCY", @operator = "purchase", currency = 10005, id = 232001 };
        JsonNode BuyAsShown(int price, int shown) => player.Ask(
            "SHOP_OPERATE", new { request.handler, request.@operator, request.currency, request.id, price, shown });
        // The price has gone up since his game read it, or the pack holds less.
        Same("{'result':false,'cost':250,'currency':0}", BuyAsShown(199, 40));
        Same("{'result':false,'cost':250,'currency':0}", BuyAsShown(200, 41));
        Same("{'result':true,'cost':50,'currency':40}", BuyAsShown(200, 40));
        Same("{'result':false,'cost':50,'currency':40}", player.Ask("SHOP_OPERATE", request));
    }

    [Fact]
    public void A_pack_of_gold_holds_more_at_a_higher_level()
    {
        var player = Player();
        Same("[{'id':10002,'count':60}]", Buy(player, MonthlyGold)!["goods"]);
        Same("{'result':true,'cost':50,'currency':60}", player.Ask("SHOP_OPERATE",
            new { handler = "PURCHASE_CURRENCY", @operator = "purchase", currency = 10002, id = Gold }));
    }

    [Theory]
    [InlineData("SET_MYSHOP_LOG", "reset", true)]
    [InlineData("SET_SEASON_MYSHOP_LOG", "reset", false)]
    [InlineData("SET_SEASON_MYSHOP_LOG", "reset_by_cash", true)]
    public void A_card_is_sold_once_and_a_paid_stock_keeps_its_time(string handler, string op, bool keepsTime)
    {
        var player = Player();
        JsonNode Change(object value) => player.Ask("SHOP_OPERATE", new { handler, value });
        var list = new[] { new { id = 54001, sold_out = false } };
        long drawn = (long)Change(new { op = "reset", value = new { list } })["data"]!["time"]!;
        int BuyCard(int index) => (int)Change(new { op = "buy", index })["return_code"]!;
        Assert.Equal((0, -1, -1), (BuyCard(0), BuyCard(0), BuyCard(1)));
        Now = Now.AddMinutes(1);
        var stock = Change(new { op, value = new { list, time = 5 } })["data"]!;
        Assert.Equal(keepsTime ? drawn : Epoch, (long)stock["time"]!);
    }
}
