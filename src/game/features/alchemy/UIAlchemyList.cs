using Engine;

namespace TOWN.ALCHEMY;

/// <summary>Material that the player holds.</summary>
/// <param name="data">The building, or the one that the shard makes.</param>
public sealed record ITEM_DATA(int id, int count, BuildingData data, string key = "");

public enum KZMShardStoreSort { LOW_COUNT = 11, HIGH_COUNT, EVENT_ITEM, NONE_EVENT_ITEM }

/// <summary>The material to choose from, under tabs and in an order. A cell shows what the slots have left.</summary>
public class UIAlchemyList : Component
{
    const int MostOfAKind = 10, MostOfCheapKinds = 40;

    static readonly SortOption[] ShardOrders =
    [
        .. SortOption.Build,
        new((int)KZMShardStoreSort.LOW_COUNT, "sort_icon_33", "sort.fewest"),
        new((int)KZMShardStoreSort.HIGH_COUNT, "sort_icon_32", "sort.most"),
        new((int)KZMShardStoreSort.EVENT_ITEM, "sort_icon_34", "1704 Event"),
        new((int)KZMShardStoreSort.NONE_EVENT_ITEM, "sort_icon_35", "1705 Regular"),
    ];

    public ReuseGrid grid = null!;
    public UIPagedTabs category = null!;
    public UISortPopup sort = null!;
    public UIAlchemySelectCount select_count = null!;
    /// <summary>The slots that the picks go to.</summary>
    public UIAlchemySelect select = null!;
    public bool is_shard_mode;
    public Color text_color_default = Color.White, text_color_used = new(1, .55f, .5f);

    List<ITEM_DATA> list = [];
    int _order;

    TypedList<ITEM_DATA> Cells => field ??= new(grid, OnUpdateItem)
    {
        Order = all => all.OrderBy(GetValue).ThenBy(entry => entry.id).ThenByDescending(entry => entry.count),
    };

    SortOption[] Orders => is_shard_mode ? ShardOrders : SortOption.Build;

    protected override void Awake() =>
        _order = is_shard_mode ? (int)KZMShardStoreSort.HIGH_COUNT : (int)KZMBuildStoreSort.LOW_LEVEL;

    public void Open(IEnumerable<ITEM_DATA> offered)
    {
        list = [.. offered];
        sort.Close();
        select_count.Close();
        SortOption.Show(Object, Orders, _order);
        category.Show(StoreTab.Owned, StoreTab.Paint, SelectCatetory);
        SelectCatetory(0);
    }

    /// <summary>Lists these under the same tab.</summary>
    public void UpdateList(IEnumerable<ITEM_DATA> offered)
    {
        list = [.. offered];
        SelectCatetory(category.current);
    }

    public void Refresh() => Cells.Refresh();

    void SelectCatetory(int index)
    {
        var tab = StoreTab.Owned[index];
        category.Select(index);
        Object.GetWidgetHelper().SetText("txt_category", tab.Title);
        Cells.Show(list.Where(entry => tab.Holds(entry.data)));
    }

    public void OnOpenSort() => sort.Open(Orders, _order, order =>
    {
        _order = order;
        SortOption.Show(Object, Orders, order);
        SelectCatetory(category.current);
    });

    long GetValue(ITEM_DATA entry) => (KZMShardStoreSort)_order switch
    {
        KZMShardStoreSort.LOW_COUNT => CountValue(entry),
        KZMShardStoreSort.HIGH_COUNT => -CountValue(entry),
        KZMShardStoreSort.EVENT_ITEM => EventValue(entry.data),
        KZMShardStoreSort.NONE_EVENT_ITEM => -EventValue(entry.data),
        _ => StorageOrders.GetValue((KZMBuildStoreSort)_order, entry.data),
    };

    static long CountValue(ITEM_DATA entry) => entry.count * 1_000_000L + entry.id % 100_000;

    /// <summary>Running events, then those that are over, then the special buildings, then the rest.</summary>
    static long EventValue(BuildingData data) => data.id + 100_000_000L * (data.events.Count > 0
        ? EventManager.Instace.CheckBuilding(data) ? 0 : 1
        : BuildingHelper.IsSpecial(data.id) ? 2 : 3);

    int GetSelectedCount(ITEM_DATA entry) =>
        select.SelectList.Where(pick => pick.id == entry.id && pick.key == entry.key).Sum(pick => pick.count);

    void OnUpdateItem(UIWidgetHelper cell, ITEM_DATA entry)
    {
        int used = GetSelectedCount(entry);
        bool seasonal = entry.data.events.Count > 0;
        cell.Object.Name = $"{entry.id}";
        cell.SetAtlasImage("img_icon", AssetHelper.GetResource(entry.id))
            .SetGrade(is_shard_mode ? 0 : entry.data.grade).SetLevel(entry.data.level)
            .SetText("txt_count", $"x {entry.count - used}")
            .SetTextColor("txt_count", used > 0 ? text_color_used : text_color_default)
            .SetActive("img_select", used > 0).SetActive("img_shard", is_shard_mode)
            .SetActive("wdg_ribbon_event", is_shard_mode && seasonal)
            .SetActive("wdg_ribbon_special", is_shard_mode && !seasonal && BuildingHelper.IsSpecial(entry.data.id));
    }

    public void OnItemSelect(SceneObject cell)
    {
        var entry = Cells.ItemOf(cell);
        int left = entry.count - GetSelectedCount(entry);
        if (select.IsFull) UIToast.Message(Localization.Get("708 Nothing more can be added."));
        else if (left < 1) UIToast.Message(Localization.Get("382 None left for now."));
        else select_count.Open(entry.id, Math.Min(left, GetSelectableMaxCount(entry)),
            count => select.AddItem(new(entry.id, count, entry.key)));
    }

    int GetSelectableMaxCount(ITEM_DATA entry) =>
        is_shard_mode ? TownGlobalSetting.Instance.shard.pot_max_count
        : entry.data is { category: AlchemyRoll.Decoration, sub_category: AlchemyRoll.Floors or AlchemyRoll.Props }
            ? MostOfCheapKinds
            : MostOfAKind;

    public void OpenBuildingPreview(SceneObject cell) =>
        BuildingCard.Preview(Cells.ItemOf(cell).id);

    /// <summary>False when the back key has shut something here.</summary>
    public bool ESC() => !OPTION.OptionFlow.CloseFirst(select_count.Object, sort.Object);
}

/// <summary>Asks how many of a kind; it begins at the most.</summary>
public class UIAlchemySelectCount : Component
{
    int count, max_count;
    Action<int> OnOkEvents = null!;

    public void Open(int id, int most, Action<int> chosen)
    {
        Object.Active = true;
        max_count = most;
        OnOkEvents = chosen;
        Object.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(id))
            .SetText("txt_title", AssetHelper.GetName(id));
        Set(most);
    }

    void Set(int value)
    {
        count = Math.Clamp(value, 1, max_count);
        Object.GetWidgetHelper().SetText("txt_count", Figures.Number(count));
    }

    public void OnSelectPlusCount() => Set(count + 1);
    public void OnSelectMinusCount() => Set(count - 1);
    public void OnSelectMaxCount() => Set(max_count);
    public void OnSelectMinCount() => Set(1);
    public void Close() => Object.Active = false;

    public void OnOk()
    {
        Close();
        OnOkEvents(count);
    }
}
