using Engine;

namespace TOWN;

/// <summary>
/// The special storage: tabs of slots, both bought with cash, and beside them the card of the chosen building. A slot
/// holds any number of one building.
/// </summary>
public class UIPopupShopStorageSpecial : UIPopupShopStoragePanel
{
    public const string PlainIcon = "storage";

    /// <summary>Slots without a building are named by these numbers, the others by their building.</summary>
    enum SLOT { EMPTY = 1, ADD, LOCKED }

    readonly record struct Slot(int Id, BuildingData? Building = null);

    /// <summary>The tab that buys another.</summary>
    static readonly Shelf AddTab = new("-1");

    public ReuseGrid grid = null!;
    public InputField search_input = null!;
    public UIPagedTabs tab = null!;
    public UISortPopup sort_popup = null!;
    public UIPopupShopStorageSpecialTabSetting tab_setting = null!;
    public UIPopupShopStorageMenu menu = null!;
    public UIPopupShopStorageSell sell = null!;
    public UIPopupShopStorageMove move = null!;
    /// <summary>The card, and what stands in its place while no building is chosen.</summary>
    public SceneObject info = null!, info_empty = null!;

    protected KZMBuildSpecialStorageSort sort;
    protected Shelf shelf;
    protected BuildingData? chosen;

    /// <summary>The building to which the player has been led. It is chosen as its tab opens.</summary>
    int wanted;

    static USER.BuildingStorage Saved => USER.User.me.building_storage;
    static TownGlobalSetting.SPECIAL_BUILDING_STORAGE Setting => TownGlobalSetting.Instance.special_building_storage;

    CardList<Slot> Slots => field ??= new(grid, search_input, Paint)
    {
        Id = slot => slot.Id,
        Name = slot => slot.Building!.name,
        Value = slot => StorageOrders.GetValue(sort, slot.Building!),
        Rule = Search,
        Padding = SlotsAfter,
    };

    int Capacity => Saved.datas[shelf.Key].cap;

    protected virtual SearchRule Search => SearchRule.AsTyped;

    /// <summary>What the game's log calls the two purchases.</summary>
    protected virtual (string Tab, string Slot) Purchases => ("나의 보관함 탭 슬롯 확장", "나의 보관함 슬롯 확장");

    public static string GetID(int index) => Setting.propertie_ids[index];

    public override void Build()
    {
        SortOption.Show(Object, SortOption.Special, (int)sort);
        ShowTabs();
        SelectTab(Math.Max(0, Shelf.Special.IndexOf(new(TakeShortcut()))));
        if (shelf.Count(wanted) > 0 && Slots.ScrollTo(wanted) != null) Choose(GameDatabaseSearch.Building(wanted));
        wanted = 0;
    }

    /// <summary>The key of the tab that somebody has asked for, or "".</summary>
    protected virtual string TakeShortcut()
    {
        string key = UIPopupShopStorage.short_cuts_special_storage_key;
        if (key != "") (wanted, UIPopupShopStorage.short_cuts_id) = (UIPopupShopStorage.short_cuts_id, 0);
        UIPopupShopStorage.short_cuts_special_storage_key = "";
        return key;
    }

    public override bool Esc() => !UIStorageDialog.CloseFirst(tab_setting);
    protected override void OnClose() => tab_setting.Close();

    /// <summary>Fills the template ShelfTab.</summary>
    public static void PaintTab(UIWidgetHelper cell, Shelf shelf)
    {
        int kinds = Saved.GetCategoryItemCount(shelf.Key);
        cell.Object.Name = shelf.Key;
        cell.SetActive("img_add", shelf == AddTab).SetText("txt_cost", Figures.Number(Saved.GetTabBuyCost()))
            .SetActive("img_icon", shelf != AddTab).SetAtlasImage("img_icon", shelf.Icon ?? PlainIcon)
            .SetActive("img_count", kinds > 0).SetText("txt_count", kinds);
    }

    void ShowTabs()
    {
        var shelves = Shelf.Special;
        if (shelves.Count < Setting.tab_max_count) shelves.Add(AddTab);
        tab.Show(shelves, PaintTab, OnSelectTab);
    }

    void RefreshTabs()
    {
        int current = tab.current, page = tab.page_current;
        ShowTabs();
        tab.Select(current);
        tab.Build(page);
    }

    public void OnSelectTab(int index)
    {
        if (index < Shelf.Special.Count) SelectTab(index);
        else BuyTab();
    }

    protected void SelectTab(int index)
    {
        tab.Select(index);
        shelf = Shelf.Special[index];
        Slots.SearchClean();
        Slots.Show(Held);
        Choose(Slots.datas[0].Building);
    }

    public void OnTabSettingOpen() => tab_setting.Open(tab.current, tab.Refresh);

    IEnumerable<Slot> Held => shelf.Buildings.Select(data => new Slot(data.id, data));

    IEnumerable<Slot> SlotsAfter(int filled)
    {
        for (int place = filled; place < Math.Max(Capacity, Setting.slot_max_count); place++)
            yield return new((int)(place < Capacity ? SLOT.EMPTY : place == Capacity ? SLOT.ADD : SLOT.LOCKED));
    }

    void Paint(UIWidgetHelper cell, Slot slot)
    {
        cell.SetActive("wdg_building", slot.Building != null).SetActive("img_select", slot.Id == chosen?.id)
            .SetActive("img_lock", slot.Id == (int)SLOT.LOCKED)
            .SetActive("img_plus", slot.Id == (int)SLOT.ADD).SetText("txt_cost", Figures.Number(Saved.GetSlotBuyCost(shelf.Key)));
        if (slot.Building is not { } data) return;
        cell.SetGrade(data.grade).SetAtlasImage("img_icon", data.resource).SetOtherMap(data)
            .SetText("txt_storage_count", Figures.Count(shelf.Count(data.id)));
    }

    public void OnSelectSlot(SceneObject cell)
    {
        var slot = Slots.ItemOf(cell);
        if (slot.Building != null) Choose(slot.Building);
        else if (slot.Id == (int)SLOT.ADD) BuySlot();
    }

    protected virtual void Choose(BuildingData? data)
    {
        chosen = data;
        Slots.Refresh();
        info.Active = data != null;
        info_empty.Active = data == null;
        if (data == null) return;
        var card = info.GetWidgetHelper().SetBuilding(data).SetOtherMap(data)
            .SetText("txt_count", Figures.Count(shelf.Count(data.id)));
        card.Optional.SetActive("btn_reform_chosen", Shelf.OffersReform(data));
    }

    /// <summary>After copies have left the tab.</summary>
    void ShowWhatIsLeft()
    {
        Slots.Update(Held);
        Choose(chosen != null && shelf.Count(chosen.id) > 0 ? chosen : null);
        tab.Refresh();
    }

    public void OnSearch()
    {
        if (Slots.OnSearch()) Choose(null);
    }

    public void OnSortPopupOpen() => sort_popup.Open(SortOption.Special, (int)sort, OnChangeSort);

    public virtual void OnChangeSort(int value)
    {
        sort = (KZMBuildSpecialStorageSort)value;
        SortOption.Show(Object, SortOption.Special, value);
        Slots.Sort();
    }

    void BuyTab()
    {
        if (Saved.IsMaxCategory()) return;
        int price = Saved.GetTabBuyCost();
        Cash.AskForRoom(price, () =>
        {
            Saved.AddCategory();
            RefreshTabs();
            Pay(price, Purchases.Tab).AddNumber("next_category_count", Saved.datas.Count).Send(immediate: true);
        });
    }

    void BuySlot()
    {
        string key = shelf.Key;
        int price = Saved.GetSlotBuyCost(key);
        Cash.AskForRoom(price, () =>
        {
            Saved.AddCapacity(key);
            Slots.Update(Held);
            Pay(price, Purchases.Slot).AddString("key", key).AddNumber("next_capacity_count", Saved.datas[key].cap)
                .Send(immediate: true);
        });
    }

    LogEvent.GameLogItem Pay(int price, string purpose)
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.CASH_USE, count: price);
        return Cash.Record(price, purpose, this);
    }

    protected override int IdOf(SceneObject card) => chosen!.id;

    public void OnInstall()
    {
        if (chosen != null && shelf.Install(chosen)) CloseFrame();
    }

    protected virtual void CloseFrame() => shop.Close();

    public void OnOpenMenu(SceneObject button) =>
        menu.SetSellAction(Sell).SetMoveAction(OnMove).SetReformAction(MenuReform).Open(button);

    protected virtual Action? MenuReform => null;

    public void Sell()
    {
        if (chosen != null) sell.Open(shelf, chosen, shelf.Count(chosen.id), _ => ShowWhatIsLeft());
    }

    public void Reform()
    {
        if (chosen != null) storage.AskToReform(shelf, chosen);
    }

    public void OnMove()
    {
        if (chosen is not { } data) return;
        if (Shelf.Special.Count < 2) UIToast.Message(Localization.Get("1354 There is only one storage tab."));
        else move.Open(shelf, data.id, target => Left(data, tab.PlaceOf(Shelf.Special.IndexOf(target))));
    }

    public void OnMoveNormalStorage()
    {
        if (chosen is not { } data || !shelf.MoveAll(data.id, Shelf.Normal)) return;
        Left(data, Returned(data));
    }

    /// <summary>Marks the way to the normal storage, and gives its tab.</summary>
    protected virtual SceneObject Returned(BuildingData data)
    {
        storage.AccentSetting();
        return storage.TabOf(UIPopupShopStorage.BuildingTab);
    }

    protected virtual bool MoveEndsSearch => true;

    void Left(BuildingData data, SceneObject to)
    {
        Shelf.FlyOut(data.id, (Slots.ScrollTo(data.id) is { } slot ? slot : info).WorldPosition, to);
        if (MoveEndsSearch) Slots.SearchClean();
        ShowWhatIsLeft();
    }
}
