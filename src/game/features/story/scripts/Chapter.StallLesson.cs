using System.Collections;

namespace TOWN;

// The first visit to the stall: a sale is played through that the back end never hears of.
public partial class Chapter
{
    [WidgetPaths]
    static class Stall
    {
        public const string
            EmptySlot = "town_market2/Sell/grid_slots/#0/btn_empty",
            SoldSlot = "town_market2/Sell/grid_slots/#0/btn_sold",
            Register = "town_market2/Sell_register/window",
            Goods = "town_market2/Sell_register/#33018",
            PutUp = "town_market2/Sell_register/btn_register",
            BuyTab = "town_market2/wdg_home_tabs/tab_1",
            FirstStall = "town_market2/Purchase/grid_stalls/#1";
    }

    IEnumerator UserMarketOpen()
    {
        const TRIGGER Lesson = TRIGGER.USER_MARKET_OPEN;
        TriggerStart(Lesson);
        yield return TriggerSkipCheck(Lesson);
        var market = GameSparksContents.Instance.market;
        if (market.Me!.list[0].IsEmpty)
        {
            var window = UIPopupRoot.Instance.Find("town_market2")!;
            yield return SellToRichFriend(window.GetBelow<UIPopupNewsStand>(inactive: true)!, market.Me.list[0]);
            yield return WaitForScript2(40017, control_page: false);
            window.GetBelow<UIPopupMarket>(inactive: true)!.ResetTimer();
            yield return WaitForWidgetSelect(Stall.BuyTab, Text("USER_MARKET_OPEN_5"), "center");
            BlockActive(true);
            while (!market.IsWait()) yield return null;
            BlockActive(false);
            yield return WaitForAnyKeyDown(Stall.FirstStall, Text("USER_MARKET_OPEN_6"), Bottom);
            yield return WaitForScript2(40018, control_page: false);
        }
        TriggerEnd(Lesson);
    }

    IEnumerator SellToRichFriend(UIPopupNewsStand stand, GameSparksMarket.ITEM slot)
    {
        stand.register.isTutorial = true;
        try
        {
            yield return WaitForScript2(40016, control_page: false);
            AssetHelper.AddCount(UIStallRegister.LessonGoods, 1);
            yield return WaitForWidgetSelect(Stall.EmptySlot, Text("USER_MARKET_OPEN_0"), Bottom);
            yield return WaitForAnyKeyDown(Stall.Register, Text("USER_MARKET_OPEN_1"), Bottom);
            yield return WaitForWidgetSelect(Stall.Goods, Text("USER_MARKET_OPEN_2"), Bottom);
            yield return WaitForWidgetSelect(Stall.PutUp, Text("USER_MARKET_OPEN_3"), "center");
            yield return WaitForSecond(2);
            GameSparksMarket.SellToRichFriend(slot);
            stand.OnEventNewsstandItemSell(0);
            yield return WaitForWidgetSelect(Stall.SoldSlot, Text("USER_MARKET_OPEN_4"), Bottom);
        }
        finally
        {
            stand.register.isTutorial = false;
            slot.Fill(new());
        }
    }
}
