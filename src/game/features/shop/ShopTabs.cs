using Engine;

namespace TOWN;

/// <summary>The tabs of a list of the shop, six at a time. Each is named after its store sub-category.</summary>
public class ShopTabs : Component
{
    public const int MAX_CATEGORY_VIEW = 6;

    public SceneObject grid = null!;
    /// <summary>The buttons that turn the page.</summary>
    public Widget left = null!, right = null!;

    int page_current, _main;
    bool _marked;

    /// <summary>The sub-category that is selected.</summary>
    public int Current { get; private set; }

    IReadOnlyList<SceneObject> Tabs => grid.Children;

    public SceneObject? Find(int sub) => grid.Find($"{sub}");

    public void Reset(int store_category)
    {
        _main = store_category;
        Select(Tabs[0]);
    }

    public void Select(SceneObject tab) => (Current, page_current) = (StringUtility.GetID(tab.Name), tab.SiblingIndex / MAX_CATEGORY_VIEW);

    public void OnCategoryPagePrev() => Turn(-1);
    public void OnCategoryPageNext() => Turn(1);

    void Turn(int pages)
    {
        page_current = Math.Clamp(page_current + pages, 0, (Tabs.Count - 1) / MAX_CATEGORY_VIEW);
        Refresh(_marked);
    }

    /// <param name="marked">False while the list shows something other than the selected tab.</param>
    public void Refresh(bool marked)
    {
        _marked = marked;
        foreach (var (index, tab) in Tabs.Index())
        {
            int sub = StringUtility.GetID(tab.Name);
            tab.Active = index / MAX_CATEGORY_VIEW == page_current;
            tab.GetWidgetHelper().SetActive("img_active", marked && sub == Current).SetActive("img_off", !marked || sub != Current)
                .SetActive("img_accent", HasNew(tab)).SetActive("img_lock", BuildingHelper.IsLockCategory(UserHelper.GetRank(), _main, sub));
        }
        ShowArrow(left, [.. Tabs.Take(page_current * MAX_CATEGORY_VIEW)]);
        ShowArrow(right, [.. Tabs.Skip((page_current + 1) * MAX_CATEGORY_VIEW)]);
    }

    bool HasNew(SceneObject tab) => UIWidgetBuilding.CheckAccentBuild($"{_main}_{tab.Name}");

    void ShowArrow(Widget arrow, List<SceneObject> behind)
    {
        arrow.Object.Active = behind.Count > 0;
        arrow.Object.GetWidgetHelper().SetActive("img_accent", behind.Exists(HasNew));
    }
}
