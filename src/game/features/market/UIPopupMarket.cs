using Engine;
using static GameSparksMarket;

namespace TOWN;

/// <summary>The stalls of other players, a block each, with those first that have most to offer.</summary>
public class UIPopupMarket : UIMarketPage
{
    const int InRow = 4, FirstSorted = 2;

    public ReuseGrid grid = null!;
    /// <summary>The room of a block with one row of offers, and with two.</summary>
    public int[] back_height = [];
    public UIMarketRefresh refresh = null!;

    /// <summary>When the list may next be loaded for nothing, in ticks of the server's clock.</summary>
    long time;
    ITEM? select_item;
    /// <summary>The price of a reload that is under way. It is paid when the list has come.</summary>
    int _owed;

    TypedList<TRADER> Blocks =>
        field ??= new(grid, Fill) { Height = stall => back_height[Offers(stall).Count() > InRow ? 1 : 0] };

    static long Clock => SyncTimeControl.Instance.date_time_now;
    static int Interval => NetEventFirebaseRemoteConfig.MarketExchangeRefreshTime();
    bool IsRefreshTime => time <= Clock;

    protected override void Awake()
    {
        WhileShown(GameSparksEvent.onMarketList, _ => OnLoaded());
        WhileShown(GameSparksEvent.onMarketBuy, OnEventMarketBuy);
        WhileShown(GameEvent.onProfileManagerUpdate, _ => Blocks.Refresh());
    }

    /// <summary>The next opening loads the list.</summary>
    public void ResetTimer() => time = Clock;

    public override void Open(BuildingWorkNewsStand? stand)
    {
        refresh.Object.GetWidgetHelper().SetPrice("btn_reload_now", KZMType.BlueStone, Setting.refresh_cash);
        refresh.Show(time, Interval);
        if (!NetworkHelper.Available())
        {
            Tell("861 You are offline.");
            return;
        }
        // What is held is shown in any case: Odette sells also while the others cannot be asked.
        OnEventMarketList();
        if (IsRefreshTime) ListRefresh();
    }

    void ListRefresh(int price = 0)
    {
        _owed = price;
        ShowLoading(Blocks.Items.Count == 0);
        Market.Market_List();
    }

    // Only now: a load that has failed must not use up the free one.
    void OnLoaded()
    {
        time = SyncTimeControl.Instance.AddSecond(Interval);
        refresh.Show(time, Interval);
        OnEventMarketList();
    }

    void ShowLoading(bool loading) => Widgets.SetActive("wdg_loading", loading).SetActive("wdg_list", !loading);

    public void OnListRefresh()
    {
        if (IsRefreshTime)
        {
            ListRefresh();
            return;
        }
        int price = Setting.refresh_cash;
        Cash.AskToFinish(price, () =>
        {
            if (!NetworkHelper.Available() || !Market.IsWait())
            {
                Tell("862 This does not work right now.");
                return;
            }
            ListRefresh(IsRefreshTime ? 0 : price);
        });
    }

    public override void Close() => _owed = 0;

    public void OnEventMarketList()
    {
        if (_owed > 0)
        {
            Cash.Spend(_owed, "거래소 리스트 리셋", this);
            Cash.ShowSpent(_owed, refresh.button!);
            _owed = 0;
        }
        RecipeHelper.SetRichFriendsMarketList();
        foreach (var stall in Market.list.Skip(1)) stall.list = [.. stall.list.OrderByDescending(GetSortScore)];
        var browsed = Market.list.Skip(FirstSorted).OrderByDescending(stall => stall.list.Sum(GetSortScore));
        Market.list = [.. Market.list.Take(FirstSorted), .. browsed];
        ShowLoading(false);
        Blocks.Show(Market.list.Skip(1).Where(stall => Offers(stall).Any(offer => !IsLocked(offer))));
    }

    public static int GetSortScore(ITEM offer) => offer.IsEmpty ? 0 : offer.IsSell ? 1 : IsLocked(offer) ? 9 : 90;

    static bool IsLocked(ITEM offer) => AssetHelper.GetRank(offer.id) > UserHelper.GetRank();
    static IEnumerable<ITEM> Offers(TRADER stall) =>
        stall.list.Where(offer => offer.id > 0 && AssetHelper.Valide(offer.id));

    static void Fill(UIWidgetHelper block, TRADER stall)
    {
        block.Object.Name = $"{Market.list.IndexOf(stall)}";
        block.SetText("txt_seller", NameOf(stall.auth_token, stall.name)).SetText("txt_seller_level", stall.rank)
            .SetTexture("tex_profile", PictureOf(stall.auth_token, stall.photo, stall.photo_url));
        block.Get<UIRepeater>("grid_offers").Show(Offers(stall), (cell, offer) =>
        {
            bool mine = offer.buy == MyId, locked = !offer.IsSell && IsLocked(offer);
            cell.Object.Name = $"{stall.list.IndexOf(offer)}";
            ShowGoods(cell, offer.id, offer.count).SetImageGray("img_icon", offer.IsSell && !mine)
                .SetActive("img_buy", !offer.IsSell && !locked).SetActive("img_lock", locked)
                .SetActive("img_self_buy", mine).SetActive("img_soldout", offer.IsSell && !mine)
                .SetText("txt_level", Figures.Level(AssetHelper.GetRank(offer.id)))
                .SetText("txt_gold", $"{offer.cost:N0}").SetTextEffectColor("txt_gold", PriceColour(offer));
        });
    }

    public void OnItemBuy(SceneObject button)
    {
        var stall = Blocks.ItemOf(button);
        int place = NumberOf(button);
        if (!Market.IsWait() || stall.list.Get(place) is not { id: > 0, IsSell: false } offer || !CheckBuyer(offer))
            return;
        select_item = offer;
        var start = UIPosition.Instance.GetLocalPosition(button);
        if (stall.online)
        {
            Market.Market_Buy(Market.list.IndexOf(stall), place, offer.id.IsIDType(KZMType.Crop), offer, start);
            return;
        }
        BuyFromRichFriend(offer);
        Market_GetItem(offer, start);
        OnEventMarketBuy(offer);
    }

    public void OnEventMarketBuy(ITEM? bought)
    {
        if (bought?.buy != MyId)
        {
            Tell("703 Already sold.");
            if (select_item != null) NoteBuyer(select_item, sold: null);
        }
        Blocks.Refresh();
    }
}
