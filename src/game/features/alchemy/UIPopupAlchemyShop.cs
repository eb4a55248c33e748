using TOWN.ALCHEMY;
using static GameEvent.BEHAVIOUR;
using ITEM = TOWN.BuildingWorkRenewingShop.ITEM;

namespace TOWN;

/// <summary>The shelves of Mao's shop. The last place tells at which rank there will be more.</summary>
public class UIPopupAlchemyShop : UIPopupRenewingShop<BuildingWorkAlchemyShop>
{
    const string Packages = "town_event_starfall";

    public UIAlchemyRank rank = null!;

    static bool HasPackages => UIPopupRoot.Instance.Find(Packages) != null;

    protected override bool CanGrow => Work.GetNextSlotUpData() != null;
    protected override (string Statistic, string Log) Renewal => ("alchemy", "마오상점 리셋");

    protected override void Pay(int price) => GameEvent.Publish(DAILY_COIN_USE, count: price);
    protected override void TellBought(ITEM offer) => GameEvent.Publish(ALCHEMYSHOP_BUY, id: offer.id, count: 1);

    public override void Open(BuildingWorkAlchemyShop shop)
    {
        if (shop.Tent != null) rank.Set(shop.Tent);
        Widgets.SetActive("btn_package", HasPackages);
        base.Open(shop);
    }

    public override void OnClose()
    {
        GameEvent.Publish(POPUP_MAO_SHOP_CLOSE, count: 1);
        base.OnClose();
    }

    protected override void FillOwn(UIWidgetHelper cell, int place)
    {
        var next = place == Offers.Count ? Work.GetNextSlotUpData() : null;
        cell.SetActive("wdg_plus", next != null);
        if (next != null) cell.SetText("txt_lv", Figures.Level(next.rank));
    }

    public void OnPackageOpen()
    {
        if (!HasPackages) return;
        OnClose();
        UIPopupRoot.Instance.Open(Packages);
    }
}
