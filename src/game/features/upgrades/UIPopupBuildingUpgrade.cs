using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkServiceBuilding;

namespace TOWN;

/// <summary>All that can be upgraded: service buildings on one tab and, once there is a refinery, workshops on the other.</summary>
public partial class UIPopupBuildingUpgrade : UIPopupBase
{
    const int Refinery = 51021, Gold = (int)KZMType.Gold;

    public UITabs tab = null!;
    public SERVICE service = new();
    public SceneObject empty = null!;
    public UISortPopup sort_popup = null!;

    PANEL? current;

    /// <summary>The list of one tab.</summary>
    [Record]
    public abstract class PANEL
    {
        protected const int Highest = 0, Lowest = 1, Payable = 2;

        protected static readonly SortOption[] Common =
        [
            new(Highest, "sort_falling", "646 Highest first"), new(Lowest, "sort_rising", "647 Lowest first"),
            new(Payable, "arrow_up", "649 Can be upgraded"),
        ];

        public SceneObject main = null!;
        public ReuseGrid grid = null!;
        /// <summary>The chosen one of <see cref="Sorts"/>.</summary>
        [Runtime] public int sort;
        public bool IsFiltered => sort is not (Highest or Lowest);

        /// <summary>Its orders and filters.</summary>
        public abstract SortOption[] Sorts { get; }
        /// <summary>What calls for attention and has not been seen, as the HUD remembers it.</summary>
        public abstract IEnumerable<string> Notices { get; }
        /// <summary>Those of them that the list shows.</summary>
        protected abstract IEnumerable<string> ListedNotices { get; }
        /// <summary>The first row that calls, or -1.</summary>
        protected abstract int Calling { get; }

        public abstract void Build();

        /// <summary>Scrolls to what calls.</summary>
        public void ShowCalling()
        {
            if (Calling is >= 0 and var row) grid.BringIntoView(row);
        }

        /// <summary>What the list has shown calls no more.</summary>
        public void RefreshNotice()
        {
            var seen = ListedNotices.ToList();
            seen.ForEach(UIWidgetQuickButtons.AddBuildingUpgradeNoticeList);
            if (seen.Count > 0) UIWidgetQuickButtons.SaveBuildingUpgradeNoticeList();
        }

        protected List<T> Ordered<T>(IEnumerable<T> rows, Func<T, int> level, Func<T, int> id) =>
            [.. rows.OrderBy(row => sort switch { Highest => -level(row), Lowest => level(row), _ => 0 }).ThenBy(id)];

        protected static void FillMaterials(UIWidgetHelper row, List<Item> needs)
        {
            for (int i = 0; row.GetObject("wdg_material_", i) is { } place; i++)
            {
                place.Active = i < needs.Count;
                if (needs.Get(i) is { } need)
                    row.SetItemImage("img_material_", i, need.id)
                        .SetText("txt_material_", i, StringUtility.toPossibleCount3(AssetHelper.GetCount(need.id), need.count));
            }
        }
    }

    [Record]
    public class SERVICE : PANEL
    {
        static readonly StoreTab[] Kinds = [.. StoreTab.Services.Where(kind => kind.sub is 2 or 3 or 4 or 5 or 9)];

        List<BuildingWorkServiceBuilding> buildings = [];

        static IEnumerable<BuildingWorkServiceBuilding> All =>
            SceneTownGroup.Instance.service_building.GetComponent<ECS.BuildingWorkServiceBuilding>()
                .Select(one => one.work).Where(work => work != null);

        public override SortOption[] Sorts =>
            field ??= [.. Common, .. Kinds.Select((kind, i) => new SortOption(Payable + 1 + i, kind.resource, kind.view_name))];
        public override IEnumerable<string> Notices => NoticesOf(All);
        protected override IEnumerable<string> ListedNotices => NoticesOf(buildings);
        protected override int Calling => buildings.FindIndex(BuildingHelper.GetServiceBuildingNoticeable);

        static IEnumerable<string> NoticesOf(IEnumerable<BuildingWorkServiceBuilding> works) =>
            works.Where(BuildingHelper.GetServiceBuildingNoticeable).Select(UIWidgetQuickButtons.GetServiceBuildingSaveValue);

        public BuildingWorkServiceBuilding GetBuilding(SceneObject row) => buildings[StringUtility.GetIndex(row.Name)];

        public override void Build()
        {
            buildings = Ordered(All.Where(Passes), work => work.upgrade_data!.step, work => work.building.ID);
            grid.Init(buildings.Count, (row, i) => FillData(row.GetWidgetHelper(), buildings[i]));
        }

        bool Passes(BuildingWorkServiceBuilding work) => sort switch
        {
            Highest or Lowest => true,
            Payable => work.Next is { } next && work.state != STATE.UPGRADE
                && (work.state == STATE.UPGRADE_COMPLETE || AssetHelper.GetCount(Gold) >= next.gold),
            _ => work.Data.sub_category == Kinds[sort - Payable - 1].sub,
        };

        void FillData(UIWidgetHelper row, BuildingWorkServiceBuilding work)
        {
            var (step, next, open) = (work.upgrade_data!, work.Next, work.state == STATE.OPEN);
            string note = open ? "" : " " + Localization.Get(work.state == STATE.UPGRADE ? "204 (upgrading)" : "205 (ready)");
            row.SetAtlasImage("img_icon", work.Data.resource).SetText("txt_name", work.Data.name + note)
                .SetActive("img_notice", BuildingHelper.GetServiceBuildingNoticeable(work)).SetActive("wdg_default", open)
                .SetActive("wdg_speed_up", work.state == STATE.UPGRADE).SetActive("wdg_complete", work.state == STATE.UPGRADE_COMPLETE)
                .SetText("txt_count", Figures.Progress(work.sales, step.sale_count)).SetSlider("slider_sales", work.sales, step.sale_count)
                .SetActive("btn_upgrade", work.CanUpgrade())
                .SetText("txt_upgrade_cost", StringUtility.toPossibleCount(AssetHelper.GetCount(Gold), next?.gold ?? 0))
                .SetActive("wdg_level_lock", next != null && !work.CanUpgrade()).SetText("txt_level", Figures.Level(step.rank))
                .SetActive("wdg_upgrade_success", next == null);
            for (int i = 0; row.GetObject("img_grade_", i) is { } star; i++) star.Active = i < step.step;
            FillMaterials(row, step.materials);
            if (work.state != STATE.UPGRADE) return;
            var countdown = row.GetObject("wdg_speed_up")!.Get<UISpeedUp>()!;
            var popup = countdown.Object.GetInParents<UIPopupBuildingUpgrade>()!;
            countdown.log = cash => Cash.Log(cash, "업그레이드 정보에서 업그레이드 즉시완료", work.building.ID, popup);
            countdown.Show(work.upgrade_time, work.UpgradeDuration, () =>
            {
                popup.MarkServicesSeen();
                work.SkipUpgradeTime();
            });
        }

        /// <summary>A row whose time is up turns into one that waits for its materials.</summary>
        public void Update()
        {
            foreach (var (i, row) in grid.Live)
                if (buildings[i].state != STATE.UPGRADE && row.GetWidgetHelper().GetObject("wdg_speed_up")!.Active)
                    FillData(row.GetWidgetHelper(), buildings[i]);
        }
    }

    public static bool HasRefinery() => User.me.HasBuilding(Refinery);

    /// <summary>What a player does first to raise a workshop's options.</summary>
    public static string WayToOptions => HasRefinery() ? Localization.Get("production.upgrade_where")
        : Localization.Format("production.upgrade_first", GameDatabaseSearch.Building(Refinery)!.level);

    public static bool HasNotice() => new SERVICE().Notices.Any() || HasRefinery() && new FACTORY().Notices.Any();

    protected override void Start() =>
        GameEvent.Receive(GOODS_OBTAIN, GOODS_USE, GOLD_OBTAIN, POPUP_PURCHASE_GOLD_OBTAIN)
            .Where(_ => Running).Subscribe(_ => current?.grid.Refresh()).AddTo(this);

    /// <summary>Tabs count from 1 here.</summary>
    public void Open(int select_tab)
    {
        sort_popup.Object.Active = factory_option.Active = factory_upgrade.Active = factory_upgrade_info.Active = false;
        tab.onSelect = SelectTab;
        tab.SetLock(1, HasRefinery() ? null : Localization.Get("288 Build the refinery first."));
        SelectTab(HasRefinery() ? select_tab - 1 : 0);
        Begin();
    }

    /// <summary>For the button that bears the mark.</summary>
    public static void OpenAtNews()
    {
        if (UIPopupRoot.Instance.Open("town_build_upgrade_list", 1)?.Get<UIPopupBuildingUpgrade>() is not { } list) return;
        if (!list.service.Notices.Any() && HasRefinery() && list.factory.Notices.Any()) list.SelectTab(1);
        list.current!.ShowCalling();
    }

    public void Close()
    {
        current?.RefreshNotice();
        current = null;
        GameEvent.Publish(POPUP_BUILDING_UPGRADE_CLOSE, count: 1);
        End(true);
    }

    public void OnClose() => Close();

    public override void Esc()
    {
        if (Array.Find([sort_popup.Object, factory_upgrade_info, factory_upgrade, factory_option], page => page.Active) is { } foremost)
            foremost.Active = false;
        else Close();
    }

    protected override void OnQuit() => current?.RefreshNotice();

    protected override void Update()
    {
        if (current == service) service.Update();
    }

    public void TabNoticeSetting() =>
        Widgets.SetActive("img_notice_0", service.Notices.Any()).SetActive("img_notice_1", HasRefinery() && factory.Notices.Any());

    void MarkServicesSeen()
    {
        service.RefreshNotice();
        TabNoticeSetting();
    }

    public void SelectTab(int index)
    {
        current?.RefreshNotice();
        current = index == 0 ? service : factory;
        tab.Show(index);
        TabNoticeSetting();
        CurrentSetting();
    }

    public void CurrentSetting()
    {
        current!.Build();
        empty.Active = current.grid.Count == 0;
        Widgets.SetText("txt_empty", Localization.Get(current.IsFiltered ? "upgrade.none" : "upgrade.none_here"));
        SortOption.Show(Object, current.Sorts, current.sort);
    }

    public void OnSortOpen() => sort_popup.Open(current!.Sorts, current.sort, OnSortSelect);

    void OnSortSelect(int sort)
    {
        if (sort == current!.sort) return;
        current.RefreshNotice();
        current.sort = sort;
        CurrentSetting();
    }

    public void OnPressServiceRewardTooltip(SceneObject obj) => UIPopupServiceBuilding.ShowRewardTooltip(obj);

    /// <summary>The upgrade is started at the building.</summary>
    public void OnServiceUpgrade(SceneObject item)
    {
        var building = service.GetBuilding(item).building;
        Close();
        SceneTown.Instance.camera.MoveTo2(building.Object.WorldPosition, .4f);
        SceneTown.Instance.BuildingSelect(building, false, false);
    }

    public void OnServiceComplete(SceneObject item)
    {
        var work = service.GetBuilding(item);
        var needs = work.upgrade_data!.materials;
        if (!UIPopupBuyProduct.Check(needs, Restock)) return;
        UIPopupMessageSystem.Set(Localization.Get("194 Upgrade complete"), null, Localization.Get("677 Use the materials and..."),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () =>
        {
            MarkServicesSeen();
            work.UpgradeComplete();
            service.grid.Refresh();
        });

        void Restock()
        {
            foreach (var need in needs)
                if (need.count - AssetHelper.GetCount(need.id) is > 0 and var missing)
                    GameEvent.Obtain(need.id, missing);
        }
    }
}
