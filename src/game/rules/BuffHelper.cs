using USER;
using static BuildingUpgradeBuff;

/// <summary>
/// Starts and ends timed buffs, and turns them and the building upgrades into the bonuses of production and transport. Times are ticks of the
/// server's clock; values are percentages, and those of one kind add up.
/// </summary>
public static class BuffHelper
{
    /// <summary>Targets that stand for a whole family; any other target is the id of a building.</summary>
    public const int TARGET_BUILDING_FACTORY = 1, TARGET_BUILDING_PRODUCT = 2, TARGET_GUEST = 3;
    const int Trips = 4;

    static readonly List<Buff.ITEM> cached_buff_list = [];

    public static BuffData? Find(int id) => GameDatabaseSearch.Buff(id);
    public static FireworksShopItem? FindShopDataWithBuffId(int buff_id) =>
        GameDatabase.Instance.fireworks_shop.Find(offer => offer.buff_id == buff_id);

    /// <summary>The player's buffs that have not run out. The list is refilled by the next call.</summary>
    public static List<Buff.ITEM> GetActivedBuffList()
    {
        cached_buff_list.Clear();
        foreach (var buff in User.me.buff.active)
            if (buff.time >= SyncTimeControl.Instance.date_time_now) cached_buff_list.Add(buff);
        return cached_buff_list;
    }

    public static bool IsActive(int id) => GetActivedBuffList().Exists(buff => buff.Data?.id == id);
    public static bool IsActived(int id) => IsActive(id);

    /// <summary>Starts a buff, beside any that is running already.</summary>
    public static void Apply(User user, int id, long now)
    {
        if (Find(id) is not { } buff) return;
        user.buff.active.Add(new() { id = id, time = now + buff.duration * TimeSpan.TicksPerMinute });
        user.buff.isChanged = true;
    }

    /// <summary>Removes the buffs that have run out; answers whether the buffs have a change that is still to be saved.</summary>
    public static bool Remove(User user, long now) => Remove(user, buff => buff.time <= now);
    public static bool Remove(User user, int id) => Remove(user, buff => buff.id == id);

    static bool Remove(User user, Predicate<Buff.ITEM> match)
    {
        if (user.buff.active.RemoveAll(match) > 0) user.buff.isChanged = true;
        return user.buff.isChanged;
    }

    public static int GetBuffValue(User user, int target, BuildingUpgradeBuff behaviour, long now)
    {
        int sum = 0;
        foreach (var buff in user.buff.active)
            if (now < buff.time && buff.Data is { } data && data.target == target && data.behaviour == behaviour) sum += data.value;
        return sum + GetDayBuffValue(target, behaviour);
    }

    /// <summary>Today by the game's clock: 1 is Sunday.</summary>
    public static int Weekday => (int)TimeControl.DayOfWeek + 1;

    /// <summary>The buffs of the day are everybody's. The table of the week says how strong they are.</summary>
    static int GetDayBuffValue(int target, BuildingUpgradeBuff behaviour)
    {
        int sum = 0;
        foreach (var day in GameDatabase.Instance.weekly_buffs)
        {
            if (day.id != Weekday) continue;
            foreach (var pair in day.lists)
                if (Find(pair.id) is { } data && data.target == target && data.behaviour == behaviour) sum += pair.count;
        }
        return sum;
    }

    /// <summary>Today's buff with this id and how strong it is, or null.</summary>
    public static Item? BuffOfDay(int id) => GameDatabase.Instance.weekly_buffs.Find(day => day.id == Weekday)?.lists.Find(pair => pair.id == id);

    public static float GetBuffFloatValue(User user, int target, BuildingUpgradeBuff behaviour, long now) =>
        GetBuffValue(user, target, behaviour, now);
    public static float GetBuffRateValue(User user, int target, BuildingUpgradeBuff behaviour, long now) =>
        GetBuffFloatValue(user, target, behaviour, now) * .01f;

    public static int GetUpgradeValue(User user, int target, BuildingUpgradeBuff behaviour) =>
        user.building_upgrade.GetUpgradeValue(behaviour, target);
    public static int GetPrevUpgradeValue(User user, int target, BuildingUpgradeBuff behaviour) =>
        user.building_upgrade.GetPrevUpgradeValue(behaviour, target);

    public static int ReduceTimeInFactory(User user, int target, long now) => WithUpgrade(user, target, TARGET_BUILDING_FACTORY, TIME_REDUCE, now);
    public static int BonusObtainInFactory(User user, int target, long now) => WithUpgrade(user, target, TARGET_BUILDING_FACTORY, BONUS, now);
    public static int ReduceTimeInProduct(User user, int target, long now) => WithUpgrade(user, target, TARGET_BUILDING_PRODUCT, TIME_REDUCE, now);
    public static int BonusObtainInProduct(User user, int target, long now) => WithUpgrade(user, target, TARGET_BUILDING_PRODUCT, BONUS, now);
    public static int ReduceTimeWithoutUpgradeInProduct(User user, int target, long now) =>
        WithFamily(user, target, TARGET_BUILDING_PRODUCT, TIME_REDUCE, now);

    static int WithFamily(User user, int target, int family, BuildingUpgradeBuff behaviour, long now) =>
        GetBuffValue(user, target, behaviour, now) + GetBuffValue(user, family, behaviour, now);

    static int WithUpgrade(User user, int target, int family, BuildingUpgradeBuff behaviour, long now) =>
        GetUpgradeValue(user, target, behaviour) + WithFamily(user, target, family, behaviour, now);

    // These go by the player's own buffs whichever record is passed, also in a friend's town.
    public static int ReduceTimeInFishing(User user, int time, long now) => TripTime(time, now);
    public static int ReduceTimeInAirport(User user, int time, long now) => TripTime(time, now);
    public static int ReduceTimeInCruise(User user, int time, long now) => TripTime(time, now);
    public static float BonusRateFishing(User user, long now) => GetBuffRateValue(User.me, BuildingIds.FishingPort, FISHING_RATE_ADD, now) * 10_000;
    public static int BonusStarInAlchemy(User user, int value, long now) => Raised(value, BuildingIds.AlchemyTent, START_ADD, now);
    public static int BonusExpInAirport(User user, int value, long now) => Raised(value, BuildingIds.Airport, EXP_ADD, now);
    public static int BonusExpInCruise(User user, int value, long now) => Raised(value, BuildingIds.Cruise, EXP_ADD, now);
    public static int BonusTipInCruise(User user, int value, long now) => Raised(value, BuildingIds.Cruise, TIP_ADD, now);

    static int TripTime(int time, long now) => (int)MathF.Round((1 - GetBuffRateValue(User.me, Trips, TIME_REDUCE, now)) * time);
    static int Raised(int value, int target, BuildingUpgradeBuff behaviour, long now) =>
        (int)MathF.Round((GetBuffRateValue(User.me, target, behaviour, now) + 1) * value);

    public static float BonusItemRateInMine(User user, long now) => GetBuffRateValue(user, BuildingIds.Mine, BONUS, now);
    public static float BonusItemRateInCruise(User user, long now) => GetBuffRateValue(user, BuildingIds.Cruise, BONUS, now);
    public static int BonusItemCountInCruise(int count, float rate) => (int)MathF.Ceiling((rate + 1) * count);
}
