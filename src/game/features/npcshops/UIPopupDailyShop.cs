using Engine;

namespace TOWN;

/// <summary>Shelves that are filled once a day (the template DailyShop).</summary>
public abstract class UIPopupDailyShop<TShop> : UIPopupShelfShop where TShop : BuildingWorkDailyShop
{
    public UIWidgetEventEnd event_end = null!;

    protected TShop work = null!;

    protected override IReadOnlyList<ShelfOffer> Offers => work.Offers;
    protected virtual DailyOffer? OfferAt(int place) => work.Offers.Get(place);

    /// <summary>Published when the shop opens.</summary>
    protected abstract GameEvent.BEHAVIOUR Opened { get; }
    /// <summary>What the log calls cash out of a box that was bought here.</summary>
    protected abstract string SourceOfCash { get; }

    protected abstract void TellBought(DailyOffer offer);
    protected virtual void TellRerolled() { }

    public virtual void Open(TShop shop)
    {
        work = shop;
        if (shop.NeedRefresh() || shop.Offers.Count == 0) shop.Clear();
        Widgets.SetText("txt_title", shop.building.data!.name);
        DrawShelves(fromTop: true);
        event_end.SetByEndTimeString(false, "", Localization.Get("904 Renews in"));
        event_end.Object.GetWidgetHelper()
            .SetCountdown("txt_time", Deadline.EpochSeconds(SyncTimeControl.Instance.EpochSeconds + shop.GetLeftTime(), TimeSpan.FromDays(1)));
        GameEvent.Publish(Opened, count: 1);
        Begin();
    }

    protected override void FillOwn(UIWidgetHelper cell, int place)
    {
        if (OfferAt(place) is not { soldout: true } offer) return;
        var cost = RerollCost(offer);
        cell.SetAtlasImage("img_remake_cost", AssetHelper.GetResource((int)cost.type))
            .SetText("txt_clover", $"{cost.count:N0}");
    }

    protected virtual CostData RerollCost(DailyOffer offer) => offer.RerollCost;

    public void OnBuy(SceneObject cell)
    {
        if (OfferAt(PlaceOf(cell)) is { soldout: false } offer) Ask(offer, () => Purchase(offer, cell));
    }

    public void OnBuyConfirm() => Confirm();
    public void OnBuyClose() => CloseQuestion();

    void Purchase(DailyOffer offer, SceneObject cell)
    {
        if (!AssetHelper.CheckRoom(offer.id) || !AssetHelper.CheckCurrency(offer.Currency, offer.price)) return;
        offer.soldout = true;
        GameEvent.Use(offer.Currency, offer.price);
        if (offer.id.IsIDType(KZMType.Gacha)) Unbox(offer);
        else HandOver(offer, cell);
        TellBought(offer);
        work.Save(true);
        DrawShelves();
        SoundManager2.Instance.Play("calc_1");
    }

    void Unbox(ShelfOffer box)
    {
        var items = GachaHelper.MakeListByItem(box.id, box.count);
        UIPopupReward.Popup().SetBox(box.id).AddList(items).SetSave(false).Open(false);
        foreach (var cash in items.Where(item => item.id.IsCurrency(KZMType.BlueStone)))
            Cash.Gain(cash.count, SourceOfCash, this).AddID(box.id).Send(immediate: true);
    }

    /// <summary>An open shop keeps its offers over midnight. Whoever wants a new one then gets the new day's, for nothing.</summary>
    bool ShowNewDay()
    {
        if (!work.IsOver) return false;
        Open(work);
        return true;
    }

    public void OnItemRefresh(SceneObject cell)
    {
        if (OfferAt(PlaceOf(cell)) is not { soldout: true } offer || ShowNewDay()) return;
        var cost = RerollCost(offer);
        string title = Localization.Get("1224 New offer"), question = Localization.Get("1223 Draw a new offer?");
        UIPopupMessageCurrencySystem.Set(title, "icon_buycheck_02", question, cost, () =>
        {
            if (ShowNewDay() || !AssetHelper.CheckCurrency(cost) || !work.Reroll(offer)) return;
            GameEvent.Use(cost);
            DrawShelves();
            TellRerolled();
        });
    }
}
