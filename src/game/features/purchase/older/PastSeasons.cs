using static KZMEvent;

namespace TOWN;

// Sales whose dates have passed.
public class UIPopupSpringEvent() : UIPopupSeasonalEvent(EVENT_5, all => all.event_100_package_sets, inWon: true);
public class UIPopupWeddingEvent() : UIPopupSeasonalEvent(EVENT_6, all => all.event_wedding_package_sets, inWon: true);
public class UIPopupDreamHillEvent() : UIPopupSeasonalEvent(EVENT_7, all => all.event_dreamhill_package_sets, inWon: true);
public class UIPopupLuxuryEvent() : UIPopupSeasonalEvent(EVENT_9, all => all.event_luxury_package_sets, inWon: true);
