using System.Collections;
using Engine;
using R3;

namespace TOWN;

/// <summary>
/// The market's window: at home the two stalls and the stalls of others, in a visited town the owner's two.
/// </summary>
public class UIPopupUserMarket : UIPopupOfSelection
{
    const int OwnStall = 0, Browsing = 1, PrivateStall = 2, VisitedStall = 3, PrivateLevel = 7;

    /// <summary>The own stall, browsing, the private stall, then the two visited ones.</summary>
    public UIMarketPage[] menus = [];
    /// <summary>Those at home stand for the first three pages, those of a visit for the others.</summary>
    public UITabs tabs = null!, visit_tabs = null!;
    public MarketLog log = null!;
    /// <summary>The player is on his way to sell, or to buy: the next opening at home shows his own stall, or those of others.</summary>
    public static bool? comes_to_sell;

    /// <summary>Kept from one opening to the next.</summary>
    UIMarketPage? current;
    BuildingWorkNewsStand? work;

    static GameSparksMarket Market => GameSparksContents.Instance.market;

    protected override void Awake()
    {
        base.Awake();
        tabs.onSelect = SelectTab;
        visit_tabs.onSelect = tab => SelectTab(VisitedStall + tab);
        GameEvent.Receive(GameEvent.BEHAVIOUR.MARKET_VISIT_PRIVATE_UPDATE).Subscribe(_ => MarkPrivateOffers())
            .AddTo(this);
        BuildingWorkNewsStand.MoneyChanges.Subscribe(_ => MarkMoney()).AddTo(this);
    }

    public void Open() => Open(SceneTown.Instance.build.GetBelow<BuildingWorkNewsStand>());

    public void Open(BuildingWorkNewsStand? stand)
    {
        work = stand;
        ClosePages();
        tabs.Object.Active = SceneTown.owner;
        visit_tabs.Object.Active = !SceneTown.owner;
        Widgets.SetActive("btn_log", SceneTown.owner);
        Market.LOAD_PRICE(() =>
        {
            Begin();
            if (SceneTown.owner) OpenAtHome();
            else OpenOnVisit();
        });
    }

    void OpenAtHome()
    {
        bool? sells = comes_to_sell;
        comes_to_sell = null;
        bool locked = UserHelper.GetRank() < PrivateLevel;
        tabs.SetLock(PrivateStall, locked ? Localization.Format("220 Opens at level {0}.", PrivateLevel).Trim() : null);
        MarkMoney();
        if (Chapter.IsCompleteNormalTrigger(Chapter.TRIGGER.USER_MARKET_OPEN)) tabs.Select(FirstPage(sells));
        else StartRoutine(BeginWithOwnStall());
    }

    /// <summary>The bubble over the stall leads to the gold that waits there; without any, the last page shows again.</summary>
    int FirstPage(bool? sells)
    {
        if (sells == false) return Browsing;
        if (sells == true || Market.HasCollectableCoinForMarket()) return OwnStall;
        if (Market.HasCollectableCoinForPrivateMarket()) return PrivateStall;
        int last = Array.IndexOf(menus, current);
        return last is >= OwnStall and <= PrivateStall ? last : Browsing;
    }

    void MarkMoney()
    {
        tabs.SetMark(OwnStall, Market.HasCollectableCoinForMarket());
        tabs.SetMark(PrivateStall, Market.HasCollectableCoinForPrivateMarket());
    }

    // Its opening starts the lesson, which needs the window to stand.
    IEnumerator BeginWithOwnStall()
    {
        yield return null;
        tabs.Select(OwnStall);
    }

    void OpenOnVisit()
    {
        bool rich = GameSparksVisit.data.id == GameSparksMarket.RichFriend.auth_token;
        visit_tabs.SetLock(1, rich ? Localization.Get("market.no_private") : null);
        MarkPrivateOffers();
        visit_tabs.Select(0);
    }

    void MarkPrivateOffers() => visit_tabs.SetMark(1, Market.HasBuyPrivateVisitMarket());

    public void SelectTab(int index)
    {
        if (index >= menus.Length) return;
        ClosePages();
        current = menus[index];
        current.Object.Active = true;
        current.Open(work);
    }

    void ClosePages()
    {
        log.Close();
        foreach (var page in menus.Where(page => page.Object.Active))
        {
            page.Close();
            page.Object.Active = false;
        }
    }

    public override void Close()
    {
        ClosePages();
        base.Close();
    }

    public override void Esc()
    {
        if (log.IsOpen) log.Close();
        else if (current == null || !current.CloseForemostPanel()) OnClose();
    }

    public void OnGoShop() => BuildingWorkNewsStand.GoShop();
}
