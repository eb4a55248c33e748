using Engine;
using static TOWN.UIPopupShopBuildingShop;

namespace TOWN;

/// <summary>The tabs of a list of the shop, six at a time. Each is named after its store sub-category.</summary>
public class ShopTabs : Component
{
    public SceneObject grid = null!;
    /// <summary>The buttons that turn the page.</summary>
    public Widget left = null!, right = null!;
    /// <summary>Their marks: a tab on that side has something new.</summary>
    public SceneObject left_accent = null!, right_accent = null!;

    int page_current, _main;
    bool _marked;

    /// <summary>The sub-category that is selected.</summary>
    public int Current { get; private set; }

    IReadOnlyList<SceneObject> Tabs => grid.Children;
    int page_max => (Tabs.Count - 1) / MAX_CATEGORY_VIEW;

    public SceneObject? Find(int sub) => grid.Find($"{sub}");

    /// <summary>The player level from which a tab can be chosen.</summary>
    public int GetLockLevel(SceneObject tab) => BuildingHelper.GetLockCategoryLevel(_main, StringUtility.GetID(tab.Name));
    public bool IsLocked(SceneObject tab) => GetLockLevel(tab) > UserHelper.GetRank();

    /// <summary>Goes to the first tab of the first page.</summary>
    public void PageInit(int store_category)
    {
        _main = store_category;
        Select(Tabs[0]);
    }

    public void Select(SceneObject tab) => (Current, page_current) = (StringUtility.GetID(tab.Name), tab.SiblingIndex / MAX_CATEGORY_VIEW);

    public void OnCategoryPagePrev() => Turn(-1);
    public void OnCategoryPageNext() => Turn(1);

    void Turn(int pages)
    {
        page_current = Math.Clamp(page_current + pages, 0, page_max);
        Refresh(_marked);
    }

    /// <param name="marked">False while the list shows something other than the selected tab.</param>
    public void Refresh(bool marked)
    {
        _marked = marked;
        RefreshActiveTabs();
        RefreshTabLock();
        AccentRefresh();
        RefreshActivePageButton();
    }

    void RefreshActiveTabs()
    {
        foreach (var (index, tab) in Tabs.Index())
        {
            bool selected = _marked && StringUtility.GetID(tab.Name) == Current;
            tab.Active = index / MAX_CATEGORY_VIEW == page_current;
            tab.GetWidgetHelper().SetActive("img_active", selected).SetActive("img_off", !selected);
        }
    }

    void RefreshTabLock()
    {
        foreach (var tab in Tabs) tab.GetWidgetHelper().SetActive("img_lock", IsLocked(tab));
    }

    void AccentRefresh()
    {
        foreach (var tab in Tabs) tab.GetWidgetHelper().SetActive("img_accent", HasNew(tab));
    }

    void RefreshActivePageButton()
    {
        left.Object.Active = page_current > 0;
        right.Object.Active = page_current < page_max;
        left_accent.Active = Tabs.Take(page_current * MAX_CATEGORY_VIEW).Any(HasNew);
        right_accent.Active = Tabs.Skip((page_current + 1) * MAX_CATEGORY_VIEW).Any(HasNew);
    }

    bool HasNew(SceneObject tab) => UIWidgetBuilding.CheckAccentBuild($"{_main}_{tab.Name}");
}
