namespace Backend;

/// <summary>Purchases for real money. There is no store, so no order ever waits and the log of purchases is empty.</summary>
static class Shop
{
    [Event("SHOP_OPERATE", "LOAD_PURCHASE_LOG")]
    static object Log(Call call) => new { advertisement = Adverts.Schedule(call) };

    [Event("BuyVirtualGoodResponse")]
    static object BookOrders(Call call) => new { result = -1 };
}
