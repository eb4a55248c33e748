using Engine;

namespace TOWN;

/// <summary>
/// The older store's storage. It lists the stored buildings by kind, a card for each slot that they fill, or the
/// shards.
/// </summary>
public class UIPopupStoreStorage : UIPopupStoreBase
{
    const long NewShard = 1_000_000_000;

    /// <summary>In the order of the buttons.</summary>
    enum KIND { NONE = -1, ALL, SERVICE, DECO, SPECIAL, REFORM }

    /// <summary>A slot's worth of one building.</summary>
    sealed record DATA(BuildingData Building, int count);

    static readonly string[] KindTitles = ["28 All", "119 Services", "120 Decorations", "1340 My storage", "1413 Renovate"];

    /// <summary>The panel is about to be put into shard mode, and so selects no kind.</summary>
    public static bool IsShardReady;
    /// <summary>The special tab that opens next, or else the building that the list scrolls to.</summary>
    public static string short_cuts_special_storage_key = "";
    public static int short_cuts_id;

    // One list for both stores: with two, each would keep a mark or a lock that the other has taken away.
    public static List<int> SpecialStorageTakeOutIds => UIPopupShopStorage.SpecialStorageTakeOutIds;
    public static List<int> LockShardItems => UIPopupShopStorage.LockShardItems;

    public ReuseGrid grid = null!, shard_grid = null!;
    public InputField search_input = null!;
    public UITabs kind = null!;
    public UIPagedTabs tab = null!;
    public UIPopupShopStorageMenu menu = null!;
    public UIPopupShopStorageSell sell = null!;
    public UIPopupStoreStorageMove move = null!;
    public UIPopupStoreStorageSpecial special = null!;
    /// <summary>What shows under every kind but the special storage.</summary>
    public SceneObject normal_mode_items = null!;

    KZMBuildStoreSort sort = KZMBuildStoreSort.LOW_LEVEL;
    StoreTab[] _tabs = [];
    bool isShardMode;
    int force_first_id;

    CardList<DATA> Cards => field ??= new(grid, search_input, FillData)
    {
        Id = entry => entry.Building.id,
        Name = entry => entry.Building.name,
        Value = entry => StorageOrders.GetValue(sort, entry.Building),
        Rule = SearchRule.Older,
        Nothing = "stored.none",
    };

    // New ones first, then those that make a building, the most first.
    CardList<ShardCard> Shards => field ??= new(shard_grid, search_input, (card, shard) => shard.Paint(card, Shards))
    {
        Id = shard => shard.id,
        Name = shard => shard.shard_data.name,
        Value = shard => -(shard.isNew ? NewShard : 0) - (shard.count >= shard.shard_data.count ? shard.count : 0),
        Rule = SearchRule.Older,
        Nothing = "shard.none",
    };

    KIND Kind => (KIND)kind.Current;
    bool IsReformMode => Kind == KIND.REFORM && !isShardMode;

    static StorageData? NextCapacity =>
        GameDatabase.Instance.silo_storage.Find(step => step.level == USER.User.me.info.Silo + 1);

    public override void Open(UIPopupStore main)
    {
        base.Open(main);
        ShowMode(shards: false);
        KindButton((int)KIND.REFORM).Active = Shelf.IsReformOpen;
        kind.onSelect = SelectKind;
        ShowCapacity();
        if (!IsShardReady) SelectKind((int)(short_cuts_special_storage_key != "" ? KIND.SPECIAL : KIND.ALL));
        IsShardReady = false;
    }

    public override void Close(UIPopupStore main)
    {
        UIStorageDialog.CloseAll(menu, move, sell);
        special.sort_popup.Close();
        special.Close();
        UIPopupShopStorage.ForgetDeparted();
        base.Close(main);
    }

    public override bool Back(UIPopupStore main) =>
        !BuildingCard.ClosePreview() && !UIStorageDialog.CloseFirst(menu, move)
        && (!special.Object.Active || special.Esc()) && !UIStorageDialog.CloseFirst(sell) && base.Back(main);

    public override void Refresh(UIPopupStore main)
    {
        if (special.Object.Active) return;
        if (Cards.isSearch || Shards.isSearch) ListRefresh();
        else SelectTab(tab.current);
    }

    public override void ActiveScrollViewDrag(bool active) => (isShardMode ? shard_grid : grid).Scroll.Enabled = active;

    public void ListRefresh()
    {
        if (isShardMode) Shards.Refresh();
        else Cards.Refresh();
    }

    public void ForceClose() => main.Close(true);
    public SceneObject KindButton(int index) => kind.Tabs[index].Object;

    void ShowMode(bool shards)
    {
        isShardMode = shards;
        kind.Object.Active = search_input.Object.Parent!.Find("sort")!.Active = !shards;
        Widgets.SetActive("wdg_buildings", !shards).SetActive("wdg_shards", shards)
            .SetActive("btn_shard_shop", shards && EventHelper.CheckShardAble());
    }

    public void ShardMode()
    {
        ShowMode(shards: true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_SHARD_OPEN, count: 1);
        SetMode(normal: true);
        ShowTabs(StoreTab.Owned);
    }

    public void OnKind(int index)
    {
        if (index != kind.Current) SelectKind(index);
    }

    public void SelectKind(int index)
    {
        kind.Show(index);
        SetMode(normal: Kind != KIND.SPECIAL);
        if (Kind == KIND.SERVICE) ShowTabs([StoreTab.All, .. StoreTab.Services]);
        else if (Kind == KIND.DECO) ShowTabs([StoreTab.All, .. StoreTab.Decorations]);
        else if (Kind != KIND.SPECIAL) ShowTabs(StoreTab.Owned);
        TabNewSetting();
    }

    void SetMode(bool normal)
    {
        normal_mode_items.Active = normal;
        special.Close();
        if (normal) return;
        special.Open();
        special.Build();
        main.SetTitle(Localization.Get("1340 My storage"));
    }

    /// <summary>Marks the kinds of which something new is stored.</summary>
    public void TabNewSetting()
    {
        var unseen = UIWidgetBuilding.AccentStorages.Concat(SpecialStorageTakeOutIds)
            .Select(BuildingHelper.GetCategory).ToList();
        kind.SetMark((int)KIND.SERVICE, unseen.Contains(KZMBuilding.SERVICE));
        kind.SetMark((int)KIND.DECO, unseen.Contains(KZMBuilding.DECO));
    }

    void ShowTabs(StoreTab[] tabs)
    {
        _tabs = tabs;
        tab.Show(tabs, StoreTab.Paint, SelectTab);
        SelectTab(0);
    }

    void SelectTab(int index)
    {
        tab.Select(index);
        Cards.SearchClean();
        Shards.SearchClean();
        main.SetTitle(index > 0 || isShardMode ? _tabs[index].Title : Localization.Get(KindTitles[kind.Current]));
        if (isShardMode) Shards.Show(ShardCard.All().Where(shard => _tabs[index].Holds(shard.building)));
        else NewBuild(_tabs[index]);
    }

    bool IsOfKind(BuildingData data) => Kind switch
    {
        KIND.SERVICE => data.category == StoreTab.ServiceCategory,
        KIND.DECO => data.category == StoreTab.DecoCategory,
        KIND.REFORM => data.next > 0,
        _ => true,
    };

    void NewBuild(StoreTab filter)
    {
        Cards.Show(Shelf.Normal.Buildings.Where(data => filter.Holds(data) && IsOfKind(data)).SelectMany(Stacks),
            force_first_id);
        force_first_id = 0;
        SortOption.Show(normal_mode_items, SortOption.Build, (int)sort);
        ShowCapacity();
        if (short_cuts_special_storage_key != "") return;
        Cards.ScrollTo(short_cuts_id);
        short_cuts_id = 0;
    }

    static IEnumerable<DATA> Stacks(BuildingData data)
    {
        int left = Shelf.Normal.Count(data.id), unit = data.inventory_unit_count > 0 ? data.inventory_unit_count : left;
        for (; left > 0; left -= unit) yield return new(data, Math.Min(left, unit));
    }

    void FillData(UIWidgetHelper card, DATA entry) => card.SetBuilding(entry.Building)
        .SetText("txt_storage_count", Figures.Count(entry.count)).SetActive("img_sell", !IsReformMode)
        .SetText("txt_install", Localization.Get(IsReformMode ? "1413 Renovate" : "shop.place"))
        .SetActive("img_accent", Cards.IsAccent(entry.Building.id, UIPopupShopStorage.TakeUnseen(entry.Building.id)));

    public void OnSearch()
    {
        if (isShardMode) Shards.OnSearch();
        else Cards.OnSearch();
    }

    public void OnSearchByID(int id)
    {
        Cards.SearchClean();
        if (id > 0) Cards.Show(Shelf.Normal.Buildings.Where(data => data.id == id).SelectMany(Stacks).Take(1));
    }

    public void OnForceFirst(int id) => force_first_id = id;
    public void OnOpenSortPopup() => main.OnOpenBuildSortPopup(sort, OnChangeSort);

    public void OnChangeSort(KZMBuildStoreSort type)
    {
        sort = type;
        SortOption.Show(normal_mode_items, SortOption.Build, (int)sort);
        Cards.Sort();
    }

    public void OnSelectBuild(SceneObject card)
    {
        if (Shelf.Normal.HandOver(Cards.ItemOf(card).Building, enter_edit_page: true)) ForceClose();
    }

    public void OnInstall(SceneObject card)
    {
        var data = Cards.ItemOf(card).Building;
        if (IsReformMode) OnCraft(data);
        else if (Shelf.Normal.Install(data)) ForceClose();
    }

    public void OnOpenPreviewPopup(SceneObject card) =>
        BuildingCard.Preview(isShardMode ? Shards.ItemOf(card).id : Cards.ItemOf(card).Building.id);

    public void OnServiceUpgradeView(SceneObject card) => main.ServiceUpgradeView(Cards.ItemOf(card).Building.id);

    public void OnItemMenuOpen(SceneObject button)
    {
        var (data, count) = Cards.ItemOf(button);
        var place = button.WorldPosition;
        menu.SetSellAction(() => sell.Open(Shelf.Normal, data, count, _ => SelectTab(tab.current)))
            .SetMoveAction(() => move.Open(Shelf.Normal, data.id, _ =>
            {
                SelectTab(tab.current);
                Shelf.FlyOut(data.id, place, KindButton((int)KIND.SPECIAL));
            }))
            .SetReformAction(Shelf.OffersReform(data) ? () => OnCraft(data) : null)
            .SetPreviewAction(
                BuildingHelper.IsPreviewAvailable(data) ? () => BuildingCard.Preview(data.id) : null)
            .Open(button);
    }

    void OnCraft(BuildingData data) => UIPopupItemUpgrade.Open(Shelf.Normal, data, () =>
    {
        SelectTab(tab.current);
        TabNewSetting();
    });

    /// <summary>The kind's button under which a building is listed.</summary>
    public SceneObject KindButtonOf(BuildingData data) =>
        KindButton((int)(data.Type == KZMBuilding.SERVICE ? KIND.SERVICE : KIND.DECO));

    public void SelectShard(SceneObject card)
    {
        if (Shards.ItemOf(card).Combine()) Shards.Refresh();
    }

    public void ShardLockSetting(SceneObject card) => Shards.ItemOf(card).AskToLock(Shards.Refresh);
    public void OnOpenShardShop() => UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.SHARD);

    void ShowCapacity() => Widgets.SetActive("btn_capacity", NextCapacity != null).SetText("txt_capacity",
        StringUtility.toOverCount(BuildingHelper.GetBuildingStorageCount(USER.User.me.building.data),
            USER.User.me.info.GetSiloCapacity(), true));

    public void OnBuyStorageCount()
    {
        if (NextCapacity is not { } next || !AssetHelper.CheckCurrency(KZMType.BlueStone, next.cost)) return;
        var price = new CostData(KZMType.BlueStone, next.cost);
        UIPopupMessageCurrencySystem.Set(Localization.Get("store.expand"), "",
            Localization.Get("store.expand_question"), price, Buy, showMainUIOnClose: false);

        void Buy()
        {
            if (!AssetHelper.CheckCurrency(price)) return;
            USER.User.me.info.Silo = next.level;
            GameEvent.Use(price);
            ShowCapacity();
            Cash.Log(next.cost, nameof(OnBuyStorageCount), next.level, this);
        }
    }
}

/// <summary>The same dialog; its layout has more tabs to a page.</summary>
public class UIPopupStoreStorageMove : UIPopupShopStorageMove;

/// <summary>
/// The older store's special storage. Its card has a back, and its menu reforms what cannot stand on this map.
/// </summary>
public class UIPopupStoreStorageSpecial : UIPopupShopStorageSpecial
{
    const float HalfTurn = .15f, Edge = .01f;

    public UIPopupStoreStorage root = null!;
    public SceneObject back = null!;
    public UIBuildingFacts facts = null!;

    protected override SearchRule Search => SearchRule.OlderSpecial;
    protected override bool MoveEndsSearch => false;
    protected override (string Tab, string Slot) Purchases =>
        ("BuySpecialBuildingStorageTab", "BuySpecialBuildingStorageSlot");

    protected override Action? MenuReform =>
        chosen is { next: > 0, EnableCurrentMap: false } && Shelf.IsSecondMapOpen ? OnCraft : null;

    protected override string TakeShortcut()
    {
        string key = UIPopupStoreStorage.short_cuts_special_storage_key;
        if (key != "") UIPopupStoreStorage.short_cuts_id = 0;
        UIPopupStoreStorage.short_cuts_special_storage_key = "";
        return key;
    }

    protected override void CloseFrame() => root.ForceClose();

    protected override SceneObject Returned(BuildingData data)
    {
        root.TabNewSetting();
        return root.KindButtonOf(data);
    }

    protected override void Choose(BuildingData? data)
    {
        if (data != chosen) back.Active = false;
        base.Choose(data);
        if (data == null) return;
        back.GetWidgetHelper().SetText("txt_back_name", data.name);
        facts.Show(data);
    }

    public override bool Esc()
    {
        if (!sort_popup.IsOpen()) return base.Esc();
        sort_popup.Close();
        return false;
    }

    public override void OnChangeSort(int value)
    {
        if (value == (int)sort) return;
        base.OnChangeSort(value);
        Choose(null);
    }

    public void OnInfoViewReverse()
    {
        var card = info.Parent!;
        card.CompleteTweens();
        Tweens.Sequence(card).Append(card.ScaleTo(new System.Numerics.Vector3(Edge, 1, 1), HalfTurn))
            .Call(() => back.Active = !back.Active).Append(card.ScaleTo(1, HalfTurn));
    }

    void OnCraft() => UIPopupItemUpgrade.Open(shelf, chosen!, () => SelectTab(tab.current));
}
