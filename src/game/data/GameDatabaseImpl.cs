using Common;

/// <summary>
/// All design tables of the game, each a list of records. A field is read from the file of its name in content/tables: how, the marks on
/// the field or on its record say. Properties are made from the others at the start, or filled while the game runs. Nothing else changes
/// what stands here; an <see cref="Item"/> taken from a list belongs to the table.
/// </summary>
public sealed partial class GameDatabaseImpl
{
    // Buildings and their links
    public List<BuildingSystemData> building_systems = [];
    public List<BuildingProductData> building_products = [];
    public List<BuildingServiceData> building_services = [];
    public List<BuildingBungalowData> building_bungalows = [];
    public List<BuildingDecoData> building_decos = [];
    public List<BuildingObstacleData> building_obstacles = [];
    public List<BuildingBluePrintData> building_blueprints = [];
    public List<BuildingLandMarkData> building_landmarks = [];
    public List<BuildingData> building_events = [];
    public List<BuildingFacilityData> building_facilitys = [];
    [Table("ID"), Column("ID")] public List<int> building_specials = [];
    public List<SpecialBuildingData> special_buildings = [];
    public List<BuildingServiceUpgradeData> building_service_upgrades = [];
    public List<BuildingShardData> building_shards = [];
    /// <summary>Limits that grow with the town rank; one of production buildings with the player level.</summary>
    [Column("#", From = 0, To = 15, Field = "list", Read = nameof(BuildingCountData.Rises))] public List<BuildingCountData> building_counts_all = [];
    [Column("#", From = 0, To = 60, Field = "list", Read = nameof(BuildingCountData.Rises))] public List<BuildingCountData> product_counts_all = [];
    public List<BuildingUpgradeData> building_upgrades = [];
    public List<BuildingUpgradeRankData> building_upgrade_ranks = [];
    public List<BuildingPreviewData> building_preview = [];
    public List<BuildSlotData> build_slots = [];
    public List<ServiceCostData> service_cost = [];
    public List<ServiceUsageRateData> service_usage_rates = [];
    public List<DecoBuffData> deco_buff = [];
    public List<BungalowData> bungalows = [];
    public List<BalloonData> balloons = [];
    public List<EffectData> effects = [];
    public List<StationData> stations = [];
    public List<SpecialStorageIconData> special_storage_icons = [];
    /// <summary>Every building that can stand in a town, in ascending id.</summary>
    public List<BuildingData> buildings { get; } = [];
    /// <summary>Where each sub-category begins, by player level and by town rank.</summary>
    public List<BuildingFirstInstallRankData> building_first_install_ranks { get; private set; } = [];
    public List<BuildingFirstInstallRankData> building_first_install_tiers { get; private set; } = [];
    public List<ItemBookData> item_books { get; } = [];

    // Lands, lobbies, storage and maps
    public List<LandData> lands = [];
    public List<LandOpenData> land_open = [];
    public List<LandRankData> land_ranks = [];
    public List<StorageData> silo_storage = [];
    public List<StorageData> barn_storage = [];
    public List<LobbyData> lobbys = [];
    public List<LobbyUpgradeData> lobby_upgrades = [];
    public List<BuildingLobbyData> building_lobbys = [];
    public List<BuildingLobbyUpgradeData> building_lobby_upgrades = [];
    public List<BuildingLobbySetData> building_lobby_sets = [];
    public List<BuildingLobbyUnlockData> building_lobby_unlocks = [];
    public List<DecoScoreData> deco_score_list = [];
    public List<MapData> maps = [];
    public List<GradeData> grades = [];
    /// <summary>The town ranks of each map, in order.</summary>
    public Dictionary<int, List<DecoScoreData>> map_deco_scores { get; } = [];

    // Items, points and draws
    public List<CurrencyData> currencies = [];
    public List<RecipeData> recipes = [];
    public List<MaterialData> materials = [];
    public List<BuffData> buffs = [];
    public List<WeeklyBuffData> weekly_buffs = [];
    public List<CrewData> crews = [];
    public List<GachaData> gachas = [];
    public List<RandomBoxData> random_boxs = [];
    public List<ItemBoxData> item_boxs = [];
    public List<AlchemyData> alchemy = [];
    public List<AlchemyRankData> alchemy_ranks = [];
    public List<AlchemyRewardData> alchemy_rewards = [];
    public List<AlchemyCardData> alchemy_cards = [];
    public List<MarketInfoData> market_info_data = [];
    public List<CityMarketInfoData> city_market_info_data = [];
    public List<PointData> points = [];
    public List<GemData> gems = [];
    public List<CultureData> cultures = [];
    public List<FisheryData> fisherys = [];
    public List<EquipmentData> equipments = [];
    public List<TrapData> traps = [];
    public List<Linear2FuncData> funcDatas = [];
    /// <summary>All goods and materials, in ascending id.</summary>
    public List<ItemData> items { get; } = [];

    // Shops
    public List<CloverShopData> clover_shop = [];
    public List<HeartShopData> heart_shop = [];
    public List<WheelyShopData> wheely_shop = [];
    public List<AlchemyShopData> alchemy_shop = [];
    [Table("ID", Every = true), Column("Count_League", Field = "club_league")] public List<AlchemyShopData> club_shop = [];
    public List<LinaShopData> lina_shop = [];
    /// <summary>Grades and the weights by which a shop draws them.</summary>
    [Table("Grade"), Column("Grade", "Rate"), Id] public List<Item> wheely_shop_grades = [];
    [Table("Grade"), Column("Grade", "Rate"), Id] public List<Item> alchemy_shop_grades = [];
    [Table("Grade"), Column("Grade", "Rate"), Id] public List<Item> club_shop_grades = [];
    public List<FireworksShopItem> fireworks_shop = [];
    public List<SpecialShopData> minigame_shop = [];
    public List<ShopData> shops = [];

    // Purchases
    public List<PurchaseData> cash_purchases = [];
    public List<PurchaseData> shard_packages = [];
    public List<PurchaseData> gold_purchases = [];
    public List<PurchaseData> tip_purchases = [];
    public List<PurchaseData> vip_coin_purchases = [];
    public List<PurchaseData> cash_packages = [];
    public List<PurchaseData> gold_packages = [];
    public List<PurchaseData> time_sale_packages = [];
    public List<PurchaseData> start_packages = [];
    public List<PurchaseData> event_packages = [];
    public List<PurchaseData> event_bundle_packages = [];
    public List<PurchaseData> weekly_packages = [];
    public List<PurchaseData> special_packages = [];
    public List<PurchaseData> anniversary_packages = [];
    public List<PurchaseData> duck_builidng_packages = [];
    public List<PurchaseData> theme_builidng_packages = [];
    public List<SubscribePurchaseData> subscribe_packages = [];
    public List<PassPurchaseData> pass_packages = [];
    public List<PassRewardBonusData> pass_bonus_rewards = [];
    /// <summary>Offered by the server; whoever offers one clears this first.</summary>
    public List<PurchaseData> remote_packages { get; } = [];

    // Seasonal sales
    public List<PackageSetData> event_spring_package_sets = [];
    public List<PackageSetData> event_100_package_sets = [];
    public List<PackageSetData> event_wedding_package_sets = [];
    public List<PackageSetData> event_dreamhill_package_sets = [];
    public List<PackageSetData> event_summer_package_sets = [];
    public List<PackageSetData> event_luxury_package_sets = [];
    public List<PackageSetData> event_supermoon_package_sets = [];
    public List<PackageSetData> event_halloween_package_sets = [];
    public List<PackageSetData> event_autumn_camping_package_sets = [];
    public List<PackageSetData> event_christmaspackage_sets = [];
    public List<PackageSetData> event_happynewyear_sets = [];
    public List<PackageSetData> event_new_year_sale_sets = [];
    public List<PackageSetData> event_valentines_sets = [];
    public List<PackageSetData> event_flower_sets = [];
    public List<PackageSetData> event_ester_agg_sets = [];
    public List<PackageSetData> event_fairy_land_sets = [];
    public List<PackageSetData> event_music_festival_sets = [];
    public List<PackageSetData> event_santorini_sets = [];
    public List<PackageSetData> event_vacance_sets = [];
    public List<PackageSetData> event_mao_sets = [];
    public List<PackageSetData> event_zodiac_sets = [];
    public List<PackageSetData> gold_package_sets = [];
    public List<PackageSetData> cash_package_sets = [];
    public List<PackageSetData> event_start_package_sets = [];
    public List<PackageSetData> weekly_package_sets = [];
    public List<PackageSetData> gold_discount_sales { get; } = [];
    public List<PackageSetData> tip_discount_sales { get; } = [];

    // Guests, characters and staff
    public List<GuestData> guests = [];
    public List<GuestData> guests_vip = [];
    [Column("Behaviour", Field = "behaviour"), Column("Action", Field = "values", Pieces = "script_id,motion,type,lookat")]
    public List<GuestScriptData> guest_scripts = [];
    [Column("Script", Field = "values", Pieces = "script_id")] public List<GuestScriptData> service_scripts = [];
    [Column("Script", Field = "values", Pieces = "script_id,motion")] public List<GuestScriptData> building_scripts = [];
    public List<GuestServiceScriptData> guest_service_scripts = [];
    public List<GuestBuildingScriptData> guest_building_scripts = [];
    public List<GuestEtcScriptData> guest_etc_scripts = [];
    public List<GuestControlData> guest_controls = [];
    public List<GuestOrderData> guest_orders = [];
    public List<VipGuestRecipeData> vip_guest_recipes = [];
    public List<VIPQuizData> vip_quiz_datas = [];
    public List<NPCData> npcs = [];
    public List<NpcSlotData> npc_slot = [];
    public List<StaffSlotData> staff_slot = [];
    public List<StaffExpData> staff_exp = [];
    public List<NPCLevelData> npcLevels = [];

    // Progress
    public List<PlayerLevelData> playerLevels = [];
    public List<PlayerRankData> player_ranks = [];
    public List<LevelupRewardData> levelup_rewards = [];
    public List<TownRankData> town_ranks = [];

    // Missions, story and guidance
    public List<AchievementData> achievements = [];
    public List<MissionData> missions = [];
    public List<DailyMissionData> mission_dailys = [];
    public List<DailyMissionData> mission_weeklys = [];
    public List<BingoMissionData> mission_bingo = [];
    public List<BingoRewardData> reward_bingo = [];
    public List<WeekMissionData> week_missions = [];
    public List<RandomMissionData> random_missions = [];
    public List<StoryMissionData> story_missions = [];
    public List<ChapterData> chapter = [];
    public List<ChapterSubData> chapter_subs = [];
    public List<ChapterNpcOrderData> chapter_npc_order = [];
    public List<ScriptData> scripts = [];
    public List<DialogueData> dialogues = [];
    public List<CompletionData> completions = [];
    public List<SentenseData> sentense = [];
    public List<GuideData> guides = [];
    public List<GuideAdvanceData> guide_advances = [];
    public List<TutorialSkipData> tutorial_skips = [];
    public List<NudgeData> nudges = [];
    public List<NudgeTimeData> nudge_times = [];
    public List<TipLoadingData> tipLoadings = [];
    public List<MailData> mails = [];
    public List<LocalNotificationData> local_notifications = [];
    public List<ReportData> report_data = [];
    public List<QuestionData> questions = [];

    // Mini-games
    public List<MineBlockInfo> mineBlockDefines = [];
    public List<MineMapTable> mineMapTable = [];
    public List<SlotMachineData> slotmachines = [];
    public List<RouletteData> roulettes = [];
    public RouletteBuffDataContainer roulette_buff { get; } = new();
    public List<MiniGame.SideScrolling.MISSION> minigame_sidescrolling_mission = [];
    public List<WaterfallData> waterfall_materials = [];
    public List<WaterfallData> waterfall_tip_normals = [];
    public List<WaterfallEventData> waterfall_tip_events = [];
    public List<WaterfallData> waterfall_cash_normals = [];
    public List<WaterfallEventData> waterfall_cash_events = [];
    public List<WaterfallFormulaData> waterfall_formulas = [];
    public List<WaterfallFormulaData> lina_shop_formulas = [];
    public List<TreasureCaveAreaData> treasure_cave_areas = [];
    [Column("Count_Special", Field = "special_count", Least = 2, Most = 2), Column("Grade", Field = "grade")]
    public List<TreasureCaveRewardData> treasure_cave_rewards = [];
    public List<TreasureCaveRewardData> treasure_cave_rewards_bonus = [];

    // Transport
    public List<AirportData> airports = [];
    public List<HeliportData> heliport = [];
    public List<CruiseData> cruise_normal = [];
    public List<FishingData> fishing = [];
    public List<WatchData> watchs = [];
    public List<DeliveryData> deliverys = [];
    public List<BottleLetterData> bottle_letters = [];
    public List<RoomServiceData> room_services = [];
    [Column("Rank", "Count", Read = nameof(CargoData.Layouts))] public List<CargoData> cargos = [];
    [Column("Rank", "Count", Read = nameof(CargoData.Layouts))] public List<CargoData> room_service_cargos = [];
    public List<ShipData> ships = [];

    // Leagues, quests and the world map
    public List<StarChallengeData> star_challenges = [];
    public List<StarChallengeData> club_challenges = [];
    public List<QuestData> quest = [];
    public List<QuestRewardData> quest_reward = [];
    public List<TaskData> tasks = [];
    public List<ExhibitionData> exhibitions = [];
    [Column("#", From = 0, To = 24, Read = nameof(WorldMapData.Cells))] public List<WorldMapData> worldmaps = [];
    public List<WorldMapShopData> worldmap_shops = [];
    public List<WorldMapCouponData> worldmap_coupons = [];
    public Dictionary<int, WorldMapGroupData> worldmap_groups { get; } = [];

    // Events, attendance and profile photos
    public List<EventData> events = [];
    public List<EventData> theme_achievements = [];
    public List<EventItemData> event_items = [];
    public List<EventItemData> collection_items = [];
    public List<EventRecipeData> event_recipes = [];
    public List<EventUpgradableBuildingData> event_upgradablebuildings = [];
    public List<EventThemeshareTag> event_themeshare_tags = [];
    public List<AttendanceData> attendance_daily = [];
    public List<AttendanceData> attendance_new = [];
    public List<AttendanceData> attendance_return = [];
    public List<AttendanceData> attendance_anniversary = [];
    public List<AttendanceRenewRewardData> attendance_renew_rewards = [];
    public TOWN.AttendanceLaunchData attendance_launch = new();
    public List<RetentionRewardData> retention_rewards = [];
    public List<ProfilePhotoData> profile_photos = [];

    // Clubs
    public List<ClubMarkStyleData> club_mark_style = [];
    public List<ClubMarkSymbolData> club_mark_symbol = [];
    public List<ClubMarkPatternData> club_mark_pattern = [];
    public List<ClubMarkColorData> club_mark_color = [];
    public List<ClubScriptData> club_scripts = [];
    public List<ClubScrollData> club_scrolls = [];
    public List<ClubScrollRateData> club_scroll_rates = [];
    public List<ClubScrollMissionData> club_scroll_missions = [];
    public List<ClubScrollRewardData> club_scroll_rewards = [];
    public List<ClubPurposeRewardData> club_purpose_rewards = [];
    public List<ClubActivityData> club_activity = [];

    // Texts and settings
    public List<TOWN.Strings> slangs = [];
    public List<TOWN.Strings> slangs_message = [];
    public JsonData json_data = new();
    /// <summary>The texts of the player's language by id.</summary>
    public Dictionary<int, string> language { get; } = [];
    public List<TutorialScriptData> tutorial_scripts { get; } = [];
}
