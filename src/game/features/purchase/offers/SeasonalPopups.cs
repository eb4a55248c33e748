using Engine;
using static KZMEvent;

namespace TOWN;

/// <summary>The packages of an event.</summary>
/// <param name="inWon">The prices are the table's, not the store's.</param>
public abstract class UIPopupSeasonalEvent(KZMEvent type, Func<GameDatabaseImpl, List<PackageSetData>> table, bool inWon = false) : UIPopup
{
    public UIWidgetEventEnd event_end = null!;
    /// <summary>The event of the calendar whose end is shown.</summary>
    public int event_id = EventHelper.GetEventID(type);

    protected List<PackageSetData> Sets => table(GameDatabase.Instance);
    protected static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;

    protected virtual OfferCheck Check => OfferCheck.Dated;
    protected virtual bool IsOpen(int id) => Shop.GetPurchasable(id);
    protected virtual void Log(int id) { }

    public override void Open()
    {
        Refresh();
        ShowEnd();
        Begin();
    }

    public void Refresh() => Widgets.ShowOffers(Sets, OnBuyPackage, IsOpen, Paint);

    protected virtual void Paint(UIWidgetHelper card, PurchaseData set)
    {
        card.Optional.SetText("txt_about", set.Building?.Description);
        if (inWon) card.SetText("txt_price", VexaPurchase.InWon(set.price));
    }

    protected virtual void ShowEnd()
    {
        event_end.Object.Active = EventManager.Instace.GetEvent(event_id)?.end > SyncTimeControl.Calendar.DateTimeUtc;
        event_end.SetByEventID(false, event_id, Localization.Get("903 Ends in"));
    }

    /// <summary>A date in place of the time left.</summary>
    protected void ShowLastDay(string day) => event_end.SetByEndTimeString(false, day, Localization.Get("903 Ends in"));

    public void OnBuyPackage(SceneObject card) => Checkout.Buy(this, Sets.OfCard(card), Check, Refresh, Log);

    public void OnStoreOpen() => UIPopupStore.OpenEvents();
}

public class UIPopupHalloweenEvent() : UIPopupSeasonalEvent(EVENT_14, all => all.event_halloween_package_sets);
public class UIPopupAutumnCampingEvent() : UIPopupSeasonalEvent(EVENT_15, all => all.event_autumn_camping_package_sets);
public class UIPopupChristmassEvent() : UIPopupSeasonalEvent(EVENT_16, all => all.event_christmaspackage_sets);
public class UIPopupHappyNewYearEvent() : UIPopupSeasonalEvent(EVENT_17, all => all.event_happynewyear_sets);
public class UIPopupValentinesDayEvent() : UIPopupSeasonalEvent(EVENT_19, all => all.event_valentines_sets);
public class UIPopupFlowerEvent() : UIPopupSeasonalEvent(EVENT_20, all => all.event_flower_sets);
public class UIPopupEasterAggEvent() : UIPopupSeasonalEvent(EVENT_21, all => all.event_ester_agg_sets);
public class UIPopupFairyLandEvent() : UIPopupSeasonalEvent(EVENT_22, all => all.event_fairy_land_sets);
public class UIPopupMusicFestivalEvent() : UIPopupSeasonalEvent(EVENT_23, all => all.event_music_festival_sets);
public class UIPopupSantoriniEvent() : UIPopupSeasonalEvent(EVENT_24, all => all.event_santorini_sets);
public class UIPopupVacanceEvent() : UIPopupSeasonalEvent(EVENT_25, all => all.event_vacance_sets);

public class UIPopupSummerEvent() : UIPopupSeasonalEvent(EVENT_11, all => all.event_summer_package_sets, inWon: true)
{
    protected override void ShowEnd() => ShowLastDay(StringUtility.GetEventTimeLabel(9, 29));
}

public class UIPopupSuperMoonEvent() : UIPopupSeasonalEvent(EVENT_12, all => all.event_supermoon_package_sets)
{
    protected override void ShowEnd() => ShowLastDay(EventManager.Instace.GetLastDay(event_id));
}

public class UIPopupNewYearSaleEvent() : UIPopupSeasonalEvent(EVENT_18, all => all.event_new_year_sale_sets)
{
    protected override OfferCheck Check => OfferCheck.Dated with { Before = IsOpen };
}

/// <summary>Its building stands on a turntable.</summary>
public class UIPopupZodiacEvent() : UIPopupSeasonalEvent(EVENT_27, all => all.event_zodiac_sets)
{
    public BuildingShowcase showcase = null!;

    public override void Open()
    {
        base.Open();
        showcase.Show(Sets.FirstOrDefault()?.Building);
    }
}

/// <summary>Daily coins for the alchemist's shop. Each package is sold once a week.</summary>
public class UIPopupStarfallEvent() : UIPopupSeasonalEvent(EVENT_26, all => all.event_mao_sets)
{
    static readonly string[] names = ["168 Small pack", "169 Medium pack", "170 Large pack"];

    protected override OfferCheck Check => OfferCheck.Weekly;
    protected override bool IsOpen(int id) => Shop.CheckWeeklyItem(id);
    protected override void Log(int id) => Checkout.LogPackage(id);

    protected override void Paint(UIWidgetHelper card, PurchaseData set)
    {
        if (names.ElementAtOrDefault(Sets.FindIndex(row => row == set)) is { } key)
            card.SetText("txt_name", Localization.Get(key));
    }
}
