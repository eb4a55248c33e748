using TOWN;
using static TOWN.UIPopupEventShop.TYPE;

namespace Sunmere;

static class OfferSamples
{
    static void Shop(UIPopupEventShop.TYPE tab)
    {
        USER.User.me.info.Rank = 12;
        UIPopupEventShop.OpenAt(tab);
    }

    [Sample("town_event_shop")] static void Monthly() => Shop(MONTHLY);
    [Sample("town_event_shop:cash")] static void Cash() => Shop(CASH);
    [Sample("town_event_shop:special")] static void Special() => Shop(SPECIAL);
    [Sample("town_event_shop:level")] static void Level() => Shop(RANKUP);
    [Sample("town_event_shop:tree")] static void Tree() => Shop(MONTH_SUBSCRIBE);

    [Sample("town_event_20")] static void Blossoms() => UIPopupRoot.Instance.Open("town_event_20");
    [Sample("town_event_18")] static void NewYearSale() => UIPopupRoot.Instance.Open("town_event_18");

    [Sample("store_counter")]
    static void Counter() => UIPopupRoot.Activate<UIPopupStoreCounter>("store_counter")!
        .Open(GameDatabase.Instance.cash_packages[0], "$2.99", _ => { });
}
