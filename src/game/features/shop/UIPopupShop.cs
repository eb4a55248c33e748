using Engine;

namespace TOWN;

/// <summary>
/// The shop: a menu, and behind it the buildings to buy and those in storage. It charges nothing; the placement page
/// does.
/// </summary>
public class UIPopupShop : UIPopupBase
{
    public UIPopupShopMenu menu_panel = null!;
    public UIPopupShopBuildingShop shop_panel = null!;
    public UIPopupShopStorage storage_panel = null!;
    public UISortPopup build_sort_popup = null!, storage_shard_sort_popup = null!, storage_special_sort_popup = null!;
    public UIPopupShopStorageReformResult reform_result = null!;
    /// <summary>Where shards come from; the lesson on them shows it.</summary>
    public SceneObject tutorial_resource_icons = null!;
    public BUTTON button = new();

    [Runtime] public UIPopupShopPanel? current;

    /// <summary>The window's corner, in which a panel with a page of its own may put a way back.</summary>
    [Record]
    public class BUTTON
    {
        public SceneObject close_button = null!, back_button = null!;
        [Runtime] public Action? back_action;

        /// <summary>Null brings the close button back.</summary>
        public void SetBackAction(Action? action)
        {
            back_action = action;
            back_button.Active = action != null;
            close_button.Active = action == null;
        }

        public void GoBackAction() => back_action?.Invoke();
    }

    UISortPopup[] SortPopups => [build_sort_popup, storage_shard_sort_popup, storage_special_sort_popup];

    /// <summary>Opens the shop at a building's card.</summary>
    public static void ShowCardOf(BuildingData data) =>
        UIPopupRoot.Instance.Open("town_shop")?.Get<UIPopupShop>()?.SelectBuildingShop()
        .SelectBuildingShopCategory(data.store_category).SelectBuildingShopSubCategory(data.store_sub_category)
        .SelectBuildingShopBuild(data.id);

    public void Open()
    {
        Show(menu_panel);
        Begin();
    }

    void Show(UIPopupShopPanel panel)
    {
        ClosePanel();
        current = panel;
        CurrentOpen();
    }

    void ClosePanel()
    {
        if (current != null) current.Close();
        foreach (var popup in SortPopups) popup.Close();
        reform_result.Close();
        button.SetBackAction(null);
    }

    public UIPopupShopMenu GetMenu() => menu_panel;

    /// <summary>Shows the current panel afresh.</summary>
    public void CurrentOpen()
    {
        if (current == null) return;
        Widgets.SetText("txt_title", Localization.Get(current.title));
        current.Open();
        current.Build();
    }

    public void Close()
    {
        ClosePanel();
        Leave(this, default_page: true);
    }

    /// <summary>Ends a shop. With a building in the hand the player goes on to the placement page.</summary>
    public static void Leave(UIPopupBase shop, bool default_page)
    {
        bool editing = SceneTown.Instance.EditMode, placing = SceneTown.Instance.IsPlacing;
        if (!placing) SceneTown.Instance.ExitEditMode();
        // Whoever comes back later may look at another place by then.
        SceneTown.build_position = null;
        shop.End(!placing && (default_page || editing));
        if (placing) UIPageManager.Instance.Open("store");
    }

    /// <summary>One step back.</summary>
    public void OnClose()
    {
        if (current == menu_panel) Close();
        else Show(menu_panel);
    }

    public override void Esc()
    {
        if (BuildingCard.ClosePreview()) return;
        if (Array.Find(SortPopups, popup => popup.IsOpen()) is { } orders) orders.Close();
        else if (current != null && !current.Esc()) return;
        else if (!reform_result.Object.Active) OnClose();
        else if (reform_result.close_button.Active) reform_result.Close();
    }

    public void OnBackButton() => button.GoBackAction();
    public void DetailTooltipOpen(SceneObject item) => DetailTooltip.OptionSetting(item);

    public void SelectMenu(int index) => Show(index == 1 ? storage_panel : shop_panel);

    public void OnSelectMenu(SceneObject item)
    {
        if (menu_panel.locks.RefusalOf(item) is { } refusal)
        {
            UIToast.Message(refusal);
            return;
        }
        if (item == menu_panel.storage_entry) storage_panel.BeginAtNews();
        SelectMenu(StringUtility.GetID(item.Name));
        if (item == menu_panel.shop_entry) shop_panel.ShowNews();
    }

    public void GoStorage() => SelectMenu(1);

    /// <summary>Shows a stored building where it lies.</summary>
    public void GoStored(Shelf shelf, int id)
    {
        UIPopupShopStorage.short_cuts_id = id;
        if (!shelf.IsNormal) UIPopupShopStorage.short_cuts_special_storage_key = shelf.Key;
        GoStorageTab(shelf.IsNormal ? UIPopupShopStorage.BuildingTab : UIPopupShopStorage.SpecialTab);
    }

    /// <param name="first">The shard that is listed before the others; 0 for none.</param>
    public void GoShard(int first = 0)
    {
        UIPopupShopStorage.short_cuts_shard_id = first;
        GoStorageTab(UIPopupShopStorage.ShardTab);
    }

    public void GoReform() => GoStorageTab(UIPopupShopStorage.ReformTab);

    /// <summary>Opens the item book at the buildings of one collection.</summary>
    public void GoItemBook(int collection)
    {
        GoStorageTab(UIPopupShopStorage.ItemBookTab);
        if (storage_panel.current_panel is UIPopupShopStorageItemBook page) page.book.SelectCategory(collection);
    }

    void GoStorageTab(int index)
    {
        storage_panel.first_tab = index;
        GoStorage();
        storage_panel.OnSelectCategory(index);
    }

    public UIPopupShop SelectBuildingShop()
    {
        SelectMenu(0);
        return this;
    }

    /// <summary>A store category that the shop does not list leaves it where it is.</summary>
    public UIPopupShop SelectBuildingShopCategory(int category)
    {
        if (category switch { 2 or 3 or 5 => 0, 4 or 7 => 1, 1 => 2, _ => -1 } is >= 0 and var tab)
            shop_panel.SelectCategory(tab);
        return this;
    }

    public UIPopupShop SelectBuildingShopSubCategory(int sub)
    {
        if (shop_panel.current_panel.GetCategoryItem(sub) is { } tab) shop_panel.current_panel.OnSelectCategory(tab);
        return this;
    }

    public UIPopupShop SelectBuildingShopBuild(int id)
    {
        shop_panel.current_panel.ShortcutsBuildAccent(id);
        return this;
    }

    /// <summary>
    /// Holds a list still while a tutorial points at one of its cards: 0 that of the shop, 1 that of the storage.
    /// </summary>
    public void ActiveDragScrollView(int target, bool active)
    {
        if (target == 0) shop_panel.current_panel.ActiveDragScrollView(active);
        else if (target == 1 && storage_panel.current_panel != null)
            storage_panel.current_panel.ActiveDragScrollView(active);
    }

    public void OnCloseBuildSortPopup() => build_sort_popup.Close();
    public void OnCloseStorageShardSortPopup() => storage_shard_sort_popup.Close();
    public void OnCloseStorageSpecialSortPopup() => storage_special_sort_popup.Close();
}

/// <summary>What fills the shop's window. It starts afresh whenever it is opened.</summary>
public abstract class UIPopupShopPanel : Component
{
    /// <summary>The key of the window's title.</summary>
    public string title = "";
    public ShopLock[] locks = [];

    public void Open() => Object.Active = true;
    public virtual void Close() => Object.Active = false;

    public abstract void Build();

    /// <summary>False when the panel has used the back key itself.</summary>
    public virtual bool Esc() => true;

    /// <summary>An entry shows how many workshops wait behind it, unless it is marked as new.</summary>
    protected static void ShowPossible(SceneObject entry, bool accent)
    {
        int possible = ShopOffer.PossibleProducts();
        entry.GetWidgetHelper().SetActive("img_possible", !accent && possible > 0).SetText("txt_possible", possible);
    }
}

public class UIPopupShopMenu : UIPopupShopPanel
{
    public SceneObject shop_entry = null!, storage_entry = null!;

    public bool IsStorageOpen => locks.RefusalOf(storage_entry) == null;

    bool HasNewInStorage => IsStorageOpen
        && (UIWidgetBuilding.HasNewInStorage || GameSparksContents.Instance.building_shard.HasNew());

    public override void Build()
    {
        CategoryRefresh();
        AccentSetting();
        PossibleSetting();
    }

    public void CategoryRefresh()
    {
        foreach (var entry in locks)
            entry.item.GetWidgetHelper().SetActive("wdg_lock", entry.IsLocked).SetText("txt_level", entry.Label);
    }

    public void AccentSetting()
    {
        shop_entry.GetWidgetHelper().SetActive("img_accent", UIWidgetBuilding.HasNewInShop);
        storage_entry.GetWidgetHelper().SetActive("img_accent", HasNewInStorage);
    }

    public void PossibleSetting()
    {
        ShowPossible(shop_entry, UIWidgetBuilding.HasNewInShop);
        ShardCard.ShowPossible(storage_entry, HasNewInStorage);
    }
}

/// <summary>The buildings for sale, under three tabs: services, decorations and production.</summary>
public class UIPopupShopBuildingShop : UIPopupShopPanel
{
    const int ProductTab = 2;

    public UITabs categorys = null!;
    public UIPopupShopBuildingShopPanel[] list = [];

    [Runtime] public UIPopupShopBuildingShopPanel current_panel = null!;

    public override void Build()
    {
        CategoryRefresh();
        categorys.onSelect = Choose;
        SelectCategory(0);
    }

    /// <summary>The mark on the way here leads on to what is new.</summary>
    public void ShowNews()
    {
        if (UIPopupBase.IsTutorial) return;
        current_panel.PassOver();
        if (Array.FindIndex(list, IsMarked) is not (>= 0 and var tab)) return;
        SelectCategory(tab);
        current_panel.ShowNews();
    }

    bool IsMarked(UIPopupShopBuildingShopPanel panel) =>
        locks.RefusalOf(categorys.Tabs[Array.IndexOf(list, panel)].Object) == null && panel.IsTabAccent();

    /// <summary>The player goes to another tab, and takes along what he searches for if that has it.</summary>
    void Choose(int index)
    {
        var before = current_panel;
        string word = before.SearchText;
        SelectCategory(index);
        current_panel.TakeSearchFrom(before, word);
    }

    public void CategoryRefresh()
    {
        foreach (var (index, tab) in categorys.Tabs.Index()) categorys.SetLock(index, locks.RefusalOf(tab.Object));
    }

    public void SelectCategory(int index)
    {
        if (current_panel != null) current_panel.PassOver();
        current_panel = list[index];
        categorys.Show(index);
        current_panel.Build();
        AccentSetting();
        PossibleSetting();
    }

    public void AccentSetting()
    {
        foreach (var (index, panel) in list.Index()) categorys.SetMark(index, IsMarked(panel));
    }

    /// <summary>Where a search would find something too; null when nowhere.</summary>
    public string? NameOfOtherTabWith(string search_text)
    {
        int index = Array.FindIndex(list, panel => panel != current_panel && panel.Has(search_text));
        return index >= 0 ? categorys.Tabs[index].Object.GetBelow<Label>()!.Text : null;
    }

    public void PossibleSetting() => ShowPossible(categorys.Tabs[ProductTab].Object, list[ProductTab].IsTabAccent());
}
