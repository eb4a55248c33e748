using System.Text.Json.Nodes;
using Sunmere;

namespace Backend.Tests;

public class Market : Neighbourhood
{
    const string Family = "MARKET_EVENTS";
    const int Juice = 30001, Everybody = 1, OnlyFriends = 2;

    public Market() => Write("tables/recipes.tsv", """
        Int32 Int32 Int32 Int32 Int32
        ID Rank View TradeMin TradeMax
        30001 4 1 10 30
        30002 9 1 50 150
        """.Replace(' ', '\t'));

    static JsonNode Offer(WirePlayer seller, int cost = 40, int publish = Everybody, int index = 0, int count = 2,
        int id = Juice) =>
        seller.Ask(Family, new
        {
            handler = "MARKET_Register",
            _index = index,
            _id = id,
            _count = count,
            _cost = cost,
            _publish = publish
        });

    static int OfferTo(WirePlayer seller, string buyer) => (int)seller.Ask(Family, new
    {
        handler = "MARKET_PRIVATE_REGISTER",
        _index = 0,
        _id = Juice,
        _count = 2,
        _cost = 40,
        _type = 0,
        _player_ids = new[] { buyer },
    })["result"]!;

    static bool Buys(WirePlayer buyer, string seller, int cost = 40, string handler = "MARKET_Buy", int count = 2) =>
        (int)buyer.Ask(Family,
        new
        {
            handler,
            _market_id = seller,
            _item_index = 0,
            _item_id = Juice,
            _item_count = count,
            _item_cost = cost
        })["return_code"]! == 0;

    static JsonNode FirstSlot(WirePlayer viewer, string owner, string stall = "Market") =>
        viewer.Ask(Family, new { handler = "LOAD_Market", _auth_token = owner })[stall]!["items"]![0]!;

    static object AtFirstSlot(string handler) => new { handler, _index = 0 };

    static IEnumerable<(int, int)> MailAtNextStart(WirePlayer player)
    {
        player.Part("USER_Info");
        return player.Mailbox().Select(mail => ((int)mail!["itemID"]!, (int)mail["value"]!));
    }

    static void Befriend(WirePlayer player, WirePlayer other)
    {
        Make(player, "REQUEST", other.Id);
        Make(other, "ACCEPT", player.Id);
    }

    [Fact]
    public void Each_look_at_the_market_shows_others()
    {
        var mia = Player();
        Assert.True(Enumerable.Range(0, 20).Select(Look).Distinct().Count() > 1);

        string Look(int _)
        {
            Now = Now.AddSeconds(1);
            return (string)mia.Ask(Family, new { handler = "LOAD_Market", _auth_token = "", _count = 1 })["Market"]![0]!["PlayerId"]!;
        }
    }

    [Theory]
    [InlineData(20, 2, 0, Juice, 0)]
    [InlineData(60, 2, 3, Juice, 0)]
    [InlineData(19, 2, 0, Juice, 1)]
    [InlineData(61, 2, 0, Juice, 1)]
    [InlineData(40, 2, 4, Juice, -1)]
    [InlineData(40, 2, -1, Juice, -1)]
    [InlineData(0, 0, 0, Juice, -1)]
    [InlineData(220, 11, 0, Juice, -1)]
    [InlineData(40, 2, 0, 10001, -1)]
    public void An_offer_keeps_to_the_bounds_and_the_open_slots(int cost, int count, int index, int id, int result) =>
        Assert.Equal(result, (int)Offer(Player(), cost, Everybody, index, count, id)["result"]!);

    [Fact]
    public void A_slot_is_sold_once_and_collected_once_and_neither_side_loses_by_a_crash()
    {
        var (mia, ben, eve) = (Player(), Player("Ben"), Player("Eve"));
        Offer(mia);
        Assert.Equal(-1, (int)Offer(mia)["result"]!);
        Assert.Equal("gone", mia.Error(Family, AtFirstSlot("MARKET_Receive")));
        Assert.Equal([false, false, true, false],
            [Buys(mia, mia.Id), Buys(ben, mia.Id, cost: 20), Buys(ben, mia.Id), Buys(eve, mia.Id)]);
        Assert.Equal(1, (int)mia.Ask(Family, AtFirstSlot("MARKET_Remove"))["return_code"]!);
        Assert.Equal([null, "gone"],
            [mia.Error(Family, AtFirstSlot("MARKET_Receive")), mia.Error(Family, AtFirstSlot("MARKET_Receive"))]);

        Assert.Equal([(10002, 36)], MailAtNextStart(mia));
        Assert.Equal([(Juice, 2)], MailAtNextStart(ben));
        Assert.Equal([(Juice, -2)], mia.Unpaid());
        Assert.Equal([(10002, -40)], ben.Unpaid());
    }

    [Fact]
    public void What_nobody_may_buy_goes_to_the_rich_friend_after_a_day()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        Offer(mia, publish: OnlyFriends);
        Assert.Equal((0, false), ((int)FirstSlot(ben, mia.Id)["id"]!, Buys(ben, mia.Id)));
        Befriend(mia, ben);
        Now = Now.AddDays(1);
        Assert.False(Buys(ben, mia.Id));
        Assert.Equal(40, (int)mia.Ask(Family, AtFirstSlot("MARKET_Receive"))["_coin"]!);
    }

    [Fact]
    public void A_private_offer_is_seen_and_bought_only_by_its_addressee_and_then_its_slot_rests()
    {
        var (mia, ben, eve) = (Player(), Player("Ben"), Player("Eve"));
        Assert.Equal(-1, OfferTo(mia, ben.Id));
        Befriend(mia, ben);
        Befriend(mia, eve);
        Assert.Equal(0, OfferTo(mia, ben.Id));
        Assert.Equal([Juice, 0],
            new[] { ben, eve }.Select(who => (int)FirstSlot(who, mia.Id, "Market_Private")["id"]!));
        Assert.Equal([false, true], new[] { eve, ben }.Select(who => Buys(who, mia.Id, handler: "MARKET_PRIVATE_BUY")));
        mia.Ask("MARKET_PRIVATE_RECEIVE_ALL", new { _cool_time = 0 });
        Assert.Equal([(10002, 28)], MailAtNextStart(mia));
        Now = Now.AddMinutes(239);
        Assert.Equal(-1, OfferTo(mia, ben.Id));
        Now = Now.AddMinutes(1);
        Assert.Equal(0, OfferTo(mia, ben.Id));
    }

    [Fact]
    public void A_slot_costs_the_designers_price_and_is_added_once()
    {
        var mia = Player();
        int[] asked = [6, 5, 5, 6, 7, 8, 9];
        Assert.Equal([-1, 0, -1, 0, 0, 0, -1], asked.Select(capacity =>
            (int)mia.Ask(Family,
                new { handler = "MARKET_Capacity_Buy", _cash = 0, _new_capacity = capacity })["return_code"]!));
        Assert.Equal(-3 - 6 - 9 - 12, mia.Unpaid().Sum(price => price.Count));
    }

    [Theory]
    [InlineData(20, 10)]
    [InlineData(60, 480)]
    public void A_neighbour_buys_the_sooner_the_cheaper_it_is(int cost, int minutes)
    {
        var mia = Player();
        FirstSlot(mia, mia.Id);
        Offer(mia, cost);
        Now = Now.AddMinutes(minutes - 1);
        Assert.Equal("", (string)FirstSlot(mia, mia.Id)["buy"]!);
        Now = Now.AddMinutes(1);
        Assert.NotEqual("", (string)FirstSlot(mia, mia.Id)["buy"]!);
    }

    [Fact]
    public void A_neighbour_sells_each_offer_once_to_each_player_until_he_restocks()
    {
        var (mia, ben) = (Player(), Player("Ben"));
        var offer = FirstSlot(mia, Pia);
        Restart();
        Assert.Equal([true, false, true],
            new[] { mia, mia, ben }.Select(who => Buys(who, Pia, (int)offer["cost"]!, count: (int)offer["count"]!)));
        Now = Now.AddHours(4);
        Assert.Equal("", (string)FirstSlot(mia, Pia)["buy"]!);
    }

    [Fact]
    public void Materials_are_traded_like_goods()
    {
        Write("tables/materials.tsv", """
            Int32 Int32 Int32 Int32
            MaterialID Rank TradeMin TradeMax
            40001 1 15 45
            """.Replace(' ', '\t'));
        Assert.Equal(0, (int)Offer(Player(), id: 40001)["result"]!);
    }
}
