using Engine;

namespace TOWN;

/// <summary>The shop: a menu, and behind it the buildings to buy and those in storage. It charges nothing; the placement page does.</summary>
public class UIPopupShop : UIPopupBase
{
    public UIPopupShopMenu menu_panel = null!;
    public UIPopupShopBuildingShop shop_panel = null!;
    public UIPopupShopStorage storage_panel = null!;
    /// <summary>The choice of orders; its rows are named after the values of <see cref="KZMBuildStoreSort"/>.</summary>
    public SceneObject build_sort_popup = null!, sort_rows = null!;

    [Runtime] public UIPopupShopPanel? current;

    UIPopupShopBuildingShopPanel _sorted = null!;

    /// <summary>Opens the shop at a building's card.</summary>
    public static void ShowCardOf(BuildingData data) => UIPopupRoot.Instance.Open("town_shop")?.Get<UIPopupShop>()?.SelectBuildingShop()
        .SelectBuildingShopCategory(data.store_category).SelectBuildingShopSubCategory(data.store_sub_category).SelectBuildingShopBuild(data.id);

    public void Open()
    {
        Show(menu_panel);
        Begin();
    }

    void Show(UIPopupShopPanel panel)
    {
        if (current != null) current.Close();
        OnCloseBuildSortPopup();
        current = panel;
        CurrentOpen();
    }

    /// <summary>Shows the current panel afresh.</summary>
    public void CurrentOpen()
    {
        if (current == null) return;
        Widgets.SetText("txt_title", Localization.Get(current.title));
        current.Open();
        current.Build();
    }

    /// <summary>With a building in the hand it goes on to the placement page.</summary>
    public void Close()
    {
        bool placing = SceneTown.Instance.EditMode && SceneTown.objectSelected.Value != null;
        if (!placing) SceneTown.Instance.ExitEditMode();
        End(!placing);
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
        if (build_sort_popup.Active) OnCloseBuildSortPopup();
        else OnClose();
    }

    public void SelectMenu(int index) => Show(index == 1 ? storage_panel : shop_panel);

    public void OnSelectMenu(SceneObject item)
    {
        if (menu_panel.locks.RefusalOf(item) is { } refusal) UIToast.Message(refusal);
        else SelectMenu(StringUtility.GetID(item.Name));
    }

    public void GoStorage() => SelectMenu(1);

    // Shards and reforms have no pages yet: the menu stays.
    public void GoShard() => Show(menu_panel);
    public void GoReform() => Show(menu_panel);

    public UIPopupShop SelectBuildingShop()
    {
        SelectMenu(0);
        return this;
    }

    /// <summary>A store category that the shop does not list leaves it where it is.</summary>
    public UIPopupShop SelectBuildingShopCategory(int category)
    {
        if (category switch { 2 or 3 or 5 => 0, 4 or 7 => 1, 1 => 2, _ => -1 } is >= 0 and var tab) shop_panel.SelectCategory(tab);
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

    /// <summary>Holds a list still while a tutorial points at one of its cards: 0 that of the shop, 1 that of the storage.</summary>
    public void ActiveDragScrollView(int target, bool active) =>
        (target == 0 ? shop_panel.current_panel : storage_panel.list).ActiveDragScrollView(active);

    /// <summary>Puts a building into the player's hand.</summary>
    public void HandOver(int id, bool from_storage)
    {
        UIPageStore.isStorage = from_storage;
        if (from_storage) UIPageStore.storage_key = TownGlobalSetting.Instance.special_building_storage.normal_propertie_id;
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_ITEM_SELECT, id, 1);
        SceneTown.Instance.BuildingAdd(id, false);
        Close();
    }

    public void OpenSortPopup(UIPopupShopBuildingShopPanel list)
    {
        _sorted = list;
        build_sort_popup.Active = true;
        foreach (var row in sort_rows.Children) row.GetWidgetHelper().SetImageVisible("img_check", StringUtility.GetID(row.Name) == (int)list.sort.type);
    }

    public void OnChangeSort(SceneObject row)
    {
        _sorted.OnChangeSort((KZMBuildStoreSort)StringUtility.GetID(row.Name));
        _sorted.OnCloseSortPopup();
    }

    public void OnCloseBuildSortPopup() => build_sort_popup.Active = false;
}

/// <summary>What fills the shop's window. It starts afresh whenever it is opened.</summary>
public abstract class UIPopupShopPanel : Component
{
    /// <summary>The key of the window's title.</summary>
    public string title = "";
    public ShopLock[] locks = [];

    public void Open() => Object.Active = true;
    public void Close() => Object.Active = false;

    public abstract void Build();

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

    public override void Build()
    {
        CategoryRefresh();
        AccentSetting();
        PossibleSetting();
    }

    public void CategoryRefresh()
    {
        foreach (var entry in locks)
            entry.item.GetWidgetHelper().SetActive("wdg_lock", entry.IsLocked).SetText("txt_level", entry.level);
    }

    public void AccentSetting()
    {
        shop_entry.GetWidgetHelper().SetActive("img_accent", UIWidgetBuilding.HasNewInShop);
        storage_entry.GetWidgetHelper().SetActive("img_accent", UIWidgetBuilding.HasNewInStorage);
    }

    public void PossibleSetting() => ShowPossible(shop_entry, UIWidgetBuilding.HasNewInShop);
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
        categorys.onSelect = SelectCategory;
        SelectCategory(0);
    }

    public void CategoryRefresh()
    {
        foreach (var (index, tab) in categorys.Tabs.Index()) categorys.SetLock(index, locks.RefusalOf(tab.Object));
    }

    public void SelectCategory(int index)
    {
        current_panel = list[index];
        categorys.Show(index);
        current_panel.Build();
        AccentSetting();
        PossibleSetting();
    }

    public void AccentSetting()
    {
        foreach (var (index, panel) in list.Index()) categorys.SetMark(index, panel.IsTabAccent());
    }

    public void PossibleSetting() => ShowPossible(categorys.Tabs[ProductTab].Object, list[ProductTab].IsTabAccent());
}
