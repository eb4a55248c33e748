using Engine;
using R3;
using TOWN.PRODUCT_MANAGER;

namespace TOWN;

/// <summary>The work center's desk: all factories on one tab, its slots for workshops on the other.</summary>
public partial class UIPopupProductManager : UIPopupBase
{
    public const int FactoryTab = 0, WorkshopTab = 1;

    /// <summary>A line of the workshops' tab: a workshop, an empty slot, or the slot that can be bought.</summary>
    public sealed record Slot(BuildingWorkProduct4? Work, bool ForSale = false);

    public UITabs tabs = null!;
    public ReuseGrid menu_market = null!, menu_product = null!;
    public InputField search = null!;
    public SelectPopup select_popup = new();
    public SelectPopupPage select_popup_page = new();
    public SortConfigs sort_configs = new();
    public UIPopupFactoryBase.PORTRAIT portrait = new();

    int tap_index;
    string _searched = "";
    /// <summary>The workshop whose sort buttons are open.</summary>
    BuildingWorkProduct4? last_sort_item;
    bool enabled_sort_open_ani;
    /// <summary>The order is sent once, when the popup closes.</summary>
    bool _reordered;

    TypedList<BuildingWorkFactory> Factories => field ??= new(menu_market, OnPrintMarketItem);
    TypedList<Slot> Slots => field ??= new(menu_product, OnPrintProductItem);

    static GameSparksWorkCenter Center => GameSparksContents.Instance.work_center;

    protected override void Start() => Broker.Receive<BuildingWorkWorkCenter.Message>()
        .Where(message => Running && message.action == BuildingWorkWorkCenter.MESSAGE_ACTION.REFRESH_WIDGET)
        .Subscribe(_ => Refresh()).AddTo(this);

    protected override void Update() => select_popup.Pulse();

    // Also when the player quits with the desk open.
    protected override void OnDisable()
    {
        select_popup.UnselectBuliding();
        SaveSortResult();
    }

    public void Open(int index)
    {
        portrait.Setting();
        select_popup.SetActive(false);
        select_popup_page.SetActive(false);
        SelectTap(IsTutorial ? FactoryTab : index);
        Begin();
    }

    /// <summary>After a search, a click on the open tab brings its whole list back.</summary>
    public void OnSelectTap(int index)
    {
        Center.ClearNewItemIndex();
        SelectTap(index);
    }

    /// <summary>Shows a tab from its top; any other number means the one that was shown last.</summary>
    public void SelectTap(int index, string searched = "")
    {
        if (index is FactoryTab or WorkshopTab) tap_index = index;
        _searched = searched;
        last_sort_item = null;
        tabs.Show(tap_index);
        if (tap_index == FactoryTab) Factories.Show(ListedFactories());
        else Slots.Show(ListedSlots());
    }

    void Refresh()
    {
        if (tap_index == FactoryTab) Factories.Refresh();
        else Slots.Update(ListedSlots());
    }

    bool IsFound(BuildingWorkFactoryBase work) =>
        work.Data.name.Contains(_searched, StringComparison.OrdinalIgnoreCase);

    IEnumerable<BuildingWorkFactory> ListedFactories() => GameSparksWorkCenter.GetMarketList()
        .Where(work => work.building.GetState() == BuildingBase.STATE.DONE && IsFound(work));

    List<Slot> ListedSlots()
    {
        var slots = Center.GetProductList().FindAll(IsFound).ConvertAll(work => new Slot(work));
        if (_searched != "") return slots;
        while (slots.Count < Center.Open_slot_count) slots.Add(new(Work: null));
        if (Center.Can_add_slot) slots.Add(new(Work: null, ForSale: true));
        return slots;
    }

    // The tutorial finds a factory's row by its number.
    void OnPrintMarketItem(UIWidgetHelper row, BuildingWorkFactory work)
    {
        row.Name = $"{Factories.Items.TakeWhile(other => other != work).Count()}";
        row.Get<MarketItem>()!.Build(work);
    }

    void OnPrintProductItem(UIWidgetHelper row, Slot slot)
    {
        var item = row.Get<ProductItem>()!;
        item.DeactiveSortButtons();
        if (slot.Work == null)
        {
            item.Build(slot.ForSale);
            return;
        }
        item.Build(slot.Work);
        row.SetWidgetVisible("btn_sort", _searched == "" && Center.List.Count > 1);
        if (slot.Work == last_sort_item) item.ActiveSortButtons(sort_configs, enabled_sort_open_ani);
    }

    public void OnSearch()
    {
        string text = search.Text.Trim();
        search.Text = "";
        if (SearchRule.Trimmed.InputCheck(text, _searched) == SearchRule.SEARCH_INPUT_TYPE.GOOD) SelectTap(tap_index, text);
    }

    public void OnOpenWorkPopup(WorkItem row)
    {
        var work = Center.Find(row.Builiding_Index);
        if (work == null || IsTutorial) return;
        int tab = tap_index;
        OnClose();
        SceneTown.Instance.BuildingSelect(work.building);
        var popup = work.OpenPopup()!;
        popup.Get<UIPopupFactoryBase>()!.EventOnClosed = () => GameSparksWorkCenter.OpenPopup(tab);
        // Else the town would open it once more for the new selection, and cut the show of new recipes short.
        var townUI = World.FindAny<SceneTownUI>()!;
        townUI.SetObject(work.building);
        townUI.SetCurrent(popup);
    }

    public void OnReinsatllProduct(WorkItem row)
    {
        var work = Center.SelectWork(row.Builiding_Index);
        if (work == null) return;
        if (!work.building.data!.EnableCurrentMap)
        {
            UIToast.Message(Localization.Get("803 It cannot be placed here."));
            return;
        }
        OnClose();
        UIPageStore.isStorage = false;
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_ITEM_SELECT, work.building.ID, 1);
        SceneTown.Instance.BuildingAdd(work.building.ID, enter_edit_page: false);
        UIPageManager.Instance.Open("product_reinstall");
    }

    public void OnBuyProductCapacity()
    {
        int price = Center.GetSlotOpenCost();
        Cash.AskToAddSlot(price, () =>
        {
            if (!Center.AddOpenSlotCapacity(1, () => Cash.Spend(price, "생산관리소 공장 슬롯확장", this)))
                UIToast.Message(Localization.Get("708 Nothing more can be added."));
        });
    }

    public void OnOpenProductSelectingPoopup()
    {
        if (select_popup.Build()) return;
        // The desk is the same one on both maps, but it takes in only what stands around it.
        if (Maps.Elsewhere.Any(HasWorkshop)) Maps.AskToGo(Maps.Other, Center.Building_work!.building.Index);
        else UIToast.Message(Localization.Get("1384 No workshop in this town..."));

        static bool HasWorkshop(int map) => Maps.Buildings(map).Any(place => place.IsBuilt && place.Does<BuildingWorkProduct4>());
    }

    public void OnSelectingPoopupBuildNext() => select_popup.BuildNextItem(1);
    public void OnSelectingPoopupBuildPrev() => select_popup.BuildNextItem(-1);
    public void OnOpenSelectingPopupPage() => select_popup_page.Build(select_popup.List);
    public void OnCloseSelectingPopupPage() => select_popup_page.SetActive(false);

    public void OnSelectSelectingPopupPageItem(SceneObject row)
    {
        select_popup.BuildItem(select_popup.List.IndexOf(select_popup_page.Rows.ItemOf(row)));
        select_popup_page.SetActive(false);
    }

    public void OnCloseProductSelectingPoopup()
    {
        if (select_popup_page.IsActive) select_popup_page.SetActive(false);
        else select_popup.SetActive(false);
    }

    public void OnSelectProduct()
    {
        var building = select_popup.Shown.building;
        select_popup.SetActive(false);
        Center.AddWork(building, () => SelectTap(WorkshopTab));
    }

    public void OnActiveCustomSort(SceneObject row)
    {
        var work = Slots.ItemOf(row).Work;
        last_sort_item = work == last_sort_item ? null : work;
        enabled_sort_open_ani = true;
        Refresh();
        enabled_sort_open_ani = false;
    }

    public void OnMoveUpwardItem() => Move(place => place - 1);
    public void OnMoveDownItem() => Move(place => place + 1);
    public void OnMoveToTop() => Move(_ => 0);
    public void OnMoveToBottom() => Move(_ => int.MaxValue);

    void Move(Func<int, int> whither)
    {
        if (last_sort_item == null) return;
        var works = Center.GetProductList();
        int to = Math.Clamp(whither(works.IndexOf(last_sort_item)), 0, works.Count - 1);
        works.Remove(last_sort_item);
        works.Insert(to, last_sort_item);
        Center.UpdateListOrder(works.Select(work => work.building.Index), sync: false);
        _reordered = true;
        Refresh();
        Slots.ScrollTo(slot => slot.Work == last_sort_item);
    }

    /// <summary>One row slides to the place of another, which fades in where the first one stood.</summary>
    public void PlaySortAnimation(SceneObject from, SceneObject to)
    {
        float seconds = sort_configs.sort_swap_position_duration;
        from.CompleteTweens();
        from.MoveLocalTo(to.Position, seconds).Eased(Ease.Linear);
        to.Position = from.Position;
        to.Get<Widget>()!.Alpha = 0;
        to.Get<Widget>()!.FadeTo(1, seconds).Eased(Ease.Linear);
    }

    void SaveSortResult()
    {
        if (_reordered) Center.UpdateListOrder([], sync: true);
        _reordered = false;
    }

    public override void Esc()
    {
        if (select_popup.IsActive) OnCloseProductSelectingPoopup();
        else OnClose();
    }

    public void Close() => OnClose();

    public void OnClose()
    {
        End(true);
        if (SceneTown.objectSelected.Value is BuildingBase { goWork: BuildingWorkWorkCenter })
            SceneTown.BuildingLandUnselect();
        Center.ClearNewItemIndex();
    }
}
