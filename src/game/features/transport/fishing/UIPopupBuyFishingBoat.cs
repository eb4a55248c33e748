using Engine;
using static TOWN.TownGlobalSetting.FISHING_BOAT;

namespace TOWN;

/// <summary>The boats that the port can have. They are bought in their order.</summary>
public class UIPopupBuyFishingBoat : UIPopupFishingDialog
{
    const int BoatName = 1;

    public UIRepeater root = null!;

    BuildingWorkFishing work = null!;
    Action? onComplete;

    static BOAT_OPEN_DATA[] Offers => TownGlobalSetting.Instance.fishing_boat.boat_open_datas;

    public UIPopupBuyFishingBoat SetComplete(Action action)
    {
        onComplete = action;
        return this;
    }

    public void Open(BuildingWorkFishing work)
    {
        this.work = work;
        Show();
        UpdateBoats();
    }

    public override void OnClose()
    {
        onComplete?.Invoke();
        onComplete = null;
        Close();
    }

    void UpdateBoats() => root.Show(Offers.Index(), (card, row) =>
    {
        var (place, offer) = row;
        bool owned = place < work.boats.Count, reached = UserHelper.GetRank() >= offer.rank;
        card.SetText("txt_name", GameDatabase.Instance.language[BoatName]).SetActive("img_soldout", owned)
            .SetActive("img_disabled", !owned && !reached).SetText("txt_level", offer.rank)
            .SetActive("btn_buy", !owned && reached).SetImageGray("btn_buy", place > work.boats.Count)
            .SetPrice("btn_buy", offer.cost_type, offer.cost);
    });

    public void OnSelect(SceneObject button)
    {
        int place = button.Parent!.SiblingIndex;
        if (Offers.ElementAtOrDefault(place) is not { } offer) return;
        if (place > work.boats.Count)
        {
            UIToast.Message(Localization.Get("fishing.one_by_one"));
            return;
        }
        var price = new CostData(offer.cost_type, offer.cost);
        if (offer.cost_type == KZMType.VipCoin && AssetHelper.GetCount(KZMType.VipCoin) < offer.cost)
            OfferTopUp(offer);
        else if (AssetHelper.CheckCurrency(price))
        {
            UIPopupMessageCurrencySystem.Set(
                Localization.Get("671 New boat"), "icon_fishing_ship", Localization.Get("672 Buy this boat? Then one..."), price, Pay);
        }

        void Pay()
        {
            GameEvent.Use(price);
            BuyBoat(offer.id);
        }
    }

    /// <summary>All the VIP coins that the player has, and cash for the rest.</summary>
    void OfferTopUp(BOAT_OPEN_DATA offer)
    {
        int held = AssetHelper.GetCount(KZMType.VipCoin);
        UIPopupDecoPurchase.Offer(offer.cost - held, cash =>
        {
            GameEvent.Use(cash);
            GameEvent.Use(KZMType.VipCoin, held);
            BuyBoat(offer.id);
        });
    }

    public void BuyBoat(int boat_id)
    {
        work.AddBoat(boat_id);
        work.Changed();
        UpdateBoats();
    }
}
