using Engine;
using static TOWN.UIPopupEventShop.TYPE;

namespace TOWN;

// Which tabs the shop has, and what each says.
public partial class UIPopupEventShop
{
    public const int WeeklyLevel = 7;

    const int LowestPackageLevel = 10;

    /// <param name="Page">The name of its page. Without that page it is not listed.</param>
    /// <param name="Title">A text, or the key of one.</param>
    /// <param name="Level">From which it is listed, if <see cref="When"/> holds too.</param>
    public sealed record Tab(TYPE Type, string Page, string Title, string Icon, int Level = 1, string? Badge = null)
    {
        public string Name { get; init; } = $"tab_{Type}".ToLowerInvariant();
        public Func<bool>? When { get; init; }
        /// <summary>The UTC tick to which it counts the days, or the time.</summary>
        public Func<long>? Days { get; init; }
        public Func<long>? Time { get; init; }
        /// <summary>Tells the page what to show, before it opens.</summary>
        public Action<UIPopupEventBase>? Prepare { get; init; }
        /// <summary>Whether a gift of the day waits on its page.</summary>
        public Func<bool>? Gift { get; init; }

        public bool HasGift => Gift?.Invoke() ?? false;
        public bool IsMarked => Badge != null && BadgeBuilder.Check(Badge);
        public bool IsDue => PlayerLevel >= Level && (When?.Invoke() ?? true);
        /// <summary>Of the event that it stands for at present. With another end it is another event.</summary>
        public long EventEnd => When == null ? 0 : (Days ?? Time)?.Invoke() ?? 0;
    }

    /// <summary>From the top. The calendar's tabs follow the anniversary's.</summary>
    public static readonly Tab[] FixedTabs =
    [
        new(SPECIAL, "special", "offers.special", "offer_special_2", Badge: "event_shop_special")
        {
            When = () => EventHelper.special.Check(),
            Days = () => Math.Max(0, EventHelper.special.GetEndTime() - TimeControl.HOUR_9),
            Gift = () => UIPopupSpecialEvent.HasGift,
        },
        new(ANNIVERSARY, "anniversary", "2069 Anniversary package", "offer_cake_1", Badge: "event_shop_anniversary")
        {
            When = EventHelper.CheckAnniversary,
            Days = () => TimeControl.toDateTime(Calendar.anniversary_package.end),
            Gift = () => UIPopupAnniversaryEvent.HasGift,
        },
        new(DUCK_BUILDING, "collection_building", "2040 Duck buildings", "building_54201", Level: 10)
        {
            Prepare = page => ((UIPopupcollectionBuildingPackage)page).SetBool(isduck: true),
        },
        new(THEME_BUILDING, "collection_building", "2041 Theme buildings", "building_54204")
        {
            Prepare = page => ((UIPopupcollectionBuildingPackage)page).SetBool(isduck: false),
        },
        new(SEASON_MYSHOP, "season_myshop", "offers.season_shop", "flower", Level: 15, "event_shop_season_myshop")
        {
            Time = EndOfSeasonStock,
        },
        new(PASS, "pass", "offers.pass", "pass", Badge: "event_shop_pass")
        {
            When = () => EventHelper.CheckUpgradableAble() && EventHelper.HasPass(Calendar.GetUpgradableEventId()),
            Time = () => Calendar.GetEvent(Calendar.GetUpgradableEventId())?.end ?? 0,
        },
        new(MONTH_SUBSCRIBE, "month_subscribe", "offers.tree", "building_50046", Badge: "event_shop_month_subscribe"),
        new(SHARD, "shard", "offers.shards", "icon_puzzle", Badge: "shard_shop")
        {
            When = EventHelper.CheckShardAble,
            Days = () => Calendar.GetEvent(Calendar.GetImminentEndIds().FirstOrDefault())?.end ?? 0,
        },
        new(MYSHOP, "myshop", "offers.my_shop", "shop", Level: 25, "event_shop_myshop")
        {
            Time = () => TimeControl.toDateTime(Clock.EpochResetTime * TimeControl.echoTickPerSecond),
        },
        new(RANKUP, "rankup", "offers.level", "star", Badge: "event_shop_rankup")
        {
            When = EventHelper.CheckLevelupPackageHaveBuyItem,
        },
        new(MONTHLY, "monthly", "offers.monthly", "offer_month_1", Badge: "event_shop_monthly")
        {
            Days = () => UIPopupMonthlyEvent.EndOfMonth - TimeControl.HOUR_9,
        },
        new(WEEKLY, "weekly", "offers.weekly", "offer_week_1", WeeklyLevel, "event_shop_weekly")
        {
            Days = () => PackageRules.EndOfWeek(Clock.date_time_now) - TimeControl.HOUR_9,
        },
        new(CASH, "cash", "685 Cash", "icon_cash"),
        new(VIP, "vip", "offers.vip", "crown_icon", Level: 45),
        new(GOLD, "gold", "207 Gold", "icon_coin"),
        new(TIP, "tip", "offers.tips", "icon_clover"),
    ];

    static EventManager Calendar => EventManager.Instace;
    static SyncTimeControl Clock => SyncTimeControl.Calendar;
    static int PlayerLevel => UserHelper.GetRank();

    static long EndOfSeasonStock()
    {
        var shop = GameSparksContents.Instance.purchase.season_my_shop;
        // The first hour of a stock that is drawn now has begun.
        long whole = TownGlobalSetting.Instance.my_shard_shop.build_change_interval * TimeControl.echoTickPerHour
            - TimeControl.echoTickPerSecond;
        return TimeControl.toDateTime(shop.ShardIsTimeout() ? Clock.epoch_now + whole : shop.EndShardTime());
    }

    static List<Tab> DueTabs()
    {
        var due = FixedTabs.Where(tab => tab.IsDue).Select(Titled).ToList();
        int level = Math.Max(LowestPackageLevel, PlayerLevel);
        Calendar.SetActive(Clock.DateTimeUtc, level);
        due.InsertRange(due.Count(tab => tab.Type is SPECIAL or ANNIVERSARY),
        [
            .. UnderWay(Calendar.remote_events, PlayerLevel).Select(SaleTab),
            .. UnderWay(Calendar.packages, level).Select(PackageTab).OfType<Tab>(),
            .. UnderWay(Calendar.bundle_packages, level).Select(BundleTab).OfType<Tab>(),
        ]);
        return due;
    }

    /// <summary>An anniversary may bring a title of its own.</summary>
    static Tab Titled(Tab tab) => tab with
    {
        Title = Localization.Get(tab.Type == ANNIVERSARY && Texts.Has(Calendar.anniversary_package.name)
            ? Calendar.anniversary_package.name : tab.Title),
    };

    static IEnumerable<T> UnderWay<T>(List<T> periods, int level) where T : EventManager.PERIOD =>
        periods.Where(period => period.Runs(Clock.DateTimeUtc, level)).Reverse();

    static Tab SaleTab(EventManager.REMOTE_EVENT sale) => new(
        REMOTE, sale.type == 0 ? "remote_package" : "remote_sale",
        sale.banner_titles.GetValueOrDefault(Texts.Language) ?? $"{sale.id}",
        sale.bundles.FirstOrDefault()?.icon ?? "gift")
    {
        Name = $"tab_{sale.id}",
        Days = () => sale.end,
        Prepare = page => (page as UIPopupEventRemotePackage)?.SetID(sale.id),
    };

    static Tab? PackageTab(EventManager.PACKAGE run)
    {
        if (GameDatabase.Instance.event_packages.Find(row => row.id == run.id) is not { } package) return null;
        return new(EVENT, "event", package.Title, package.resource, Badge: "event_shop_package_" + run.id)
        {
            Name = $"tab_{run.id}",
            Days = () => run.end,
            Prepare = page => ((UIPopupEventPackage)page).SetPackage(run.id),
        };
    }

    /// <summary>A bundle is named after the event of its first building.</summary>
    static Tab? BundleTab(EventManager.BUNDLE_PACKAGE run)
    {
        var package = GameDatabase.Instance.event_bundle_packages.Find(row => row.id == run.id);
        if (package?.Building?.events is not [int theme, ..]
            || Calendar.GetEventName(theme) is not (not "" and var name))
            return null;
        string title = Localization.Format("1862 {0} bundle", name);
        return new(BUNDLE_EVENT, "bundle_event", title, package.resource, Badge: "event_shop_bundle_package_" + run.id)
        {
            Name = $"tab_{run.id}",
            Days = () => run.end,
            Prepare = page => ((UIPopupBundleEventPackage)page).SetPackage(run.id),
        };
    }

    /// <summary>The column of tabs, made anew at every opening and when the calendar turns.</summary>
    [Record]
    public class LIST
    {
        static readonly TYPE[] Preferred = [ANNIVERSARY, SPECIAL, REMOTE, EVENT, BUNDLE_EVENT];

        public ScrollView scroll = null!;
        public UIRepeater grid = null!;
        [Runtime] public Texture? anniversary_texture;

        readonly List<(Tab Tab, UIWidgetHelper Button)> items = [];

        public void Build(Predicate<Tab> hasPage, Action<Tab> select)
        {
            items.Clear();
            grid.Show(DueTabs().FindAll(hasPage), (button, tab) =>
            {
                items.Add((tab, button));
                button.Object.Name = tab.Name;
                button.SetText("txt_name", tab.Title).SetText("txt_name2", tab.Title)
                    .SetAtlasImage("img_icon", tab.Icon)
                    .SetListener("btn_tab", () => select(tab));
                SetCounter(button, tab);
            });
            SetIcons();
            grid.Get<Flow>()!.LayoutNow();
            scroll.RestrictWithinBounds(instant: true);
            scroll.UpdateScrollbars();
        }

        static void SetCounter(UIWidgetHelper button, Tab tab)
        {
            var end = tab.Days ?? tab.Time;
            button.SetActive("wdg_day", end != null || tab.Type == RANKUP);
            if (tab.Type == RANKUP) button.SetText("txt_day", Figures.Level(EventHelper.LevelupOffer!.max));
            if (end == null) return;
            button.SetCountdown("txt_day", Deadline.ServerTicks(SyncTimeControl.MomentOf(end() + TimeControl.HOUR_9), null),
                wording: left => tab.Days != null ? $"D-{left.Days}" : StringUtility.toTimeSimple(left.Ticks));
        }

        public void SetIcons()
        {
            foreach (var (tab, button) in items)
            {
                var own = tab.Type == ANNIVERSARY ? anniversary_texture : null;
                button.SetActive("img_icon", own == null).SetActive("tex_icon", own != null);
                button.Get<Picture>("tex_icon").Texture = own;
            }
        }

        public Tab? Find(string name) => items.Find(item => item.Tab.Name == name).Tab;
        public Tab? Find(TYPE type) => items.Find(item => item.Tab.Type == type).Tab;

        public TYPE GetDefaultType() =>
            Preferred.Concat(Enum.GetValues<TYPE>()).FirstOrDefault(type => Find(type) != null, CASH);

        /// <summary>
        /// A tab whose gift of the day waits, as that is lost at midnight, else a marked one; of several, the one that opens by default, or the
        /// first. The shards have a button and a mark of their own.
        /// </summary>
        public Tab? FindNews() => items.ConvertAll(item => item.Tab).FindAll(tab => tab.HasGift || tab.IsMarked && tab.Type != SHARD)
            .OrderByDescending(tab => tab.HasGift).ThenByDescending(tab => tab.Type == GetDefaultType()).FirstOrDefault();

        public void Select(Tab chosen)
        {
            foreach (var (tab, button) in items)
            {
                button.SetActive("wdg_select", tab == chosen).SetActive("txt_name", tab != chosen);
                // Opening the season shop may have drawn a new stock.
                if (tab == chosen) SetCounter(button, tab);
            }
        }

        /// <summary>The column stays at its top unless that would hide the chosen tab.</summary>
        public void BringIntoView(Tab chosen)
        {
            const int TabsInSight = 8;
            int place = items.FindIndex(item => item.Tab == chosen);
            if (place >= TabsInSight) scroll.SetDragAmount(0, place / (items.Count - 1f));
        }

        public void SetBadges()
        {
            foreach (var (tab, button) in items) button.SetActive("img_accent", tab.IsMarked);
        }
    }
}
