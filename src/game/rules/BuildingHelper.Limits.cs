using ECS;
using TOWN;
using USER;

// How many copies of a building the player may have and has, and which pages of the shop are still locked.
public static partial class BuildingHelper
{
    public const int Unlimited = int.MaxValue;

    /// <summary>The steps of a building's limit: by player level for product buildings, else by the rank of the town that is shown.</summary>
    public static BuildingCountData? GetBuildingCount(int id) => GetCategory(id) switch
    {
        KZMBuilding.SERVICE or KZMBuilding.RESERVED_1 => Tables.building_counts_all.Find(row => row.id == id && row.map_index == SceneTown.map_id),
        KZMBuilding.PRODUCT => Tables.product_counts_all.Find(row => row.id == id),
        _ => null,
    };

    /// <summary>How many copies are allowed at a player level and a town rank.</summary>
    public static int GetBuildTotal(int rank, int town_rank, int id)
    {
        if (Record(id) == null) return 0;
        if (GetBuildingCount(id) is not { } limits) return FixedLimit(id);
        int reached = RankForLimit(id, rank, town_rank);
        return limits.list.FindLast(step => step.rank <= reached)?.count ?? 0;
    }

    /// <summary>How many copies will ever be allowed.</summary>
    public static int GetBuildTotalLast(int id) => GetBuildingCount(id) is { } limits ? limits.list.LastOrDefault()?.count ?? 0 : FixedLimit(id);

    /// <summary>
    /// The copies that have come with the land, from a ruin that was mended with its parcel. They take nothing off what may be built.
    /// </summary>
    public static int GetGivenCount(int id) => Tables.building_systems.Count(ruin => ruin.products is [var mended, ..] && mended == id
        && BuildingModels.KindOf(ruin).Get<BuildingWorkRepairByOpenLand>() is { } work && User.me.land.IsOpen(work.land_id));

    static int FixedLimit(int id) => GetCategory(id) == KZMBuilding.SPECIAL ? 1 : Unlimited;

    /// <summary>A raise of a limit that the player has bought: this for each rank that it counts as.</summary>
    public const int LimitRaise = 10_000;

    static int RankForLimit(int id, int rank, int town_rank)
    {
        int own = GetCategory(id) == KZMBuilding.PRODUCT ? rank : town_rank, bought = User.me.build_limit.GetCount(id);
        return bought > 0 ? Math.Max(own, bought / LimitRaise) : own;
    }

    /// <summary>The player level or town rank from which the first copy is allowed.</summary>
    public static int GetBuildRank(int id) =>
        GetCategory(id) != KZMBuilding.PRODUCT && GetBuildingCount(id)?.list is [var first, ..] ? first.rank : GetLevel(id);

    public static int GetServiceReleaseCount(int id) => GetBuildingCount(id)?.release_count ?? Unlimited;

    /// <summary>The rank at which the limit rises next; 0 when it never does.</summary>
    public static int GetLimitNextTownRank(int id) =>
        Record(id) == null ? 0 : NextLimit(id, RankForLimit(id, UserHelper.GetRank(), UserHelper.GetTownRank()))?.rank ?? 0;

    /// <summary>The back and the front of the emblem of the town rank at which the limit rises next; null for a building without steps.</summary>
    public static string?[]? GetLimitNextTownRankName(int id)
    {
        if (Record(id) == null || GetBuildingCount(id) == null) return null;
        var next = NextLimit(id, RankForLimit(id, UserHelper.GetTownRank(), UserHelper.GetTownRank()));
        var emblem = Tables.deco_scores.Find(row => row.rank == next?.rank);
        return [emblem?.back_resource, emblem?.front_resource];
    }

    static BuildingCountData.ITEM? NextLimit(int id, int reached) => GetBuildingCount(id)?.list.Find(step => step.rank > reached);

    /// <summary>The copies that the player owns, standing or stored. All upgrade steps of a service building are copies of it.</summary>
    /// <param name="include_install">Whether those under construction count.</param>
    public static int GetBuildCount(int id, bool include_install)
    {
        var groups = SceneTownGroup.Instance;
        return GetCategory(id) switch
        {
            KZMBuilding.PRODUCT =>
                User.me.town2.GetCount($"{id}") + User.me.town3.GetCount($"{id}") + GameSparksContents.Instance.work_center.GetCount(id) + Stored(id),
            KZMBuilding.SERVICE => Record(id) is BuildingServiceData service ? ServiceCopies(service, include_install) : 0,
            KZMBuilding.DECO => Copies(groups.building_decos),
            KZMBuilding.OBSTACLE => Copies(groups.building_obstacles),
            KZMBuilding.SPECIAL => Copies(groups.building_specials),
            _ => SceneTown.Instance.GetBuildingCount(id) + Stored(id),
        };

        int Copies(ComponentGroup group) => GetBuildCount(group.GetComponent<TOWN.ECS.Building>(), id, include_install) + Stored(id);
    }

    public static int GetBuildCount(ComponentArray<TOWN.ECS.Building> buildings, int id, bool include_install) =>
        Placed(buildings, include_install).Count(building => building.ID == id);

    static int ServiceCopies(BuildingServiceData service, bool include_install)
    {
        int placed = Placed(SceneTownGroup.Instance.building_services.GetComponent<TOWN.ECS.Building>(), include_install)
            .Count(building => building.data?.First == service.First);
        return placed + GetStoredCount(service);
    }

    /// <summary>The ids of its copies: the steps of a service building count as one building.</summary>
    public static List<int> GetCopyIds(BuildingData data) =>
        data is BuildingServiceData { upgrades: { Count: > 0 } steps } ? steps.ConvertAll(step => step.id) : [data.id];

    /// <summary>The copies that wait in the normal and the special storage.</summary>
    public static int GetStoredCount(BuildingData data) => GetCopyIds(data).Sum(Stored);

    // The special storage counts too, or putting buildings there would lift their limits.
    static int Stored(int id) =>
        User.me.building.GetCount(id) + User.me.building_storage.datas.Values.Sum(tab => tab.GetItemCount(id));

    static IEnumerable<(BuildingData Data, int Count)> StoredBuildings() =>
        from asset in User.me.building.data let data = Record(asset.id) where data != null && asset.count > 0 select (data, asset.count);

    // What is still being carried to its first place is not owned yet.
    static IEnumerable<BuildingBase> Placed(ComponentArray<TOWN.ECS.Building> buildings, bool include_install)
    {
        foreach (var entry in buildings)
            if (entry.script != null && entry.script.OnceLanded && (include_install || entry.script.construct == null)) yield return entry.script;
    }

    /// <summary>The limited buildings that the player owns of a page of the shop. Copies beyond a building's final limit do not count.</summary>
    public static int GetBuildCategoryCount(int main, int sub, bool include_install)
    {
        var (rank, town_rank) = (UserHelper.GetRank(), UserHelper.GetTownRank());
        var placed = Placed(SceneTownGroup.Instance.building.GetComponent<TOWN.ECS.Building>(), include_install)
            .Select(building => building.data).OfType<BuildingData>()
            .Where(data => OnPage(data, main, sub) && GetBuildTotal(rank, town_rank, data.First) != Unlimited)
            .CountBy(data => data.First)
            .ToDictionary(kind => kind.Key, kind => Math.Min(kind.Value, FinalStep(kind.Key)));
        var kept = StoredBuildings().Where(stored => OnPage(stored.Data, main, sub) && !Full(stored.Data));
        return placed.Values.Sum() + kept.Sum(stored => stored.Count);

        bool Full(BuildingData data) => placed.TryGetValue(data.id, out int count) && count >= FinalStep(data.First);
        static int FinalStep(int id) => GetBuildingCount(id)?.list.LastOrDefault()?.count ?? Unlimited;
    }

    /// <summary>The buildings of a main category that stand, and one for each kind of it in storage.</summary>
    public static int GetBuildCategoryCount(int category) =>
        SceneTown.Instance.GetBuildingCategoryCount(category, true) + StoredBuildings().Count(stored => stored.Data.category == category);

    /// <summary>The sum of the limits of all that a page of the shop offers.</summary>
    public static int GetBuildCategoryTotal(int rank, int town_rank, int main, int sub) => Tables.buildings
        .Where(data => data.view && OnPage(data, main, sub) && hasLimited(data.id) && data.level <= User.me.info.Rank && data.tier <= town_rank)
        .Select(data => GetBuildTotal(rank, town_rank, data.id))
        .Where(limit => limit != Unlimited)
        .Sum();

    static bool OnPage(BuildingData data, int main, int sub) => data.store_category == main && data.store_sub_category == sub;

    public static int GetBuildUpgradeGroupCount(int group) =>
        SceneTown.Instance.GetBuildingUpgradeGroupCount(group, true) + StoredBuildings().Count(stored => GetUpgradeGroup(stored.Data) == group);

    /// <summary>The group of a blueprint or a landmark; other buildings have none.</summary>
    public static int? GetUpgradeGroup(BuildingData? data) => data switch
    {
        BuildingBluePrintData { category: 3 } plan => plan.group,
        BuildingLandMarkData { category: 7 } landmark => landmark.group,
        _ => null,
    };

    /// <summary>The slots of the storage that these buildings take.</summary>
    public static int GetBuildingStorageCount(IEnumerable<USER.Asset> assets) => assets
        .Where(asset => asset.id > 0 && asset.count > 0)
        .Sum(asset => GetBuildingInventoryUnitCount(asset.id) is > 0 and var unit ? (asset.count - 1) / unit + 1 : 1);

    /// <summary>A category is open once the level or the town rank reaches its first building, and always if cash buys one of it.</summary>
    public static bool IsLockCategory(int main, int sub)
    {
        if (OfCategory(main, sub).Any(data => data.cost.type == KZMType.BlueStone)) return false;
        var (level, tier) = (GetLevelLockCategoryLevel(main, sub), GetTownRankLockCategoryLevel(main, sub));
        var (level_reached, tier_reached) = (level <= User.me.info.Rank, tier <= UserHelper.GetTownRank());
        if (level >= 0 && level_reached || tier >= -1 && tier_reached) return false;
        return !level_reached || !tier_reached;
    }

    /// <summary>-1 when no player level opens the category.</summary>
    public static int GetLevelLockCategoryLevel(int main, int sub) =>
        Tables.building_first_install_ranks.Find(first => first.main == main && first.sub == sub)?.rank ?? -1;

    /// <summary>-2 when no town rank opens the category.</summary>
    public static int GetTownRankLockCategoryLevel(int main, int sub) =>
        Tables.building_first_install_tiers.Find(first => first.main == main && first.sub == sub)?.rank ?? -2;

    /// <summary>Every building of the category costs gold and is out of the player's reach.</summary>
    public static bool IsLevelLockCategory(int main, int sub) => OfCategory(main, sub)
        .All(data => data.cost.type == KZMType.Gold && (data.level > User.me.info.Rank || data.tier > UserHelper.GetTownRank()));

    public static bool IsTownRankLockCategory(int main, int sub) => IsLevelLockCategory(main, sub);

    static IEnumerable<BuildingData> OfCategory(int main, int sub) =>
        Tables.buildings.Where(data => data.category == main && data.sub_category == sub);

    /// <summary>Whether the town's settings keep a page of the shop closed at a player level. What a town rank has brought opens it before.</summary>
    public static bool IsLockCategory(int level, int main, int sub) => GetLockCategoryLevel(main, sub) > level && !Sells(level, main, sub);

    static bool Sells(int level, int main, int sub)
    {
        int town_rank = UserHelper.GetTownRank();
        return Tables.buildings.Exists(data => OnPage(data, main, sub) && UIWidgetBuilding.IsOffered(data)
            && data.level <= level && data.tier <= town_rank && GetBuildTotal(level, town_rank, data.id) > 0);
    }

    public static int GetLockCategoryLevel(int main, int sub)
    {
        var pages = TownGlobalSetting.Instance.shop_category_level_limit;
        return pages.limit.Get(pages.category.IndexOf($"{main}_{sub}"));
    }
}
