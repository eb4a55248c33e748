using Engine;

namespace TOWN;

/// <summary>The shop in its first form: a bar of tabs, each of which opens one panel in its place.</summary>
public class UIPopupStore : UIPopupBase
{
    public const int ProductIndex = 0, ServiceIndex = 1, DecoIndex = 2, StorageIndex = 3;
    public const int EventIndex = 4, MyShopIndex = 5, ItemBookIndex = 20, ShardIndex = 30;

    const int ItemBookSlot = 6, EventServices = 8;

    /// <summary>By slot, which is the index for the first six.</summary>
    public UIPopupStoreBase[] popups = [];
    public UIPopupStoreTabs tab = null!;
    public UISortPopup build_sort_popup = null!;
    public SceneObject back_button = null!, close_button = null!, currency = null!;

    [Runtime] public UIPopupStoreBase? open_popup;

    int _shortcutCategory;

    /// <summary>Opens it at the services of events, which no other shop sells.</summary>
    public static void OpenEvents()
    {
        if (UIPopupRoot.Activate<UIPopupStore>("SHOP_new") is not { } shop) return;
        shop.ClearOpenPopup();
        shop.Open();
        shop.SelectCategory(StoreTab.EventCategory).SelectSubCategory(EventServices);
    }

    public void Open()
    {
        tab.ChapterActiveSetting();
        if (open_popup != null) open_popup.Refresh(this);
        else ShowTabs();
        Widgets.SetActive("wdg_tip", SceneTown.map_id == 0).SetActive("wdg_vip_coin", SceneTown.map_id == 1);
        Begin();
    }

    public void SetTitle(string title) => Widgets.SetText("txt_title", title);

    void ShowTabs()
    {
        open_popup = null;
        SetTitle(Localization.Get("shop.menu"));
        tab.Object.Active = close_button.Active = true;
        back_button.Active = currency.Active = false;
        build_sort_popup.Close();
        tab.AccentSetting();
        tab.PossibleSetting();
    }

    public void ClearOpenPopup()
    {
        if (open_popup != null) open_popup.Close(this);
        ShowTabs();
    }

    public void OnOpenPopup(SceneObject button)
    {
        if (tab.RefusalOf(button) is { } refusal) UIToast.Message(refusal);
        else OpenPopup(StringUtility.GetIndex(button.Name), false);
    }

    /// <summary>Nothing while a panel is open, and for an index without one.</summary>
    public void OpenPopup(int index, bool auto_view_clear)
    {
        int slot = index switch
        {
            ItemBookIndex => ItemBookSlot,
            ShardIndex => StorageIndex,
            <= MyShopIndex => index,
            _ => -1,
        };
        if (open_popup != null || popups.ElementAtOrDefault(slot) is not { } panel) return;
        tab.Object.Active = close_button.Active = false;
        back_button.Active = true;
        currency.Active = index <= DecoIndex;
        open_popup = panel;
        UIPopupStoreStorage.IsShardReady = index == ShardIndex;
        panel.Open(this);
        if (panel is UIPopupStoreStorage storage && index == ShardIndex) storage.ShardMode();
        if (panel is not UIPopupStoreCatalogue list) return;
        if (auto_view_clear) list.AutoViewBuildClear();
        switch (index)
        {
            case ProductIndex: list.SettingOpen(StoreTab.Products, "27 Production"); break;
            case ServiceIndex: list.SettingOpen(StoreTab.Services, "119 Services"); break;
            case DecoIndex: list.SettingOpen(StoreTab.Decorations, "120 Decorations"); break;
            default: list.SettingOpen(StoreTab.Events, "1704 Event"); break;
        }
    }

    /// <summary>From the open panel to the tabs, unless the panel has something of its own to close.</summary>
    public void Back()
    {
        if (open_popup != null && open_popup.Back(this)) ShowTabs();
    }

    public void Close() => Close(true);
    public void OnClose() => Close(true);

    public void Close(bool default_page)
    {
        if (open_popup != null) open_popup.Save(this);
        ClearOpenPopup();
        UIPopupShop.Leave(this, default_page);
    }

    public override void Esc()
    {
        if (BuildingCard.ClosePreview()) return;
        if (build_sort_popup.IsOpen()) OnCloseBuildSortPopup();
        else if (open_popup != null) Back();
        else Close(true);
    }

    public void OnOpenBuildSortPopup(KZMBuildStoreSort current, Action<KZMBuildStoreSort> choose) =>
        build_sort_popup.Open(SortOption.Build, (int)current, value => choose((KZMBuildStoreSort)value));

    public void OnCloseBuildSortPopup() => build_sort_popup.Close();
    public void DetailTooltipOpen(SceneObject icon) => DetailTooltip.OptionSetting(icon);
    public void RouteTooltipOpen(SceneObject icon) => DetailTooltip.RouteSetting(icon);
    public void ServiceUpgradeView(int id) => BuildingCard.ServiceUpgradeView(id);
    public void RootVisible(bool visible) => Widgets.Named.Root.Find("window")!.Get<Widget>()!.Alpha = visible ? 1 : 0;

    /// <param name="target">A slot; below 0 for all.</param>
    public void ActiveDragScrollView(bool active, int target)
    {
        foreach (var (slot, panel) in popups.Index())
            if (target < 0 || slot == target) panel.ActiveScrollViewDrag(active);
    }

    /// <summary>Opens the panel of a store category; the storage for one that has none.</summary>
    public UIPopupStore SelectCategory(int category)
    {
        _shortcutCategory = category;
        OpenPopup(category switch
        {
            StoreTab.ProductCategory => ProductIndex,
            StoreTab.ServiceCategory or 3 or 5 => ServiceIndex,
            StoreTab.DecoCategory or 7 => DecoIndex,
            StoreTab.EventCategory => EventIndex,
            _ => StorageIndex,
        }, true);
        return this;
    }

    public UIPopupStore SelectSubCategory(int sub_category) => OnCatalogue(list =>
    {
        list.AutoViewBuildClear();
        list.SelectTab(_shortcutCategory, sub_category);
    });

    public UIPopupStore SelectBuild(int id) => OnCatalogue(list => list.OnShortCutsBuildAccent(id));
    public UIPopupStore SelectTabIndex(int index) => OnCatalogue(list => list.OnSelectTab(index));

    public UIPopupStore SelectStorageKind(int index)
    {
        if (open_popup is UIPopupStoreStorage storage) storage.OnKind(index);
        return this;
    }

    UIPopupStore OnCatalogue(Action<UIPopupStoreCatalogue> act)
    {
        if (open_popup is UIPopupStoreCatalogue list) act(list);
        return this;
    }

    /// <summary>By the number at the end of the button's name.</summary>
    public void OnOpeneEventPopup(SceneObject button)
    {
        switch (StringUtility.GetIndex(button.Name))
        {
            case 7: OpenPopup(MyShopIndex, false); break;
            case 5 or 6 when EventHelper.SeasonalPopup is { } season:
                Close(true);
                UIPopupRoot.Instance.Open(season);
                break;
            case 4: LeaveFor(UIPopupEventShop.TYPE.NONE); break;
            default: Close(true); break;
        }
    }

    public void OnOpeneWeeklyPopup() => LeaveFor(UIPopupEventShop.TYPE.WEEKLY);

    void LeaveFor(UIPopupEventShop.TYPE tab)
    {
        Close(true);
        UIPopupEventShop.OpenAt(tab);
    }
}

/// <summary>The older store's bar of tabs, with their locks, marks and counts.</summary>
public class UIPopupStoreTabs : Component
{
    static readonly StoreTab[][] tab_names = [StoreTab.Products, StoreTab.Services, StoreTab.Decorations];

    /// <summary>The main tabs, in the order of their panels.</summary>
    public ShopLock[] list = [];
    public SceneObject book_button = null!, shard_button = null!, my_shop_button = null!;
    public SceneObject season_button = null!, weekly_button = null!;
    /// <summary>The level from which the book and the shards are open.</summary>
    public int event_level;

    bool EventsLocked => UserHelper.GetRank() < event_level;

    public string? RefusalOf(SceneObject button) => button == book_button || button == shard_button
        ? EventsLocked ? ShopLock.Refusal(event_level) : null
        : list.RefusalOf(button);

    public void ChapterActiveSetting()
    {
        foreach (var tab in list) LockSetting(tab.item, tab.IsLocked, tab.level);
        LockSetting(book_button, EventsLocked, event_level);
        LockSetting(shard_button, EventsLocked, event_level);
        my_shop_button.Active = UserHelper.GetRank() >= UIWidgetBuilding.MyShopLevel;
        season_button.Active = EventHelper.SeasonalPopup != null;
        weekly_button.Active = UserHelper.GetRank() >= EventHelper.WeeklyLevel;
    }

    static void LockSetting(SceneObject button, bool locked, int level) => button.GetWidgetHelper()
        .SetActive("wdg_icon", !locked).SetActive("wdg_lock", locked).SetText("txt_lock_level", level);

    static bool HasAccent(StoreTab[] group) =>
        group.Any(tab => tab.IsOpen && UIWidgetBuilding.CheckAccentBuild(tab.name));

    public static bool IsAccent() => tab_names.Any(HasAccent) || UIWidgetBuilding.HasNewInStorage;

    public void AccentSetting()
    {
        BadgeBuilder.Clear();
        foreach (var (index, group) in tab_names.Index()) Mark(list[index].item, HasAccent(group));
        Mark(list[UIPopupStore.StorageIndex].item, BadgeBuilder.Check("store_storage"));
        if (EventsLocked) return;
        Mark(book_button, BadgeBuilder.Check(UIWidgetBuilding.ThemeCollection));
        Mark(shard_button, GameSparksContents.Instance.building_shard.HasNew());

        static void Mark(SceneObject button, bool marked) => button.GetWidgetHelper().SetActive("img_accent", marked);
    }

    public void PossibleSetting()
    {
        Count(UIPopupStore.ProductIndex, ShopOffer.PossibleProducts());
        Count(UIPopupStore.DecoIndex, StoreTab.Decorations
            .Where(tab => tab.IsOpen && !BuildingHelper.IsLevelLockCategory(tab.main, tab.sub)).Sum(Remaining));
        ShardCard.ShowPossible(shard_button, accent: false);

        void Count(int index, int possible) => list[index].item.GetWidgetHelper()
            .SetActive("img_possible", possible > 0).SetText("txt_possible", possible);
    }

    /// <summary>How many more of a tab's buildings are allowed; 0 where there is no limit.</summary>
    public static int Remaining(StoreTab tab) => !BuildingHelper.hasLimited(tab.main, tab.sub) ? 0 : Math.Max(0,
        BuildingHelper.GetBuildCategoryTotal(UserHelper.GetRank(), UserHelper.GetTownRank(), tab.main, tab.sub)
        - BuildingHelper.GetBuildCategoryCount(tab.main, tab.sub, true));
}

/// <summary>A panel of the older store.</summary>
public class UIPopupStoreBase : Component
{
    /// <summary>The key of the window's title, for a panel that sets none itself.</summary>
    public string title = "shop.menu";

    [Runtime] public UIPopupStore main = null!;

    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public virtual void Open(UIPopupStore main)
    {
        this.main = main;
        main.SetTitle(Localization.Get(title));
        Object.Active = true;
    }

    public virtual void Close(UIPopupStore main) => Object.Active = false;
    public virtual void Refresh(UIPopupStore main) { }
    public virtual void Hide(UIPopupStore main) => Object.Active = false;
    public virtual void Save(UIPopupStore main) { }
    public virtual void ActiveScrollViewDrag(bool active) { }

    /// <summary>False when it has only closed something of its own.</summary>
    public virtual bool Back(UIPopupStore main)
    {
        Close(main);
        return true;
    }

    public void OnClose() => main.Close(true);
    public void OnBack() => main.Back();
    public void OnDetailTooltipOpen(SceneObject icon) => main.DetailTooltipOpen(icon);
    public void OnRouteTooltipOpen(SceneObject icon) => main.RouteTooltipOpen(icon);
}

/// <summary>A panel that holds a page of the event shop.</summary>
public class UIPopupStorePage : UIPopupStoreBase
{
    public UIPopupEventBase page = null!;

    public override void Open(UIPopupStore main)
    {
        base.Open(main);
        page.Object.Active = true;
        page.Open();
    }

    public override void Close(UIPopupStore main)
    {
        page.Close();
        base.Close(main);
    }
}

/// <summary>The time until the personal shop has new offers, on its button.</summary>
public class UIPopupStoreMyShopTab : Component
{
    public UIWidgetEventEnd event_end = null!;

    double _next;

    protected override void Update()
    {
        if (Time.RealNow < _next) return;
        _next = Time.RealNow + 1;
        var offers = GameSparksContents.Instance.purchase.my_shop;
        event_end.Object.Active = !offers.IsTimeout();
        if (event_end.Object.Active)
            event_end.SetByEndTimeString(false, offers.RemainTimeToString(), Localization.Get("904 Renews in"));
    }
}
