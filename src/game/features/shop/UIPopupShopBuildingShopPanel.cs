using Engine;

namespace TOWN;

/// <summary>A row of building cards with its tabs, its search and its order. Cards and tabs are named after their id and sub-category.</summary>
public abstract class UIPopupShopBuildingShopPanel : Component
{
    const int ShortestSearch = 2;

    /// <summary>The tint of a building's picture: unlocked, locked.</summary>
    static readonly Color[] icon_colors = [Color.White, new(.55f, .62f, .72f, .75f)];

    public ReuseGrid grid = null!;
    public InputField search_input = null!;
    public ShopTabs? category;
    public readonly UIPopupShopSort sort = new();

    readonly List<int> accent_id_list = [];
    List<ShopOffer> datas = [];
    string search_text = "";
    int shortcuts_id;

    /// <summary>The store category.</summary>
    public abstract int MAIN_CATEGORY { get; }
    /// <summary>What all its tabs hold together.</summary>
    protected abstract IEnumerable<BuildingData> Catalogue { get; }
    /// <summary>The ids that the player has not seen here yet.</summary>
    protected virtual List<int> Unseen => UIWidgetBuilding.AccentBuildList;

    protected UIPopupShop shop => Object.GetInParents<UIPopupShop>()!;

    /// <summary>The cards, in their order.</summary>
    public IReadOnlyList<ShopOffer> GetDatas() => datas;
    public bool IsSearch() => search_text != "";
    public bool IsTabAccent() => UIWidgetBuilding.CheckAccentBuild($"{MAIN_CATEGORY}_0");
    public SceneObject? GetCategoryItem(int sub) => category != null ? category.Find(sub) : null;
    public void ActiveDragScrollView(bool active) => grid.Scroll.Enabled = active;

    public void Build()
    {
        if (category != null) category.PageInit(MAIN_CATEGORY);
        SearchClean();
        Fill();
    }

    public void OnSelectCategory(SceneObject item)
    {
        if (category == null) return;
        if (category.IsLocked(item))
        {
            OnSelectLockCategory(item);
            return;
        }
        if (category.Current == StringUtility.GetID(item.Name) && !IsSearch()) return;
        category.Select(item);
        SearchClean();
        Fill();
    }

    void OnSelectLockCategory(SceneObject item) => UIToast.Message(Localization.Format("220", category!.GetLockLevel(item)).Trim());

    void SearchClean()
    {
        search_text = "";
        search_input.Text = "";
    }

    /// <summary>Looks through all tabs. Less than two letters are no search.</summary>
    public void OnSearch()
    {
        string text = search_input.Text.Trim() is { Length: >= ShortestSearch } typed ? typed : "";
        if (text == search_text) return;
        search_text = text;
        Fill();
    }

    public void OnOpenSortPopup() => shop.OpenSortPopup(this);
    public void OnCloseSortPopup() => shop.OnCloseBuildSortPopup();

    public void OnChangeSort(KZMBuildStoreSort type)
    {
        sort.type = type;
        DataSort();
        CreateGrid();
    }

    /// <summary>Scrolls to a building and frames its card.</summary>
    public void ShortcutsBuildAccent(int id)
    {
        if (datas.FindIndex(offer => offer.Data.id == id) is not (>= 0 and var index)) return;
        shortcuts_id = id;
        grid.Refresh();
        grid.BringIntoView(index);
    }

    bool IsListed(BuildingData data) => IsSearch()
        ? data.name.Contains(search_text, StringComparison.OrdinalIgnoreCase)
        : category == null || data.store_sub_category == category.Current;

    void Fill()
    {
        DataSetting();
        DataSort();
        CreateGrid();
        if (category != null) category.Refresh(marked: !IsSearch());
        if (Object.GetInParents<UIPopupShopBuildingShop>() is { } tabs) tabs.AccentSetting();
    }

    // What is listed counts as seen; its cards keep their marks until another list is shown.
    void DataSetting()
    {
        datas = [.. Catalogue.Where(IsListed).Select(data => new ShopOffer(data))];
        shortcuts_id = 0;
        accent_id_list.Clear();
        accent_id_list.AddRange(datas.Select(offer => offer.Data.id).Where(Unseen.Remove));
        UIWidgetBuilding.badge_update = true;
    }

    void DataSort()
    {
        datas = sort.Sorted(datas);
        Object.GetWidgetHelper().SetText("txt_sort_title", UIPopupShopSort.Title(sort.type))
            .SetAtlasImage("img_sort", UIPopupShopSort.Rises(sort.type) ? "sort_rising" : "sort_falling");
    }

    void CreateGrid()
    {
        Object.GetWidgetHelper().SetActive("txt_empty", datas.Count == 0)
            .SetText("txt_empty", Localization.Get(IsSearch() ? "shop.not_found" : "shop.empty"));
        grid.Init(datas.Count, (cell, index) => Paint(cell, datas[index]));
    }

    void Paint(SceneObject cell, ShopOffer offer)
    {
        var data = offer.Data;
        cell.Name = $"{data.id}";
        var card = cell.GetWidgetHelper().SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name)
            .SetText("txt_desc", data.Description)
            .SetText("txt_size", $"{data.x}x{data.y}").SetActive("wdg_style", data.town_exp > 0).SetText("txt_style", $"+{data.town_exp:N0}")
            .SetActive("wdg_time", data.time > 0).SetText("txt_time", StringUtility.toTime(data.time))
            .SetActive("img_accent", accent_id_list.Contains(data.id)).SetActive("img_shortcuts", data.id == shortcuts_id);
        PaintOffer(card, offer);
    }

    protected virtual void PaintOffer(UIWidgetHelper card, ShopOffer offer)
    {
        var (price, obstacle) = (offer.Price, offer.Obstacle);
        bool affordable = offer.Free || AssetHelper.GetCount((int)price.type) >= price.count;
        bool counted = offer.Unlocked && offer.ShownLimit > 0;
        card.SetImageColor("img_icon", icon_colors[offer.Unlocked ? 0 : 1])
            .SetActive("img_start_level", offer.Unlocked && offer.Data.level > 0).SetText("txt_start_level", offer.Data.level)
            .SetActive("img_count", counted).SetText("txt_count", $"{offer.Count}/{offer.ShownLimit}")
            .SetActive("img_have_count", offer.Unlocked && !counted && offer.Count > 0).SetText("txt_have_count", $"x{offer.Count}")
            .SetActive("wdg_limit", obstacle != null && !offer.AllBuilt).SetText("txt_limit", obstacle).SetActive("wdg_clear", offer.AllBuilt)
            .SetActive("wdg_price", obstacle == null).SetAtlasImage("wdg_price", affordable ? "btn_green" : "btn_white")
            .SetActive("img_price", !offer.Free).SetAtlasImage("img_price", AssetHelper.GetResource((int)price.type))
            .SetActive("txt_price", affordable).SetText("txt_price", offer.Free ? Localization.Get("23") : $"{price.count:N0}")
            .SetActive("txt_short", !affordable).SetText("txt_short", $"{price.count:N0}");
    }

    public void OnSelectBuild(SceneObject cell)
    {
        if (GameDatabaseSearch.Building(StringUtility.GetID(cell.Name)) is { } data) Pick(new(data));
    }

    protected virtual void Pick(ShopOffer offer)
    {
        if (offer.Refusal is { } refusal)
        {
            UIToast.Message(refusal);
            if (offer.Unlocked && offer.AtLimit && offer.Data is not BuildingServiceData) GameEvent.Publish(GameEvent.BEHAVIOUR.GUIDE_BUILDING);
        }
        else if (offer.Free || UIPopupBase.IsTutorial || AssetHelper.CheckCurrency(offer.Price)) shop.HandOver(offer.Data.id, from_storage: false);
    }
}

public class UIPopupShopBuildingShopService : UIPopupShopBuildingShopPanel
{
    public override int MAIN_CATEGORY => 2;

    protected override IEnumerable<BuildingData> Catalogue =>
        GameDatabase.Instance.building_services.Where(data => data.store_category == MAIN_CATEGORY && UIWidgetBuilding.IsOffered(data));
}

public class UIPopupShopBuildingShopDeco : UIPopupShopBuildingShopPanel
{
    public override int MAIN_CATEGORY => 4;

    protected override IEnumerable<BuildingData> Catalogue =>
        GameDatabase.Instance.building_decos.Where(data => GetCategoryItem(data.store_sub_category) != null && UIWidgetBuilding.IsOffered(data));
}

public class UIPopupShopBuildingShopProduct : UIPopupShopBuildingShopPanel
{
    public static IEnumerable<BuildingData> Workshops =>
        GameDatabase.Instance.building_products.Where(data => data.sub_category > 0 && UIWidgetBuilding.IsOffered(data));

    public override int MAIN_CATEGORY => 1;
    protected override IEnumerable<BuildingData> Catalogue => Workshops;
}
