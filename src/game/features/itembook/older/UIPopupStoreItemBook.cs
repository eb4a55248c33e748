namespace TOWN;

/// <summary>The item book of the older store: the themes alone, and their buildings by the way to get them.</summary>
public class UIPopupStoreItemBook : UIPopupStoreBase
{
    public UIItemBook book = null!;

    public override void Open(UIPopupStore main)
    {
        base.Open(main);
        book.Open(main.tab.AccentSetting);
    }

    public override bool Back(UIPopupStore main) => !book.Back() && base.Back(main);
}

public class UIPopupStoreItemBookList : UIPopupShopStorageItemBookList
{
    const int AnyWay = 0;

    /// <summary>The type of event item that each source button lets through.</summary>
    static readonly int[] ViewTypes = [AnyWay, 1, 2, 4, 5, Collection.END_TYPE, 6, 7];

    int _way;

    UIPopupStore Store => Object.GetInParents<UIPopupStore>()!;

    protected override SearchRule Rule => SearchRule.Older;
    protected override UISortPopup SortPopup => Store.build_sort_popup;

    protected override IEnumerable<EventItemData> Members =>
        base.Members.Where(item => _way == AnyWay || Math.Min(item.type, Collection.END_TYPE) == _way);

    protected override int SizeOf(BuildingData data) => data.x + data.y;

    public override void Show(Collection shown)
    {
        var sources = Widgets.Get<UITabs>("wdg_sources");
        _way = AnyWay;
        base.Show(shown);
        sources.Show(0);
        sources.onSelect = index =>
        {
            _way = ViewTypes[index];
            Build();
        };
    }

    protected override void GoTo(Shelf shelf, int id)
    {
        var store = Store;
        store.ClearOpenPopup();
        UIPopupStoreStorage.short_cuts_id = id;
        if (!shelf.IsNormal) UIPopupStoreStorage.short_cuts_special_storage_key = shelf.Key;
        store.OpenPopup(UIPopupStore.StorageIndex, false);
    }
}
