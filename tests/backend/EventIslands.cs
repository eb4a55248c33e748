using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

/// <summary>An island that opens twice a year.</summary>
public sealed class EventIslands : Host
{
    const int Island = 101, Present = 102, Package = 230101;

    public EventIslands()
    {
        Write("remote/operator/calendar.tsv", "String\tString\tString\tString\tInt32\nKind\tID\tFrom\tUntil\tFree\n"
            + $"island\t{Island}\t03-20\t04-24\t0\nisland\t{Island}\t07-01\t08-05\t0\nisland\t{Present}\t09-01\t09-20\t1");
        Write("tables/pass_packages.tsv", "Int32\tString\tString\tInt32\tInt32\nID\tValue\tProductID\tEvent\tMail\n"
            + $"{Package}\t[10005,40]\ttier\t{Island}\t0\n");
    }

    void On(int month, int day) => Now = new DateTime(2027, month, day, 12, 0, 0, DateTimeKind.Utc);

    static JsonNode Settle(WirePlayer player, long run = 0, int reward = 54401) =>
        player.Ask("SET_EVENT_REWARD", new { id = $"{Island}", value = 1, reward, run });
    static JsonNode Pay(WirePlayer player) => player.Ask("STORE_PAY", new { product = "tier", package = Package });
    static JsonNode? Pass(WirePlayer player) =>
        player.Ask("SHOP_OPERATE", new { handler = "LOAD_PURCHASE_LOG" })["upgradeable_pass"];

    static object Asking(int island) => new
    {
        handler = "SET_PURCHASE_DATA",
        property = "upgradeable_pass",
        value = new { event_id = island, reserve_event_id = island, time = 0L },
    };

    [Fact]
    public void An_event_reward_is_given_once_in_each_run()
    {
        On(4, 25);
        var player = Player();
        // A date that stood ahead ends a run before there is a building to hand over.
        Assert.Equal(0, (int)Settle(player, reward: 0)["result"]!);
        Assert.Equal(0, (int)Settle(player)["result"]!);
        Assert.Equal(1, (int)Settle(player)["result"]!);
        On(7, 2);
        // Whoever was away settles the old run while the next is under way.
        var late = Player("late");
        long march = new DateTimeOffset(2027, 3, 20, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();
        Assert.Equal([0, 1], new[] { late, late }.Select(who => (int)Settle(who, march)["result"]!));
        Assert.Equal(1, (int)Settle(player, march)["result"]!);
        On(8, 6);
        Assert.All([player, late], who => Assert.Equal(0, (int)Settle(who)["result"]!));
    }

    [Fact]
    public void A_pass_is_sold_once_while_its_island_is_open_and_ends_with_the_run()
    {
        On(3, 19);
        var player = Player();
        Assert.Equal(-1, (int)Pay(player)["result"]!);
        On(3, 20);
        var receipt = Pay(player);
        var order = player.Ask("LOCAL_ORDER", new { ReceiptJson = receipt["json"], Signature = receipt["signature"] });
        player.Ask("BuyVirtualGoodResponse", new { orderId = order["orderId"] });
        Assert.Equal(Island, (int)Pass(player)!["event_id"]!);
        Assert.Equal(-1, (int)Pay(player)["result"]!);

        // Noted while the date stands ahead, another island's takes nothing away.
        On(9, 2);
        player.Ask("SHOP_OPERATE", Asking(Present));
        On(3, 21);
        Assert.Equal(Island, (int)Pass(player)!["event_id"]!);
        Assert.Equal(-1, (int)Pay(player)["result"]!);
        On(7, 2);
        Assert.Null(Pass(player));
        Assert.Equal(0, (int)Pay(player)["result"]!);
    }

    [Fact]
    public void Only_a_pass_that_is_a_present_is_noted_without_payment()
    {
        On(3, 20);
        var player = Player();
        player.Error("SHOP_OPERATE", Asking(Island));
        Assert.Null(Pass(player));
        On(9, 2);
        player.Ask("SHOP_OPERATE", Asking(Present));
        Assert.Equal(Present, (int)Pass(player)!["event_id"]!);
    }
}
