using Engine;

namespace TOWN;

/// <summary>The storage's tab of the item book.</summary>
public class UIPopupShopStorageItemBook : UIPopupShopStoragePanel
{
    public UIItemBook book = null!;
    /// <summary>The way from the storage to the menu. It is away while the corner leads back to the collections.</summary>
    public SceneObject way_out = null!;

    public override void Build()
    {
        book.onTurn = Turn;
        book.Open(storage.AccentSetting);
    }

    void Turn(bool inCollection)
    {
        shop.button.SetBackAction(inCollection ? book.OnCollections : null);
        way_out.Active = !inCollection;
    }

    protected override void OnClose() => Turn(inCollection: false);
    public override bool Esc() => !book.Back();
    public override bool IsTabAccent() => BadgeBuilder.Check(UIWidgetBuilding.ThemeCollection);
}

/// <summary>The two pages of the item book: its collections, and the buildings of one.</summary>
public class UIItemBook : Component
{
    /// <summary>A reformed building's id is that of its first form plus this.</summary>
    const int ReformOffset = 11_000_000;

    public ReuseGrid grid = null!;
    public SceneObject category = null!, shard_shop_button = null!;
    public UIPopupShopStorageItemBookList list = null!;
    /// <summary>It also has the two collections that belong to no theme.</summary>
    public bool with_fixed = true;

    /// <summary>Hears whether the page that has come up is that of one collection.</summary>
    [Runtime] public Action<bool>? onTurn;

    Action _onSeen = null!;

    TypedList<Collection> Rows => field ??= new(grid, Paint);

    /// <param name="onSeen">Runs when the player comes back from a collection, whose marks have gone out.</param>
    public void Open(Action onSeen)
    {
        _onSeen = onSeen;
        // What the player had before there was a book, or won while it could not be written.
        var owned = GameSparksItemBook.Owned().Select(data => data.First);
        GameSparksContents.Instance.item_book.Obtain(owned.Select(id => id % ReformOffset));
        ShowPage(ofCollections: true);
        Rows.Show((with_fixed ? Collection.Fixed() : []).Concat(Collection.OfThemes()));
    }

    /// <summary>From the buildings to the collections. False when it is there already.</summary>
    public bool Back()
    {
        if (category.Active) return false;
        ShowPage(ofCollections: true);
        _onSeen();
        Rows.Refresh();
        return true;
    }

    void ShowPage(bool ofCollections)
    {
        category.Active = ofCollections;
        list.Object.Active = !ofCollections;
        shard_shop_button.Active = EventHelper.CheckShardAble();
        onTurn?.Invoke(!ofCollections);
    }

    static void Paint(UIWidgetHelper row, Collection collection)
    {
        var (have, total) = (collection.Have, collection.Total);
        bool running = !collection.IsFixed && EventManager.Instace.CheckActive(collection.id);
        row.Object.Name = $"{collection.id}";
        row.SetText("txt_name", collection.name).SetAtlasImage("img_icon", collection.Icon)
            .SetText("txt_value", $"{have}/{total}").SetSlider("slider_count", have, total)
            .SetActive("img_complete", have == total)
            .SetActive("img_month", !collection.IsFixed).SetActive("panel_time", running)
            .SetActive("img_accent", BadgeBuilder.Check(BadgeEventThemeCollection.NameOf(collection.id)));
        if (!collection.IsFixed) row.SetText("txt_month", GameDatabase.Instance.language[collection.month]);
        if (!running) return;
        long left = EventManager.Instace.GetEvent(collection.id)!.end - SyncTimeControl.Calendar.DateTimeUtc;
        row.SetText("txt_time", StringUtility.toTimeSimple(left));
    }

    public void OnCollections() => Back();
    public void OnSelectCategory(SceneObject row) => SelectCategory(Rows.ItemOf(row));
    public void OnSelectNewCategory() => SelectCategory(Rows.Items[0]);

    /// <summary>Does nothing for a collection that the book does not have.</summary>
    public void SelectCategory(int id)
    {
        if (Rows.Items.FirstOrDefault(collection => collection.id == id) is { } known) SelectCategory(known);
    }

    public void SelectCategory(Collection collection)
    {
        ShowPage(ofCollections: false);
        list.Show(collection);
    }

    public void OnOpenShardShop() => UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.SHARD);
}

/// <summary>The buildings of one collection. A click on one that lies in storage leads there.</summary>
public class UIPopupShopStorageItemBookList : UIStorageList<BuildingData>
{
    protected Collection collection = null!;

    public UIPopupShopStorageItemBookList() => sort = (int)KZMBuildStoreSort.LOW_LEVEL;

    static GameSparksItemBook Book => GameSparksContents.Instance.item_book;

    protected virtual SearchRule Rule => SearchRule.Book;

    public virtual void Show(Collection shown)
    {
        collection = shown;
        Build();
        Widgets.SetAtlasImage("img_collection", shown.Icon).SetText("txt_collection", shown.name)
            .SetText("txt_have", $"{shown.Have}/{shown.Total}");
    }

    protected override CardList<BuildingData> NewList() => new(grid, search_input, Paint)
    {
        Id = data => data.id,
        Name = data => data.name,
        Value = GetValue,
        Rule = Rule,
        Nothing = "book.none",
    };

    protected virtual IEnumerable<EventItemData> Members => collection.Items;

    protected override IEnumerable<BuildingData> Rows(StoreTab tab) => Members.Select(item => item.id).Distinct()
        .Select(GameDatabaseSearch.Building).OfType<BuildingData>().Where(data => !data.IsReform && tab.Holds(data));

    protected virtual int SizeOf(BuildingData data) => data.x * data.y;

    long GetValue(BuildingData data)
    {
        var type = (KZMBuildStoreSort)sort;
        int sign = UIPopupShopSort.Rises(type) ? 1 : -1, tier = Math.Max(data.tier, 0);
        return type switch
        {
            KZMBuildStoreSort.NONE => UIPopupShopSort.GetNormalValue(data),
            KZMBuildStoreSort.LOW_LEVEL or KZMBuildStoreSort.HIGH_LEVEL => sign * (data.level + tier),
            KZMBuildStoreSort.LOW_DECO_SCORE or KZMBuildStoreSort.HIGH_DECO_SCORE => sign * data.town_exp,
            KZMBuildStoreSort.LOW_SIZE or KZMBuildStoreSort.HIGH_SIZE => sign * SizeOf(data),
            _ => UIPopupShopSort.GetPriceValue(type, new ShopOffer(data).Price),
        };
    }

    void Paint(UIWidgetHelper card, BuildingData data)
    {
        var best = GameDatabaseSearch.Building(data.Last) ?? data;
        bool collected = Book.Check(data.id), stored = Collection.FindStored(data) != null;
        card.SetBuilding(data).SetAtlasImage("img_icon", best.resource).SetLevel(best.level)
            .SetImageGray("img_icon", !collected).SetActive("img_lock", !collected)
            .SetActive("img_icon_on", stored).SetActive("img_icon_off", collected && !stored)
            .SetActive("img_accent", list.IsAccent(data.id, Book.IsNew(data.id)));
        Book.NewView(data.id);
    }

    public void OnShortcuts(SceneObject card)
    {
        var data = list.ItemOf(card);
        if (Collection.FindStored(data) is not var (shelf, id))
        {
            UIToast.Message(Localization.Get(Book.Check(data.id) ? "1446 Not in storage now." : "1445 Not collected yet."));
            return;
        }
        UIPopupMessageSystem.Set(Localization.Get("1454 Go to storage"), null, Localization.Get("1453 Show it in storage?"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => GoTo(shelf, id));
    }

    protected virtual void GoTo(Shelf shelf, int id) => shop.GoStored(shelf, id);
}
