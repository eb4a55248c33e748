using Engine;
using QelJSON.Convert;

namespace TOWN;

/// <summary>
/// The shop's page of what the player owns but has not placed: five panels, and the dialogs over them.
/// </summary>
public class UIPopupShopStorage : UIPopupShopPanel
{
    public const int BuildingTab = 0, ShardTab = 1, SpecialTab = 2, ItemBookTab = 3, ReformTab = 4;

    /// <summary>What has come back from the special storage and was not looked at.</summary>
    public static readonly List<int> SpecialStorageTakeOutIds = [];

    /// <summary>The special tab that opens next; empty for the normal storage.</summary>
    public static string short_cuts_special_storage_key = "";
    /// <summary>The building that the storage shows next.</summary>
    public static int short_cuts_id;
    /// <summary>The shard that the list of shards begins with next.</summary>
    public static int short_cuts_shard_id;
    /// <summary>
    /// What the reform panel begins with, and the key of the special tab that it lies in, if it does.
    /// </summary>
    public static int short_cuts_reform_id, short_cuts_reform_count;
    public static string short_cuts_reform_key = "";

    static UIPopupShopStorage() => World.Emptied += SpecialStorageTakeOutIds.Clear;

    public UITabs categorys = null!;
    /// <summary>In the order of the tabs.</summary>
    public UIPopupShopStoragePanel[] list = [];
    public UIPopupShopStorageMove move = null!;
    public UIPopupShopStorageMenu menu = null!;
    public UIPopupShopStorageSell sell = null!;
    public UIPopupShopStorageReformSelect reform_select = null!;

    [Runtime] public UIPopupShopStoragePanel? current_panel;
    /// <summary>The tab that opens next, if it is not locked. What another has would count as seen on the way there.</summary>
    [Runtime] public int first_tab;

    /// <summary>The shards that the player keeps out of the pot.</summary>
    public static List<int> LockShardItems => JsonConverter.ToObject<List<int>>(Preferences.Text(LockKey, "[]")) ?? [];

    static string LockKey => TownGlobalSetting.Instance.shard.pot_shard_lock_save_key;

    public static void ToggleShardLock(int id)
    {
        var locked = LockShardItems;
        if (!locked.Remove(id)) locked.Add(id);
        Preferences.Set(LockKey, JsonConverter.ToJSON(locked));
        Preferences.Flush();
    }

    /// <summary>Whether a stored building is new to the player. Asking counts as seeing it.</summary>
    public static bool TakeUnseen(int id) =>
        UIWidgetBuilding.AccentStorages.Remove(id) | SpecialStorageTakeOutIds.Remove(id);

    /// <summary>Drops the marks of buildings that have left the storage unseen.</summary>
    public static void ForgetDeparted()
    {
        UIWidgetBuilding.AccentStorages.RemoveAll(IsGone);
        SpecialStorageTakeOutIds.RemoveAll(IsGone);
        UIWidgetBuilding.badge_update = true;

        static bool IsGone(int id) => USER.User.me.building.GetCount(id) < 1;
    }

    public override void Build()
    {
        foreach (var (index, tab) in categorys.Tabs.Index())
        {
            categorys.SetLock(index, locks.RefusalOf(tab.Object));
            tab.Object.GetWidgetHelper().SetText("txt_level", locks.LabelOf(tab.Object));
        }
        categorys.onSelect = SelectCategory;
        int first = locks.RefusalOf(TabOf(first_tab)) == null ? first_tab : BuildingTab;
        first_tab = BuildingTab;
        SelectCategory(first);
    }

    /// <summary>The mark on the way here leads on to new shards. Not to the item book, whose marks stay until each collection has been opened.</summary>
    public void BeginAtNews()
    {
        if (!UIPopupBase.IsTutorial && !list[BuildingTab].IsTabAccent() && list[ShardTab].IsTabAccent()) first_tab = ShardTab;
    }

    public override void Close()
    {
        ClosePanel();
        ForgetDeparted();
        base.Close();
    }

    public override bool Esc() =>
        !UIStorageDialog.CloseFirst(move, menu, sell, reform_select) && (current_panel == null || current_panel.Esc());

    public void SelectCategory(int index)
    {
        ClosePanel();
        categorys.Show(index);
        current_panel = list[index];
        current_panel.Open();
        current_panel.Build();
        AccentSetting();
        PossibleSetting();
    }

    /// <summary>Selects a tab as a click does: not if it is locked.</summary>
    public void OnSelectCategory(int index)
    {
        if (index != categorys.Current) categorys.Choose(index);
    }

    public SceneObject TabOf(int index) => categorys.Tabs[index].Object;

    public void AccentSetting()
    {
        // The panel that has just opened has changed what is new within this frame.
        BadgeBuilder.Clear();
        foreach (var (index, panel) in list.Index())
            categorys.SetMark(index, locks.RefusalOf(TabOf(index)) == null && panel.IsTabAccent());
    }

    public void PossibleSetting() => ShardCard.ShowPossible(TabOf(ShardTab), accent: false);

    /// <summary>Asks how many copies, and takes them to the reform panel.</summary>
    public void AskToReform(Shelf shelf, BuildingData data) => reform_select.Open(data, shelf.Count(data.id), count =>
    {
        short_cuts_reform_id = data.id;
        short_cuts_reform_count = count;
        short_cuts_reform_key = shelf.IsNormal ? "" : shelf.Key;
        OnSelectCategory(ReformTab);
    });

    void ClosePanel()
    {
        UIStorageDialog.CloseAll(move, menu, sell, reform_select);
        if (current_panel != null) current_panel.Close();
        current_panel = null;
    }
}

/// <summary>
/// What a tab of the storage shows. It starts afresh whenever it is opened, and keeps only its order.
/// </summary>
public class UIPopupShopStoragePanel : Component
{
    protected UIPopupShop shop => Object.GetInParents<UIPopupShop>()!;
    protected UIPopupShopStorage storage => shop.storage_panel;
    protected UIWidgetHelper Widgets => Object.GetWidgetHelper();

    public void Open() => Object.Active = true;

    public void Close()
    {
        OnClose();
        Object.Active = false;
    }

    protected virtual void OnClose() { }
    public virtual void Build() { }
    public virtual void ActiveDragScrollView(bool active) { }
    public virtual bool IsTabAccent() => false;

    /// <summary>False when the panel has used the back key itself.</summary>
    public virtual bool Esc() => true;

    public virtual void OnDetailTooltipOpen(SceneObject icon) => DetailTooltip.OptionSetting(icon);
    public virtual void OnOpenPreviewPopup(SceneObject card) => BuildingCard.Preview(IdOf(card));
    public virtual void OnServiceUpgradeView(SceneObject card) => BuildingCard.ServiceUpgradeView(IdOf(card));

    /// <summary>The building or shard that a button on a card stands for.</summary>
    protected virtual int IdOf(SceneObject card) => StringUtility.GetID(card.Name);
}

/// <summary>A panel with cards under category tabs, a search field and a sort button.</summary>
public abstract class UIStorageList<T> : UIPopupShopStoragePanel
{
    public ReuseGrid grid = null!;
    public InputField search_input = null!;
    public UIPagedTabs category = null!;

    /// <summary>The chosen order, a value of <see cref="Orders"/>.</summary>
    protected int sort;

    public CardList<T> list => field ??= NewList();

    protected StoreTab current_tab => StoreTab.Owned[category.current];
    protected virtual SortOption[] Orders => SortOption.Build;
    protected virtual UISortPopup SortPopup => shop.build_sort_popup;

    protected abstract CardList<T> NewList();
    protected abstract IEnumerable<T> Rows(StoreTab tab);

    /// <summary>An id that this showing of the list puts first; 0 for none.</summary>
    protected virtual int TakeFirst() => 0;

    public override void Build()
    {
        category.Show(StoreTab.Owned, StoreTab.Paint, SelectCategory);
        SelectCategory(0);
    }

    protected override int IdOf(SceneObject card) => list.IdOf(card);

    public override void ActiveDragScrollView(bool active) => list.ActiveDragScrollView(active);

    public virtual void SelectCategory(int index)
    {
        category.Select(index);
        list.SearchClean();
        list.Show(Rows(current_tab), TakeFirst());
        SortOption.Show(Object, Orders, sort);
        Widgets.Optional.SetAtlasImage("img_title", current_tab.resource).SetText("txt_list_title", current_tab.Title);
    }

    public void OnSearch() => list.OnSearch();
    public void OnSortPopupOpen() => SortPopup.Open(Orders, sort, OnChangeSort);

    public void OnChangeSort(int value)
    {
        sort = value;
        SortOption.Show(Object, Orders, sort);
        list.Sort();
    }
}
