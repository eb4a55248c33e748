using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;
using Fact = TOWN.TownStateID;

namespace TOWN;

/// <summary>Keeps the facts of <see cref="TownState"/> that concern the whole town, a second after what changed them.</summary>
public class SceneTownState : Component
{
    const int Quiet = 1000;

    static SceneTownGroup Groups => SceneTownGroup.Instance;

    protected override void Start()
    {
        GameEvent.Receive().Bursts(Quiet).Subscribe(burst =>
        {
            foreach (var kind in burst.Select(happening => happening.behaviour).Distinct()) Recompute(kind)?.Invoke();
        }).AddTo(this);
        GameEvent.onStorageUpdate.Subscribe(_ => CheckLand()).AddTo(this);
        GameEvent.onLoadComplete.Subscribe(_ => CheckAll()).AddTo(this);
    }

    static Action? Recompute(GameEvent.BEHAVIOUR kind) => kind switch
    {
        GOODS_ORDER or GOODS_OBTAIN => CheckProduction,
        SERVICE_START or BUILDING_SERVICE_UPGRADE_COMPLETE or BUILDING_SERVICE_REWARD => CheckServices,
        RANK_UP or TOWNRANK_UP => CheckAll,
        CLAN_JOIN or CLAN_KICK_OFF or CLAN_LEAVE => CheckCompany,
        BUILDING_BUILD_WORKING_START or BUILDING_COMPLETE or BUILDING_BUILD_WORKING_COMPLETE => CheckConstruction,
        BUILD_OBTAIN or BUILDING_UPDATE_COUNT_STATE => CheckCounts,
        LAND_OPEN_COMPLETE => CheckLand,
        _ => null,
    };

    static void Set(Fact fact, bool value) => TownState.Instance.SetValue(fact, value);

    static void CheckAll()
    {
        CheckCounts();
        CheckLand();
        CheckConstruction();
        CheckServices();
        CheckProduction();
        CheckCompany();
    }

    static void CheckCounts()
    {
        var (tables, rank, townRank) = (GameDatabase.Instance, UserHelper.GetRank(), UserHelper.GetTownRank());
        foreach (var row in tables.building_counts_all.Where(row => row.map_index == SceneTown.map_id)) Check(row, townRank);
        foreach (var row in tables.product_counts_all) Check(row, rank);
        var stored = User.me.building.data.Where(asset => asset.count > 0).Select(asset => BuildingHelper.GetCategory(asset.id)).ToList();
        Set(Fact.BUILDING_STORAGE_SERVICE, stored.Contains(KZMBuilding.SERVICE));
        Set(Fact.BUILDING_STORAGE_DECO, stored.Contains(KZMBuilding.DECO));

        void Check(BuildingCountData row, int reached)
        {
            if (row.data == null) return;
            bool room = BuildingHelper.GetBuildCount(row.id, true) - BuildingHelper.GetGivenCount(row.id)
                < BuildingHelper.GetBuildTotal(rank, townRank, row.id);
            TownState.Instance.SetValue(row.BUILDING_INSTALL_COUNT, row.data.level <= reached && room);
        }
    }

    static void CheckLand() =>
        Set(Fact.LAND_EXTEND, Groups.land.GetComponent<ECS.Land>().Any(member => member.land != null && member.land.IsUnlock(true)));

    static void CheckConstruction()
    {
        var (works, now) = (User.me.construct.list, SyncTimeControl.Instance.date_time_now);
        bool running = works.Exists(work => now < work.time);
        Set(Fact.BUILDING_SERVICE_BUILDING_UP_TO_1, Services.Any());
        Set(Fact.BUILDING_HAS_INSTALL, running);
        Set(Fact.BUILDING_HAS_NOT_INSTALL, !running);
        Set(Fact.BUILDING_HAS_COMPLETED, FindCompleted() != null);
    }

    /// <summary>A building of the town that is shown whose builders have finished.</summary>
    public static BuildingBase? FindCompleted() => User.me.construct.list.Where(work => SyncTimeControl.Instance.date_time_now >= work.time)
        .Select(work => SceneTown.Instance.FindBuilding(work.index)).FirstOrDefault(building => building != null);

    static IEnumerable<BuildingWorkServiceBuilding> Services =>
        Groups.service_building.GetComponent<ECS.BuildingWorkServiceBuilding>().Select(member => member.work).Where(work => work != null);

    static void CheckServices()
    {
        Set(Fact.BUILDING_SERVICE_REWARD, Services.Any(work => work.HasReward()));
        Set(Fact.BUILDING_SERVICE_UPGRADE, Services.Any(work => !work.HasReward() && work.CanUpgrade()));
    }

    static void CheckProduction()
    {
        Sum(Fact.BUILDING_FACTORY_GROUP_IDLE, Fact.BUILDING_FACTORY_GROUP_COMPLETED,
            [.. Groups.factory.GetComponent<ECS.BuildingWorkFactory>().Select(one => (one.BUILDING_FACTORY_IDLE, one.BUILDING_FACTORY_COMPLETED))]);
        Sum(Fact.BUILDING_PRODUCT_GROUP_IDLE, Fact.BUILDING_PRODUCT_GROUP_COMPLETED,
            [.. Groups.product.GetComponent<ECS.BuildingWorkProduct>().Select(one => (one.BUILDING_PRODUCT_IDLE, one.BUILDING_PRODUCT_COMPLETED))]);

        static void Sum(Fact idle, Fact completed, List<(int Idle, int Completed)> handles)
        {
            var state = TownState.Instance;
            Set(idle, handles.Exists(one => state.GetValue(one.Idle)));
            Set(completed, handles.Exists(one => !state.GetValue(one.Idle) && state.GetValue(one.Completed)));
        }
    }

    static void CheckCompany()
    {
        var services = GameSparksContents.Instance;
        Set(Fact.CLAN_JOINED, services.clans.IsJoinClan());
        Set(Fact.CLAN_NOT_JOINED, !services.clans.IsJoinClan());
        Set(Fact.FRIEND_FREE_SPACE, !services.friends.IsFull);
    }
}
