using USER;

namespace TOWN;

/// <summary>The shop's page of what the player owns but has not placed.</summary>
public class UIPopupShopStorage : UIPopupShopPanel
{
    public UIPopupShopStorageBuilding list = null!;

    public override void Build() => list.Build();
}

/// <summary>The stored buildings, which are placed for nothing.</summary>
public class UIPopupShopStorageBuilding : UIPopupShopBuildingShopPanel
{
    public override int MAIN_CATEGORY => 0;
    protected override List<int> Unseen => UIWidgetBuilding.AccentStorages;

    protected override IEnumerable<BuildingData> Catalogue =>
        User.me.building.data.Where(stored => stored.count > 0).Select(stored => GameDatabaseSearch.Building(stored.id)).OfType<BuildingData>();

    static int Stored(ShopOffer offer) => User.me.building.GetCount(offer.Data.id);

    protected override void PaintOffer(UIWidgetHelper card, ShopOffer offer) => card
        .SetActive("img_have_count", true).SetText("txt_have_count", $"x{Stored(offer)}")
        .SetActive("wdg_time", false).SetActive("img_price", false).SetText("txt_price", Localization.Get("shop.place"));

    protected override void Pick(ShopOffer offer)
    {
        string? refusal = !offer.Data.IsAreaInstallable() ? "1538"
            : offer.Data is not BuildingServiceData && offer.Count - Stored(offer) >= offer.Total ? "842"
            : Stored(offer) < 1 ? "883"
            : !offer.Data.EnableCurrentMap ? "1475"
            : null;
        if (refusal != null) UIToast.Message(Localization.Get(refusal));
        else shop.HandOver(offer.Data.id, from_storage: true);
    }
}
