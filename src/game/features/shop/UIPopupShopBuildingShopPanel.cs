using System.Collections;
using Engine;
using R3;

namespace TOWN;

/// <summary>A row of building cards with its tabs, its search and its order. Cards and tabs are named after their id and sub-category.</summary>
public abstract class UIPopupShopBuildingShopPanel : Component
{
    public ReuseGrid grid = null!;
    public InputField search_input = null!;
    public UITabs? category;
    public ShopLock[] locks = [];
    public readonly UIPopupShopSort sort = new();

    const float TypingPause = 1;

    readonly List<int> accent_id_list = [];
    int sub_category, shortcuts_id, listedInFrame;
    /// <summary>The other tab that this search has spoken of.</summary>
    string? _toldOf;

    /// <summary>The store category.</summary>
    public abstract int MAIN_CATEGORY { get; }
    /// <summary>What all its tabs hold together.</summary>
    public abstract IEnumerable<BuildingData> Catalogue { get; }

    UIPopupShop shop => Object.GetInParents<UIPopupShop>()!;

    CardList<ShopOffer> Cards => field ??= new(grid, search_input, Paint)
    {
        Id = offer => offer.Data.id,
        Name = offer => offer.Data.name,
        Value = offer => sort.GetValue(offer),
        Rule = SearchRule.Trimmed,
        Has = Has,
    };

    /// <summary>The cards, in their order.</summary>
    public IReadOnlyList<ShopOffer> GetDatas() => Cards.datas;
    public bool IsSearch() => Cards.isSearch;
    public bool IsTabAccent() => UIWidgetBuilding.CheckAccentBuild($"{MAIN_CATEGORY}_0");
    public SceneObject? GetCategoryItem(int sub) => category != null ? category.Object.Find($"{sub}") : null;
    public void ActiveDragScrollView(bool active) => Cards.ActiveDragScrollView(active);

    // The building that may be had again stays in view.
    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.BUY_BUILD_INSTALL_LIMIT).Where(_ => Object.ActiveInTree)
        .Subscribe(_ => Cards.Update(Cards.datas.Select(offer => new ShopOffer(offer.Data)))).AddTo(this);

    public void Build()
    {
        if (category != null)
        {
            category.onSelect = index => ShowSubCategory(SubCategoryOf(category.Tabs[index]));
            category.Select(0);
        }
        else ShowSubCategory(0);
    }

    /// <summary>Goes on to the first card that is new.</summary>
    public void ShowNews()
    {
        if (accent_id_list.Count == 0 && category != null) category.Select(Math.Max(0, category.Tabs.ToList().FindIndex(IsNew)));
        Cards.ScrollTo(Cards.datas.Select(offer => offer.Data.id).FirstOrDefault(accent_id_list.Contains));
    }

    public void OnSelectCategory(SceneObject item)
    {
        if (category != null) category.Choose(item.SiblingIndex);
    }

    static int SubCategoryOf(Toggle tab) => StringUtility.GetID(tab.Name);
    bool IsNew(Toggle tab) => UIWidgetBuilding.CheckAccentBuild($"{MAIN_CATEGORY}_{SubCategoryOf(tab)}");

    void ShowSubCategory(int sub)
    {
        sub_category = sub;
        Cards.SearchClean();
        Fill();
    }

    void RefreshTabs(UITabs tabs)
    {
        // A search looks through all tabs, so none is selected meanwhile.
        if (IsSearch()) tabs.Show(UITabs.None);
        foreach (var (index, tab) in tabs.Tabs.Index())
        {
            int sub = SubCategoryOf(tab), level = BuildingHelper.GetLockCategoryLevel(MAIN_CATEGORY, sub);
            bool tooEarly = BuildingHelper.IsLockCategory(UserHelper.GetRank(), MAIN_CATEGORY, sub);
            tabs.SetLock(index, tooEarly ? ShopLock.Refusal(level) : locks.RefusalOf(tab.Object));
            tab.Object.GetWidgetHelper().SetText("txt_level", tooEarly ? $"{level}" : locks.LabelOf(tab.Object));
            tabs.SetMark(index, IsNew(tab));
            if (!IsSearch() && sub == sub_category) tabs.Show(index);
        }
    }

    /// <summary>Looks through all pages of this tab, and says so when another tab has such a name too.</summary>
    public void OnSearch()
    {
        if (!Cards.OnSearch()) return;
        Fill();
        StopRoutines();
        StartRoutine(TellOfOtherTab());
    }

    // The first letters of a word are found in many places.
    IEnumerator TellOfOtherTab()
    {
        yield return TypingPause;
        string? other = IsSearch() && Cards.datas.Count > 0 ? shop.shop_panel.NameOfOtherTabWith(Cards.search_text) : null;
        if (other != null && other != _toldOf) UIToast.Message(Localization.Format("shop.found_also", other));
        _toldOf = other;
    }

    /// <summary>What is searched for; "" for nothing.</summary>
    public string SearchText => Cards.search_text;

    /// <summary>Goes on with a search that the player began in another tab, and so knows of that one.</summary>
    public void TakeSearchFrom(UIPopupShopBuildingShopPanel before, string word)
    {
        if (word == "" || before == this || !Has(word)) return;
        Cards.SearchFor(word);
        Fill();
    }

    public void OnOpenSortPopup() =>
        shop.build_sort_popup.Open(SortOption.Build, (int)sort.type, value => OnChangeSort((KZMBuildStoreSort)value));

    public void OnCloseSortPopup() => shop.OnCloseBuildSortPopup();

    public void OnChangeSort(KZMBuildStoreSort type)
    {
        sort.type = type;
        ShowOrder();
        Cards.Sort();
    }

    public void OnDetailTooltipOpen(SceneObject item) => shop.DetailTooltipOpen(item);
    public void OnOpenPreviewPopup(SceneObject item) => BuildingCard.Preview(Cards.ItemOf(item).Data.id);

    /// <summary>Scrolls to a building and frames its card.</summary>
    public void ShortcutsBuildAccent(int id)
    {
        if (Cards.ScrollTo(id) == null) return;
        shortcuts_id = id;
        Cards.Refresh();
    }

    bool IsListed(BuildingData data) => IsSearch()
        ? Cards.Rule.Contains(data.name, Cards.search_text)
        : category == null || data.store_sub_category == sub_category;

    void Fill()
    {
        DataSetting();
        ShowOrder();
        if (Cards.datas.Count == 0)
            Object.GetWidgetHelper().SetText("txt_empty", IsSearch() ? WhyNotFound() : Localization.Get("shop.empty"));
        if (category != null) RefreshTabs(category);
        if (Object.GetInParents<UIPopupShopBuildingShop>() is { } tabs) tabs.AccentSetting();
    }

    string WhyNotFound() => shop.shop_panel.NameOfOtherTabWith(Cards.search_text) is { } other
        ? Localization.Format("shop.found_elsewhere", other)
        : Localization.Get("shop.not_found");

    /// <summary>Whether a search here would find something.</summary>
    public bool Has(string search_text) => Catalogue.Any(data => SearchRule.Trimmed.Contains(data.name, search_text));

    /// <summary>Another list comes before this one could be seen, as on the way to a certain card: what it has is as new as before.</summary>
    public void PassOver()
    {
        if (listedInFrame != Time.Frame) return;
        foreach (int id in accent_id_list) UIWidgetBuilding.AccentBuildList.AddOnce(id);
    }

    // What is listed counts as seen; its cards keep their marks until another list is shown.
    void DataSetting()
    {
        PassOver();
        listedInFrame = Time.Frame;
        var offers = Catalogue.Where(IsListed).Select(data => new ShopOffer(data)).ToList();
        shortcuts_id = 0;
        accent_id_list.Clear();
        accent_id_list.AddRange(offers.Select(offer => offer.Data.id).Where(UIWidgetBuilding.AccentBuildList.Remove));
        UIWidgetBuilding.badge_update = true;
        Cards.Show(offers);
    }

    void ShowOrder() => SortOption.Show(Object, SortOption.Build, (int)sort.type);

    void Paint(UIWidgetHelper card, ShopOffer offer) => BuildingCard.PaintOffer(card
        .SetActive("img_accent", accent_id_list.Contains(offer.Data.id))
        .SetActive("img_shortcuts", offer.Data.id == shortcuts_id), offer);

    public void OnSelectBuild(SceneObject cell)
    {
        var offer = new ShopOffer(Cards.ItemOf(cell).Data);
        if (offer.Waiting is var (shelf, id) && shop.menu_panel.IsStorageOpen) shop.GoStored(shelf, id);
        else if (offer.Pick()) shop.Close();
    }
}

public class UIPopupShopBuildingShopService : UIPopupShopBuildingShopPanel
{
    public override int MAIN_CATEGORY => 2;

    public override IEnumerable<BuildingData> Catalogue =>
        GameDatabase.Instance.building_services.Where(data => data.store_category == MAIN_CATEGORY && UIWidgetBuilding.IsOffered(data));
}

public class UIPopupShopBuildingShopDeco : UIPopupShopBuildingShopPanel
{
    public override int MAIN_CATEGORY => 4;

    public override IEnumerable<BuildingData> Catalogue =>
        GameDatabase.Instance.building_decos.Where(data => GetCategoryItem(data.store_sub_category) != null && UIWidgetBuilding.IsOffered(data));
}

public class UIPopupShopBuildingShopProduct : UIPopupShopBuildingShopPanel
{
    public static IEnumerable<BuildingData> Workshops =>
        GameDatabase.Instance.building_products.Where(data => data.sub_category > 0 && UIWidgetBuilding.IsOffered(data));

    public override int MAIN_CATEGORY => 1;
    public override IEnumerable<BuildingData> Catalogue => Workshops;
}
