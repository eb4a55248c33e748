using ECS;
using Engine;

namespace TOWN;

/// <summary>
/// The town's standing questions: its buildings by kind, its lands and what is in production. A destroyed building stays in its groups
/// until the frame's deletions, with a <c>script</c> and a <c>work</c> that equal null.
/// </summary>
public class SceneTownGroup : ScriptBehaviour
{
    [InjectDependency, Runtime] public ECS.EntityManager entity_manager = null!;

    /// <summary>Equals null while no town is loaded.</summary>
    public static SceneTownGroup Instance { get; private set; } = null!;

    public ComponentGroup building { get; private set; } = null!;
    public ComponentGroup building_decos { get; private set; } = null!;
    public ComponentGroup building_products { get; private set; } = null!;
    public ComponentGroup building_obstacles { get; private set; } = null!;
    public ComponentGroup building_services { get; private set; } = null!;
    public ComponentGroup building_specials { get; private set; } = null!;
    public ComponentGroup factory { get; private set; } = null!;
    public ComponentGroup product { get; private set; } = null!;
    public ComponentGroup service { get; private set; } = null!;
    public ComponentGroup service_order { get; private set; } = null!;
    public ComponentGroup service_building { get; private set; } = null!;
    public ComponentGroup special_service { get; private set; } = null!;
    public ComponentGroup bungalow { get; private set; } = null!;
    public ComponentGroup obstacle { get; private set; } = null!;
    public ComponentGroup repairable { get; private set; } = null!;
    public ComponentGroup landmark { get; private set; } = null!;
    public ComponentGroup check_neighbor { get; private set; } = null!;
    public ComponentGroup mine { get; private set; } = null!;
    public ComponentGroup fishing { get; private set; } = null!;
    public ComponentGroup cruise { get; private set; } = null!;
    public ComponentGroup fireworks { get; private set; } = null!;
    public ComponentGroup land { get; private set; } = null!;
    public ComponentGroup product_item { get; private set; } = null!;

    public BuildingWorkMine? GetMine() => FirstAlive(mine, static (ECS.BuildingWorkMine member) => member.work);
    public BuildingWorkFishing? GetFishing() => FirstAlive(fishing, static (ECS.BuildingWorkFishing member) => member.work);
    public BuildingWorkCruise? GetCruise() => FirstAlive(cruise, static (ECS.BuildingWorkCruise member) => member.work);

    protected override void Awake()
    {
        Instance = this;
        base.Awake();
        building = entity_manager.GetComponentGroup<ECS.Building>();
        building_decos = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingDeco>();
        building_products = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingProduct>();
        building_obstacles = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingObstacle>();
        building_services = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingService>();
        building_specials = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingSpecial>();
        factory = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkFactory>();
        product = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkProduct>();
        service = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkService>();
        service_order = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkServiceOrder>();
        service_building = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkServiceBuilding>();
        special_service = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkSpecialService>();
        bungalow = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkBungalow>();
        obstacle = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkObstacle>();
        repairable = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingRepairAble>();
        landmark = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkLandMark>();
        check_neighbor = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkNeighbor>();
        mine = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkMine>();
        fishing = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkFishing>();
        cruise = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkCruise>();
        fireworks = entity_manager.GetComponentGroup<ECS.Building, ECS.BuildingWorkFireworks>();
        land = entity_manager.GetComponentGroup<ECS.Land>();
        product_item = entity_manager.GetComponentGroup<ECS.Product.Item, ECS.Product.Working>();
    }

    static TWork? FirstAlive<TComponent, TWork>(ComponentGroup group, Func<TComponent, TWork> workOf)
        where TComponent : IComponent where TWork : BuildingWork
    {
        foreach (var member in group.GetComponent<TComponent>())
            if (workOf(member) != null) return workOf(member);
        return null;
    }
}
