using Engine;

namespace TOWN;

/// <summary>A strip of tabs made from data, shown a page at a time (the template PagedTabs).</summary>
public class UIPagedTabs : Component
{
    public const int None = -1;

    public UIRepeater grid = null!;
    public SceneObject left = null!, right = null!;
    public int per_page = 6;

    int _count;
    Action<UIWidgetHelper, int> _paint = null!;
    Action<int> _choose = null!;
    Func<int, bool> _marked = null!;

    public int current { get; private set; } = None;
    public int page_current { get; private set; }
    public int page_max => Math.Max(0, _count - 1) / per_page;

    int First => page_current * per_page;

    /// <summary>Shows the first page of these tabs, none of them selected.</summary>
    /// <param name="choose">Gets the index of a tab that is clicked, and selects it or not.</param>
    /// <param name="marked">Whether something new waits behind a tab. An arrow is marked for the tabs beyond
    /// it.</param>
    public void Show<T>(
        IReadOnlyList<T> tabs, Action<UIWidgetHelper, T> paint, Action<int> choose, Func<T, bool>? marked = null)
    {
        _count = tabs.Count;
        _paint = (cell, index) => paint(cell, tabs[index]);
        _marked = index => marked?.Invoke(tabs[index]) ?? false;
        _choose = choose;
        current = None;
        Build(0);
    }

    /// <summary>Selects a tab and turns to its page.</summary>
    public void Select(int index)
    {
        current = index;
        Build(Math.Max(0, index) / per_page);
    }

    public void Build(int page)
    {
        page_current = Math.Clamp(page, 0, page_max);
        Refresh();
    }

    public void Refresh()
    {
        var all = Enumerable.Range(0, _count);
        grid.Show(all.Skip(First).Take(per_page), (cell, index) =>
            _paint(cell.SetActive("img_active", index == current).SetActive("img_accent", _marked(index)), index));
        ShowArrow(left, all.Take(First));
        ShowArrow(right, all.Skip(First + per_page));
    }

    void ShowArrow(SceneObject arrow, IEnumerable<int> beyond)
    {
        arrow.Active = beyond.Any();
        arrow.Find("mark")!.Active = beyond.Any(_marked);
    }

    /// <summary>The object of a tab, or the arrow that leads to its page.</summary>
    public SceneObject PlaceOf(int index) =>
        index < First ? left : index >= First + per_page ? right : grid.Object.Children[index - First];

    public void OnSelectCategory(SceneObject tab)
    {
        int index = First + tab.SiblingIndex;
        if (index != current) _choose(index);
    }

    public void OnCategoryPrev() => Build(page_current - 1);
    public void OnCategoryNext() => Build(page_current + 1);
}
