using System.Collections;
using Engine;
using static BuildingIds;
using static GameEvent.BEHAVIOUR;
using static MissionData;
using static TOWN.UIWidgetMission;

namespace TOWN;

/// <summary>Where each kind of subject is done. A row may serve several.</summary>
public static partial class MissionShortcuts
{
    const int FriendsLevel = 7, ShardLevel = 10, ReformLevel = 45;
    const int BrokenPortId = 50906;

    /// <param name="Find">What takes the player there; null when the town that is shown has no such place.</param>
    /// <param name="Missing">The key of the text that says so.</param>
    /// <param name="Has">Whether a map that is not shown has one. Then the way leads there first.</param>
    sealed record Way(GameEvent.BEHAVIOUR[] Kinds, Func<SUBJECT, Action?> Find, Func<SUBJECT, string?>? Missing = null,
        Func<int, SUBJECT, bool>? Has = null);

    /// <summary>The way to the first of these buildings that there is.</summary>
    static Way To(GameEvent.BEHAVIOUR[] kinds, params int[] ids) => new(kinds, _ => Show(ids), Has: (map, _) => Stands(map, ids));

    /// <summary>The way to a building that does such work: to the one that is asked for, if it stands.</summary>
    static Way To<TWork>(GameEvent.BEHAVIOUR[] kinds, string? missing = null) where TWork : BuildingWork =>
        new(kinds, s => Show(WithGoods(With<TWork>().FindAll(one => one.ID == s.target)) ?? WithGoods(With<TWork>())), _ => missing,
            (map, _) => Maps.Buildings(map).Any(place => place.Does<TWork>()));

    static readonly Way[] Ways =
    [
        To([CLUB_MISSION_NEW_BOX, CLUB_MISSION_TASK_COMPLETE, SCROLL_UPGRADE], ClanTaskBoard),
        To([CLUB_SHOP_BUY], ClanShop),
        To([CLAN_JOIN, CLAN_GOTO_BUILDING], ClanHouse),
        To([RANDOM_BOX_OPEN, RANDOM_BOX_OPEN_ALL], Waterfall),
        To([TOWN_PROMOTION, TOWN_LIKE_SEND], 50025),
        To([FIREWORKS_OBTAIN, FIREWORKS_USE, BUFF_ACTIVE], FireworksTower),
        To([DAILY_COIN_OBTAIN, ALCHEMY_PLAY, ALCHEMY_RESULT_NORMAL, ALCHEMY_RESULT_PERPECT], AlchemyTent),
        To([ALCHEMYSHOP_BUY], AlchemyShop),
        To([ALCHEMY_POT_PLAY], MagicPot),
        To([TREASURECAVE_SELECT_AREA], TreasureCave),
        To([SLOTMACHINE_START], FruitMachine),
        To([MATERIAL_OBTAIN], Airport),
        To([HELIPORT_COMPLETE], Heliport),
        new([SERVICE_FEE_COMPLETE], _ => HasFeeBox && Town.FindBuildingWorkResort() is { } lobby ? Show(lobby.building) + lobby.ExpectForFees : null,
            Has: (map, _) => map == Maps.Sunmere),
        new([STORAGE_UPGRADE], _ => Show(Barn) + Select(Barn), Has: (map, _) => Stands(map, Barn)),
        To([AIRPORT_COMPLETE, AIRPORT_FILL], Airport, 50901),
        To([FISHING_START, FISHING_PREPARE_USE_MATERIAL, FISH_OBTAIN], FishingPort, BrokenPortId),
        To([CRUISE_FULL_BOX_SEND, CRUISE_FILL], Cruise, 50934),
        To([MINE_DISTANCE, MINE_BLOCK_BREAK, MINE_MOVE_DOWN, MINE_GAME_USE_ITEM], Mine, BlockedMine),
        To([POPUP_LINA_SHOP_OPEN], GoodsShop),
        To([GLOBAL_MARKET_GOODS_BUY], MarketPlace, 50915),
        new([NEWSTAND_BUY], _ => Stall(sells: false), Has: (map, _) => Stands(map, HarbourStall, HillStall)),
        new([NEWSTAND_REGISTER, NEWSSTAND_RECEIVE, MARKET_PRIVATE_REGISTER], _ => Stall(sells: true),
            Has: (map, _) => Stands(map, HarbourStall, HillStall)),

        new([GOODS_ORDER, GOODS_OBTAIN, GOODS_COUNT], ShortcutGoodsObtain, WhyNoGoods, HasGoods),
        new([SERVICE_START], s => Orders(s.target), _ => "284 No guest to show now.", (map, s) => HasOrders(map, s.target)),
        // The target of these is the currency, not a building.
        new([GOLD_OBTAIN, CLOVER_OBTAIN], _ => Orders(0), _ => "284 No guest to show now.", (map, _) => HasOrders(map, 0)),
        new([ADVERTISEMENT_WATCH], _ => ShortcutAdvertisement(), _ => "284 No guest to show now."),
        new([BUILDING_BUILD, BUILDING_REPAIRS_COMPLETED], BuildingOrShop),
        new([BUILDING_COUNT], s => Town.FindRepairBuilding(s.target) != null ? BuildingOrShop(s) : ShopAt(s.target)),
        To<BuildingWorkProduct4>([GOOD_OBTAIN_IN_PRODUCT, PRODUCT_OBTAIN], "673 No building for this here."),
        To<BuildingWorkFactory>([GOOD_OBTAIN_IN_FACTORY, RECIPE_OBTAIN], "673 No building for this here."),
        // Who is sent to driftwood wants its planks, which lie in no rock.
        new([OBSTACLE_REMOVE], s => Show(With<BuildingWorkObstacle>().FindAll(one => s.target < 1 || one.ID == s.target).GetRandom()),
            _ => "674 Nothing to clear.",
            (map, s) => Maps.Buildings(map).Any(place => place.Does<BuildingWorkObstacle>() && (s.target < 1 || place.Data.id == s.target))),
        To<BuildingWorkLandMark>([LANDMARK_LEVEL_COUNT, LANDMARK_COMPLETE_COUNT]),
        new([PRODUCT_MAKE_SLOT_ADD], s => LookAt(Town.GetProductMakeSlotAddableBuildingIndex(s.target))),
        new([FACTORY_MAKE_SLOT_ADD], s => LookAt(Town.GetFactoryMakeSlotAddableBuildingIndex(s.target))),
        new([LAND_OPEN_COUNT, LAND_OPEN], _ => Parcel(_ => true), _ => "286 Your level or rank is too low.", (map, _) => HasParcel(map, _ => true)),
        new([LAND_OPEN_SORT_COUNT], s => Parcel(parcel => parcel.Data?.sort == s.target) ?? CableCarTo(s.target),
            _ => "286 Your level or rank is too low.", (map, s) => HasParcel(map, row => row.sort == s.target)),
        new([NPC_BUY], s => Workplace(s.target)),
        new([CHAPTER_NPC_ORDER_RESPONSE], s => Islander(s.target)),
        new([BINGO_MISSION_COMPLETE], _ => Select(Bingo, tutorial_check: false)),
        new([HELIPORT_VIP_COMPLETE, HELIPORT_VIP_FILL, HELIPORT_VIP_ALL_FILL], _ => VipGuest(),
            Has: (map, _) => Stands(map, Heliport)),
        new([HEART_OBTAIN], _ => FromFriendsLevel(Select(HeartMailbox)), Has: (map, _) => Stands(map, HeartMailbox)),
        new([DUCK_REWARD_OBTAIN], _ => SceneTown.owner ? ShowIsland : null),

        new([TOWN_VISIT], s => s.target > 0 ? VisitOdette : () => OpenFriends(tab: 0, finger: true)),
        new([HELP_FRIEND_AIRPORT, FRIENDS_NEWSTAND_BUY, TOWN_TAKE], _ => () => OpenFriends(tab: 0)),
        new([FRIEND_REQUEST], _ => () => OpenFriends(tab: 1)),
        new([FRIEND_COUNT, HEART_SEND_TO_FRIEND], _ => FromFriendsLevel(Center.OnFriend)),
        new([CLAN_CHAT], _ => Center.OnChatting),
        new([SERVICE_BUILDING_COUNT], _ => With<BuildingWorkServiceBuilding>().Count > 0 ? Popup("town_build_upgrade_list", 1) : null,
            _ => "673 No building for this here.", (map, _) => Maps.Buildings(map).Any(place => place.Does<BuildingWorkServiceBuilding>())),
        new([PRODUCT_BUILDING_COUNT], _ => Popup("town_build_upgrade_list", 2)),
        new([DAILYCOIN_ROULETTE_PLAY], _ => Town.FindBuildingWorkRoulette() != null ? Popup("town_roulette") : null,
            Has: (map, _) => Stands(map, PrizeWheel)),
        new([PHOTO_EVENT_JOIN], _ => OpenPhotoEvent),
        new([EVENT_DECO_SCORE], _ => Decorations(EventManager.Instace.GetThemeAchievementEvent(1)?.id ?? -1)),
        new([PAGE_CAPTURE_SHARE], _ => () => UIPageView.Enter()),
        new([GOLD_USE], _ => Shop(shop => shop.SelectBuildingShop())),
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

    /// <summary>What takes the player there, if need be over to the other map; null when neither has such a place.</summary>
    public static Action? Find(SUBJECT s)
    {
        if (WayOf(s.behaviour) is not { } way) return null;
        if (way.Find(s) is { } here) return here;
        // What counts on this map only leads to no other.
        if (s.use_map_move && s.map == SceneTown.map_id) return null;
        return Maps.Elsewhere.Any(map => way.Has?.Invoke(map, s) == true) ? () => MoveFor(s, Maps.Other) : null;
    }

    public static void Go(SUBJECT s)
    {
        if (Find(s) is { } go) go();
        else UIToast.Message(Localization.Get(WayOf(s.behaviour)?.Missing?.Invoke(s) ?? "862 This does not work right now."));
    }

    static Routine? _journey;

    /// <summary>Lets the view travel. A later journey takes the place of the one before it, and of what was to follow that.</summary>
    static void Run(IEnumerator routine)
    {
        if (_journey is { Ended: false })
        {
            _journey.Stop();
            Town.camera.control_update = true;
        }
        // On the town, since the HUD is switched off under a popup.
        _journey = Town.StartRoutine(routine);
    }

    static List<BuildingBase> With<TWork>() where TWork : BuildingWork =>
        [.. SceneTown.Buildings.Where(building => building.goWork is TWork)];

    /// <summary>One that has finished goods, or else any of them.</summary>
    static BuildingBase? WithGoods(List<BuildingBase> places) =>
        places.Find(one => one.goWork is BuildingWorkFactoryBase { HasFinishedGoods: true }) ?? places.GetRandom();

    /// <summary>The first of these that the town has.</summary>
    static Action? Show(params int[] ids) => Show(Town.FindBuilding(ids));

    static Action? Show(BuildingBase? building) =>
        building == null ? null : (() => Town.FocusBuildIndex(building.Index)) + LookAt(building.Index);

    static Action? LookAt(long index) =>
        Town.FindBuilding(index) == null ? null : () => Run(WaitForCameraMoveToBuildingIndex(index));

    static Action? GlideTo(int id) =>
        Town.FindBuilding(id) == null ? null : () => Run(WaitForCameraMoveToBuilding(id));

    static Action? Select(int id, bool tutorial_check = true) =>
        Town.FindBuilding(id) is { } building ? () => Town.BuildingSelect(building, false, tutorial_check) : null;

    static Action Popup(string name, params object?[] arguments) => () => UIPopupRoot.Instance.Open(name, arguments);

    static Action Shop(Action<UIPopupShop> choose) =>
        () => choose(UIPopupRoot.Instance.Open("town_shop")!.Get<UIPopupShop>()!);

    static Action? FromFriendsLevel(Action? go) =>
        UserHelper.GetRank() >= FriendsLevel ? go : () => UIToast.Message(Localization.Format("220 Opens at level {0}.", FriendsLevel));
}
