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
    public UITabs? category;
    public ShopLock[] locks = [];
    public readonly UIPopupShopSort sort = new();

    readonly List<int> accent_id_list = [];
    string search_text = "";
    int sub_category, shortcuts_id;

    /// <summary>The store category.</summary>
    public abstract int MAIN_CATEGORY { get; }
    /// <summary>What all its tabs hold together.</summary>
    protected abstract IEnumerable<BuildingData> Catalogue { get; }
    /// <summary>The ids that the player has not seen here yet.</summary>
    protected virtual List<int> Unseen => UIWidgetBuilding.AccentBuildList;

    protected UIPopupShop shop => Object.GetInParents<UIPopupShop>()!;

    TypedList<ShopOffer> Cards => field ??= new(grid, Paint) { Order = sort.Sorted };

    /// <summary>The cards, in their order.</summary>
    public IReadOnlyList<ShopOffer> GetDatas() => Cards.Items;
    public bool IsSearch() => search_text != "";
    public bool IsTabAccent() => UIWidgetBuilding.CheckAccentBuild($"{MAIN_CATEGORY}_0");
    public SceneObject? GetCategoryItem(int sub) => category != null ? category.Object.Find($"{sub}") : null;
    public void ActiveDragScrollView(bool active) => grid.Scroll.Enabled = active;

    public void Build()
    {
        if (category != null)
        {
            category.onSelect = index => ShowSubCategory(SubCategoryOf(category.Tabs[index]));
            category.Select(0);
        }
        else ShowSubCategory(0);
    }

    public void OnSelectCategory(SceneObject item)
    {
        if (category != null) category.Choose(item.SiblingIndex);
    }

    static int SubCategoryOf(Toggle tab) => StringUtility.GetID(tab.Name);

    void ShowSubCategory(int sub)
    {
        sub_category = sub;
        SearchClean();
        Fill();
    }

    void RefreshTabs(UITabs tabs)
    {
        // A search looks through all tabs, so none is selected meanwhile.
        if (IsSearch()) tabs.Show(UITabs.None);
        foreach (var (index, tab) in tabs.Tabs.Index())
        {
            int sub = SubCategoryOf(tab), level = BuildingHelper.GetLockCategoryLevel(MAIN_CATEGORY, sub);
            bool tooEarly = level > UserHelper.GetRank();
            tabs.SetLock(index, tooEarly ? ShopLock.Refusal(level) : locks.RefusalOf(tab.Object));
            tab.Object.GetWidgetHelper().SetText("txt_level", tooEarly ? level : locks.LevelOf(tab.Object));
            tabs.SetMark(index, UIWidgetBuilding.CheckAccentBuild($"{MAIN_CATEGORY}_{sub}"));
            if (!IsSearch() && sub == sub_category) tabs.Show(index);
        }
    }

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
        ShowOrder();
        Cards.Show(Cards.Items);
    }

    /// <summary>Scrolls to a building and frames its card.</summary>
    public void ShortcutsBuildAccent(int id)
    {
        if (Cards.ScrollTo(offer => offer.Data.id == id) == null) return;
        shortcuts_id = id;
        Cards.Refresh();
    }

    bool IsListed(BuildingData data) => IsSearch()
        ? data.name.Contains(search_text, StringComparison.OrdinalIgnoreCase)
        : category == null || data.store_sub_category == sub_category;

    void Fill()
    {
        DataSetting();
        ShowOrder();
        Object.GetWidgetHelper().SetText("txt_empty", Localization.Get(IsSearch() ? "shop.not_found" : "shop.empty"));
        if (category != null) RefreshTabs(category);
        if (Object.GetInParents<UIPopupShopBuildingShop>() is { } tabs) tabs.AccentSetting();
    }

    // What is listed counts as seen; its cards keep their marks until another list is shown.
    void DataSetting()
    {
        var offers = Catalogue.Where(IsListed).Select(data => new ShopOffer(data)).ToList();
        shortcuts_id = 0;
        accent_id_list.Clear();
        accent_id_list.AddRange(offers.Select(offer => offer.Data.id).Where(Unseen.Remove));
        UIWidgetBuilding.badge_update = true;
        Cards.Show(offers);
    }

    void ShowOrder() => Object.GetWidgetHelper().SetText("txt_sort_title", UIPopupShopSort.Title(sort.type))
        .SetAtlasImage("img_sort", UIPopupShopSort.Rises(sort.type) ? "sort_rising" : "sort_falling");

    void Paint(UIWidgetHelper card, ShopOffer offer)
    {
        var data = offer.Data;
        card.Object.Name = $"{data.id}";
        card.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name)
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

    public void OnSelectBuild(SceneObject cell) => Pick(new(Cards.ItemOf(cell).Data));

    protected virtual void Pick(ShopOffer offer)
    {
        if (offer.Refusal is { } refusal)
        {
            UIToast.Message(refusal);
            if (offer.Unlocked && offer.AtLimit && offer.Data is not BuildingServiceData) GameEvent.Publish(GameEvent.BEHAVIOUR.GUIDE_BUILDING);
        }
        else shop.HandOver(offer.Data.id, from_storage: false);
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
