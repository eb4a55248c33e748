using Engine;

namespace TOWN;

// An offer is marked until the shop has shown it; the shop then writes the preference that is read here.

[BadgeLeaf("event_shop", "event_shop_rankup")]
public class BadgeEventShopRankUp(string name) : BadgeFlag(name)
{
    const int PackagesOfOffer = 3;

    protected override bool IsSet
    {
        get
        {
            var offers = TownGlobalSetting.Instance.level_up_package.list;
            int index = offers.FindIndex(static offer => offer.min <= Level && Level <= offer.max);
            return index >= 0 && !Preferences.Has("open_start_event_package_" + index)
                && Tables.start_packages.Skip(offers[index].start_package_index).Take(PackagesOfOffer)
                    .Any(static package => Services.purchase.CheckOnlyOneAble(package.id));
        }
    }
}

[BadgeLeaf("event_shop", "event_shop_weekly")]
public class BadgeEventShopWeekly(string name) : BadgeFlag(name)
{
    protected override bool IsSet => Level >= UIPopupEventShop.WeeklyLevel && SyncTimeControl.Calendar.date_time_now >= Preferences.Long("open_weekly_event_package");
}

[BadgeLeaf("event_shop", "event_shop_monthly")]
public class BadgeEventShopMonthly(string name) : BadgeFlag(name)
{
    protected override bool IsSet => SyncTimeControl.Calendar.date_time_now >= Preferences.Long("open_monthly_event_package");
}

[BadgeLeaf("event_shop", "event_shop_special")]
public class BadgeEventShopSpecial(string name) : BadgeFlag(name)
{
    protected override bool IsSet => !Preferences.Has("check_special_package") && EventHelper.special.Check();
}

[BadgeLeaf("event_shop", "event_shop_anniversary")]
public class BadgeEventShopAnniversary(string name) : BadgeFlag(name)
{
    protected override bool IsSet => EventHelper.CheckAnniversary() && !Calendar.anniversary_package.IsSeen("check_anniversary_package");
}

/// <summary>A package or a bundle of the calendar. These leaves come with the configuration.</summary>
public class BadgeEventShopEvent(int package_id, string name) : BadgeFlag(name)
{
    readonly string seen = "open_package_event_package_" + package_id;

    // What a bundle holds is sold once for ever.
    protected override bool IsSet => Calendar.CheckPackage(package_id, Now, Level) && !Calendar.GetPackage(package_id)!.IsSeen(seen)
        || Calendar.CheckBundlePackage(package_id, Now, Level) && Calendar.GetBundlePackage(package_id) is { } bundle
            && !bundle.IsSeen(seen) && bundle.ids.Exists(Services.purchase.CheckOnlyOneAble);

    static long Now => SyncTimeControl.Calendar.DateTimeUtc;
}

/// <summary>
/// A shop whose stock is drawn anew from time to time is marked until the player has seen the present one.
/// </summary>
[BadgeLeaf("event_shop", "event_shop_myshop", GameSparksPurchase.MyShopSeen, 25)]
[BadgeLeaf("event_shop", "event_shop_season_myshop", GameSparksPurchase.SeasonShopSeen, 15)]
public class BadgeEventShopMyshop(string name, string key, int level) : BadgeFlag(name)
{
    protected override bool IsSet => Level >= level && SyncTimeControl.Calendar.epoch_now >= Preferences.Long(key);
}

[BadgeLeaf("root", "shard_shop")]
public class BadgeEventShopShard(string name) : BadgeEventShopMyshop(name, GameSparksPurchase.ShardShopSeen, level: 25);

[BadgeLeaf("event_shop", "event_shop_month_subscribe")]
public class BadgeEventShopMonthSubscribe(string name) : BadgeFlag(name)
{
    protected override bool IsSet => !Preferences.Has(UIPopupMonthSubscribePackage.Seen)
        && Services.purchase.CheckSubscribePackage(UIPopupMonthSubscribePackage.CashTree);
}
