using System.Collections;

namespace TOWN;

// The lessons that are only a few words, said over the popup that the player has just opened for the first time.
public partial class Chapter
{
    IEnumerator WeekMissionOpen() => Explain(TRIGGER.WEEK_MISSION_OPEN, 40002);
    IEnumerator MarketOpen() => Explain(TRIGGER.MARKET_OPEN, 40015);
    IEnumerator BuildingService() => Explain(TRIGGER.BUILDING_SERVICE, 1020, asksForRating: true);
    IEnumerator PondOpen() => Explain(TRIGGER.POND_OPEN, 1034);
    IEnumerator MaoShopOpen() => Explain(TRIGGER.MAO_SHOP_OPEN, 1035, asksForRating: true);
    IEnumerator ClanOpen() => Explain(TRIGGER.CLAN_OPEN, 1048);
    IEnumerator ClanShopOpen() => Explain(TRIGGER.CLAN_SHOP_OPEN, 1051);
    IEnumerator BingoOpen() => Explain(TRIGGER.BINGO_OPEN, 1060);
    IEnumerator EventIslandOpen() => Explain(TRIGGER.EVENT_ISLAND_OPEN, 1061);
    IEnumerator PotOpen() => Explain(TRIGGER.POT_OPEN, 1119, controlsPage: false);
    IEnumerator HeartShipOpen() => Explain(TRIGGER.HEART_SHIP_OPEN, 1130, skippable: false);
    IEnumerator LinaShopOpen() => Explain(TRIGGER.LINA_SHOP_OPEN, 1131);

    // The full barn has a popup that says it all.
    IEnumerator StorageLack()
    {
        TriggerStart(TRIGGER.STORAGE_LACK);
        TriggerEnd(TRIGGER.STORAGE_LACK);
        yield break;
    }

    IEnumerator Explain(TRIGGER trigger, int script, bool controlsPage = true, bool skippable = true,
        bool asksForRating = false, string anchor = Bottom)
    {
        TriggerStart(trigger);
        if (skippable) yield return TriggerSkipCheck(trigger);
        yield return WaitForScript2(script, anchor: anchor, control_page: controlsPage);
        if (asksForRating) GameEvent.Publish(GameEvent.BEHAVIOUR.APP_RATE_US_CHECK);
        TriggerEnd(trigger);
    }

    static IEnumerator TriggerSkipCheck(TRIGGER trigger) => SkipCheck(type: 1, (int)trigger);
}
