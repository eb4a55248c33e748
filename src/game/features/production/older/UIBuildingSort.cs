using Engine;
using TOWN;
using USER;

/// <summary>
/// A button that sorts a list of buildings, by an order that is picked from the list that it unfolds.
/// </summary>
public class UIBuildingSort : Component
{
    public enum BuildSortType
    {
        NONE, LOW_LEVEL, HIGH_LEVEL, LOW_UPGRADE, HIGH_UPGRADE, LOW_PRODUCTION, HIGH_PRODUCTION, HIGH_COMPLETE,
    }

    /// <summary>A job outweighs any level, and a building without a level comes after all.</summary>
    const int JobWeight = 10_000, NoLevel = 1_000_000;

    /// <summary>By order: its picture and the key of its title.</summary>
    static readonly (string Icon, string Title)[] Looks =
    [
        ("", "shop.sort_none"), ("sort_icon_2", "134 Lowest level"), ("sort_icon_1", "133 Highest level"), ("sort_icon_28", "sort.lowest_step"),
        ("sort_icon_27", "sort.highest_step"),
        ("sort_icon_31", "sort.least_made"), ("sort_icon_30", "sort.most_made"), ("sort_icon_29", "sort.most_ready"),
    ];

    public SceneObject current_viewer = null!;
    public UIRepeater sort_popup = null!;
    public BuildSortType type;

    List<BuildingWork> list = [];
    Action<List<BuildingWork>, BuildSortType>? onRefresh;

    bool IsLow => type is BuildSortType.LOW_LEVEL or BuildSortType.LOW_UPGRADE or BuildSortType.LOW_PRODUCTION;

    public void SetList(List<BuildingWork>? works) => list = works ?? [];
    public void ClearList() => SetList(null);
    public void SetOnRefreshCallback(Action<List<BuildingWork>, BuildSortType> callback) => onRefresh = callback;
    public void ClosePopup() => sort_popup.Object.Active = false;

    public void AddItem(BuildingWork? work)
    {
        if (work != null) list.Add(work);
    }

    public void OpenPopup()
    {
        sort_popup.Object.Active = true;
        sort_popup.Show(Enumerable.Range(1, Looks.Length - 1), (row, order) =>
        {
            row.Object.GetOrAdd<Index>().value = order;
            ShowOrder(row, "txt_title", order);
        });
    }

    static void ShowOrder(UIWidgetHelper widgets, string label, int order) => widgets
        .SetActive("img_icon", order > 0).SetAtlasImage("img_icon", Looks[order].Icon)
        .SetText(label, Localization.Get(Looks[order].Title));

    public void OnChangeSort(Index? index)
    {
        RefreshChange(index != null ? (BuildSortType)index.value : BuildSortType.LOW_LEVEL);
        ClosePopup();
    }

    public void RefreshChange(BuildSortType order)
    {
        type = order;
        Refresh();
    }

    /// <summary>Buildings of one kind stay together, by the key of the first of them.</summary>
    public void Refresh()
    {
        List<BuildingWork> sorted = [.. list.GroupBy(work => work.building.ID)
            .OrderBy(kind => KeyOf(kind.First())).ThenBy(kind => IsLow ? kind.Key : -kind.Key)
            .SelectMany(kind => kind)];
        list.Clear();
        list.AddRange(sorted);
        ShowOrder(current_viewer.GetWidgetHelper(), "txt_sort_title", (int)type);
        onRefresh?.Invoke(list, type);
    }

    int KeyOf(BuildingWork work)
    {
        var data = work.building.data!;
        int level = data.level + Math.Max(0, data.tier), sign = IsLow ? 1 : -1;
        return type switch
        {
            BuildSortType.NONE => data.level < 1 ? NoLevel + Math.Max(0, data.tier) : level,
            BuildSortType.LOW_LEVEL or BuildSortType.HIGH_LEVEL => sign * level,
            BuildSortType.LOW_UPGRADE or BuildSortType.HIGH_UPGRADE =>
                sign * (User.me.building_upgrade.GetUpgrade(data.id)?.GetLevel() ?? 0),
            BuildSortType.HIGH_COMPLETE => sign * (JobWeight * Finished(work) + level),
            _ => sign * (JobWeight * Busy(work) + level),
        };
    }

    static int Busy(BuildingWork work) => work switch
    {
        BuildingWorkFactory factory => factory.Slots.Count(factory.HasWork),
        BuildingWorkProduct4 workshop => workshop.entitys.Count,
        _ => 0,
    };

    static int Finished(BuildingWork work) => work switch
    {
        BuildingWorkFactory factory => factory.Slots.Count(factory.HasComplete),
        BuildingWorkProduct4 workshop => workshop.complete_list.Count(id => id > 0),
        _ => 0,
    };

    public static KZMType GetCostType(BuildingWork work) => new ShopOffer(work.building.data!).Price.type;
    public static int GetCost(BuildingWork work) => new ShopOffer(work.building.data!).Price.count;
    public static int GetGoldValue(BuildingWork work, bool isLow) => isLow ? GetCost(work) : -GetCost(work);
}
