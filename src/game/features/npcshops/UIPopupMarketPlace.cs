using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The shelves of the market place: the event slots, then the regular ones.</summary>
public class UIPopupMarketPlace : UIPopupShelfShop
{
    public const int START_NUMBER = 100000;

    public UIWidgetEventEnd event_end = null!;
    public SceneObject reset_button = null!;
    /// <summary>Renewing for cash, and for an advertisement.</summary>
    public SceneObject[] refresh_buttons = [];

    BuildingWorkMarketPlace? work;
    long _secondsShown;

    BuildingWorkMarketPlace Work => work!;
    int RenewalCost => TimeControl.Instance.toCash(Work.TicksLeft);

    protected override IReadOnlyList<BuildingWorkMarketPlace.ITEM> Offers => [.. Work.event_list, .. Work.list];
    protected override int FirstName => START_NUMBER;
    protected override bool CanGrow => Work.CanGrow;

    protected override void Start() => GameEvent.Receive(POPUP_EVENT_NEW_ITEM_CLOSE)
        .Where(_ => Object.ActiveInTree && work != null).Subscribe(_ => DrawShelves()).AddTo(this);

    public void Open(BuildingWorkMarketPlace place)
    {
        work = place;
        _secondsShown = -1;
        Widgets.SetText("txt_title", place.building.data!.name);
        DrawShelves(fromTop: true);
        Update();
        SetRefreshButton();
        Begin();
        GameEvent.Publish(POPUP_MARKETPLACE_OPEN, count: 1);
    }

    public override void Close()
    {
        RewardAdvertisement.SetExtraRewardSkipTime();
        base.Close();
    }

    protected override void Update()
    {
        if (work == null) return;
        if (work.TicksLeft < 1) Renew();
        long seconds = work.TicksLeft / TimeSpan.TicksPerSecond;
        if (seconds == _secondsShown) return;
        _secondsShown = seconds;
        event_end.SetByEndTimeString(true, StringUtility.toTime(work.TicksLeft), Localization.Get("904"));
        reset_button.GetWidgetHelper().SetText("txt_price", RenewalCost);
    }

    void Renew()
    {
        CloseQuestion();
        Work.SelectRecipe();
        DrawShelves();
    }

    protected override void DrawShelves(bool fromTop = false)
    {
        base.DrawShelves(fromTop);
        Widgets.SetText("txt_hearts", $"{AssetHelper.GetCount((int)KZMType.Heart):N0}");
    }

    protected override void FillOwn(UIWidgetHelper cell, int place)
    {
        bool adds = CanGrow && place == Offers.Count;
        cell.SetActive("btn_plus", adds);
        if (!adds) return;
        var next = Work.GetNextSlotData();
        cell.SetActive("wdg_cash", next.cash > 0).SetText("txt_cash", next.cash)
            .SetActive("wdg_friend", next.friend > 0)
            .SetText("txt_friend", Localization.Format("shelf.friends", next.friend));
    }

    public void OnBuy(SceneObject cell)
    {
        if (Offers.Get(PlaceOf(cell)) is { sold_out: false } offer) Ask(offer, () => Purchase(offer, cell));
    }

    public void OnBuyComplete() => Confirm();
    public void OnBuyPopupClose() => CloseQuestion();

    void Purchase(BuildingWorkMarketPlace.ITEM offer, SceneObject cell)
    {
        if (!CheckRoom(offer.id) || !AssetHelper.CheckCurrency(KZMType.Heart, offer.price)) return;
        offer.sold_out = true;
        GameEvent.Publish(HEART_USE, count: offer.price);
        HandOver(offer, cell);
        Work.Save(false);
        DrawShelves();
        GameEvent.Publish(GLOBAL_MARKET_GOODS_BUY, count: 1);
        SoundManager2.Instance.Play("calc_1");
    }

    public void OnAdd()
    {
        var next = Work.GetNextSlotData();
        if (next.friend > 0)
        {
            UIToast.Message(Localization.Get("525"));
            return;
        }
        Cash.AskToAddSlot(next.cash, () =>
        {
            if (next.cash > 0) Cash.Spend(next.cash, "윌리상점 슬롯 확장", next.id, this);
            Work.GrowTo(Work.slot_count + 1);
            DrawShelves();
            Work.Save(false);
        });
    }

    public void OnRefresh() => Cash.AskToRenew(RenewalCost, () =>
    {
        int cost = RenewalCost;
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, cost)) return;
        LogEventHelper.KPI_ShopRefresh("wheely");
        Cash.Spend(cost, "윌리상점 리셋", this);
        Cash.ShowSpent(cost, reset_button);
        RefreshList();
    });

    public void OnRefreshAfterAdv() => RewardAdvertisement.ShowExtraReward(() =>
    {
        GameEvent.Publish(ADVERTISEMENT_WATCH, count: 1);
        RefreshList();
        SetRefreshButton();
    }, SetRefreshButton);

    void RefreshList()
    {
        Work.time = SyncTimeControl.Instance.date_time_now;
        Renew();
    }

    void SetRefreshButton() => refresh_buttons[1].Active = RewardAdvertisement.CheckExtraReward();

    public void OnToolTip(SceneObject cell)
    {
        if (Offers.Get(PlaceOf(cell)) is not { sold_out: false } offer) return;
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(AssetHelper.GetName(offer.id)).End()
            .Show(cell, new(0, 25, 0));
    }
}
