using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The HUD's way into the shop. It knows which buildings the player has not seen there yet; that is not saved.</summary>
public partial class UIWidgetBuilding : Component
{
    const int EventStore = 9, FirstChapter = 10001, StepWithoutShop = 7;
    /// <summary>The badge that the item book hangs into the tree when it has loaded.</summary>
    public const string ThemeCollection = "theme_collection";

    /// <summary>The stored buildings that are marked as new.</summary>
    public static readonly List<int> AccentStorages = [];
    /// <summary>The buildings that a new level or town rank has brought to the shop of the shown map.</summary>
    public static List<int> AccentBuildList => Accents[SceneTown.map_id];
    /// <summary>Set by whoever changes these lists, to have the mark follow.</summary>
    public static bool badge_update;

    static readonly List<int>[] Accents = [[], []];

    static UIWidgetBuilding() => World.Emptied += ForgetUnseen;

    public SceneObject badge = null!;

    int _level;
    /// <summary>By map.</summary>
    int[] _townRanks = [];

    protected override void Awake()
    {
        _level = UserHelper.GetRank();
        _townRanks = [UserHelper.GetTownRank(0), UserHelper.GetTownRank(1)];
        GameEvent.Receive(RANK_UP).Subscribe(up => AccentBuildingSetting(up.id)).AddTo(this);
        GameEvent.Receive(TOWNRANK_UP).Subscribe(_ => AccentBuildingSettingForResortStyle()).AddTo(this);
        GameEvent.Receive(BUILD_OBTAIN).Subscribe(obtained =>
        {
            AccentStorages.AddOnce(obtained.id);
            badge_update = true;
        }).AddTo(this);
        GameEvent.Receive(BUILDING_BUILD, LOAD_COMPLETE, BUILDING_BUILD_WORKING_START, BUY_BUILD_INSTALL_LIMIT,
            BUILDING_STORAGE, BUILDING_SHARD_OBTAIN).Subscribe(_ => badge_update = true).AddTo(this);
        UpdateBuilding(1);
    }

    /// <summary>The next island has other buildings.</summary>
    public static void ForgetUnseen()
    {
        AccentStorages.Clear();
        UIPopupShopStorage.SpecialStorageTakeOutIds.Clear();
        foreach (var accents in Accents) accents.Clear();
    }

    protected override void OnEnable() => ChangeCount();

    protected override void Update()
    {
        if (badge_update) ChangeCount();
    }

    public void ChangeCount()
    {
        badge_update = false;
        BadgeBuilder.Clear();
        badge.Active = HasNewInShop || HasNewInStorage || BadgeBuilder.Check("store_storage_shard");
    }

    public static bool HasNewInShop => CheckAccentBuild("1_0") || CheckAccentBuild("2_0") || CheckAccentBuild("4_0");
    public static bool HasNewInStorage => BadgeBuilder.Check("store_storage") || BadgeBuilder.Check(ThemeCollection);

    void AccentBuildingSetting(int level)
    {
        Accent(ComesWithLevel);
        _level = level;
    }

    void AccentBuildingSettingForResortStyle()
    {
        Accent(ComesWithTownRank);
        _townRanks[SceneTown.map_id] = UserHelper.GetTownRank();
    }

    static void Accent(Func<BuildingData, bool> isNew)
    {
        foreach (var building in GameDatabase.Instance.buildings)
            if (building.view && isNew(building)) Accents[ShopOf(building, UserHelper.GetRank()) ?? SceneTown.map_id].AddOnce(building.id);
        badge_update = true;
    }

    // One gain may pass several levels.
    bool ComesWithLevel(BuildingData building) =>
        building.level > _level && building.level <= UserHelper.GetRank() && building.store_category != EventStore && building.store_sub_category != 0
        && BuildingHelper.GetBuildTotal(UserHelper.GetRank(), UserHelper.GetTownRank(), building.id) > 0;

    // Each map has a town rank of its own. The limits of production go by the player's level.
    bool ComesWithTownRank(BuildingData building) =>
        IsOffered(building) && building.level <= UserHelper.GetRank() && building is not BuildingProductData
        && (BuildingHelper.GetBuildingCount(building.id) is { } limits
            ? limits.list.Exists(step => IsNewTownRank(step.rank) && step.offset > 0)
            : IsNewTownRank(building.tier));

    // One building may pass several ranks.
    bool IsNewTownRank(int rank) => rank > _townRanks[SceneTown.map_id] && rank <= UserHelper.GetTownRank();

    /// <summary>Whether a page of the shop has something new: "2_3", or "2_0" for all pages of a category.</summary>
    public static bool CheckAccentBuild(string name)
    {
        var (category, page) = (StringUtility.GetID(name.Split('_')[0]), StringUtility.GetIndex(name));
        return AccentBuildList.Select(GameDatabaseSearch.Building).Any(building =>
            building != null && IsOffered(building) && category != 0 && building.store_category == category
            && (page > 0 ? building.store_sub_category == page : building.store_sub_category > 0));
    }

    /// <summary>Remodelled and strengthened forms are sold only on the second map.</summary>
    public static bool IsOffered(BuildingData building) => IsOfferedOn(SceneTown.map_id, building);

    static bool IsOfferedOn(int map, BuildingData building) =>
        building.view && building.CanStandOn(map) && (map != 0 || !building.IsReform && building.strengthen <= 0);

    /// <summary>Whether the building shop of a map has it, in which no seasonal building is.</summary>
    public static bool IsSoldOn(int map, BuildingData building) => IsOfferedOn(map, building) && building.store_category != EventStore;

    /// <summary>The map whose shop sells it to players of a level: the one that is shown, if both do; null if none does.</summary>
    public static int? ShopOf(BuildingData building, int level)
    {
        var open = TownMap.Instance!.items.Where(map => map.limit_level <= level).OrderByDescending(map => map.id == SceneTown.map_id);
        return open.FirstOrDefault(map => IsSoldOn(map.id, building))?.id;
    }

    public void OnSelect()
    {
        if (Object.GetInParents<UIPageCenter>() is { } page)
        {
            UIPageCenter.Hide(page.build_tutorial);
            UIPageCenter.Hide(page.store_tutorial);
        }
        OnClick();
        if (User.me.chapter.GetIndex(FirstChapter) == StepWithoutShop) return;
        UIPopupRoot.Instance.Open(Input.Held(Key.Minus) ? "SHOP_new" : "town_shop");
    }
}
