using Engine;
using R3;

namespace TOWN;

/// <summary>The shop for currencies and packages: a column of tabs beside one page. The pages do the selling.</summary>
public partial class UIPopupEventShop : UIPopup
{
    public enum TYPE
    {
        MYSHOP, RANKUP, MONTHLY, WEEKLY, CASH, GOLD, TIP, MONTH_SUBSCRIBE, SHARD, PASS, SPECIAL, SEASON_MYSHOP,
        ANNIVERSARY, DUCK_BUILDING, THEME_BUILDING, VIP, EVENT, REMOTE, BUNDLE_EVENT, NONE,
    }

    public LIST list = new();
    public POPUP popup = new();
    /// <summary>Explains that a purchase pauses the postcards, and the mark that leads there.</summary>
    public SceneObject ads_desc = null!, purchase_ads_disable = null!;

    /// <summary>The tab of the next opening.</summary>
    [Runtime] public TYPE type = TYPE.NONE;

    /// <summary>The next opening begins at what the player has not seen.</summary>
    bool _atNews;
    /// <summary>The calendar has turned, and the tabs are those of before.</summary>
    bool _isOutdated;
    (string Tab, long EventEnd) _shown;

    public static void OpenAt(TYPE tab)
    {
        if (UIPopupRoot.Activate<UIPopupEventShop>("town_event_shop") is not { } shop) return;
        UIPopupRoot.Instance.CloseInFrontOf(shop.Object);
        shop.SetType(tab).Open();
    }

    /// <summary>For the button that bears the mark, and for the day's greeting.</summary>
    public static SceneObject? OpenAtNews()
    {
        if (UIPopupRoot.Activate<UIPopupEventShop>("town_event_shop") is not { } shop) return null;
        shop._atNews = true;
        shop.Open();
        return shop.Object;
    }

    public UIPopupEventShop SetType(TYPE type)
    {
        this.type = type;
        return this;
    }

    protected override void Start()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.IN_APP_PURCHASE).Subscribe(_ => PurchaserSetting()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.DAY_REFRESH).Select(_ => 0).Merge(DayCount.onTurn).Where(_ => popup.current != null).Subscribe(_ =>
        {
            popup.current!.ViewSetting();
            UpdateBadges();
        }).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.CENTER_EVENT_WIDGET_ACTIVE, GameEvent.BEHAVIOUR.DAY_REFRESH)
            .Subscribe(_ => _isOutdated = true).AddTo(this);
    }

    /// <summary>Who is paying, or has a question before him, keeps his page until that is done.</summary>
    protected override void Update()
    {
        if (_isOutdated && !PurchaseManager.instance.IsPurchasing() && UIPopupRoot.Instance.GetOpenList() == this) FollowCalendar();
    }

    // The page stays as it is, unless its event has ended.
    void FollowCalendar()
    {
        bool wasListed = list.Find(_shown.Tab) != null;
        BuildTabs();
        var tab = list.Find(_shown.Tab);
        if (tab == null && wasListed)
        {
            list.scroll.ResetPosition();
            SelectTab(list.GetDefaultType());
        }
        else if (tab != null && tab.EventEnd != _shown.EventEnd) Select(tab);
        else
        {
            if (tab != null) list.Select(tab);
            UpdateBadges();
        }
    }

    void BuildTabs()
    {
        _isOutdated = false;
        list.Build(tab => popup.Find(tab.Page) != null, Select);
    }

    public override void Open()
    {
        PurchaserSetting();
        OnCloseAdsDesc();
        popup.Open(null);
        BuildTabs();
        list.scroll.ResetPosition();
        RequestAnniversaryIconImage();
        if (_atNews && list.FindNews() is { } unseen) SelectTab(unseen);
        else SelectTab(type);
        if (popup.current == null) SelectTab(list.GetDefaultType());
        type = TYPE.NONE;
        _atNews = false;
        UpdateBadges();
        Begin();
    }

    public override void Close() => Close(true);

    public void Close(bool default_page)
    {
        popup.Open(null);
        End(default_page);
    }

    public override void Esc()
    {
        if (ads_desc.Active) OnCloseAdsDesc();
        else Close();
    }

    public void OnOpenAdsDesc() => ads_desc.Active = true;
    public void OnCloseAdsDesc() => ads_desc.Active = false;

    /// <summary>Where there are no interstitials, the shop does not promise to pause them.</summary>
    public void PurchaserSetting() => purchase_ads_disable.Active =
        InterstitialAdvertisement.enable && InterstitialAdvertisement.next_ad_time < SyncTimeControl.Instance.epoch_now;

    /// <summary>A fixed tab opens also when it is not listed; of the calendar's tabs, the first of that type.</summary>
    public void SelectTab(TYPE type)
    {
        if ((list.Find(type) ?? Array.Find(FixedTabs, tab => tab.Type == type)) is { } found) SelectTab(found);
    }

    void SelectTab(Tab tab)
    {
        Select(tab);
        list.BringIntoView(tab);
    }

    void Select(Tab tab)
    {
        if (popup.Find(tab.Page) is not { } page) return;
        popup.Open(null);
        tab.Prepare?.Invoke(page);
        popup.Open(page);
        _shown = (tab.Name, tab.EventEnd);
        list.Select(tab);
        UpdateBadges();
    }

    public void UpdateBadges()
    {
        BadgeBuilder.Clear();
        list.SetBadges();
    }

    void RequestAnniversaryIconImage()
    {
        if (list.anniversary_texture != null || !EventHelper.CheckAnniversary()) return;
        AnniversaryIcon.Request(EventManager.Instace.anniversary_package.shop_icon_name, icon =>
        {
            list.anniversary_texture = icon;
            if (this != null) list.SetIcons();
        });
    }

    /// <summary>Holds the pages, and shows one.</summary>
    [Record]
    public class POPUP
    {
        /// <summary>Its children are the pages, each called "page_" and its name.</summary>
        public SceneObject pages = null!;
        public SceneObject[] currency_viewer = [];

        public UIPopupEventBase? current { get; private set; }

        public UIPopupEventBase? Find(string name) => pages.Find("page_" + name)?.Get<UIPopupEventBase>();

        public void Open(UIPopupEventBase? page)
        {
            if (current != null)
            {
                current.Close();
                current.Object.Active = false;
            }
            current = page;
            if (page == null) return;
            page.Object.Active = true;
            page.Open();
            UpdateCurrencyViewer(page);
        }

        public void UpdateCurrencyViewer(UIPopupEventBase page)
        {
            foreach (var (index, counter) in currency_viewer.Index())
                counter.Active = page.view_currency_index.Contains(index);
        }
    }
}
