using Engine;
using R3;
using static GameEvent.BEHAVIOUR;
using ITEM = TOWN.BuildingWorkRenewingShop.ITEM;

namespace TOWN;

/// <summary>Shelves with a countdown to new offers, which cash or an advertisement cuts short.</summary>
public abstract class UIPopupRenewingShop<TShop> : UIPopupShelfShop where TShop : BuildingWorkRenewingShop
{
    public const int START_NUMBER = 100000;

    public UIWidgetEventEnd event_end = null!;
    public SceneObject reset_button = null!;
    /// <summary>Renewing for cash, and for an advertisement.</summary>
    public SceneObject[] refresh_buttons = [];

    TShop? work;
    long _secondsShown;

    protected TShop Work => work!;
    int RenewalCost => TimeControl.Instance.toCash(Work.TicksLeft);

    protected override IReadOnlyList<ITEM> Offers => Work.list;
    protected override int FirstName => START_NUMBER;

    /// <summary>What a renewal for cash is called in the statistics, and in the log.</summary>
    protected abstract (string Statistic, string Log) Renewal { get; }

    protected abstract void Pay(int price);
    protected abstract void TellBought(ITEM offer);

    protected override void Start() => GameEvent.Receive(POPUP_EVENT_NEW_ITEM_CLOSE)
        .Where(_ => Object.ActiveInTree && work != null).Subscribe(_ => DrawShelves()).AddTo(this);

    public virtual void Open(TShop shop)
    {
        work = shop;
        _secondsShown = -1;
        Widgets.SetText("txt_title", shop.building.data!.name);
        DrawShelves(fromTop: true);
        Update();
        SetRefreshButton();
        Begin();
        GameEvent.Publish(shop.Shop.Opened, count: 1);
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
        event_end.SetByEndTimeString(true, StringUtility.toTime(work.TicksLeft), Localization.Get("904 Renews in"));
        reset_button.GetWidgetHelper().SetText("txt_price", Figures.Number(RenewalCost));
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
        Widgets.SetText("txt_purse", $"{AssetHelper.GetCount((int)Work.Shop.Currency):N0}");
    }

    public void OnBuy(SceneObject cell)
    {
        if (Offers.Get(PlaceOf(cell)) is { sold_out: false } offer) Ask(offer, () => Purchase(offer, cell));
    }

    public void OnBuyComplete() => Confirm();
    public void OnBuyPopupClose() => CloseQuestion();

    void Purchase(ITEM offer, SceneObject cell)
    {
        if (!AssetHelper.CheckRoom(offer.id) || !AssetHelper.CheckCurrency(offer.currency, offer.price)) return;
        offer.sold_out = true;
        Pay(offer.price);
        HandOver(offer, cell);
        Work.Save(false);
        DrawShelves();
        TellBought(offer);
        SoundManager2.Instance.Play("calc_1");
    }

    /// <summary>It costs what is left at the answer, and nothing once the offers have renewed by themselves.</summary>
    public void OnRefresh()
    {
        long asked = Work.time;
        Cash.AskToRenew(RenewalCost, () =>
        {
            int cost = RenewalCost;
            if (Work.time != asked || !AssetHelper.CheckCurrency(KZMType.BlueStone, cost)) return;
            LogEventHelper.KPI_ShopRefresh(Renewal.Statistic);
            Cash.Spend(cost, Renewal.Log, this);
            Cash.ShowSpent(cost, reset_button);
            RefreshList();
        });
    }

    public void OnRefreshAfterAdv() => RewardAdvertisement.ShowExtraReward(() =>
    {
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
