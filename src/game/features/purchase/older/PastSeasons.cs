using static KZMEvent;

namespace TOWN;

/// <summary>A sale whose dates have passed. Its prices are the tables', in won.</summary>
public abstract class UIPopupPastSeason(KZMEvent type, Func<GameDatabaseImpl, List<PackageSetData>> table)
    : UIPopupSeasonalEvent(type, table)
{
    protected override void Paint(UIWidgetHelper card, PurchaseData set)
    {
        base.Paint(card, set);
        card.SetText("txt_price", VexaPurchase.InWon(set.price));
    }
}

public class UIPopupSpringEvent() : UIPopupPastSeason(EVENT_5, all => all.event_100_package_sets);
public class UIPopupWeddingEvent() : UIPopupPastSeason(EVENT_6, all => all.event_wedding_package_sets);
public class UIPopupDreamHillEvent() : UIPopupPastSeason(EVENT_7, all => all.event_dreamhill_package_sets);
public class UIPopupLuxuryEvent() : UIPopupPastSeason(EVENT_9, all => all.event_luxury_package_sets);

public class UIPopupSummerEvent() : UIPopupPastSeason(EVENT_11, all => all.event_summer_package_sets)
{
    protected override void ShowEnd() => ShowEnd(month: 9, day: 29);
}
