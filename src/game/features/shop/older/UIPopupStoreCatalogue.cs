using Engine;
using R3;

namespace TOWN;

/// <summary>
/// A list of the older store from which buildings are bought. It remembers the tab from which one was.
/// </summary>
public abstract class UIPopupStoreCatalogue : UIPopupStoreBase
{
    public ReuseGrid grid = null!;
    public InputField search_input = null!;
    public UIPagedTabs category = null!;

    protected readonly UIPopupShopSort sort = new();
    protected readonly List<int> accent_id_list = [];
    /// <summary>The building that was last handed to the placement page.</summary>
    protected int auto_view_build;

    StoreTab[] _tabs = [];
    List<ShopOffer> _offers = [];
    string main_title_name = "";
    int auto_select_tab_index, shortcuts_id;

    protected CardList<ShopOffer> Cards => field ??= new(grid, search_input, Paint)
    {
        Id = offer => offer.Data.id,
        Name = offer => offer.Data.name,
        Value = offer => sort.GetValue(offer),
        Rule = SearchRule.Older,
    };

    protected abstract IEnumerable<BuildingData> Catalogue(StoreTab tab);
    protected abstract bool ShowsAccent(int id);

    /// <summary>The level until which a tab stays shut; 0 for an open one.</summary>
    protected virtual int LockLevel(StoreTab tab) => 0;

    /// <summary>Before a chosen tab is listed.</summary>
    protected virtual void Prepare(StoreTab tab) { }

    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.BUY_BUILD_INSTALL_LIMIT).Where(_ => Object.ActiveInTree)
        .Subscribe(_ => Refresh(main)).AddTo(this);

    public void AutoViewBuildClear() => auto_view_build = 0;

    /// <param name="title">The key of the title while no tab is chosen.</param>
    public virtual void SettingOpen(StoreTab[] tabs, string title)
    {
        main_title_name = title;
        _tabs = tabs.Length < 2 ? [] : [.. tabs.Where(tab => tab.IsOpen)];
        category.Show(_tabs, PaintTab, OnSelectTab, tab => UIWidgetBuilding.CheckAccentBuild(tab.name));
        if (auto_select_tab_index < _tabs.Length) OnSelectTab(auto_select_tab_index);
        if (category.current == UIPagedTabs.None) DataSetting(tabs[0]);
        auto_select_tab_index = 0;
    }

    public override void Save(UIPopupStore main) => auto_select_tab_index = Math.Max(0, category.current);

    public override void Refresh(UIPopupStore main)
    {
        Cards.Update(_offers.Select(offer => new ShopOffer(offer.Data)));
        category.Refresh();
    }

    void PaintTab(UIWidgetHelper cell, StoreTab tab)
    {
        bool locked = BuildingHelper.IsLockCategory(UserHelper.GetRank(), tab.main, tab.sub);
        int remaining = locked ? 0 : UIPopupStoreTabs.Remaining(tab);
        StoreTab.Paint(cell, tab);
        cell.SetActive("img_lock", locked).SetActive("img_possible", remaining > 0).SetText("txt_possible", remaining);
    }

    public void SelectTab(int category, int sub) =>
        OnSelectTab(Array.FindIndex(_tabs, tab => tab.main == category && tab.sub == sub));

    public void OnSelectTab(int index)
    {
        if (index == category.current || _tabs.ElementAtOrDefault(index) is not { } tab) return;
        if (LockLevel(tab) is > 0 and var level)
        {
            UIToast.Message(ShopLock.Refusal(level));
            return;
        }
        category.Select(index);
        Prepare(tab);
        DataSetting(tab);
    }

    // What is listed counts as seen.
    void DataSetting(StoreTab tab)
    {
        _offers = Catalogue(tab).Where(UIWidgetBuilding.IsOffered).Select(data => new ShopOffer(data)).ToList();
        shortcuts_id = 0;
        accent_id_list.Clear();
        accent_id_list.AddRange(_offers.Select(offer => offer.Data.id).Where(UIWidgetBuilding.AccentBuildList.Remove));
        UIWidgetBuilding.badge_update = true;
        Cards.SearchClean();
        Cards.Show(_offers);
        category.Refresh();
        SortOption.Show(Object, SortOption.Build, (int)sort.type);
        main.SetTitle(category.current == UIPagedTabs.None ? Localization.Get(main_title_name) : tab.Title);
    }

    void Paint(UIWidgetHelper card, ShopOffer offer)
    {
        int id = offer.Data.id;
        card.SetActive("img_accent", ShowsAccent(id)).SetActive("img_shortcuts", id == shortcuts_id);
        BuildingCard.PaintOffer(card, offer);
    }

    public void OnSearch() => Cards.OnSearch();
    public void OnOpenSortPopup() => main.OnOpenBuildSortPopup(sort.type, OnChangeSort);
    public void OnOpenPreviewPopup(SceneObject card) => BuildingCard.Preview(Cards.ItemOf(card).Data.id);

    public void OnChangeSort(KZMBuildStoreSort type)
    {
        sort.type = type;
        SortOption.Show(Object, SortOption.Build, (int)type);
        Cards.Sort();
    }

    public void OnShortCutsBuildAccent(int id)
    {
        if (Cards.ScrollTo(id) == null) return;
        shortcuts_id = id;
        Cards.Refresh();
    }

    public void OnSelectBuild(SceneObject card)
    {
        var offer = new ShopOffer(Cards.ItemOf(card).Data);
        if (!offer.Pick()) return;
        auto_view_build = offer.Data.id;
        main.Close(true);
    }
}

/// <summary>Workshops, services, or the buildings of events.</summary>
public class UIPopupStoreBuild : UIPopupStoreCatalogue
{
    const int EventDecorations = 9, Seasonal = 13;

    protected override IEnumerable<BuildingData> Catalogue(StoreTab tab)
    {
        if (tab is { main: StoreTab.EventCategory, sub: EventDecorations }) return GameDatabase.Instance.building_decos.Where(data =>
            data is { store_category: StoreTab.DecoCategory, store_sub_category: Seasonal });
        IEnumerable<BuildingData> source = tab.main switch
        {
            StoreTab.ProductCategory => GameDatabase.Instance.building_products,
            StoreTab.ServiceCategory or StoreTab.EventCategory => GameDatabase.Instance.building_services,
            _ => [],
        };
        return source.Where(data => data.store_category == tab.main
            && (tab.sub < 1 ? data.store_sub_category > 0 : data.store_sub_category == tab.sub));
    }

    // A card shows its mark once.
    protected override bool ShowsAccent(int id) => accent_id_list.Remove(id);

    protected override int LockLevel(StoreTab tab) =>
        BuildingHelper.IsLockCategory(UserHelper.GetRank(), tab.main, tab.sub)
            ? BuildingHelper.GetLockCategoryLevel(tab.main, tab.sub)
            : 0;

    protected override void Prepare(StoreTab tab)
    {
        if (tab.main == StoreTab.EventCategory) sort.type = KZMBuildStoreSort.LOW_CASH;
    }

    public void OnServiceUpgradeView(SceneObject card) => main.ServiceUpgradeView(Cards.ItemOf(card).Data.id);

    /// <summary>Buys a building straight into the storage.</summary>
    public void BuyBuild(int id)
    {
        if (UIPopupRoot.Instance.Find("message_system") is { Active: true } question) question.Send("Close");
        if (GameDatabaseSearch.Building(id) is not { } data) return;
        var offer = new ShopOffer(data);
        if (!offer.Free && !AssetHelper.CheckCurrency(offer.Price)) return;
        if (!offer.Free) GameEvent.Use(offer.Price);
        GameEvent.Obtain(id, 1, UIPosition.Instance.GetLocalPosition(Object));
    }

    public void BuyBuildDeco(int id)
    {
        if (GameDatabaseSearch.Building(id) is BuildingDecoData) BuyBuild(id);
    }
}

/// <summary>Decorations. The list comes back to the one that was last placed.</summary>
public class UIPopupStoreDeco : UIPopupStoreCatalogue
{
    public UIPopupStoreDeco() => sort.plain = true;

    protected override IEnumerable<BuildingData> Catalogue(StoreTab tab) =>
        tab.IsOpen ? BuildingHelper.GetDecoBuildingListForStore(tab.sub) : [];

    protected override bool ShowsAccent(int id) => accent_id_list.Contains(id);

    public override void ActiveScrollViewDrag(bool active) => Cards.ActiveDragScrollView(active);

    public override void SettingOpen(StoreTab[] tabs, string title)
    {
        base.SettingOpen(tabs, title);
        Cards.ScrollTo(auto_view_build);
        AutoViewBuildClear();
    }
}
