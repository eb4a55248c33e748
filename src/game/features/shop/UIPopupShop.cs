using Engine;

namespace TOWN;

/// <summary>The shop: a menu, and behind it the buildings to buy and those in storage. It charges nothing; the placement page does.</summary>
public class UIPopupShop : UIPopupBase
{
    public UIPopupShopMenu menu = null!;
    public UIPopupShopBuildingShop shop = null!;
    public UIPopupShopStorage storage = null!;
    /// <summary>The choice of orders; its rows are named after the values of <see cref="KZMBuildStoreSort"/>.</summary>
    public SceneObject build_sort_popup = null!, sort_rows = null!;

    [Runtime] public UIPopupShopPanel? current;

    UIPopupShopBuildingShopPanel _sorted = null!;

    /// <summary>Opens the shop at a building's card.</summary>
    public static void ShowCardOf(BuildingData data) => UIPopupRoot.Instance.Open("town_shop")?.Get<UIPopupShop>()?.SelectBuildingShop()
        .SelectBuildingShopCategory(data.store_category).SelectBuildingShopSubCategory(data.store_sub_category).SelectBuildingShopBuild(data.id);

    public void Open()
    {
        Show(menu);
        Begin();
    }

    void Show(UIPopupShopPanel panel)
    {
        if (current != null) current.Close();
        OnCloseBuildSortPopup();
        current = panel;
        Widgets.SetText("txt_title", Localization.Get(panel.title));
        panel.Open();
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
        if (current == menu) Close();
        else Show(menu);
    }

    public override void Esc()
    {
        if (build_sort_popup.Active) OnCloseBuildSortPopup();
        else OnClose();
    }

    public void SelectMenu(int index) => Show(index == 1 ? storage : shop);
    public void OnSelectMenu(SceneObject item) => SelectMenu(StringUtility.GetID(item.Name));
    public void GoStorage() => SelectMenu(1);

    public UIPopupShop SelectBuildingShop()
    {
        SelectMenu(0);
        return this;
    }

    /// <summary>A store category that the shop does not list leaves it where it is.</summary>
    public UIPopupShop SelectBuildingShopCategory(int category)
    {
        if (category switch { 2 or 3 or 5 => 0, 4 or 7 => 1, 1 => 2, _ => -1 } is >= 0 and var tab) shop.SelectCategory(tab);
        return this;
    }

    public UIPopupShop SelectBuildingShopSubCategory(int sub)
    {
        if (shop.current_panel.GetCategoryItem(sub) is { } tab) shop.current_panel.OnSelectCategory(tab);
        return this;
    }

    public UIPopupShop SelectBuildingShopBuild(int id)
    {
        shop.current_panel.ShortcutsBuildAccent(id);
        return this;
    }

    /// <summary>Holds a list still while a tutorial points at one of its cards: 0 that of the shop, 1 that of the storage.</summary>
    public void ActiveDragScrollView(int target, bool active) => (target == 0 ? shop.current_panel : storage.list).ActiveDragScrollView(active);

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
        OnCloseBuildSortPopup();
    }

    public void OnCloseBuildSortPopup() => build_sort_popup.Active = false;
}

/// <summary>What fills the shop's window. It starts afresh whenever it is opened.</summary>
public abstract class UIPopupShopPanel : Component
{
    /// <summary>The key of the window's title.</summary>
    public string title = "";

    public void Open()
    {
        Object.Active = true;
        Build();
    }

    public void Close() => Object.Active = false;

    public abstract void Build();

    /// <summary>An entry shows that it has something new, or else how many things wait behind it.</summary>
    protected static void Mark(SceneObject entry, bool accent, int possible) => entry.GetWidgetHelper()
        .SetActive("img_accent", accent).SetActive("img_possible", !accent && possible > 0).SetText("txt_badge", possible);
}

public class UIPopupShopMenu : UIPopupShopPanel
{
    public SceneObject shop_entry = null!, storage_entry = null!;

    public override void Build()
    {
        Mark(shop_entry, UIWidgetBuilding.HasNewInShop, ShopOffer.PossibleProducts());
        Mark(storage_entry, UIWidgetBuilding.HasNewInStorage, 0);
    }
}

/// <summary>The buildings for sale, under three tabs: services, decorations and production.</summary>
public class UIPopupShopBuildingShop : UIPopupShopPanel
{
    public Toggle[] categorys = [];
    public UIPopupShopBuildingShopPanel[] list = [];

    [Runtime] public UIPopupShopBuildingShopPanel current_panel = null!;

    public override void Build() => SelectCategory(0);

    public void SelectCategory(int index)
    {
        current_panel = list[index];
        for (int i = 0; i < list.Length; i++)
        {
            categorys[i].Set(i == index, notify: false);
            list[i].Object.Active = i == index;
        }
        current_panel.Build();
        AccentSetting();
    }

    public void OnSelectCategory(Toggle tab)
    {
        int index = Array.IndexOf(categorys, tab);
        if (tab.Value && list[index] != current_panel) SelectCategory(index);
    }

    public void AccentSetting()
    {
        foreach (var (tab, panel) in categorys.Zip(list))
            Mark(tab.Object, panel.IsTabAccent(), panel is UIPopupShopBuildingShopProduct ? ShopOffer.PossibleProducts() : 0);
    }
}
