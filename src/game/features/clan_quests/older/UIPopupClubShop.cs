namespace TOWN;

/// <summary>The clan shop as one list: without shards, and every slot is drawn anew for the same price.</summary>
public class UIPopupClubShop : UIPopupClubShop2
{
    protected override IReadOnlyList<ShelfOffer> Offers => work.list;

    protected override DailyOffer? OfferAt(int place) => work.list.Get(place);
    protected override string NameOf(int place) => $"{place}";
    protected override CostData RerollCost(DailyOffer offer) =>
        new(KZMType.Clover, TownGlobalSetting.Instance.clan.remake_tip);

    /// <summary>Opened by name it finds its shop itself.</summary>
    public void Open()
    {
        var shop = SceneTown.Instance.FindBuildingWorkClubShop();
        if (shop != null) Open(shop);
        else Close();
    }
}
