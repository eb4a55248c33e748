using Engine;

namespace TOWN;

/// <summary>Facts about the player's situation, true or false, by which hints decide. Each has a handle, taken once and used from then on.</summary>
public class TownState
{
    readonly Dictionary<(int, int), int> handle = [];
    readonly List<((int, int) Key, bool Value)> list = [default];

    static TownState() => World.Emptied += static () => Instance = new();
    public static TownState Instance { get; private set; } = new();

    /// <summary>A fact asked for the first time is false.</summary>
    public int GetHandle(int key1, int key2)
    {
        if (handle.TryGetValue((key1, key2), out int known)) return known;
        list.Add(((key1, key2), false));
        return handle[(key1, key2)] = list.Count - 1;
    }

    /// <param name="about">The building or step that the fact is about, where its family has several.</param>
    public int GetHandle(TownStateID family, int about = 0) => GetHandle((int)family, about);
    public void SetValue(TownStateID family, bool value, int about = 0) => SetValue(GetHandle(family, about), value);

    public void SetValue(int handle, bool value) => list[handle] = (list[handle].Key, value);
    public void SetValue(int key1, int key2, bool value) => SetValue(GetHandle(key1, key2), value);
    public bool GetValue(int handle) => list[handle].Value;
    public bool GetValue(int key1, int key2) => GetValue(GetHandle(key1, key2));
    public (int, int) GetKey(int handle) => handle > 0 && handle < list.Count ? list[handle].Key : default;
}

/// <summary>The families of facts, the first key of each; the second is 0 or says which building it is about.</summary>
public enum TownStateID
{
    CHAPTER_ADVANCE = 1,
    BUILDING_INSTALL_COUNT = 101, BUILDING_USEABLE, BUILDING_SERVICE_BUILDING_UP_TO_1,
    BUILDING_STORAGE_DECO = 201, BUILDING_STORAGE_SERVICE,
    MISSION_TODAY_PROGRESS = 301, MISSION_TODAY_COMPLETED, MISSION_TODAY_ALL_COMPLETED,
    MISSION_WEEKLY_PROGRESS = 401, MISSION_WEEKLY_COMPLETED, MISSION_WEEKLY_ALL_COMPLETED,
    MISSION_ACHIEVEMENT_COMPLETED = 501,
    MISSION_ATTENDANCE_REWARD = 601,
    BUILDING_ROULLET_ADVERTISEMENT = 701, BUILDING_ROULLET_PLAY_UP_TO_6,
    GUEST_ORDER = 801, GUEST_ORDER_CHECK,
    LAND_EXTEND = 901,
    BUILDING_STORAGE_FULL = 1001, BUILDING_STORAGE_UP_TO_90, BUILDING_STORAGE_CAN_UPGRADE, BUILDING_STORAGE_CAN_NOT_UPGRADE,
    BUILDING_GACHA_GOLD_FREE = 1101, BUILDING_GACHA_HEART_FREE, BUILDING_GACHA_CASH_FREE, BUILDING_GACHA_GOLD_STAGE_3,
    BUILDING_GACHA_HEART_STAGE_3, BUILDING_GACHA_CASH_STAGE_3,
    BUILDING_HAS_INSTALL = 1201, BUILDING_HAS_NOT_INSTALL, BUILDING_HAS_COMPLETED,
    BUILDING_SERVICE_REWARD = 1301, BUILDING_SERVICE_UPGRADE,
    BUILDING_CAN_BE_REPAIRED = 1401,
    BUILDING_FACTORY_IDLE = 1501, BUILDING_FACTORY_COMPLETED, BUILDING_FACTORY_GROUP_IDLE, BUILDING_FACTORY_GROUP_COMPLETED,
    BUILDING_PRODUCT_IDLE, BUILDING_PRODUCT_COMPLETED, BUILDING_PRODUCT_GROUP_IDLE, BUILDING_PRODUCT_GROUP_COMPLETED,
    BUILDING_MARKET_REFRESH = 1601,
    BUILDING_NEWSTAND_SOLDOUT = 1701,
    BUILDING_MINE_CAN_BE_PLAY = 1801,
    TUTORIAL_TRIGGER_1 = 1901, TUTORIAL_TRIGGER_2,
    CURRENCY_GOLD_DOWN_1000 = 2001, CURRENCY_GOLD_UP_100000,
    CURRENCY_CASH_DOWN_1000 = 2101, CURRENCY_CASH_UP_100000,
    CURRENCY_CLOVER_DOWN_1000 = 2201, CURRENCY_CLOVER_UP_100000,
    CURRENCY_HEART_DOWN_1000 = 2301, CURRENCY_HEART_UP_100000,
    SERVICE_FEE_UP_80 = 2401, SERVICE_FEE_FULL,
    TRASH_HAS = 2501, TRASH_HAS_ON_SEA, TRASH_HAS_ON_LAND,
    RANK_IS_LOWER_THAN_STYLE = 2601, STYLE_IS_LOWER_THAN_RANK,
    FRIEND_HELP = 2701,
    BUILDING_AIRPORT_CHECK = 2801, BUILDING_AIRPORT_REWARD, BUILDING_AIRPORT_EXTEND, BUILDING_AIRPORT_RESET_ONE_HOUR_REMAIN,
    BUILDING_AIRPORT_RESET, BUILDING_AIRPORT_READY, BUILDING_HELIPORT_CHECK = 2811, BUILDING_HELIPORT_REWARD, BUILDING_HELIPORT_EXTEND,
    BUILDING_HELIPORT_RESET_ONE_HOUR_REMAIN, BUILDING_HELIPORT_RESET, BUILDING_HELIPORT_READY,
    MISSION_DOWN_TO_1 = 2901, MISSION_DO_NOT_INCLUDE_RANDOMTYPE,
    NUDGE_NPC = 3001,
    UPGRADABLEBUILDING_START = 3101, UPGRADABLEBUILDING_AVALIABLE, UPGRADABLEBUILDING_NEXTABLE, UPGRADABLEBUILDING_COMPLETE,
    BING_MISSION_RESET = 3201, BING_MISSION_SUBJECT_COMPLETE, BING_MISSION_COMPLETE,
    FRIEND_FREE_SPACE = 3301,
    CRUISE_FILLABLE = 3401,
    FISHING_SENDABLE = 3501, FISHING_REWARDABLE,
    ALCHEMY_SHOP_RESET = 3601,
    CLAN_JOINED = 4001, CLAN_NOT_JOINED,
    CLAN_MISSION_NEW_SCROLL_OBTAIN = 4101,
    FIREWORK_ENABLE = 4201,
}
