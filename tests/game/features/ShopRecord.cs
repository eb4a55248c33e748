using AzureClient;

namespace Game.Tests;

/// <summary>The shop record as the game reads and keeps it.</summary>
public sealed class ShopRecord : OnlineFixture
{
    static GameSparksPurchase Shop => Services.purchase;

    public ShopRecord() => Shop.Init();

    /// <summary>Every reply of the shop has this, written with single quotes.</summary>
    void Answer(string scriptData) => Line = (key, body) =>
    {
        if (key != "SHOP_OPERATE") return Deliver(key, body);
        var reply = new AZRequestData(Deliver(key, body).Text)
            .Add("scriptData", AZJson.From(scriptData.Replace('\'', '"')));
        reply.BaseData.Remove("error");
        return new(200, reply.JSON);
    };

    [Fact]
    public void A_load_skips_what_it_cannot_read_and_refills_slots_that_may_be()
    {
        Answer("""
            {'Package': {'250001': 5, '250002': 'soon', 'x': 7},
                'month_subscribe': {'290001': '86400', '290002': 'never'},
             'MyShop': {'time': 9, 'list': [{'sold_out': true, 'reset': 1}, {'sold_out': true, 'reset': 9}]},
             'SeasonMyShop': {'list': [{'sold_out': true, 'reset': 2}, {'sold_out': true, 'reset': 0}]},
             'Shardshop': {'time': 9}}
            """);
        Shop.Load();
        Until(() => Shop.IsLoadComplete);
        Assert.Equal(250001, Assert.Single(Shop.list).id);
        Assert.Equal(86400, Assert.Single(Shop.month_subscribes).buy_time);
        Assert.Equal([false, true, false, true], Shop.my_shop.list.Concat(Shop.season_my_shop.list)
            .Select(slot => slot.sold_out));
        Assert.Equal((9, 0), (Shop.my_shop.time, Shop.shard.time));
    }

    [Theory]
    [InlineData("'return_code': 0,", true, 9)]
    [InlineData("'return_code': 1,", true, 0)]
    [InlineData("'return_code': -2,", false, 0)]
    [InlineData("", false, 0)]
    public void Only_a_plain_yes_brings_a_new_stock(string code, bool succeeds, long time)
    {
        Answer("{" + code + "'data': {'time': 9, 'list': []}}");
        bool? heard = null;
        Shop.SET_MYSHOP_LOG(new AZRequestData(), () => heard = true, () => heard = false);
        Until(() => heard != null);
        Assert.Equal((succeeds, time), (heard!.Value, Shop.my_shop.time));
    }

    [Fact]
    public void A_purchase_is_noted_while_the_service_is_busy()
    {
        Shop.CHECK_ONLY_ONE(260001, () => { });
        Shop.SET_ONLY_ONE(260002);
        Assert.False(Shop.CheckOnlyOneAble(260002));
        Until(Shop.IsWait);
        Shop.Init();
        Shop.Load();
        Until(() => Shop.IsLoadComplete);
        Assert.Equal([260002], Shop.only_one);
    }
}
