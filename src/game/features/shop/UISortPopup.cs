using Engine;

namespace TOWN;

/// <summary>An order that the player can choose.</summary>
/// <param name="Value">Its number in the list's own enumeration.</param>
/// <param name="Title">A text key. Each order has its own.</param>
public sealed record SortOption(int Value, string Icon, string Title)
{
    /// <summary>Of <see cref="KZMBuildStoreSort"/>, whose NONE is not offered.</summary>
    public static readonly SortOption[] Build =
    [
        new(1, "sort_icon_2", "134 Lowest level"), new(2, "sort_icon_1", "133 Highest level"),
        new(3, "sort_icon_20", "136 Least gold"), new(4, "sort_icon_19", "135 Most gold"),
        new(5, "sort_icon_22", "138 Least cash"), new(6, "sort_icon_21", "137 Most cash"),
        new(7, "sort_icon_24", "140 Least style"), new(8, "sort_icon_23", "139 Most style"),
        new(9, "sort_icon_26", "142 Smallest"), new(10, "sort_icon_25", "141 Largest"),
    ];

    /// <summary>Of <see cref="KZMBuildSpecialStorageSort"/>.</summary>
    public static readonly SortOption[] Special =
    [
        new(0, "sort_icon_2", "134 Lowest level"), new(1, "sort_icon_1", "133 Highest level"),
        new(2, "sort_icon_28", "sort.lowest_grade"), new(3, "sort_icon_27", "sort.highest_grade"),
        new(4, "sort_icon_24", "140 Least style"), new(5, "sort_icon_23", "139 Most style"),
        new(6, "sort_icon_26", "142 Smallest"), new(7, "sort_icon_25", "141 Largest"),
    ];

    /// <summary>Of <see cref="KZMShardStorageSort"/>.</summary>
    public static readonly SortOption[] Shard =
    [
        new(0, "sort_icon_33", "sort.most"), new(1, "sort_icon_32", "sort.fewest"),
        new(2, "sort_icon_34", "1704 Event"), new(3, "sort_icon_35", "1705 Regular"),
    ];

    static readonly SortOption Unsorted = new(0, "sort_rising", "shop.sort_none");

    /// <summary>Shows the chosen order on the sort button of a page.</summary>
    public static void Show(SceneObject page, SortOption[] options, int value)
    {
        var chosen = Array.Find(options, option => option.Value == value) ?? Unsorted;
        page.GetWidgetHelper().SetAtlasImage("img_sort", chosen.Icon)
            .SetText("txt_sort_title", Localization.Get(chosen.Title));
    }
}

/// <summary>
/// The choice of orders under a sort button (the template SortPopup). Its rows are named "0", "1" and so on.
/// </summary>
public class UISortPopup : Component
{
    public UIRepeater list = null!;

    SortOption[] _options = [];
    Action<int> _choose = null!;

    public bool IsOpen() => Object.Active;
    public void Close() => Object.Active = false;

    public void Open(SortOption[] options, int current, Action<int> choose)
    {
        _options = options;
        _choose = choose;
        Object.Active = true;
        list.Show(options, (row, option) =>
        {
            row.Object.Name = $"{row.Object.SiblingIndex}";
            row.SetAtlasImage("img_icon", option.Icon).SetText("txt_title", Localization.Get(option.Title))
                .SetImageVisible("img_check", option.Value == current);
        });
    }

    public void OnChoose(SceneObject row)
    {
        Close();
        _choose(_options[row.SiblingIndex].Value);
    }
}

/// <summary>
/// Says what a small icon on a card stands for, while it is pressed. The icon's name ends in its number.
/// </summary>
public static class DetailTooltip
{
    const float Lift = 45;

    public static void OptionSetting(SceneObject icon) =>
        Show(icon, BuildingHelper.GetDetailName(StringUtility.GetIndex(icon.Name)));

    public static void RouteSetting(SceneObject icon) =>
        Show(icon, BuildingHelper.GetRouteName(StringUtility.GetIndex(icon.Name)));

    public static void Show(SceneObject icon, string text) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(text).End().Show(icon, new(0, Lift, 0));
}
