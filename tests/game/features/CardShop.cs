using Engine;
using TOWN;
using static GameSparksPurchase;

namespace Game.Tests;

public sealed class CardShop : SmallTown
{
    sealed class Shop : UIPopupStoreMyShop
    {
        public MYSHOP.ITEM After(MYSHOP.ITEM bought) => Successor(bought);
    }

    [Fact]
    public void The_only_building_on_sale_can_be_bought_no_oftener_than_any_other()
    {
        const int Latest = 9, OnSale = 5, Kiosk = 52101;
        EventManager.Instace.list = [new() { id = 2, index = OnSale }, new() { id = 1, index = Latest }];
        Offer(new BuildingServiceData { id = Kiosk, category = 2, my_shop_cash = 100, events = [2] });
        var shop = new SceneObject("shop").Add<Shop>();
        var slot = new MYSHOP.ITEM { id = Kiosk, open = true };
        GameSparksContents.Instance.purchase.my_shop.list = [slot];
        int bought = 0;
        for (; !slot.sold_out && bought < 9; bought++) slot = shop.After(slot);
        Assert.Equal(NetEventFirebaseRemoteConfig.MyshopRefreshMaxCount(), bought);
    }
}
