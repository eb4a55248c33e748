using ECS;

namespace TOWN.ECS;

/// <summary>Every placed building. Beside it an entity carries the marker of its category and the component of its behaviour.</summary>
public struct Building(BuildingBase b) : IComponent { public BuildingBase script = b; }
public struct BuildingDeco(BuildingBase b) : IComponent { public BuildingBase script = b; }
public struct BuildingObstacle(BuildingBase b) : IComponent { public BuildingBase script = b; }
public struct BuildingProduct(BuildingBase b) : IComponent { public BuildingBase script = b; }
public struct BuildingService(BuildingBase b) : IComponent { public BuildingBase script = b; }
public struct BuildingSpecial(BuildingBase b) : IComponent { public BuildingBase script = b; }

public sealed class BuildingComponent : ComponentDataWrapper<Building>;

public struct BuildingWorkService(BuildingWorkServiceBase _work) : IComponent { public BuildingWorkServiceBase work = _work; }

public struct BuildingWorkServiceBuilding(TOWN.BuildingWorkServiceBuilding _work) : IComponent
{
    public TOWN.BuildingWorkServiceBuilding work = _work;
}

public struct BuildingWorkServiceOrder(TOWN.BuildingWorkServiceOrder _work) : IComponent { public TOWN.BuildingWorkServiceOrder work = _work; }
public struct BuildingWorkBungalow(BuildingWorkServiceBungalow _work) : IComponent { public BuildingWorkServiceBungalow work = _work; }
public struct BuildingWorkRentalService(TOWN.BuildingWorkRentalService _work) : IComponent { public TOWN.BuildingWorkRentalService work = _work; }

public struct BuildingWorkSpecialService(TOWN.BuildingWorkSpecialService _work) : IComponent
{
    public TOWN.BuildingWorkSpecialService work = _work;
}

public struct BuildingWorkObstacle(TOWN.BuildingWorkObstacle _work) : IComponent { public TOWN.BuildingWorkObstacle work = _work; }
public struct BuildingWorkLandMark(TOWN.BuildingWorkLandMark _work) : IComponent { public TOWN.BuildingWorkLandMark work = _work; }
public struct BuildingRepairAble(BuildingWork _work) : IComponent { public BuildingWork work = _work; }

public struct BuildingWorkFactory(TOWN.BuildingWorkFactory _work) : IComponent
{
    public TOWN.BuildingWorkFactory work = _work;
    /// <summary>Handles of the building's flags in <see cref="TownState"/>.</summary>
    public int BUILDING_FACTORY_IDLE, BUILDING_FACTORY_COMPLETED;
}

public struct BuildingWorkProduct(BuildingWorkProduct4 _work) : IComponent
{
    public BuildingWorkProduct4 work = _work;
    /// <summary>Handles of the building's flags in <see cref="TownState"/>.</summary>
    public int BUILDING_PRODUCT_IDLE, BUILDING_PRODUCT_COMPLETED;
}

public struct BuildingWorkProductCore(TOWN.BuildingWorkProductCore _work) : IComponent
{
    public TOWN.BuildingWorkProductCore work = _work;
    /// <summary>Handles of the building's flags in <see cref="TownState"/>.</summary>
    public int BUILDING_PRODUCT_IDLE, BUILDING_PRODUCT_COMPLETED;
}

public struct BuildingWorkNeighbor(TOWN.Building? _building, TOWN.BuildingWorkNeighbor _work) : IComponent
{
    public TOWN.Building? building = _building;
    public TOWN.BuildingWorkNeighbor work = _work;
}

public struct BuildingWorkMine(TOWN.Building? _building, TOWN.BuildingWorkMine _work) : IComponent
{
    public TOWN.Building? building = _building;
    public TOWN.BuildingWorkMine work = _work;
}

public struct BuildingWorkFishing(TOWN.Building? _building, TOWN.BuildingWorkFishing _work) : IComponent
{
    public TOWN.Building? building = _building;
    public TOWN.BuildingWorkFishing work = _work;
}

public struct BuildingWorkCruise(TOWN.Building? _building, TOWN.BuildingWorkCruise _work) : IComponent
{
    public TOWN.Building? building = _building;
    public TOWN.BuildingWorkCruise work = _work;
}

public struct BuildingWorkFireworks(TOWN.Building? _building, TOWN.BuildingWorkFireworks _work) : IComponent
{
    public TOWN.Building? building = _building;
    public TOWN.BuildingWorkFireworks work = _work;
}

public struct Land(TOWN.Land _land) : IComponent { public TOWN.Land land = _land; }
