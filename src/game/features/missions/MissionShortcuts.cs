using System.Collections;
using static GameEvent.BEHAVIOUR;
using static MissionData;
using static TOWN.UIWidgetMission;

namespace TOWN;

/// <summary>Where each kind of subject is done: one row a kind.</summary>
public static partial class MissionShortcuts
{
    const int FriendsLevel = 7, ShardLevel = 10, ReformLevel = 45;
    const int PortId = 50020, BrokenPortId = 50906;

    /// <param name="Find">What takes the player there; null when this town has no such place.</param>
    /// <param name="Missing">The key of the text that says so.</param>
    sealed record Way(GameEvent.BEHAVIOUR[] Kinds, Func<SUBJECT, Action?> Find, Func<SUBJECT, string?>? Missing = null);

    static readonly Way[] Ways =
    [
        new([CLUB_MISSION_NEW_BOX, CLUB_MISSION_TASK_COMPLETE, SCROLL_UPGRADE], _ => Show(50027)),
        new([CLUB_SHOP_BUY], _ => Show(50028)),
        new([CLAN_JOIN, CLAN_GOTO_BUILDING], _ => Show(50026)),
        new([RANDOM_BOX_OPEN, RANDOM_BOX_OPEN_ALL], _ => Show(50933)),
        new([TOWN_PROMOTION, TOWN_LIKE_SEND], _ => Show(50025)),
        new([FIREWORKS_OBTAIN, BUFF_ACTIVE], _ => Show(50029)),
        new([DAILY_COIN_OBTAIN, ALCHEMY_PLAY], _ => Show(50021)),
        new([ALCHEMYSHOP_BUY], _ => Show(50022)),
        new([ALCHEMY_POT_PLAY], _ => Show(50024)),
        new([TREASURECAVE_SELECT_AREA], _ => Show(50041)),
        new([SLOTMACHINE_START], _ => Show(59001)),
        new([MATERIAL_OBTAIN], _ => Show(BoxBuildings.Airport)),
        new([HELIPORT_COMPLETE], _ => Show(BoxBuildings.Heliport)),
        new([SERVICE_FEE_COMPLETE], _ => Show(OnMainMap ? 50002 : 50034)),
        new([STORAGE_UPGRADE], _ => Show(50006) + Select(50006)),
        new([AIRPORT_COMPLETE, AIRPORT_FILL], _ => Show(BoxBuildings.Airport, 50901)),
        new([FISHING_START, FISHING_PREPARE_USE_MATERIAL], _ => Show(PortId, BrokenPortId)),
        new([CRUISE_FULL_BOX_SEND, CRUISE_FILL], _ => Show(BoxBuildings.Cruise, 50934)),
        new([MINE_DISTANCE, MINE_BLOCK_BREAK, MINE_MOVE_DOWN, MINE_GAME_USE_ITEM], _ => Show(50018, 50918)),
        new([POPUP_LINA_SHOP_OPEN], _ => Show(50014)),
        new([GLOBAL_MARKET_GOODS_BUY], _ => Show(50016, 50915)),
        new([NEWSTAND_BUY, NEWSTAND_REGISTER, NEWSSTAND_RECEIVE, MARKET_PRIVATE_REGISTER],
            _ => OnMainMap ? Show(50010, 50902) : Show(50037, 50941)),

        new([GOODS_ORDER, GOODS_OBTAIN, GOODS_COUNT], ShortcutGoodsObtain, WhyNoGoods),
        new([SERVICE_START], s => Orders(s.target), _ => "284 No guest order to show now."),
        // The target of these is the currency, not a building.
        new([GOLD_OBTAIN, CLOVER_OBTAIN], _ => Orders(0), _ => "284 No guest order to show now."),
        new([ADVERTISEMENT_WATCH], _ => ShortcutAdvertisement(), _ => "284 No guest order to show now."),
        new([BUILDING_BUILD, BUILDING_REPAIRS_COMPLETED], BuildingOrShop),
        new([BUILDING_COUNT], s => Town.FindRepairBuilding(s.target) != null ? BuildingOrShop(s) : ShopAt(s.target)),
        new([GOOD_OBTAIN_IN_PRODUCT, PRODUCT_OBTAIN], _ => Show(With<BuildingWorkProduct4>().GetRandom())),
        new([GOOD_OBTAIN_IN_FACTORY, RECIPE_OBTAIN], _ => Show(With<BuildingWorkFactory>().GetRandom())),
        new([FISH_OBTAIN], _ => Show(With<BuildingWorkFishing>().FirstOrDefault())),
        new([OBSTACLE_REMOVE], s => Show(With<BuildingWorkObstacle>().MaxBy(one => one.ID == s.target)), _ => "674 Nothing to clear."),
        new([LANDMARK_LEVEL_COUNT, LANDMARK_COMPLETE_COUNT], _ => Show(With<BuildingWorkLandMark>().FirstOrDefault())),
        new([PRODUCT_MAKE_SLOT_ADD], s => LookAt(Town.GetProductMakeSlotAddableBuildingIndex(s.target))),
        new([FACTORY_MAKE_SLOT_ADD], s => LookAt(Town.GetFactoryMakeSlotAddableBuildingIndex(s.target))),
        new([LAND_OPEN_COUNT, LAND_OPEN], _ => Parcel(_ => true)),
        new([LAND_OPEN_SORT_COUNT], s => Parcel(parcel => parcel.Data?.sort == s.target)),
        new([NPC_BUY], s => Workplace(s.target)),
        new([CHAPTER_NPC_ORDER_RESPONSE], s => Islander(s.target)),
        new([BINGO_MISSION_COMPLETE], _ => Select(50019, tutorial_check: false)),
        new([HELIPORT_VIP_COMPLETE, HELIPORT_VIP_FILL, HELIPORT_VIP_ALL_FILL], _ => VipGuest()),
        new([HEART_OBTAIN], _ => FromFriendsLevel(Select(50045))),
        new([DUCK_REWARD_OBTAIN], _ => SceneTown.owner ? ShowIsland : null),

        new([TOWN_VISIT], _ => () => OpenFriends(tab: 0, finger: true)),
        new([HELP_FRIEND_AIRPORT, FRIENDS_NEWSTAND_BUY, TOWN_TAKE], _ => () => OpenFriends(tab: 0)),
        new([FRIEND_REQUEST], _ => () => OpenFriends(tab: 1)),
        new([FRIEND_COUNT, HEART_SEND_TO_FRIEND], _ => FromFriendsLevel(Center.OnFriend)),
        new([CLAN_CHAT], _ => Center.OnChatting),
        new([SERVICE_BUILDING_COUNT], _ => Popup("town_build_upgrade_list", 1)),
        new([PRODUCT_BUILDING_COUNT], _ => Popup("town_build_upgrade_list", 2)),
        new([DAILYCOIN_ROULETTE_PLAY], _ => Popup("town_roulette")),
        new([PHOTO_EVENT_JOIN], _ => OpenPhotoEvent),
        new([EVENT_DECO_SCORE], _ => Popup("town_news_item_list_new", 1)),
        new([PAGE_CAPTURE_SHARE], _ => OpenView),
        new([RESORT_SCORE], _ => Shop(shop => shop.SelectBuildingShop().SelectBuildingShopCategory(2))),
        new([TOWNRANK_UP], _ => Shop(shop => shop.SelectBuildingShop().SelectBuildingShopCategory(4))),
        new([BUILDING_MAIN_COUNT], s => Shop(shop => shop.SelectBuildingShop().SelectBuildingShopCategory(s.target))),
        new([BUILDING_MAIN_SUB_COUNT], s => ShopTab(s.target / 10_000, s.target % 10_000)),
        new([BUILDING_OBTAIN_FROM_SHARD], _ =>
            UserHelper.GetRank() >= ShardLevel ? Shop(shop => shop.GoShard()) : null),
        new([BUILDING_REFORM], _ => UserHelper.GetRank() >= ReformLevel ? Shop(shop => shop.GoReform()) : null),
    ];

    static SceneTown Town => SceneTown.Instance;
    static UIPageCenter Center => UIPageManager.Instance.pages[0]!.Get<UIPageCenter>()!;
    static bool OnMainMap => SceneTown.map_id == 0;

    static Way? WayOf(GameEvent.BEHAVIOUR kind) => Array.Find(Ways, way => way.Kinds.Contains(kind));

    /// <summary>Whether the tables allow for a place, whatever stands in the player's town.</summary>
    public static bool Leads(SUBJECT s) => WayOf(s.behaviour) != null && s.behaviour switch
    {
        GOODS_ORDER or GOODS_OBTAIN or GOODS_COUNT =>
            s.short_cut is ToGuests or ToAirport or ToCruise || IsFish(s.target)
                || GameDatabaseSearch.Maker(s.target) != null,
        BUILDING_BUILD or BUILDING_COUNT or BUILDING_REPAIRS_COMPLETED => GameDatabaseSearch.Building(s.target) != null,
        LAND_OPEN_SORT_COUNT => GameDatabase.Instance.lands.Exists(parcel => parcel.sort == s.target),
        _ => true,
    };

    public static Action? Find(SUBJECT s) => WayOf(s.behaviour)?.Find(s);

    public static void Go(SUBJECT s)
    {
        if (Find(s) is { } go) go();
        else if (WayOf(s.behaviour)?.Missing?.Invoke(s) is { } why) UIToast.Message(Localization.Get(why));
    }

    // On the town, since the HUD is switched off under a popup.
    static void Run(IEnumerator routine) => Town.StartRoutine(routine);

    static List<BuildingBase> With<TWork>() where TWork : BuildingWork =>
        [.. SceneTown.Buildings.Where(building => building.goWork is TWork)];

    /// <summary>The first of these that the town has.</summary>
    static Action? Show(params int[] ids) => Show(Town.FindBuilding(ids));

    static Action? Show(BuildingBase? building) =>
        building == null ? null : (() => Town.FocusBuildIndex(building.Index)) + LookAt(building.Index);

    static Action? LookAt(long index) =>
        Town.FindBuilding(index) == null ? null : () => Run(WaitForCameraMoveToBuildingIndex(index));

    static Action? GlideTo(int id, Action? arrived = null) =>
        Town.FindBuilding(id) == null ? null : () => Run(WaitForCameraMoveToBuilding(id, arrived));

    static Action? Select(int id, bool tutorial_check = true) =>
        Town.FindBuilding(id) is { } building ? () => Town.BuildingSelect(building, false, tutorial_check) : null;

    static Action Popup(string name, params object?[] arguments) => () => UIPopupRoot.Instance.Open(name, arguments);

    static Action Shop(Action<UIPopupShop> choose) =>
        () => choose(UIPopupRoot.Instance.Open("town_shop")!.Get<UIPopupShop>()!);

    static Action? FromFriendsLevel(Action? go) =>
        UserHelper.GetRank() >= FriendsLevel ? go : () => UIToast.Message(Localization.Format("220 Opens at level {0}.", FriendsLevel));
}
