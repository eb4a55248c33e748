using Engine;
using TOWN;
using static KZMEvent;

/// <summary>Says which seasonal events are open now. An event whose popup the interface does not have is closed.</summary>
public static class EventHelper
{
    /// <summary>The player level from which the hot-time package is offered.</summary>
    public const int RANK_HOT_TIME = 1000;
    public const int WeeklyLevel = 7;
    const int EventLevel = 10, ShardLevel = 15, StarfallLevel = 25;
    const long AnniversaryDays = 7;
    const string NoticeShownKey = "town_event_facebook_notice_value";

    public static readonly SPECIAL special = new();

    static GameSparksContents Services => GameSparksContents.Instance;
    static EventManager Calendar => EventManager.Instace;
    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static int Level => UserHelper.GetRank();
    static long Now => SyncTimeControl.Calendar.date_time_now;
    static long Moment => SyncTimeControl.Instance.date_time_now;
    static long Utc => SyncTimeControl.Calendar.DateTimeUtc;
    static long Epoch => SyncTimeControl.Calendar.epoch_now;

    public static bool Check(KZMEvent name) => name switch
    {
        DAILY or DAILY_RENEW or DAY_BUFF or NOTICE or EVENT_GAME => true,
        NEWBE => Services.attendance.IsPlayingNew() && Services.attendance.GetEndNew() >= 0,
        RETURN => Services.attendance.IsPlayingReturn(),
        ANNIVERSARY_ATTENDANCE => Epoch - Calendar.anniversary_3rd_start is >= 0 and < AnniversaryDays * TimeControl.echoTickPerDay,
        RETENTION_REWARD => Preferences.Has("retention_reward"),

        EVENT_2 => Dated(default, new(2019, 5, 1)),
        EVENT_5 => Dated(default, new(2019, 7, 22)) && HasPopup(name),
        EVENT_6 => Dated(default, new(2019, 8, 4)) && HasPopup(name),
        EVENT_8 => Dated(new(2019, 7, 31), new(2019, 8, 19)) && HasPopup(name),
        EVENT_9 => Dated(new(2019, 8, 5), new(2019, 8, 26)) && HasPopup(name),
        EVENT_11 => Calendar.CheckEvent(GetEventID(name), Utc, Level) && HasPopup(name),
        _ when GetEventID(name) != 0 => Refreshed().CheckEvent(GetEventID(name), Utc, Level) && HasPopup(name),
        EVENT_13 => !Refreshed().HasActiveEvent() && HasPopup(name),
        EVENT_ISLAND => IslandStands(),
        EVENT_PHOTO => Level >= EventLevel && PhotoRewardWaits(),
        SHARD => CheckShardAble(),

        TIME_SALE_PKG =>
            Level >= RANK_HOT_TIME && !Services.purchase.GetHotTimePopupComplete() && Moment < Services.purchase.GetHotTimePopupOpenCloseTime(),
        EVENT_10 => CheckLevelupPackageHaveBuyItem() && HasPopup(name),
        EVENT_26 => Level >= StarfallLevel && Tables.event_mao_sets.Exists(set => Services.purchase.CheckWeeklyItem(set.id))
            && HasPopup("town_event_starfall"),
        EVENT_WEEKLY =>
            Level >= WeeklyLevel && Tables.weekly_packages.Exists(package => Services.purchase.CheckWeeklyItem(package.id)) && HasPopup(name),
        GOLD_DISCOUNT_SALE => OnSale(DiscountSale.Gold) && HasPopup(name),
        TIP_DISCOUNT_SALE => OnSale(DiscountSale.Tip) && HasPopup(name),
        STAR_DISCOUNT_SALE => OnSale(DiscountSale.Star) && HasPopup(name),
        EVENT_SHOP => HasPopup(name),
        SEASON_MYSHOP_SHARD => Level >= ShardLevel,
        ANNIVERSARY_PACKAGE => CheckAnniversary(),

        PROMOTION => Level >= EventLevel && PromotionShows(),
        EVENT_NOTICE => Services.events.Check("event_notice_1"),
        SOCIAL_WARNING => AzureSettings.IsShared && !Services.auth.ContainsExternalIDs("GY", "FB") && HasPopup("town_social_warning_message"),
        EVENT_FACEBOOK => NoticeIsDue(),
        _ => false,
    };

    /// <summary>The popup of the calendar's season; null between two.</summary>
    public static string? SeasonalPopup =>
        Enum.GetValues<KZMEvent>().Where(kind => GetEventID(kind) != 0 && Check(kind)).Select(PopupOf).FirstOrDefault();

    static string PopupOf(KZMEvent name) => "town_" + name.ToString().ToLowerInvariant();
    static bool HasPopup(KZMEvent name) => HasPopup(PopupOf(name));
    static bool HasPopup(string popup) => UIPopupRoot.Instance != null && UIPopupRoot.Instance.Find(popup) != null;
    static bool Dated(DateTime from, DateTime before) => Level >= EventLevel && from.Ticks <= Now && Now < before.Ticks;

    static EventManager Refreshed()
    {
        Calendar.SetActive(Utc, Level);
        return Calendar;
    }

    // The island stays open after its event, so that its reward can still be fetched.
    static bool IslandStands()
    {
        if (EventSquare.Stage == null) return false;
        Refreshed();
        return true;
    }

    static bool PhotoRewardWaits()
    {
        var photos = Services.photo_event;
        return photos.GetActivedEventForIndex(0) is { } first && photos.GetActivedEventForIndex(1) is { } second
            && (photos.HasEventJoinReward(0, first.id) || photos.HasEventJoinReward(1, second.id));
    }

    static bool OnSale(DiscountSale sale) =>
        sale.Record is { thresold: > 0, list.Count: <= 1 } && sale.Settings != null && sale.EndTime >= Moment;

    static bool PromotionShows()
    {
        var promotion = Services.promotion;
        long fetched = promotion.list_refresh_time;
        return fetched <= 0 || fetched <= Moment && Moment < promotion.GetPromotionListEndTime() || Moment >= promotion.GetPromotionListNextTime();
    }

    // A notice that has been shown returns at the time noted with it; a new one shows at once.
    static bool NoticeIsDue()
    {
        if (NetEventFirebaseRemoteConfig.facebook_notice is not { } notice) return false;
        if (Epoch < (notice.GetNumber("start") ?? 0) || Epoch >= (notice.GetNumber("end") ?? 1)) return false;
        var shown = new GameSparksData(Preferences.Text(NoticeShownKey, "{}"));
        if ((shown.GetNumber("ts") ?? 0) == (notice.GetNumber("timestamp") ?? 0)) return Epoch >= (shown.GetNumber("next_time") ?? 0);
        Preferences.Delete(NoticeShownKey);
        return true;
    }

    /// <summary>The id of the event in the calendar; 0 for a kind that the calendar does not run.</summary>
    public static int GetEventID(KZMEvent name) => name switch
    {
        EVENT_11 => 2,
        EVENT_12 => 1,
        >= EVENT_14 and <= EVENT_20 => 3 + (name - EVENT_14),
        EVENT_21 => 11,
        >= EVENT_22 and <= EVENT_25 => 12 + 2 * (name - EVENT_22),
        EVENT_27 => 20,
        _ => 0,
    };

    static bool ShowsOnceADay(KZMEvent name) =>
        name is >= EVENT_3 and <= EVENT_WEEKLY and not (EVENT_NOTICE or SOCIAL_WARNING or EVENT_ISLAND or DAILY_RENEW) or EVENT_27;

    /// <summary>Whether the event's popup may still show today.</summary>
    public static bool CheckOneday(KZMEvent name) => !ShowsOnceADay(name) || CheckOneday(name, Now);
    public static bool CheckOneday(KZMEvent name, long now) =>
        Preferences.Long(name + "_check_oneday") / TimeSpan.TicksPerDay != now / TimeSpan.TicksPerDay;

    /// <summary>Whether the board of the first week or of the fortnight has a gift for today.</summary>
    public static bool GiftWaits => Waits(NEWBE) || Waits(DAILY_RENEW);
    /// <summary>Whether that of a player who came back has one. No page of the events shows it.</summary>
    public static bool ReturnGiftWaits => Waits(RETURN);

    static bool Waits(KZMEvent board) => Check(board) && !CheckReward(board);

    /// <summary>Whether the event's reward is taken, for today or for good.</summary>
    public static bool CheckReward(KZMEvent name) => name switch
    {
        DAILY_RENEW => !Services.attendance.IsGetAbleForRenew(),
        PLAY_TIME or NOTICE or TIME_SALE_PKG or >= EVENT_2 and <= EVENT_WEEKLY or EVENT_27 => false,
        EVENT_SHOP or RETENTION_REWARD or EVENT_FACEBOOK or EVENT_GAME => false,
        _ => Services.attendance.GetCount(name) >= GetTotalRewardCount(name) || Services.attendance.GetCheck(name),
    };

    public static int GetTotalRewardCount(KZMEvent name)
    {
        var boards = name switch
        {
            NEWBE => Tables.attendance_new,
            RETURN => Tables.attendance_return,
            DAILY => Tables.attendance_daily,
            ANNIVERSARY_ATTENDANCE => Tables.attendance_anniversary,
            EVENT_1 => Tables.attendance_launch.list,
            _ => null,
        };
        return boards.FirstOrDefault()?.rewards.Count ?? 0;
    }

    public static TownGlobalSetting.LEVEL_UP_PACKAGE.ITEM? LevelupOffer =>
        TownGlobalSetting.Instance.level_up_package.list.Find(offer => offer.min <= Level && Level <= offer.max);

    public static bool CheckLevelupPackageAble() => LevelupOffer != null;

    /// <summary>Whether a package of the player's level is still to be bought.</summary>
    public static bool CheckLevelupPackageHaveBuyItem() => LevelupOffer is { } offer && Tables.start_packages
        .Where((_, index) => offer.start_package_index <= index && index <= offer.end_package_index)
        .Any(package => Services.purchase.CheckOnlyOneAble(package.id));

    public static bool CheckShardAble() => Level >= ShardLevel && Calendar.GetImminentEndIds().Count > 0;
    public static bool CheckUpgradableAble() => Level >= EventLevel && Calendar.GetUpgradableEventId() > 0;
    /// <summary>Not every island has a pass.</summary>
    public static bool HasPass(int island) => Tables.pass_packages.Exists(pass => pass.event_id == island);

    /// <summary>Whether an asset may be handed out at a level and a UTC tick: buildings and shards of an event only while it runs.</summary>
    public static bool CheckItem(int id, int rank, long now) => (KZMType)IDHelper.GetType(id) switch
    {
        KZMType.Building => GameDatabaseSearch.Building(id)?.events.TrueForAll(one => Calendar.CheckEvent(one, now, rank)) ?? true,
        KZMType.Shard => GameDatabaseSearch.BuildingShard(id) is not { } shard || Calendar.CheckEvent(shard.event_id, now, rank),
        _ => true,
    };

    /// <summary>Its page stays for the daily gifts when all packages are bought.</summary>
    public static bool CheckAnniversary()
    {
        var offer = Calendar.anniversary_package;
        return Level >= offer.rank && offer.begin <= Epoch && Epoch < offer.end && offer.ids.Count > 0
            && offer.ids.TrueForAll(id => Tables.anniversary_packages.Exists(package => package.id == id));
    }

    /// <summary>The booster shop, which opens once in a player's life, for a week.</summary>
    public class SPECIAL
    {
        const string EndTime = "event_shop_special_boosters";

        public bool CheckRank() => Level is >= 8 and <= 25;
        public void SetEndTime(long value) => Preferences.Set(EndTime, value);
        public long GetEndTime() => Preferences.Long(EndTime);

        public void ActiveAfterCheck()
        {
            long inAWeek = Now + 7 * TimeSpan.TicksPerDay;
            // A later end was set while the date stood ahead.
            if (CheckRank() && Preferences.Long(EndTime, long.MaxValue) > inAWeek) SetEndTime(inAWeek);
        }

        public bool Check() => (GetEndTime() < 1 || Now < GetEndTime()) && CheckRank() && Tables.special_packages.Exists(IsLeft);

        static bool IsLeft(PurchaseData package) => package.values.Count > 0 && package.id switch
        {
            >= 240_000 and < 250_000 => Services.purchase.GetDailyPurchasable(package.id),
            >= 260_000 and < 270_000 => Services.purchase.CheckOnlyOneAble(package.id),
            _ => false,
        };
    }
}
