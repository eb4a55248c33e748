using Engine;
using static GameEvent.BEHAVIOUR;
using static GameSparksMarket;

namespace TOWN;

/// <summary>The public stall of the visited town (the template VisitedStall).</summary>
public class UIPopupVisitMarket : UIMarketPage
{
    public UIRepeater list = null!;
    public UIMarketRefresh refresh = null!;

    protected virtual TRADER? Stall => Market.visit;
    protected static string Owner => GameSparksVisit.data.id;

    /// <summary>Her stall is not the back end's, so there is nothing to load.</summary>
    static bool IsRichFriend => TownRichFriend.Exists(Owner);
    static bool IsRefreshTime => GameSparksVisit.refresh_time <= SyncTimeControl.Instance.date_time_now;

    static bool IsOpenToMe => IsRichFriend || GameSparksVisit.MayTrade(Owner);

    protected virtual bool IsOffered(ITEM offer) => true;
    protected virtual void AskToBuy(int index, Action answered) => Market.Market_Visit_Buy(index, answered);
    /// <summary>The stall has been loaded, or something has been bought from it.</summary>
    protected virtual void OnChanged() { }

    // The owner may end the friendship, or leave the clan, while the player looks at his offers.
    protected override void Awake() => WhileShown(GameEvent.Receive(MARKET_VISIT_PRIVATE_UPDATE), _ =>
    {
        if (!IsOpenToMe && refresh.Object.Active) Open(null);
    });

    public override void Open(BuildingWorkNewsStand? stand)
    {
        Widgets.SetText("txt_owner", Localization.Format("market.stall_of", NameOf(Owner, GameSparksVisit.data.name)));
        Widgets.SetActive("wdg_closed", !IsOpenToMe);
        refresh.Object.Active = IsOpenToMe && !IsRichFriend;
        OnEventMarketList();
        if (!refresh.Object.Active) return;
        ShowWait();
        // He may have become a friend since the player came.
        if (Stall == null || IsRefreshTime) ListRefresh();
    }

    public void OnListRefresh()
    {
        if (IsRefreshTime) ListRefresh();
        else Tell("484 Please try again shortly.");
    }

    void ListRefresh() => Market.Visit_Market(Owner, () =>
    {
        // Only now: after a load that has failed he may try again at once.
        GameSparksVisit.refresh_time = SyncTimeControl.Instance.AddSecond(Setting.private_exchange_refresh_time);
        ShowWait();
        OnEventMarketList();
    });

    void ShowWait() => refresh.Show(GameSparksVisit.refresh_time, Setting.private_exchange_refresh_time);

    public void OnEventMarketList()
    {
        if (!IsShown) return;
        OnChanged();
        list.Show(Enumerable.Range(0, Stall?.capacity ?? 0), Fill);
    }

    void Fill(UIWidgetHelper cell, int index)
    {
        var offer = Stall!.list.Get(index, new());
        string state = StateOf(offer);
        cell.Object.Name = $"{index}";
        foreach (string widget in (string[])["wdg_empty", "wdg_buy", "wdg_sold", "wdg_lock", "wdg_limit", "wdg_sell"])
            cell.SetActive(widget, widget == state);
        // Of an offer to somebody else the back end does not tell the goods.
        cell.SetActive("wdg_goods", offer.id > 0);
        if (offer.id > 0) ShowGoods(cell, offer.id, offer.count).SetText("txt_price", $"{offer.cost:N0}")
            .SetText("txt_limit", Figures.Level(AssetHelper.GetRank(offer.id)));
    }

    string StateOf(ITEM offer)
    {
        if (offer.IsEmpty) return "wdg_empty";
        if (offer.buy == MyId) return "wdg_buy";
        bool limit = offer.id > 0 && UserHelper.GetRank() < AssetHelper.GetRank(offer.id);
        if (offer.IsSell && !limit) return "wdg_sold";
        if (!IsOffered(offer)) return "wdg_lock";
        return limit ? "wdg_limit" : "wdg_sell";
    }

    public void OnSelectItem(SceneObject button)
    {
        int index = NumberOf(button);
        if (Stall?.auth_token != Owner || Stall.list.Get(index) is not { IsEmpty: false, IsSell: false } offer) return;
        // It was for friends or clan mates, and they are none any more.
        if (!IsOffered(offer)) OnEventMarketList();
        if (!IsOffered(offer) || !CheckBuyer(offer)) return;
        var start = UIPosition.Instance.GetLocalPosition(button);
        if (IsRichFriend)
        {
            BuyFromRichFriend(offer);
            Book(offer, start);
        }
        else AskToBuy(index, () => Book(offer, start));
    }

    void Book(ITEM offer, System.Numerics.Vector3 start)
    {
        if (offer.buy == MyId)
        {
            GameEvent.Publish(NEWSTAND_BUY, offer.id, offer.count);
            GameEvent.Publish(FRIENDS_NEWSTAND_BUY, offer.id, offer.count);
            GameEvent.Publish(GOODS_OBTAIN, offer.id, offer.count, start);
            GameEvent.Publish(GOLD_USE, count: offer.cost);
        }
        else Tell("703 Already sold.");
        OnEventMarketList();
    }
}

/// <summary>The private stall of the visited town.</summary>
public class UIPopupVisitPrivateMarket : UIPopupVisitMarket
{
    protected override TRADER? Stall => Market.visit_private;

    protected override void Awake()
    {
        base.Awake();
        // The service announces so an offer that has become too old.
        WhileShown(GameSparksEvent.onMarketBuy, _ =>
        {
            Tell("703 Already sold.");
            OnEventMarketList();
        });
    }

    protected override bool IsOffered(ITEM offer) => CheckPrivateItem(offer as PRIVATE_ITEM, Owner, MyId);
    protected override void AskToBuy(int index, Action answered) => Market.Market_Private_Visit_Buy(index, answered);
    protected override void OnChanged() => GameEvent.Publish(MARKET_VISIT_PRIVATE_UPDATE, count: 1);
}
