using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>The themes that run, and the buildings of one: filtered by category, and sorted.</summary>
public class UIPopupEventItems : EventItemsPopup
{
    const int CardIcons = 4, IconType = 7;
    /// <summary>Where the rich friend's town shows them.</summary>
    static readonly Vector3 EventSquare = new(58, 1, 62);

    /// <summary>Categories with their sub-categories; none stands for any.</summary>
    static readonly (int Category, int[] Sub)[][] Filters =
    [
        [], [(2, [])], [(4, [1, 13])], [(4, [4, 8])], [(4, [7, 9, 12])], [(4, [3, 6])], [(4, [2, 10])],
    ];

    public SceneObject ui_event = null!, ui_list = null!;
    public UIRepeater events = null!, types = null!;
    public UITabs tab = null!;
    public Label event_title = null!, type_title = null!;
    public ReuseGrid grid = null!;
    public UISortPopup sort = null!;
    /// <summary>Details of one building, over the list.</summary>
    public SceneObject tooltip = null!;

    [Runtime] public int select = -1, current_type = 1;
    [Runtime] public KZMBuildStoreSort sort_type = KZMBuildStoreSort.HIGH_LEVEL;

    /// <summary>The pictures on a theme's card stay while the popup lives.</summary>
    readonly Dictionary<int, List<int>> event_items = [];

    /// <summary>Their cards show the back, until the list is sorted anew.</summary>
    readonly HashSet<EventItemData> back_view_list = [];

    /// <summary>The theme whose buildings were shown last.</summary>
    int _looked = -1;

    static EventManager Calendar => EventManager.Instace;

    protected override TypedList<EventItemData> Items => field ??= new(grid, Paint)
    {
        Order = all => KZMBuildStoreSort.NONE != sort_type && UIPopupShopSort.Rises(sort_type)
            ? all.OrderBy(ValueOf).ThenBy(item => item.id) : all.OrderBy(ValueOf).ThenByDescending(item => item.id),
    };

    // A theme may end while the player looks on, and the next one begin.
    protected override void Start() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.DAY_REFRESH_UTC).Where(_ => Running && ui_event.Active).Subscribe(_ => ShowEvents()).AddTo(this);

    public void Open()
    {
        ShowEvents();
        Begin();
    }

    void ShowEvents()
    {
        EventItems.RefreshCalendar();
        if (select >= 0) _looked = select;
        select = -1;
        ui_event.Active = true;
        ui_list.Active = false;
        tooltip.Active = false;
        sort.Close();
        var running = Calendar.list.FindAll(one => one.type == EventManager.EVENT.THEME && Calendar.CheckActive(one.id)
            && EventItems.Of(one.id).Count > 0);
        events.Rewind();
        events.Show(running.OrderByDescending(one => one.end), one => one.id, Paint);
    }

    void Paint(UIWidgetHelper card, EventManager.EVENT theme)
    {
        card.SetActive("wdg_select", theme.id == _looked).SetText("txt_name", Calendar.GetEventName(theme.id))
            .SetText("txt_time", StringUtility.toTime((int)((theme.end - SyncTimeControl.Calendar.DateTimeUtc) / TimeSpan.TicksPerSecond)));
        var icons = IconsOf(theme.id);
        for (int i = 0; i < CardIcons; i++)
        {
            card.SetActive("img_", i, i < icons.Count);
            if (i < icons.Count) card.SetAtlasImage("img_", i, AssetHelper.GetLastResource(icons[i]));
        }
    }

    List<int> IconsOf(int theme)
    {
        if (event_items.TryGetValue(theme, out var known)) return known;
        var items = EventItems.Of(theme);
        var first = items.Find(item => item.type == IconType);
        var order = items.Where(item => item != first).OrderBy(_ => Dice.Range(0, int.MaxValue)).Select(item => item.id);
        return event_items[theme] = [.. (first != null ? order.Prepend(first.id) : order).Distinct()];
    }

    public void OnSelectEvent(SceneObject btn)
    {
        select = btn.Id();
        ui_event.Active = false;
        ui_list.Active = true;
        sort_type = KZMBuildStoreSort.HIGH_LEVEL;
        event_title.Text = Calendar.GetEventName(select);
        types.Show(EventItems.WaysTo(select), way => $"type_{way}", PaintWay);
        tab.onSelect = _ => SelectType(current_type);
        tab.Show(0);
        SelectType(1);
    }

    public void OnSelectType(SceneObject obj) => SelectType(StringUtility.GetIndex(obj.Name));

    public void SelectType(int type)
    {
        current_type = type;
        foreach (var button in types.Object.Children)
            button.GetWidgetHelper().SetActive("img_on", StringUtility.GetIndex(button.Name) == type);
        type_title.Text = EventItems.NameOf(type);
        Items.Show(EventItems.Of(select, type).Where(PassesFilter));
        OnChangeSort(sort_type);
    }

    bool PassesFilter(EventItemData item)
    {
        var filter = Filters[Math.Max(0, tab.Current)];
        return filter.Length == 0 || GameDatabaseSearch.Building(item.id) is { } data
            && filter.Any(one => one.Category == data.category && (one.Sub.Length == 0 || one.Sub.Contains(data.sub_category)));
    }

    void Paint(UIWidgetHelper card, EventItemData item)
    {
        EventItems.Paint(card, item);
        bool isTurned = back_view_list.Contains(item);
        card.SetActive("wdg_back", isTurned);
        if (!isTurned || GameDatabaseSearch.Building(item.id) is not { } data) return;
        ShowFacts(card.SetActive("wdg_new_ribbon", false).SetActive("wdg_special_ribbon", false), data);
    }

    /// <summary>Turns a card to its back, or to its front again.</summary>
    public void GoBoardReverse(SceneObject card, bool isGo)
    {
        var item = Items.ItemOf(card);
        if (isGo) back_view_list.Add(item);
        else back_view_list.Remove(item);
        Items.Refresh();
    }

    public void OnChangeSort(KZMBuildStoreSort type)
    {
        sort_type = type;
        back_view_list.Clear();
        SortOption.Show(ui_list, SortOption.Build, (int)type);
        Items.Refresh();
    }

    public void OnOpenSortPopup() =>
        sort.Open(SortOption.Build, (int)sort_type, value => OnChangeSort((KZMBuildStoreSort)value));

    public void OnCloseSortPopup() => sort.Close();

    long ValueOf(EventItemData item)
    {
        if (GameDatabaseSearch.Building(item.id) is not { } data) return 0;
        int sign = UIPopupShopSort.Rises(sort_type) ? 1 : -1;
        return sort_type switch
        {
            KZMBuildStoreSort.NONE => UIPopupShopSort.GetNormalValue(data),
            KZMBuildStoreSort.LOW_LEVEL or KZMBuildStoreSort.HIGH_LEVEL => sign * (data.level + Math.Max(data.tier, 0)),
            KZMBuildStoreSort.LOW_DECO_SCORE or KZMBuildStoreSort.HIGH_DECO_SCORE => sign * data.town_exp,
            KZMBuildStoreSort.LOW_SIZE or KZMBuildStoreSort.HIGH_SIZE => sign * (data.x + data.y),
            _ => UIPopupShopSort.GetPriceValue(sort_type, new ShopOffer(data).Price),
        };
    }

    public void OnViewInfo(SceneObject card)
    {
        if (GameDatabaseSearch.Building(Items.ItemOf(card).id) is not { } data) return;
        ShowFacts(tooltip.GetWidgetHelper(), data);
        tooltip.Active = true;
    }

    /// <summary>Size, style and, of a service building, what it earns; with the ways to get it.</summary>
    static void ShowFacts(UIWidgetHelper board, BuildingData data)
    {
        var service = data as BuildingServiceData;
        board.SetText("txt_info_name", data.name).SetText("txt_info_size", $"{data.x}x{data.y}").SetText("txt_info_style", Figures.Number(data.town_exp))
            .SetActive("wdg_earnings", service != null);
        if (service != null)
            board.SetText("txt_bonus", $"{service.bonus_gold}%").SetText("txt_tip", $"{service.order_bonus_reward.Get(0)}%")
                .SetText("txt_daily_gold", Figures.Number(service.fee)).SetImageGray("img_upgradable", service.upgrades.Count < 2);
        BuildingHelper.SetRoute(data.First, board);
    }

    public void OnCloseTooltip() => tooltip.Active = false;

    // Small icons say what they stand for while they are pressed.
    public void OnPreesToolip(SceneObject obj) => DetailTooltip.Show(obj, StringUtility.GetIndex(obj.Name) switch
    {
        0 => Localization.Get("146 Size"),
        1 => Localization.Get("147 Style"),
        2 => Localization.Get("148 Order bonus"),
        3 => Localization.Get("149 Tip chance"),
        4 => Localization.Get("150 Daily gold"),
        5 => Localization.Get("47 Upgrade"),
        _ => "",
    });

    public void OnRouteTooltipOpen(SceneObject icon) => DetailTooltip.RouteSetting(icon);

    /// <summary>The rich friend's town shows what can be made of them.</summary>
    public void OnVisitRichFriendTown()
    {
        if (TownRichFriend.First is not { } friend) return;
        Close();
        UIPageFriend.camera_fix_position.modify = true;
        UIPageFriend.camera_fix_position.position = EventSquare;
        GameSparksContents.Instance.visit.VISIT_TOWN5(friend.auth_token, -1);
    }

    public void OnBack() => ShowEvents();

    public override void Esc()
    {
        if (BuildingCard.ClosePreview()) return;
        if (tooltip.Active) OnCloseTooltip();
        else if (sort.IsOpen()) OnCloseSortPopup();
        else if (ui_list.Active) OnBack();
        else Close();
    }
}
